#pragma once
#include <string>
#include <vector>

#include "base/Fields.h"
#include "net/VxProtoParser.h"

namespace Orvane {

// A role of the account.
struct PlayerBrief {
    int64_t playerId = 0;
    std::string name;
    int32_t prof = 0, level = 0, sceneId = 0;
    int32_t createSrvId = 0;    // the server on which it was made
    int64_t registTime = 0;
    int32_t subProf = 0;

    FIELDS(PlayerBrief, playerId, name, prof, level, sceneId, createSrvId, registTime, subProf)
};

class PlayerlistProto : public VxProto {
public:
    void Clean() override;
    std::vector<PlayerBrief> players;
};

class PlayerProto : public VxProto {
public:
    PlayerBrief player;    // not cleared after the callback
};

class PlayerlistProtoParser : public VxProtoParser {
public:
    PlayerlistProtoParser() { protoObj = std::make_shared<PlayerlistProto>(); }
    void ParseData(const SpObject& data) override;
};

class PlayerProtoParser : public VxProtoParser {
public:
    PlayerProtoParser() { protoObj = std::make_shared<PlayerProto>(); }
    void ParseData(const SpObject& data) override;
};

}
