#pragma once
#include <optional>
#include <string>
#include <vector>

#include "net/VxProtoParser.h"

namespace Orvane {

// Messages that the server tells in one event: of what type each is, and its record in base64.
class ServerMessages : public VxProto {
public:
    struct Message {
        int32_t type;
        std::optional<std::string> msg;    // none: it is no text
    };
    void Clean() override {
        VxProto::Clean();
        messages.clear();
    }

    std::vector<Message> messages;
};

// `kind` is what the log calls them: "aoi" or "push".
class ServerMessagesParser : public VxProtoParser {
public:
    explicit ServerMessagesParser(std::string kind) : mKind(std::move(kind)) {
        protoObj = std::make_shared<ServerMessages>();
    }
    void ParseData(const SpObject& data) override;    // passes over what lacks a type or a record

private:
    std::string mKind;
};

}
