#pragma once
#include <memory>
#include <optional>
#include <string_view>

#include "net/SpTypeManager.h"

namespace Orvane {

// Reads a schema text:
//
//     .Role {                     # a type
//         id 0 : integer
//         friends 1 : *Role
//     }
//     getRoles 1 {                # a protocol
//         request {
//             serverId 0 : integer
//         }
//     }
//
// A line break ends each field, also the last one before "}". Types nest one level deep. What makes no sense is passed
// over; a tag that is no number in range, or is taken, throws.
class SpProtoParser {
public:
    explicit SpProtoParser(SpTypeManager& types) : mTypes(types) {}
    void Parse(std::string_view text);

private:
    void Open(std::string_view header);
    void AddField(std::string_view line);
    void Close();

    SpTypeManager& mTypes;
    std::optional<SpProtocol> mProtocol;    // what is open
    std::unique_ptr<SpType> mType;
    std::unique_ptr<SpType> mOuterType;
};

}
