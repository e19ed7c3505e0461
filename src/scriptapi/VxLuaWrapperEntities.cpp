// VxLuaWrapper: entities that scripts create.
#include "components/SkinManager.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "core/RandomHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityConfig.h"
#include "data/EntityKinds.h"
#include "data/FightData.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "entities/OutlookEntity.h"
#include "entities/OutlookFightEntity.h"
#include "resources/ConfigHelper.h"
#include "scene/SceneManager.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

namespace {
    // The things of the hero that a copy wears: clothes and weapon.
    std::vector<int32_t> WornByCopies(const EntityData* hero) {
        std::vector<int32_t> worn;
        // This is a copy, so the erasing below leaves the hero's own list as it is. Without a hero
        // the result is empty.
        if (hero) worn = hero->coreData->magicalList;
        std::erase_if(worn, [](int32_t id) {
            // Such ids are dropped before the lookup, so the table is not asked for their rows.
            if (id <= 0) return true;
            int32_t type = ConfigHelper::GetFlxConfig("magical_list", id)["showType"].AsInt();
            // True means erase. For example, {0, 7, 9} with 7 a FASHION and 9 neither FASHION nor
            // WEAPON becomes {7}.
            return type != MagicType::FASHION && type != MagicType::WEAPON;
        });
        return worn;
    }

    // Creates an entity from the record and returns its id, or 0 if no data was made. The position
    // is set once the entity exists, so that listeners can react to it. After that `data` may be
    // gone and must not be used, and the id may belong to an entity that has already been removed.
    int64_t Place(const std::shared_ptr<BaseCoreData>& core, const Vector3& position) {
        EntityData* data = GlobalContext::sceneManager->CreateEntityAndData(core);
        if (!data) return 0;
        int64_t id = data->id();    // a listener of the position may remove the entity
        data->coreData->set_position(position);
        return id;
    }

    // Gives the entity a new list of things to wear. It throws if no entity has this id. The list
    // is taken by value, so the caller's own list stays intact.
    void Dress(int64_t id, std::vector<int32_t> magicals) {
        EntityData* data = GlobalContext::sceneManager->GetEntityData(id);
        if (!data) throw std::runtime_error("there is no entity to wear that");
        data->set_magicalList(std::move(magicals));
    }

    // Returns the outlook with this id, or a new one, and sets `id` to the new id.
    Ref<LookData> Outlook(int64_t& id, int32_t prof) {
        // An id that belongs to another kind of entity fails the cast and is treated like an
        // unknown one: a new outlook is made and `id` is overwritten.
        if (auto* known = dynamic_cast<LookData*>(GlobalContext::sceneManager->GetEntityData(id))) return known;
        auto core = Make<BaseCoreData>();
        core->etype = EntityType::LOOK;
        core->prof = prof;
        id = GlobalContext::sceneManager->CreateEntity(core);
        // CreateEntity gives only an id, so the data is looked up again. The cast gives null both
        // when nothing was made and when the data is of another kind.
        auto* made = dynamic_cast<LookData*>(GlobalContext::sceneManager->GetEntityData(id));
        if (!made) throw std::runtime_error("the outlook can't be made");
        return made;
    }
}

int64_t VxLuaWrapper::CreateEntity(int32_t type, int32_t configId, float x, float y, float z) {
    return SceneHelper::CreateEntity(type, configId, {x, y, z}, "", false, "");
}

int64_t VxLuaWrapper::CreatePlayerEntityByHero(float x, float y, float z) {
    HeroData* hero = SceneHelper::GetHeroData();
    if (!hero) return 0;
    auto core = Make<PlayerCoreData>();
    // Copy comes first, so that the two fields set after it have the last word: the copy wears
    // only clothes and weapon, and is a PLAYER whatever type the hero's record has.
    hero->coreData->Copy(core.get());
    core->magicalList = WornByCopies(hero);
    core->etype = EntityType::PLAYER;
    return Place(core, {x, y, z});
}

int64_t VxLuaWrapper::CopyTargetEntity(int64_t eid, float x, float y, float z) {
    EntityData* data = GlobalContext::sceneManager->GetEntityData(eid);
    if (!data) return 0;
    // The class of the new record must fit the type of the source, as Copy fills it. Types other
    // than these two give a warning and 0, and nothing is created.
    std::shared_ptr<BaseCoreData> core;
    int32_t etype = data->coreData->etype;
    if (etype == EntityType::MONSTER) core = Make<MonsterCoreData>();
    else if (etype == EntityType::DEPUTY) core = Make<DeputyCoreData>();
    else return LogHelper::Warning("===== Cant copy entity.etype = " + std::to_string(etype)), 0;
    data->coreData->Copy(core.get());
    return Place(core, {x, y, z});
}

int64_t VxLuaWrapper::CreateAloneEntity(int32_t eType, int32_t configId, float x, float y, float z,
                                        const Magicals& magicalTable, int64_t entityId) {
    // An entity that exists is used as it is: type, config and position are then ignored, and it
    // is not moved.
    int64_t id =
        GlobalContext::sceneManager->GetEntityData(entityId) ? entityId : CreateEntity(eType, configId, x, y, z);
    // No table leaves the clothing alone, while an empty table still calls Dress, with an empty
    // list.
    if (magicalTable) Dress(id, *magicalTable);
    return id;
}

int64_t VxLuaWrapper::CreateAloneByHero(int32_t eType, int32_t configId, float x, float y, float z, int64_t entityId) {
    // The list always counts as a given table, so the entity is dressed even if the list is empty,
    // as it is without a hero.
    return CreateAloneEntity(eType, configId, x, y, z, WornByCopies(SceneHelper::GetHeroData()), entityId);
}

void VxLuaWrapper::RemoveEntity(int64_t eid) {
    if (!GlobalContext::sceneManager) return;
    GlobalContext::sceneManager->RemoveEntity(eid);
    // The skin manager is told separately, by the same id, whether or not the scene knew the
    // entity.
    if (GlobalContext::skinManager) GlobalContext::skinManager->RemoveEntity(eid);
}

int64_t VxLuaWrapper::CreateRoleOutlookEntity(int64_t entityId, const Magicals& magicalTable, int32_t rideModelId,
                                              bool showEffect, int64_t outlookEntityId, bool showGuardianSpirit) {
    FightData* source = FighterOf(GlobalContext::sceneManager->GetEntityData(entityId));
    // This comes before Outlook is called, so a source that is no fighter neither creates an
    // outlook nor changes an existing one.
    if (!source) return 0;
    // The model that the fighter had before it was transformed.
    int32_t prof = source->coreData->prof, model = source->cosPlayData->beforeID();
    // Each step is tried only if the one before gave no model above 0: with beforeID() 0 and
    // curModel() 1200 the model is 1200, and with 0 for both it is the modelId in the "monster"
    // table.
    if (model <= 0) model = source->outlook->curModel();
    if (model <= 0)    // a monster whose view doesn't exist yet
        model = ConfigHelper::GetFlxConfig("monster", source->coreData->configID)["modelId"].AsInt();
    // All that is needed of the fighter is copied by now. `source` is not used after this line, as
    // Outlook may create an entity.
    std::vector<int32_t> worn = source->coreData->magicalList;

    // The parameter is a local copy that Outlook overwrites if it makes a new outlook, so the id
    // returned at the end is right in both cases.
    Ref<LookData> look = Outlook(outlookEntityId, prof);
    look->outlook->set_curModel(model);
    look->outlook->ParseMagic(worn, true, showGuardianSpirit);
    // The script's things are applied after the fighter's own, on top of them.
    if (magicalTable) look->outlook->UpdateMagic(*magicalTable, showEffect);
    // This is only a flag, 1 for riding and 0 for not. The model of the mount goes into
    // rideModelId below.
    look->coreProp->SetProp("rideId", rideModelId > 0 ? 1 : 0);
    if (rideModelId > 0) {
        look->outlook->set_rideModelId(0);    // so that listeners are called even for the same mount
        look->outlook->set_rideModelId(rideModelId);
    }
    return outlookEntityId;
}

int64_t VxLuaWrapper::CreateNewOutlookEntity(int32_t modelID, const Magicals& magicalTable, int64_t outlookEntityId) {
    Ref<LookData> look = Outlook(outlookEntityId, modelID);
    // A new outlook has this value already, but one that is used again still has that of its
    // former model.
    look->coreData->prof = modelID;
    look->outlook->UpdateModelID(modelID);
    // Without a table, an outlook that is used again keeps its list.
    if (magicalTable) look->set_magicalList(*magicalTable);
    return outlookEntityId;
}

SceneObject* VxLuaWrapper::GetOutlookEntityObj(int64_t entityId) {
    // An id of an entity of another class gives null as well.
    auto* entity = GlobalContext::sceneManager->GetObjectById<OutlookEntity>(entityId);
    return entity && entity->IsModelMotionReady() ? entity->GetGameObject() : nullptr;
}
SceneObject* VxLuaWrapper::GetOutlookFightEntityObj(int64_t entityId) {
    auto* entity = GlobalContext::sceneManager->GetObjectById<OutlookFightEntity>(entityId);
    // Unlike GetOutlookEntityObj, this doesn't wait for the motions, so the object may be returned
    // before they are loaded.
    return entity ? entity->GetGameObject() : nullptr;
}

std::vector<int32_t> VxLuaWrapper::GetRoleModelsById(int64_t entityId, const Magicals& magicalTable) {
    EntityData* data = GlobalContext::sceneManager->GetEntityData(entityId);
    auto* core = data ? dynamic_cast<PlayerCoreData*>(data->coreData.get()) : nullptr;
    // Only the player's `prof` is used. What the player wears has no influence; things to wear
    // must come in the table. Other entities give an empty list.
    return core ? GetRoleModelsByProfession(core->prof, magicalTable) : std::vector<int32_t>();
}
std::vector<int32_t> VxLuaWrapper::GetRoleModelsByProfession(int32_t prof, const Magicals& magicalTable) {
    // A temporary look that belongs to no entity: it is filled only to read the model ids from it,
    // so nothing in the scene changes.
    auto look = Make<OutLookData>();
    look->UpdateModelID(prof);
    // This must follow UpdateModelID, so that the things worn are applied to the models of this
    // profession.
    if (magicalTable) look->ParseMagic(*magicalTable, true, true);
    return {look->mModelID, look->headID, look->bodyID, look->leftWeaponID, look->rightWeaponID};
}

void VxLuaWrapper::CreateSinglePet(const std::optional<ValueMap>& propTable,
                                   const std::optional<ValueMap>& fightTable) {
    HeroData* hero = SceneHelper::GetHeroData();
    if (!hero) return;
    auto core = Make<PetCoreData>();
    // A missing table is passed as an empty Value. The pet gets the hero's id and starts at the
    // hero's position.
    core->ParseLus(propTable ? Value(*propTable) : Value(), fightTable ? Value(*fightTable) : Value(), 0, hero->id(),
                   hero->coreData->position());
    int64_t id = GlobalContext::sceneManager->CreateEntity(core);
    // Replaces the id of an earlier pet; that pet itself is not removed here.
    PlayerInfo::player().petEntityId = id;
}

void VxLuaWrapper::CreateLootEntity(int32_t configId, const Vector3& createPos, const std::string& param,
                                    const Vector3& targetPos, int64_t traceEid, int32_t itemId, int64_t itemNum) {
    auto core = Make<LootCoreData>();
    core->etype = EntityType::LOOT;
    core->configID = configId;
    // Here the position is set before the entity exists, unlike in Place: the record is complete
    // when CreateEntity gets it.
    core->set_position(createPos);
    // A random turn about the up axis, so that things dropped together don't all face the same
    // way.
    core->rotation = AngleAxis(RandomHelper::RandomFloat(360, 0), UP);
    core->param = param;
    core->targetPos = targetPos;
    core->traceEid = traceEid;
    core->itemId = itemId;
    core->itemNum = itemNum;
    GlobalContext::sceneManager->CreateEntity(core);
}

void VxLuaWrapper::UpdateEntityProp(int64_t eid, const std::string& prop, int32_t value) {
    // An unknown id is ignored without a warning; the other setters below do the same.
    if (EntityData* data = GlobalContext::sceneManager->GetEntityData(eid)) data->coreProp->SetProp(prop, value);
}
void VxLuaWrapper::OnSetEntityName(int64_t entityId, const std::string& name) {
    if (EntityData* data = GlobalContext::sceneManager->GetEntityData(entityId)) data->coreProp->SetProp("name", name);
}
void VxLuaWrapper::OnSetEntityCampId(int64_t entityId, int32_t campId) { UpdateEntityProp(entityId, "campId", campId); }
void VxLuaWrapper::OnUpdateCollectState(int64_t entityId, bool bState) {
    EntityData* data = GlobalContext::sceneManager->GetEntityData(entityId);
    if (data && data->AsPlayer()) data->coreProp->SetProp("collectState", bState);
}
void VxLuaWrapper::OnSetFollowerId(int64_t entityId, int64_t followerId) {
    // The cast lets only the hero through. For another entity, or none, nothing is set.
    if (auto* hero = dynamic_cast<HeroData*>(GlobalContext::sceneManager->GetEntityData(entityId)))
        hero->mFollowAttackID = followerId;
}

}
