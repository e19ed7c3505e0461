#include "context/SceneHelper.h"

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "data/BaseCoreData.h"
#include "data/EntityConfig.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "entities/BaseEntity.h"
#include "net/ProtoHelper.h"
#include "net/ProtoManager.h"
#include "net/SpCache.h"
#include "platform/PerformManager.h"
#include "resources/ConfigHelper.h"
#include "resources/ResourceHelper.h"
#include "scene/CacheMgr.h"
#include "scene/DataMgr.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    using Context = GlobalContext;
    constexpr int32_t SINGLE_YH_LEVEL = 6700;

    DataMgr* Datas() { return Context::sceneManager ? Context::sceneManager->mDataMgr.get() : nullptr; }
}

bool SceneHelper::IsOldAysnMode() { return Context::sceneManager && Context::sceneManager->oldAsynMode(); }
bool SceneHelper::IsSingleYH() {
    return Context::sceneManager && Context::sceneManager->GetSceneData().levelId == SINGLE_YH_LEVEL;
}
bool SceneHelper::CanShowPlayerEffect() {
    return Context::performManager && Context::performManager->CanShowPlayerEffect();
}
bool SceneHelper::CanShowPet() { return Context::performManager && Context::performManager->CanShowPet(); }
bool SceneHelper::CanShowEffect() {
    return Context::performManager && !IsLowState() && Context::performManager->CanShowEffect();
}
bool SceneHelper::IsPhaseMode() { return Context::sceneManager && Context::sceneManager->GetPhaseMode(); }
bool SceneHelper::IsLowState() { return Context::performManager && Context::performManager->mLowState; }
bool SceneHelper::GetIsShowFollow() { return Context::sceneManager && Context::sceneManager->isShowFollow(); }
bool SceneHelper::GetAudioOpenState() { return Context::sceneManager && Context::sceneManager->GetAudioOpenState(); }
int32_t SceneHelper::GetServerLevel() { return Context::sceneManager ? Context::sceneManager->serverLevel() : 0; }
float SceneHelper::GetResolutionRatio() {
    return Context::sceneManager ? Context::sceneManager->GetResolutionRatio() : 1;
}

std::string SceneHelper::GetCounts() {
    auto* scene = Context::sceneManager.get();
    if (!scene) return "";
    std::string text;
    if (Context::protoManager) {
        auto* cache = SpCache::Instance();
        text =
            Format("net:{0} sp:{1}/{2}/{3} a:{4} p:{5}\n", Context::protoManager->mDelay, cache->GetSimpleCount(),
                   cache->GetSendCount(), cache->GetRecvCount(), scene->GetAOICacheCount(), scene->GetPushCacheCount());
    }
    return text + Format("entity:{0}/{1}/{2}/{3}/{4},M:{5},c:{6}\n", scene->GetInViewPlayerCount(),
                         scene->GetInViewCount(), scene->GetEntityCount(), scene->GetEntityCacheCount(),
                         scene->GetGOCacheCount(), Context::GetGamePoolCount(), Context::GetModelRTCount());
}

void SceneHelper::SendEvent(MgrEvent id, int64_t value) {
    if (Context::sceneManager) Context::sceneManager->SendEvent(id, value);
}

HeroData* SceneHelper::GetHeroData() { return Datas() ? Datas()->heroData() : nullptr; }
bool SceneHelper::IsHero(int64_t id) { return Datas() && Datas()->IsHero(id); }

bool SceneHelper::IsHeroPet(int64_t id, EntityData* data) {
    auto* pet = dynamic_cast<PetData*>(data);
    if (!pet) pet = dynamic_cast<PetData*>(GetEntityData(id));
    return pet && IsHero(pet->belongID());
}

bool SceneHelper::IsHeroAbout(int64_t id) {
    if (IsHero(id)) return true;
    EntityData* data = GetEntityData(id);
    return data && (data->coreData->etype == EntityType::HERO_BULLET || IsHeroPet(id, data));
}

bool SceneHelper::IsHeroTeamMember(int64_t id) {
    HeroData* hero = GetHeroData();
    EntityData* data = GetEntityData(id);
    return hero && data && hero->IsTeamMember(data);
}

void SceneHelper::UpdateHeroMagicalList(std::vector<int32_t> list) {
    if (HeroData* hero = GetHeroData()) hero->set_magicalList(std::move(list));
}

int32_t SceneHelper::GetHeroLvl(int32_t defaultLevel) {
    HeroData* hero = GetHeroData();
    return hero ? hero->coreProp->GetIntProp("level", true) : defaultLevel;
}

std::string SceneHelper::GetHeroName() {
    HeroData* hero = GetHeroData();
    return hero ? hero->coreData->nickName : "";
}

EntityData* SceneHelper::GetEntityData(int64_t id) { return Datas() ? Datas()->GetEntityData(id) : nullptr; }
BaseEntity* SceneHelper::GetEntity(int64_t id) {
    return Context::sceneManager ? Context::sceneManager->GetEntity(id) : nullptr;
}
SceneObject* SceneHelper::GetEntityGameObject(int64_t id) {
    BaseEntity* entity = GetEntity(id);
    return entity ? entity->GetGameObject() : nullptr;
}
bool SceneHelper::IsEntityVisible(int64_t id, bool checkHide) {
    return Datas() && Datas()->IsObjectVisible(id, checkHide);
}
void SceneHelper::CalcAroundList(PosData* pos, float radius) {
    if (Datas()) Datas()->CalcAroundList(pos, radius);
}

std::vector<std::string> SceneHelper::GetPersistentScenes() {
    return Context::sceneManager ? Context::sceneManager->GetPersistentSceneList() : std::vector<std::string>();
}

bool SceneHelper::IsPersistentScene(std::string_view sceneName, const std::vector<std::string>* scenes) {
    for (auto& path : scenes ? *scenes : GetPersistentScenes()) {
        std::string name = path.substr(path.rfind('/') + 1);
        if (name.substr(0, name.rfind('.')) == sceneName) return true;
    }
    return false;
}

bool SceneHelper::IsBanInScene(int32_t banType) {
    FlxVector banned = ConfigHelper::GetMapConfig(PlayerInfo::player().mapId)["notAllowOper"].AsVector();
    for (int32_t i = 0; i < banned.length(); ++i)
        if (banned[i].AsInt() == banType) return true;
    return false;
}

bool SceneHelper::IsPreventWorldBossSceneAttack(const FightData* target) {
    HeroData* hero = GetHeroData();
    return target && hero && target->coreData->etype == EntityType::MONSTER && target->config.length() != 0 &&
           target->config["monsterType"].AsInt() == MonsterType::SPECIAL &&
           hero->propertyData()->GetIntProp("fatigue", true) == 1;
}

Vector3 SceneHelper::GetSceneInitFaceDirection() {
    if (!Context::sceneManager) return FORWARD;
    return FromEuler(Context::sceneManager->GetSceneData().mapConfig["faceDirection"].AsVector().ToVector3()) * FORWARD;
}

SceneObject* SceneHelper::GetGO(const std::string& path) {
    return Context::sceneManager ? Context::sceneManager->GetGO(path, 0) : nullptr;
}
void SceneHelper::CacheGO(const std::string& path, SceneObject* go) {
    if (Context::sceneManager) Context::sceneManager->CacheGO(path, go);
    else ResourceHelper::ReleaseGameObject(go);
}
void SceneHelper::OnNewGO(const std::string& path, SceneObject* go) {
    CacheMgr* cache = go && Context::sceneManager ? Context::sceneManager->mCacheMgr.get() : nullptr;
    if (cache) cache->OnNewGO(path, *go);
}

int64_t SceneHelper::PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagId, bool useCache,
                                     bool isLoadWait, const Quaternion& rotation) {
    return Context::sceneManager ? Context::sceneManager->PlaySceneEffect(effectId, position, sceneEffectTagId,
                                                                          useCache, isLoadWait, rotation)
                                 : 0;
}

void SceneHelper::DrawLine(const SpObject& data) {
    auto* entity = GetObjectById<BaseEntity>(data["eid"].AsLong());
    if (entity) entity->SetServerDrawLineData(ProtoHelper::ToVector3Array(data["verts"]));
}

void SceneHelper::DrawBox(const SpObject& data) {
    auto* entity = GetObjectById<BaseEntity>(data["eid"].AsLong());
    if (entity) entity->SetDrawBoxData(ProtoHelper::ToVector3Array(data["verts"]));
}

}
