#include "scene/ServerMessages.h"

#include "base/Text.h"
#include "core/LogHelper.h"

namespace Orvane {

void ServerMessagesParser::ParseData(const SpObject& data) {
    VxProtoParser::ParseData(data);
    auto& messages = static_cast<ServerMessages&>(*protoObj).messages;
    for (auto& [key, entry] : data["msgList"].AsTable()) {
        if (!entry.IsTable() || !entry["type"]) {
            LogHelper::Warning(Format("recv {0} type error...", mKind));
            continue;
        }
        int32_t type = entry["type"].AsInt();
        if (entry["msg"]) messages.push_back({type, entry["msg"].AsString()});
        else LogHelper::Warning(Format("recv {0} msg error:{1}", mKind, type));
    }
}

}
