#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "net/SpCodec.h"
#include "net/SpType.h"

namespace Orvane {

// The types and protocols of one schema text, and the codec for them. Of two with the same name the first counts.
class SpTypeManager {
public:
    SpTypeManager();
    static std::shared_ptr<SpTypeManager> Import(std::string_view proto);    // throws when a tag is wrong or taken

    const SpType* GetType(std::string_view name) const;    // null when there is none
    const SpProtocol* GetProtocolByName(std::string_view name) const;
    const SpProtocol* GetProtocolByTag(int32_t tag) const {
        return size_t(tag) < mProtocolsByTag.size() ? mProtocolsByTag[size_t(tag)] : nullptr;
    }
    SpCodec& codec() { return mCodec; }

private:
    friend class SpProtoParser;
    template <class T> using ByName = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

    const SpType* OnNewType(std::unique_ptr<SpType> type);
    void OnNewProtocol(SpProtocol protocol);

    std::vector<std::unique_ptr<SpType>> mAllTypes;    // also those whose name was taken: a protocol may refer to them
    ByName<const SpType*> mTypes;
    ByName<SpProtocol> mProtocols;
    std::vector<const SpProtocol*> mProtocolsByTag;    // packets have two bytes for it
    SpCodec mCodec;
};

}
