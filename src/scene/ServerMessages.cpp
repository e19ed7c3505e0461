/*
 * Splits one server event into typed messages, after the base parser has run, and appends them to
 * protoObj.
 */
#include "scene/ServerMessages.h"

#include "base/Text.h"
#include "core/LogHelper.h"

namespace Orvane {

void ServerMessagesParser::ParseData(const SpObject& data) {
    VxProtoParser::ParseData(data);
    auto& messages = static_cast<ServerMessages&>(*protoObj).messages;
    for (auto& [key, entry] : data["msgList"].AsTable()) {
        if (!entry.IsTable() || !entry["type"].IsInt()) {
            LogHelper::Warning(Format("recv {0} type error...", mKind));
            continue;
        }
        int32_t type = entry["type"].AsInt();
        const SpObject& msg = entry["msg"];
        // A record that isn't text is kept with nullopt, so its type still arrives; one that tests
        // false is dropped.
        if (!msg) LogHelper::Warning(Format("recv {0} msg error:{1}", mKind, type));
        else messages.push_back({type, msg.IsString() ? std::optional(msg.AsString()) : std::nullopt});
    }
}

}
