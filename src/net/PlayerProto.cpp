#include "net/PlayerProto.h"

namespace Orvane {

namespace {
    PlayerBrief ToBrief(const SpObject& role) {
        PlayerBrief brief;
        brief.playerId = role["id"].AsLong();
        brief.name = role["name"].AsString();
        brief.prof = role["prof"].AsInt();
        brief.level = role["level"].AsInt();
        brief.sceneId = role["sceneId"].AsInt();
        brief.createSrvId = role["createSrvId"].AsInt();
        if (role["registTime"]) brief.registTime = role["registTime"].AsLong();
        return brief;
    }
}

void PlayerlistProto::Clean() {
    VxProto::Clean();
    players.clear();
}

void PlayerlistProtoParser::ParseData(const SpObject& data) {
    VxProtoParser::ParseData(data);
    auto& players = static_cast<PlayerlistProto&>(*protoObj).players;
    for (auto& [key, role] : data["playerList"].AsTable()) {
        players.push_back(ToBrief(role));
        if (role["subProf"]) players.back().subProf = role["subProf"].AsInt();
    }
}

void PlayerProtoParser::ParseData(const SpObject& data) {
    VxProtoParser::ParseData(data);
    static_cast<PlayerProto&>(*protoObj).player = data["player"].IsTable() ? ToBrief(data["player"]) : PlayerBrief();
}

}
