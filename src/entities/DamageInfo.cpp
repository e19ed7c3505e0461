#include "entities/DamageInfo.h"

#include "base/Text.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/ActionConfig.h"
#include "data/EntityTables.h"
#include "net/SpObject.h"

namespace Orvane {

namespace {
    void Read(const SpObject& from, std::string_view key, auto& to) {
        const SpObject& value = from[key];
        if (!value) return;
        if constexpr (std::is_same_v<decltype(to), bool&>) to = value.AsBoolean();
        else if constexpr (std::is_same_v<decltype(to), int32_t&>) to = value.AsInt();
        else to = value.AsLong();
    }

    // These are read even if there was no damage.
    bool IsAlwaysRead(std::string_view key) {
        return key == "isDodge" || key == "isImmune" || key == "isStarsRage" || key == "starsRevenge";
    }

    std::string Pair(std::string_view name, const Value& value) {
        std::string text = value.If<bool>() ? value.ToBool() ? "True" : "False" : value.ToText();
        return Format("{0} = {1}", name, text);
    }
}

void DamageInfo::Parse(int64_t hitter, int64_t target, const SpObject& damageObj) {
    Clear();
    hitId = hitter;
    eid = target;
    Read(damageObj, "damage", damage);
    Read(damageObj, "revenge", revenge);
    Read(damageObj, "isDodge", isDodge);
    Read(damageObj, "isImmune", isImmune);
    bool isHit = !isDodge && damage > 0;
    ForFields(*this, [&](std::string_view name, auto& value) {
        if (isHit || IsAlwaysRead(name)) Read(damageObj, name, value);
    });
    Log();
}

void DamageInfo::Copy(DamageInfo& newInfo) const {
    newInfo = *this;
    newInfo.hitBox = nullptr;
    newInfo.curCount = 0;
}

bool DamageInfo::GetHadValueByStrKey(std::string_view key) const { return key == "mountDamage" && mountDamage > 0; }

int32_t DamageInfo::GetSubHitCount(int32_t oriValue) const {
    for (auto& name : EntityTables::GetSinglePhaseDamageList())
        if (GetHadValueByStrKey(name)) return 1;
    return oriValue;
}

void DamageInfo::Log() const {
    if (!GlobalConstant::IS_DEBUG_FIGHT) return;
    std::string text = Format("\t{0} 's damage = {1} revenge = {2}", eid, damage, revenge);
    ForFields(*this, [&](std::string_view name, auto& value) { text += " " + Pair(name, value); });
    LogHelper::Warning(text);
}

void TestDamageInfo::Log() const {
    std::string text = Format("\n[ {0} ] {1} 's fdamage = {2} seed = {3} rdamage = {4}", isClient ? "client" : "server",
                              eid, damage, timeSeed, revenge);
    text += Format("\tskill = {0}\tshield = {1}\thurtRate = {2}\tskillMultiple = {3}", skillId, shield, hurtRate,
                   skillMultiple);
    for (auto [name, value] :
         {std::pair{"isDodge", isDodge}, {"isCrit", isCrit}, {"isRout", isRout}, {"isBlock", isBlock}})
        text += "\t" + Pair(name, value);
    LogHelper::Warning(text);
}

}
