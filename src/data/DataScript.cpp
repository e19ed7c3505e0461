#include "data/DataScript.h"

#include "core/MathHelper.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/DamageData.h"
#include "data/DamageHelper.h"
#include "data/EntityHandlers.h"
#include "data/EntityKinds.h"
#include "data/FeatureData.h"
#include "data/FightKinds.h"
#include "data/GestSkillData.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/SkillCDData.h"
#include "data/StateData.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    PropBaseData* SetProp(PropData* props, std::string name, Value value) {
        return props->SetProp(name, MathHelper::NarrowNumber(std::move(value)));
    }
    void Trigger(FeatureData* features, FeaTriggerType type, Ref<FightData> target, std::optional<FightList> hit) {
        features->Trigger(type, target.get(), hit ? &*hit : nullptr);
    }
    std::optional<std::string> GetMotion(EntityData* entity, int32_t state) {
        const std::string& motion = entity->GetMotion(state);
        return motion.empty() ? std::nullopt : std::optional(motion);
    }
    int32_t CalcDamage(Ref<FightData> hitter, FightData* target) {
        return DamageHelper::CalcDamage(hitter.get(), target);
    }

    void RegisterEntities() {
        Enum<decltype(EntityType::PLAYER)>("Orvane.EntityType");
        Enum<decltype(EntityState::Stand)>("Orvane.EntityState");
        Enum<Camp>("Orvane.Camp");
        Class<EntityData, VxData>("Orvane.EntityData")
            .Field<&EntityData::coreData>("coreData")
            .Field<&EntityData::coreProp>("coreProp")
            .Field<&EntityData::mCurProp>("mCurProp")
            .Property<&EntityData::propertyData>("propertyData")
            .Field<&EntityData::outlook>("outlook")
            .Field<&EntityData::stateData>("stateData")
            .Field<&EntityData::moveHandler>("moveHandler")
            .Field<&EntityData::dieHandler>("dieHandler")
            .Field<&EntityData::fadeHandler>("fadeHandler")
            .Field<&EntityData::isDead>("isDead")
            .Field<&EntityData::isInView>("isInView")
            .Property<&EntityData::isInHide, &EntityData::set_isInHide>("isInHide")
            .Property<&EntityData::isShowEffect, &EntityData::set_isShowEffect>("isShowEffect")
            .Property<&EntityData::camp, &EntityData::set_camp>("camp")
            .Property<&EntityData::isForbid>("isForbid")
            .Method<&EntityData::GetMode>("GetMode")
            .Method<&EntityData::SetMode>("SetMode")
            .Method<&EntityData::IsSingleMode>("IsSingleMode")
            .Method<&EntityData::IsSoulState>("IsSoulState")
            .Method<&EntityData::IsHideState>("IsHideState")
            .Method<&EntityData::IsVisibleFlag>("IsVisibleFlag")
            .Method<&EntityData::IsEnemy>("IsEnemy")
            .Method<&EntityData::GetPosData>("GetPosData")
            .Method<&EntityData::GetAllAround>("GetAllAround")
            .Method<As<std::vector<PosData*>(float, bool)>(&EntityData::GetAttackList)>(
                "GetAttackList(radius, checkHide)")
            .Method<&EntityData::ChangeMotion>("ChangeMotion(state, motion, path)")
            .Method<&GetMotion>("GetMotion")
            .Method<&EntityData::RevertMotion>("RevertMotion");

        Class<FightData, EntityData>("Orvane.FightData")
            .Field<&FightData::buffData>("buffData")
            .Field<&FightData::featureData>("featureData")
            .Field<&FightData::changeProp>("changeProp")
            .Field<&FightData::cosPlayData>("cosPlayData")
            .Field<&FightData::skillHandler>("skillHandler")
            .Field<&FightData::skillCDData>("skillCDData")
            .Field<&FightData::gestData>("gestData")
            .Field<&FightData::aoiSkillData>("aoiSkillData")
            .Field<&FightData::damage>("damage")
            .Method<&FightData::IsFightState>("IsFightState")
            .Method<&FightData::SetFightState>("SetFightState")
            .Method<&FightData::GetArounds>("GetArounds(radius, type, checkHide)")
            .Method<&FightData::GetAroundFriend>("GetAroundFriend")
            .Method<&FightData::GetAroundEnemy>("GetAroundEnemy(radius, checkHide)");

        Class<PlayerData, FightData>("Orvane.PlayerData")
            .Field<&PlayerData::isRide>("isRide")
            .Field<&PlayerData::isMagicFightMount>("isMagicFightMount")
            .Field<&PlayerData::isThrone>("isThrone")
            .Method<&PlayerData::AddFightBack>("AddFightBack")
            .Method<&PlayerData::RemoveFightBack>("RemoveFightBack")
            .Method<&PlayerData::AddBeFightBack>("AddBeFightBack")
            .Method<&PlayerData::RemoveBeFightBack>("RemoveBeFightBack")
            .Method<&PlayerData::IsTeamMember>("IsTeamMember")
            .Method<As<std::vector<PosData*>()>(&PlayerData::GetAroundTeam)>("GetAroundTeam");

        Class<HeroData, PlayerData>("Orvane.HeroData")
            .Property<&HeroData::stickDirection, &HeroData::set_stickDirection>("stickDirection")
            .Field<&HeroData::isLocked>("isLocked")
            .Field<&HeroData::isSkillLock>("isSkillLock")
            .Method<&HeroData::IsFollowAttack>("IsFollowAttack")
            .Method<&HeroData::SetFollowAttack>("SetFollowAttack")
            .Method<&HeroData::SetFightTarget>("SetFightTarget")
            .Method<&HeroData::UpdateFeaturesList>("UpdateFeaturesList");

        Class<SpawnData, FightData>("Orvane.SpawnData").Property<&SpawnData::initState>("initState");
        Class<MonsterData, SpawnData>("Orvane.MonsterData");
        Class<OutlookFightData, SpawnData>("Orvane.OutlookFightData");
        Class<PetData, FightData>("Orvane.PetData").Property<&PetData::belongID>("belongID");
        Class<BulletData, FightData>("Orvane.BulletData").Property<&BulletData::belongID>("belongID");
        Class<DeputyData, FightData>("Orvane.DeputyData");
        Class<FollowData, EntityData>("Orvane.FollowData").Property<&FollowData::belongID>("belongID");
        Class<DropData, EntityData>("Orvane.DropData").Property<&DropData::ownerId>("ownerId");
        Class<DoodadData, EntityData>("Orvane.DoodadData");
        Class<NpcData, EntityData>("Orvane.NpcData");
        Class<LookData, EntityData>("Orvane.LookData");
        Class<PlantData, EntityData>("Orvane.PlantData");
        Class<LootData, EntityData>("Orvane.LootData");

        Class<BaseCoreData, VxData>("Orvane.BaseCoreData")
            .Field<&BaseCoreData::etype>("etype")
            .Field<&BaseCoreData::configID>("configID")
            .Field<&BaseCoreData::nickName>("nickName")
            .Field<&BaseCoreData::prof>("prof")
            .Field<&BaseCoreData::level>("level")
            .Field<&BaseCoreData::magicalList>("magicalList")
            .Field<&BaseCoreData::itemId>("itemId")
            .Field<&BaseCoreData::itemNum>("itemNum")
            .Property<&BaseCoreData::position, &BaseCoreData::set_position>("position")
            .Property<&BaseCoreData::forward, &BaseCoreData::set_forward>("forward");
    }

    void RegisterProperties() {
        Class<PropData, VxData>("Orvane.PropData")
            .Method<&PropData::GetIntProp>("GetIntProp(name, withVariation)", false)
            .Method<&PropData::GetFloatProp>("GetFloatProp(name, withVariation)", false)
            .Method<&PropData::GetLongProp>("GetLongProp")
            .Method<&PropData::GetStringProp>("GetStringProp")
            .Method<&PropData::GetBoolProp>("GetBoolProp")
            .Method<&PropData::GetProp>("GetProp")
            .Method<&SetProp>("SetProp(name, value)")
            .Method<&PropData::AddVar>("AddVar(name, step)")
            .Method<&PropData::ClearVar>("ClearVar");

        Class<PropBaseData, VxData>("Orvane.PropBaseData")
            .Property<&PropBaseData::value>("value")
            .Property<&PropBaseData::variation>("variation")
            .Property<&PropBaseData::totalValue>("totalValue");

        Class<VectorData, VxData>("Orvane.VectorData").Method<&VectorData::GetPos>("GetPos");
        Class<ForwardData, VectorData>("Orvane.ForwardData");
        Class<PosData, VectorData>("Orvane.PosData").Field<&PosData::toHeroDis>("toHeroDis");
        Class<StateData, VxData>("Orvane.StateData").Property<&StateData::state>("state");

        Class<OutLookData, VxData>("Orvane.OutLookData")
            .Property<&OutLookData::curModel, &OutLookData::set_curModel>("curModel")
            .Property<&OutLookData::rideModelId, &OutLookData::set_rideModelId>("rideModelId")
            .Method<&OutLookData::GetMaigicByPart>("GetMaigicByPart")
            .Method<&OutLookData::UpdateMagic>("UpdateMagic(magicList, showEffect)");

        Class<CosPlayData, VxData>("Orvane.CosPlayData")
            .Property<&CosPlayData::monsterID>("monsterID")
            .Property<&CosPlayData::beforeID>("beforeID")
            .Property<&CosPlayData::afterID>("afterID");
    }

    void RegisterFights() {
        Class<BuffData, VxData>("Orvane.BuffData")
            .Method<As<void(int32_t)>(&BuffData::AddBuff)>("AddBuff")
            .Method<&BuffData::RemoveBuff>("RemoveBuff")
            .Method<&BuffData::RemoveBuffByType>("RemoveBuffByType")
            .Method<&BuffData::IsHaveBuff>("IsHaveBuff(buffId, layer)", 0)
            .Method<&BuffData::IsHaveBuffType>("IsHaveBuffType")
            .Method<&BuffData::IsHaveEffect>("IsHaveEffect")
            .Method<&BuffData::GetAysnList>("GetAysnList")
            .Method<&BuffData::GetLastEnemy>("GetLastEnemy");

        Class<FeatureData, VxData>("Orvane.FeatureData")
            .Method<&FeatureData::InitList>("InitList")
            .Method<&FeatureData::AddFeature>("AddFeature(featureId, isCosPlay)", false)
            .Method<&FeatureData::RemoveFeature>("RemoveFeature")
            .Method<&FeatureData::GetFeatureList>("GetFeatureList")
            .Method<&Trigger>("Trigger(type, target, hit)")
            .Method<&FeatureData::Charge>("Charge");

        Class<AoiSkillData, VxData>("Orvane.AoiSkillData")
            .Field<&AoiSkillData::skillID>("skillID")
            .Field<&AoiSkillData::skillLvl>("skillLvl")
            .Field<&AoiSkillData::skillType>("skillType")
            .Field<&AoiSkillData::targetList>("targetList");

        Class<SkillCDData, VxData>("Orvane.SkillCDData")
            .Field<&SkillCDData::speed>("speed")
            .Field<&SkillCDData::skillId>("skillId")
            .Field<&SkillCDData::cdType>("cdType")
            .Method<&SkillCDData::SpeedUp>("SpeedUp(speed, type)")
            .Method<&SkillCDData::Change>("Change(skillId, type)")
            .Method<&SkillCDData::SetCD>("SetCD(skillId, cd)")
            .Method<&SkillCDData::UpdateWillCdData>("UpdateWillCdData(skillId, isWill)");

        Class<GestSkillData, VxData>("Orvane.GestSkillData")
            .Method<&GestSkillData::ChangeSkill>("ChangeSkill(gestSkill, skillID)")
            .Method<&GestSkillData::RemoveSkill>("RemoveSkill")
            .Method<&GestSkillData::GetSkill>("GetSkill");

        Class<DamageData, VxData>("Orvane.DamageData")
            .Method<&DamageData::Trigger>("Trigger(type, hitId, value, isShake)");

        Class<SkillHandler, VxData>("Orvane.SkillHandler")
            .Method<&SkillHandler::UseSkill>("UseSkill")
            .Method<&SkillHandler::StopAttack>("StopAttack");
        Class<MoveHandler, VxData>("Orvane.MoveHandler")
            .Method<&MoveHandler::SetTaget>("SetTaget(target, speed)")
            .Method<&MoveHandler::StopMove>("StopMove");
        Class<DieHandler, VxData>("Orvane.DieHandler")
            .Property<&DieHandler::killerID, &DieHandler::set_killerID>("killerID")
            .Method<&DieHandler::ClearKiller>("ClearKiller");
        Class<FadeHandler, VxData>("Orvane.FadeHandler")
            .Property<&FadeHandler::faded, &FadeHandler::set_faded>("faded");

        Class<DamageHelper>("Orvane.DamageHelper")
            .Property<&DamageHelper::serverTime>("serverTime")
            .Property<&DamageHelper::randomseed>("randomseed")
            .Method<&CalcDamage>("CalcDamage(hitter, target)");
    }
}

void RegisterDataForScripts() {
    RegisterEntities();
    RegisterProperties();
    RegisterFights();
}

}
