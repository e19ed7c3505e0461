#include "scene/DistributeConfig.h"

namespace Orvane::inline Config {

namespace {
    std::vector<float> FloatsOf(const FlxVector& vector) {
        std::vector<float> floats;
        for (int32_t i = 0; i < vector.length(); ++i) floats.push_back(vector[i].AsFloat());
        return floats;
    }
    template <class T> std::shared_ptr<BlockData> Read(const Value& node) {
        auto block = std::make_shared<T>();
        ReadFields(*block, node);
        return block;
    }
}

TeleporterData::TeleporterData(const FlxMap& map)
    : sceneId(map["sceneId"].AsInt()),
      isToSpawnPos(map["isToSpawnPos"].AsBool()),
      toPos(FloatsOf(map["toPos"].AsVector())),
      storyId(map["storyId"].AsInt()),
      isToForward(map["isToForward"].AsBool()),
      forward(FloatsOf(map["forward"].AsVector())) {}

void DoodadDistributeConfig::ProcessOnLoad(const Value& node) {
    VxConfig::ProcessOnLoad(node);
    if (!node.Has("data")) return;
    if (type == DoodadType::JumpBlock) data = Read<JumpBlockData>(node["data"]);
    else if (type == DoodadType::Teleporter) data = Read<TeleporterBlockData>(node["data"]);
    else data = std::make_shared<BlockData>();
}

}
