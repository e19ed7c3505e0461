// PushMgr: damage that the server has calculated. It is divided among the attack's hit boxes and shown when the motion
// reaches them.
#include "base/Numbers.h"
#include "base/Text.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/ActionConfig.h"
#include "data/BaseCoreData.h"
#include "data/DamageData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "engine/system/App.h"
#include "entities/EntityUtil.h"
#include "scene/PushMgr.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    int32_t IntOr0(const SpObject& value) { return value ? value.AsInt() : 0; }

    // The kind of number for all but the hero. If several apply, the last one counts.
    DamageType KindOfDamage(const DamageInfo& info) {
        using enum DamageType;
        DamageType type = HURT;
        if (info.pvpAttr >= 1 && info.pvpAttr <= 7) type = DamageType(int32_t(HH_HURT) + info.pvpAttr - 1);
        else if (info.isCrit && info.isRout) type = ROUT_CRIT;
        else if (info.isRout) type = ROUT;
        else if (info.isCrit) type = CRIT;

        const std::pair<bool, DamageType> marks[] = {{info.eleDamage == 1, ELE_HURT},
                                                     {info.starsDamage == 1, STAR_HURT},
                                                     {info.isShieldDamage, STAR_SHIELD_CONSUME},
                                                     {info.isStarsRage, STAR_RAGE},
                                                     {info.isDragonDamage, DRAGON_DAMAGE},
                                                     {info.dragonCrit, DRAGON_CRIT},
                                                     {info.mountDamage == 1, MOUNT_DAMAGE},
                                                     {info.darkDamage == 1, DARK_DAMAGE},
                                                     {info.luckDarkDamage == 1, DARK_LUCKY_DAMAGE},
                                                     {info.darkDamage == 2, DARK_CRIT_DAMAGE},
                                                     {info.darkReal == 1, DARK_REAL_DAMAGE},
                                                     {info.godDamage == 1, GOD_DAMAGE},
                                                     {info.isGodRage, GOD_CRIL},
                                                     {info.isResist, GOD_RESIST}};
        for (auto& [isMarked, mark] : marks)
            if (isMarked) type = mark;

        constexpr DamageType special[][2] = {{AWAKEN, AWAKEN_CRIT},
                                             {ANGER, ANGER_CRIT},
                                             {CRUSH, CRUSH_CRIT},
                                             {DESTROY, DESTROY_CRIT},
                                             {INITIAL, INITIAL_CRIT}};
        return info.spAttr >= 1 && info.spAttr <= 5 ? special[info.spAttr - 1][info.isCrit] : type;
    }
}

void PushMgr::OnEntityDamage(const SpObject& data) {
    if (sceneMgr.oldAsynMode()) return;    // the client calculates the damage itself
    int64_t hitId = data["eid"].AsLong();
    int32_t exprId = IntOr0(data["exprId"]), step = IntOr0(data["step"]), bullet = IntOr0(data["bullet"]),
            modelId = IntOr0(data["modelId"]);
    if (GlobalConstant::IS_DEBUG_FIGHT)
        LogHelper::Warning(Format("attacker: {0} exprId = {1} step = {2} bullet = {3} modelId = {4}", hitId, exprId,
                                  step, bullet, modelId));
    if (data["list"].AsTable().empty()) return;
    auto& boxes = EntityUtil::GetHitBoxList(step, exprId, bullet, modelId, hitId);
    for (auto& [key, record] : data["list"].AsTable()) {
        int64_t id = record["eid"].AsLong();
        if (!FighterOf(sceneMgr.GetEntityData(id))) continue;
        DamageInfo info;
        info.Parse(hitId, id, record);
        int32_t count = boxes.empty() ? 0 : info.GetSubHitCount(int32_t(boxes.size()));
        for (int32_t i = 0; i < count; ++i) {
            DamageInfo& share = mDamageList.emplace_back(info);
            share.hitBox = boxes[size_t(i)];
            if (count > 1) share.damage = Truncate<int64_t>(share.hitBox->hurtRate * float(info.damage));
        }
        if (count == 0) mDamageList.push_back(std::move(info));
    }
}

// Listeners may end the scene and empty the list.
void PushMgr::HandlerDamagePack() {
    Life life = this->life();
    for (size_t i = mDamageList.size(); i-- > 0;) {
        if (i >= mDamageList.size()) continue;
        DamageInfo info = mDamageList[i];
        info.curCount += App::frameWeight();
        bool isDone = true;
        try {
            isDone = HandlerOneDamagePack(info);
        } catch (...) { LogHelper::Exception(std::current_exception()); }
        if (life.IsOver()) return;
        if (i >= mDamageList.size()) continue;
        if (!isDone) {
            mDamageList[i] = std::move(info);
            continue;
        }
        mDamageList.erase(mDamageList.begin() + int64_t(i));
        if (GlobalConstant::IS_DEBUG_FIGHT)
            LogHelper::Info(Format("{0}'s  damage = {1} revenge = {2} is done", info.eid, info.damage, info.revenge));
    }
}

bool PushMgr::HandlerOneDamagePack(DamageInfo& info) {
    if (!FighterOf(sceneMgr.GetEntityData(info.eid))) return true;
    Life life = this->life();
    auto tell = [&](int64_t value, DamageType type) {
        sceneMgr.SendEvent(MgrEvent::OnRoleDamage, ValueList{info.hitId, info.eid, value, type, true});
    };
    if (int64_t revenge = std::exchange(info.revenge, 0)) {    // sent once, without waiting
        DamageType hurt = sceneMgr.IsHero(info.eid) ? DamageType::HERO_HURT : DamageType::HURT;
        tell(revenge, revenge > 0 ? DamageType::CURE : hurt);
        if (life.IsOver()) return true;
    }
    if (!info.hitBox) return true;
    if (info.curCount < info.hitBox->GetDelayCount()) return false;
    if (info.isDodge) tell(0, DamageType::DODGE);
    else if (info.damage >= 1) ShowDamage(info);
    else if (info.isImmune) tell(0, DamageType::DEFENSE);
    else if (info.starsRevenge >= 1) tell(info.starsRevenge, DamageType::STAR_SHIELD_REVENEGE);
    return true;
}

void PushMgr::ShowDamage(const DamageInfo& info) {
    Life life = this->life();
    HeroData* hero = sceneMgr.IsHero(info.hitId) ? sceneMgr.GetHeroData() : nullptr;
    if (hero && (hero->coreProp->GetIntProp("fate") > 0 || info.fateVal != 0))
        sceneMgr.SendEvent(MgrEvent::OnFightFateChange, int32_t(info.hitId), info.eid, info.fateVal);
    if (life.IsOver()) return;
    DamageType type = sceneMgr.IsHero(info.eid) ? DamageType::HERO_HURT : KindOfDamage(info);
    sceneMgr.SendEvent(MgrEvent::OnRoleDamage, ValueList{info.hitId, info.eid, info.damage, type, true});
    if (info.isBlock && !life.IsOver())
        sceneMgr.SendEvent(MgrEvent::OnRoleDamage,
                           ValueList{info.hitId, info.eid, info.damage, DamageType::BLOCK, true});
    FightData* target = life.IsOver() ? nullptr : FighterOf(sceneMgr.GetEntityData(info.eid));
    if (!target) return;
    auto hit = target->coreData->behitBox;
    hit->hitId = info.hitId;
    hit->hitBoxConfig = info.hitBox;
    hit->isShowDamage = false;
    hit->isShowBehitEffect = true;
    hit->DirtyData();
}

}
