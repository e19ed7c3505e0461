// AoiMgr: the handlers of the messages. They read all fields before the first change, so that a record that lacks one
// changes nothing.
#include <algorithm>

#include "base/Text.h"
#include "context/PlayerInfo.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/MathHelper.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/EntityHandlers.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "entities/BaseEntity.h"
#include "entities/EntityUtil.h"
#include "net/ProtoHelper.h"
#include "scene/AoiMgr.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    constexpr float SAME_PLACE = 0.0001f;
    constexpr float AHEAD = 0.1f;    // seconds for which an entity walks on beyond the point that the server has sent

    std::shared_ptr<BaseCoreData> MakeCore(int32_t etype) {
        switch (etype) {
            case EntityType::PLAYER: return Make<PlayerCoreData>();
            case EntityType::MONSTER: return Make<MonsterCoreData>();
            case EntityType::BULLET: return Make<BulletCoreData>();
            case EntityType::DOODAD: return Make<DoodadCoreData>();
            case EntityType::DROP: return Make<DropCoreData>();
            case EntityType::NPC: return Make<NpcCoreData>();
            case EntityType::PLANT: return Make<PlantCoreData>();
            case EntityType::PET: return Make<PetCoreData>();
            case EntityType::DEPUTY: return Make<DeputyCoreData>();
            case EntityType::LOOT: return Make<LootCoreData>();
            default: return nullptr;
        }
    }

    Vector3 Place(const SpObject& data, SpKey x, SpKey y, SpKey z) {
        return {ProtoHelper::ToFloat(data[x]), ProtoHelper::ToFloat(data[y]), ProtoHelper::ToFloat(data[z])};
    }
    Vector3 Pos(const SpObject& data) { return Place(data, "posx", "posy", "posz"); }

    Buff ReadBuff(const SpObject& info) {
        return {info["id"].AsInt(), info["curLayer"].AsInt(), info["totalTick"].AsInt(), info["duration"].AsInt(),
                info["creator"].AsLong()};
    }
    auto FindBuff(std::vector<Buff>& list, int32_t id) { return std::ranges::find(list, id, &Buff::buffId); }

    const char* const LIVES[] = {"hpMax", "hp", "darkHpMax", "darkHp", "godHpMax", "godHp"};
}

BaseEntity* AoiMgr::EntityOf(const EntityData& entityData) const { return sceneMgr.GetEntity(entityData.id()); }

void AoiMgr::CallOffWay(const EntityData& entityData) const {
    if (BaseEntity* entity = EntityOf(entityData)) entity->CallOffWay();
}

void AoiMgr::AddEntity(const SpObject& data, int64_t entityId) {
    // The client creates the hero itself.
    if (sceneMgr.IsHero(entityId) || entityId == PlayerInfo::player().entityId) return;
    int32_t etype = data["etype"].AsInt();
    auto core = MakeCore(etype);
    if (!core) return LogHelper::Warning(Format("AOIMgr::AddEntity() can't find entityType =  {0}", etype));
    core->Parse(data, entityId);
    sceneMgr.CreateEntity(core);
}

void AoiMgr::RemoveEntity(const SpObject&, EntityData& entityData) { sceneMgr.RemoveEntity(entityData.id()); }

void AoiMgr::MoveEntity(const SpObject& data, EntityData& entityData) {
    Vector3 current = Place(data, "curx", "cury", "curz");
    BaseEntity* entity = EntityOf(entityData);
    if (!entity) return entityData.coreData->set_position(current);
    Vector3 target = Place(data, "tarx", "tary", "tarz");
    float speed = ProtoHelper::ToFloat(data["speed"]);
    bool isSkilling = data["isSkilling"].AsInt() == 1;
    float allowed = MAX_ALLOW_POSI_DIVIATION * (speed < 0 ? 1 : speed / STANDARD_SPEED);
    Vector3 deviation = entity->position() - current;
    deviation.y = 0;
    bool isFar = glm::length(deviation) > allowed;
    entity->CallOffWay(!isFar && !isSkilling && entity->IsStateOn(EntityState::Run) && entity->CanMove(true));
    PropData& props = *entityData.mCurProp;
    if (MathHelper::Vector3EqualNoY(entity->position(), target, SAME_PLACE)) {
        entity->StopMove();    // it is there already, but an older walk may not have begun
        props.SetProp("speed", 0);
        return;
    }
    if (!MathHelper::Vector3EqualNoY(current, target, SAME_PLACE))
        target += Normalized(target - current) * (speed * AHEAD);
    props.ClearVar("speed");
    props.SetProp("speed", speed);
    if (isSkilling) {
        entity->set_position(current);
        entityData.moveHandler->targetPos = current;    // it has been stopped, and walks there again
        return entityData.moveHandler->SetTaget(target, speed);
    }
    if (isFar) entity->set_position(current);
    entity->MoveToPoint(target, true, false);
}

void AoiMgr::Roll(const SpObject& data, EntityData& entityData) {
    Vector3 pos = Pos(data);
    CallOffWay(entityData);
    entityData.rollHandler->pos = pos;
    entityData.rollHandler->type = 1;
    entityData.rollHandler->DirtyData();
}

void AoiMgr::EntityFly(const SpObject& data, EntityData& entityData) {
    float duration = ProtoHelper::ToFloat(data["duration"]);
    entityData.flyHandler->pos = Pos(data);
    entityData.flyHandler->duration = duration;
    entityData.flyHandler->DirtyData();
}

void AoiMgr::TransmitPosition(const SpObject& data, EntityData& entityData) {
    Vector3 pos = Pos(data);
    BaseEntity* entity = EntityOf(entityData);
    if (!entity) return;
    CallOffWay(entityData);
    entity->set_position(pos);
    auto* hero = sceneMgr.IsHero(entityData.id()) ? dynamic_cast<HeroData*>(&entityData) : nullptr;
    if (!hero) return;
    hero->isLocked = hero->isAwaitingPlace = false;
    pos = entity->position();
    sceneMgr.SendEvent(MgrEvent::OnHeroTransmited, pos.x, pos.y, pos.z);
}

// Death and revival.

void AoiMgr::DeadEntity(const SpObject& data, EntityData& entityData) {
    if (!entityData.AsFight()) return;
    int32_t isSoul = data["isSoul"].AsInt();
    auto props = entityData.coreProp;
    props->SetProp("hp", 0);
    props->SetProp("isSoul", isSoul);
    entityData.isDead = true;
}

void AoiMgr::OnEntityRevive(const SpObject&, EntityData& entityData) {
    entityData.isDead = false;
    auto props = entityData.coreProp;
    ValueMap values = {{"hp", props->GetLongProp("hpMax")},
                       {"darkHp", props->GetLongProp("darkHpMax")},
                       {"godHp", props->GetLongProp("godHpMax")},
                       {"isSoul", 0},
                       {"fightState", 0}};
    if (entityData.coreData->etype == EntityType::HERO) return sceneMgr.UpdateHeroExtraProp(values);
    for (auto& [name, value] : values) props->SetProp(name, value);
}

void AoiMgr::OnEntityHpChange(const SpObject& data, EntityData& entityData) {
    int64_t values[std::size(LIVES)];
    for (size_t i = 0; i < std::size(LIVES); ++i) values[i] = data[LIVES[i]].AsLong();
    auto props = entityData.coreProp;
    for (size_t i = 0; i < std::size(LIVES); ++i) props->SetProp(LIVES[i], values[i]);
}

// In the old asynchronous mode the client asks for properties itself.

void AoiMgr::OnEntityAttrChanged(const SpObject&, EntityData& entityData) {
    if (sceneMgr.oldAsynMode()) entityData.coreProp->SetTimeOut(true);
}

void AoiMgr::OnEntityInterest(const SpObject& data, EntityData& entityData) {
    if (sceneMgr.oldAsynMode()) return;
    auto props = entityData.mCurProp;
    std::string log;
    auto take = [&](const char* name, bool isSmall) {
        const SpObject& told = data[name];
        if (!told) return;
        Value value = isSmall ? Value(told.AsInt()) : Value(told.AsLong());
        props->SetProp(name, value);
        if (GlobalConstant::IS_DEBUG_FIGHT) log += Format(" {0} = {1}", name, value);
    };
    for (const char* name : LIVES) take(name, false);
    for (const char* name : {"shieldMax", "shield"}) take(name, true);
    for (const char* name : {"starsShieldMax", "starsShield"}) take(name, false);
    if (GlobalConstant::IS_DEBUG_FIGHT) LogHelper::Warning(Format("{0} prop aysn ! {1}", entityData.id(), log));
}

void AoiMgr::OnEntityInfoChanged(const SpObject& data, EntityData& entityData) {
    if (!data["extraAttr"].IsTable()) return;
    ValueMap values;
    ProtoHelper::Convert2PropDic(data["extraAttr"], values);
    entityData.ParseProp(values);
}

void AoiMgr::OnEffectListChange(const SpObject& data, EntityData& entityData) {
    entityData.set_magicalList(ProtoHelper::ToIntArray(data["magicalList"]));
}

// Skills and buffs.

void AoiMgr::NewReleaseSkill(const SpObject& data, EntityData& entityData) {
    FightData* fight = sceneMgr.oldAsynMode() ? nullptr : entityData.AsFight();
    if (!fight) return;
    int32_t skillId = data["exprId"].AsInt();
    Vector3 pos = Pos(data), forward = Place(data, "forwardx", "forwardy", "forwardz");
    HeroData* hero = sceneMgr.GetHeroData();
    std::vector<int32_t> targets;
    if (hero && hero->IsFollowAttack(fight->id())) targets = ProtoHelper::ToIntArray(data["tars"]);

    auto handler = fight->skillHandler;
    if (!handler->skillData) handler->skillData = Make<AoiSkillData>();
    AoiSkillData& skill = *handler->skillData;
    skill.skillID = skillId;
    skill.skillLvl = skill.step = 1;
    skill.pos = pos;
    skill.forward = forward;
    if (!targets.empty()) hero->SetFightTarget(targets[0] < 1 && targets.size() > 1 ? targets[1] : targets[0]);
    if (GlobalConstant::IS_DEBUG_FIGHT)
        EntityUtil::LogSkill(Format("{0} [ role ] new aoi skill start :: ", fight->id()), skill);
    handler->UseSkill();
}

void AoiMgr::AddBuff(const SpObject& data, EntityData& entityData) {
    FightData* fight = entityData.AsFight();
    if (fight) fight->buffData->AddBuff(ReadBuff(data["info"]));
}

void AoiMgr::UpdateBuff(const SpObject& data, EntityData& entityData) {
    FightData* fight = entityData.AsFight();
    if (!fight) return;
    Buff buff = ReadBuff(data["info"]);
    auto& known = fight->coreData->buffList;
    if (auto found = FindBuff(known, buff.buffId); found != known.end()) *found = buff;
    fight->buffData->UpdateBuff(buff.buffId, buff.layer, buff.duration, buff.passTime, buff.creator);
}

void AoiMgr::RemoveBuff(const SpObject& data, EntityData& entityData) {
    FightData* fight = entityData.AsFight();
    if (!fight) return;
    int32_t id = data["id"].AsInt();
    auto& known = fight->coreData->buffList;
    if (auto found = FindBuff(known, id); found != known.end()) known.erase(found);
    fight->buffData->RemoveBuff(id);
}

void AoiMgr::OnTestAoiData(const SpObject& data, EntityData&) {
    sceneMgr.SendEvent(MgrEvent::OnTestRecvAoi,
                       ValueList{data["index"].AsInt(), data["timestamp"].AsLong(), data["guid"].AsString()});
}

}
