/*
 * Completes config objects once their table is loaded: models get vectors and asset paths, and the
 * monster rows get a map that GetFixData searches by type and level.
 */
#include "data/EntityConfig.h"

#include "core/MathHelper.h"
#include "resources/StreamCfgTool.h"

namespace Orvane::inline Config {

void ModelConfig::OnLoaded(const Value&) {
    behitPos = MathHelper::ToVector3(beHitEffectPosition);
    lifePos = MathHelper::ToVector3(lifePosition);
    if (path.empty()) return;
    if (!modelPrefabName.empty()) modelPath = path + "/" + modelPrefabName;
    if (!motionPrefabName.empty()) motionPath = path + "/" + motionPrefabName;
}

void MonsterFixListConfig::OnLoaded(const Value& data) {
    for (auto& row : data.list()) {
        auto fix = std::make_shared<MonsterFixConfig>(StreamCfgTool::ParseStream<MonsterFixConfig>(row));
        if (fix->levelRange.size() < 2) continue;
        // A row of type 2 for levels 10 to 12 is stored under 200010, 200011 and 200012, which
        // share one object. Levels must stay below 100,000, or they run into the keys of the next
        // type.
        for (int32_t level = fix->levelRange[0]; level <= fix->levelRange[1]; ++level)
            fixDic.emplace(level + fix->typeId * 100000, fix);
    }
}

const MonsterFixConfig* MonsterFixListConfig::GetFixData(int32_t fixType, int32_t worlLvl, int32_t heroLvl,
                                                         int32_t teamLvl) const {
    int32_t level = fixType == 1 ? worlLvl : fixType == 2 ? heroLvl : teamLvl;
    auto found = fixDic.find(level + fixType * 100000);
    return found == fixDic.end() ? nullptr : found->second.get();
}

}
