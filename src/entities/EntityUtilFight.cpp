#include <cmath>
#include <map>
#include <unordered_map>

#include "base/Text.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/ActionConfig.h"
#include "data/AoiSkillData.h"
#include "data/EntityTables.h"
#include "data/FightData.h"
#include "data/PropData.h"
#include "engine/system/Time.h"
#include "entities/BaseEntity.h"
#include "entities/DamageInfo.h"
#include "entities/EntityUtil.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    using BoxKey = std::tuple<int32_t, int32_t, int32_t, int32_t>;    // step, skill, bullet, model
    auto& hitBoxes = *new std::map<BoxKey, EntityUtil::HitBoxes>;
    auto& damages = *new std::map<std::pair<int64_t, int32_t>, TestDamageInfo>;    // by entity and seed
    auto& bullets = *new std::unordered_map<int32_t, int64_t>;                     // by the seed of the request

    constexpr double DAMAGE_TIMEOUT = 5;    // seconds

    bool IsPlayer(int32_t type) {
        return type == EntityType::PLAYER || type == EntityType::HERO || type == EntityType::DEPUTY;
    }

    // The row of a bullet, or that of the skill's motion.
    FlxMap FramesOf(int32_t exprId, int32_t bullet, int32_t modelId, int64_t eid) {
        if (bullet > 0) return ConfigHelper::GetFlxConfig("frame_bullet", bullet);
        if (exprId <= 0) return {};
        FlxVector actions = ConfigHelper::GetFlxConfigVector("frame_action", modelId);
        FlxMap skill = ConfigHelper::GetFlxConfig("expression_skill", exprId);
        if (actions.length() == 0 || skill.length() == 0) return {};
        std::string name = EntityTables::GetSkillOnMountNameById(eid, skill);
        for (int32_t i = 0; i < actions.length(); ++i)
            if (FlxMap action = actions[i].AsMap(); action["name"].AsString() == name) return action;
        auto* entity = SceneHelper::GetObjectById<BaseEntity>(eid);
        return entity ? entity->GetExtraActionFrameCfg(name) : FlxMap();
    }
}

void EntityUtil::ClearFights() {
    hitBoxes.clear();
    bullets.clear();
}

HitBoxStruct EntityUtil::AssemblyHitBoxStruct(const FlxMap& hitBoxData) { return HitBoxStruct(hitBoxData); }

const EntityUtil::HitBoxes& EntityUtil::GetHitBoxList(int32_t step, int32_t exprId, int32_t bullet, int32_t modelId,
                                                      int64_t eid) {
    auto [known, isNew] = hitBoxes.try_emplace({step, exprId, bullet, modelId});
    auto& list = known->second;
    if (!isNew) return list;
    FlxMap frames = FramesOf(exprId, bullet, modelId, eid);
    FlxVector checks = frames["checkBox"].AsVector(), hits = frames["hitBox"].AsVector();
    if (step < 1 || step > checks.length()) return list;
    float begin = checks[step - 1].AsMap()["time"].AsFloat();
    float end = step < checks.length() ? checks[step].AsMap()["time"].AsFloat() : INFINITY;
    for (int32_t i = 0; i < hits.length(); ++i) {
        FlxMap hit = hits[i].AsMap();
        float time = hit["time"].AsFloat();
        if (time < begin || time > end) continue;
        auto box = std::make_shared<HitBoxStruct>(AssemblyHitBoxStruct(hit));
        box->SetDelayCount(int32_t(std::floor((time - begin) / 0.0333f)) - 4);
        list.push_back(std::move(box));
    }
    return list;
}

bool EntityUtil::IsEffectBehit(int32_t fromType, int32_t toType) {
    return fromType != 0 && !(IsPlayer(fromType) && IsPlayer(toType));
}

void EntityUtil::AddBullet(int32_t seed, int64_t bullet) { bullets[seed] = bullet; }
void EntityUtil::RemoveBullet(int32_t seed) { bullets.erase(seed); }
int64_t EntityUtil::GetBullet(int32_t seed) {
    auto found = bullets.find(seed);
    return found == bullets.end() ? -1 : found->second;
}

void EntityUtil::LogSkill(std::string_view headStr, const AoiSkillData& data) {
    if (!GlobalConstant::IS_DEBUG_FIGHT) return;
    std::string text = Format("\n{0}{1}\n\tskillLvl = {2}\n\tpos = {3}\n\tforward = {4}\n\ttime = {5}\n\tstep = {6}",
                              headStr, data.skillID, data.skillLvl, LogHelper::LogV3(data.pos),
                              LogHelper::LogV3(data.forward), data.seed, data.step);
    text += Format("\n\tbullet = {0}\n\ttarget counts = {1}", data.bullet, data.targetList.size());
    for (int64_t id : data.targetList) text += Format("\n\t\t{0} , ", id);
    text += Format("\n\treqList counts = {0}", data.reqList.size());
    for (int64_t id : data.reqList) text += Format("\n\t\t{0} , ", id);
    LogHelper::Info(text);
}

void EntityUtil::LogDamage(const TestDamageInfo& info) {
    std::pair key(info.eid, info.timeSeed);
    auto known = damages.extract(key);
    if (!known) {
        damages.emplace(key, info).first->second.createTime = Time::realtime();
        return;
    }
    const TestDamageInfo& other = known.mapped();
    if (other.damage == info.damage && std::abs(int64_t(other.revenge) - info.revenge) <= 1) return;
    LogHelper::Error("[error] damage is not equal !! please check the data !");
    other.Log();
    info.Log();
}

void EntityUtil::TickToCheckDamage() {
    for (auto next = damages.begin(); next != damages.end();) {
        TestDamageInfo info = next->second;
        if (Time::realtime() - info.createTime <= DAMAGE_TIMEOUT) {
            ++next;
            continue;
        }
        next = damages.erase(next);
        FightData* fighter = FighterOf(SceneHelper::GetEntityData(info.eid));
        if (!fighter || fighter->propertyData()->GetLongProp("hp") <= 0) continue;
        LogHelper::Error("[error] damage is timeout ! please check it !");
        info.Log();
    }
}

}
