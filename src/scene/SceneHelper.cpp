#include "scene/SceneHelper.h"

#include "data/BaseCoreData.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "entities/BaseEntity.h"
#include "net/LoginManager.h"
#include "net/ProtoHelper.h"
#include "platform/PerformManager.h"
#include "resources/ConfigHelper.h"
#include "scene/DataMgr.h"

namespace Orvane {

namespace {
    using Context = GlobalContext;
    DataMgr* Datas() { return Context::sceneManager ? Context::sceneManager->mDataMgr.get() : nullptr; }
}

bool SceneHelper::IsOldAysnMode() { return Context::sceneManager && Context::sceneManager->oldAsynMode(); }
bool SceneHelper::CanShowPlayerEffect() {
    return Context::performManager && Context::performManager->CanShowPlayerEffect();
}
bool SceneHelper::CanShowPet() { return Context::performManager && Context::performManager->CanShowPet(); }

HeroData* SceneHelper::GetHeroData() { return Datas() ? Datas()->heroData() : nullptr; }
bool SceneHelper::IsHero(int64_t id) { return Datas() && Datas()->IsHero(id); }

bool SceneHelper::IsHeroPet(int64_t id, EntityData* data) {
    auto* pet = dynamic_cast<PetData*>(data);
    if (!pet) pet = dynamic_cast<PetData*>(GetEntityData(id));
    return pet && IsHero(pet->belongID());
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
void SceneHelper::CalcAroundList(PosData* pos, float radius) {
    if (Datas()) Datas()->CalcAroundList(pos, radius);
}

std::vector<std::string> SceneHelper::GetPersistentScenes() {
    return Context::sceneManager ? Context::sceneManager->GetPersistentSceneList() : std::vector<std::string>();
}

bool SceneHelper::IsPersistentScene(std::string_view sceneName) {
    for (auto& path : GetPersistentScenes()) {
        std::string name = path.substr(path.rfind('/') + 1);
        if (name.substr(0, name.rfind('.')) == sceneName) return true;
    }
    return false;
}

bool SceneHelper::IsBanInScene(int32_t banType) {
    if (!Context::loginManager) return false;
    int32_t mapId = Context::loginManager->playerInfo()->mapId;
    FlxMap map = ConfigHelper::GetFlxConfig("world", mapId);
    if (map.length() == 0) map = ConfigHelper::GetFlxConfig("level", mapId);
    FlxVector banned = map["notAllowOper"].AsVector();
    for (int32_t i = 0; i < banned.length(); ++i)
        if (banned[i].AsInt() == banType) return true;
    return false;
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
