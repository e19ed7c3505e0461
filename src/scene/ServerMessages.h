#pragma once
#include <optional>
#include <string>
#include <vector>

#include "net/VxProtoParser.h"

namespace Orvane {

// The messages that come in one event of the server, each with its type and its record in base64.
class ServerMessages : public VxProto {
public:
    struct Message {
        int32_t type;
        std::optional<std::string> msg;    // no value: it was no text
    };
    void Clean() override {
        VxProto::Clean();
        messages.clear();
    }

    std::vector<Message> messages;
};

// `kind` names the messages in the log: "aoi" or "push".
class ServerMessagesParser : public VxProtoParser {
public:
    explicit ServerMessagesParser(std::string kind) : mKind(std::move(kind)) {
        protoObj = std::make_shared<ServerMessages>();
    }
    void ParseData(const SpObject& data) override;    // ignores messages without a type or a record

private:
    std::string mKind;
};

}
