#include "scene/SceneHelper.h"

#include "data/BaseCoreData.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "platform/PerformManager.h"
#include "scene/DataMgr.h"

namespace Orvane {

namespace {
    using Context = GlobalContext;
    DataMgr* Datas() { return Context::sceneManager ? Context::sceneManager->mDataMgr.get() : nullptr; }
}

bool SceneHelper::IsOldAysnMode() { return Context::sceneManager && Context::sceneManager->oldAsynMode(); }
bool SceneHelper::CanShowPlayerEffect() { return Context::performManager && Context::performManager->CanShowPlayerEffect(); }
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
void SceneHelper::CalcAroundList(PosData* pos, float radius) { if (Datas()) Datas()->CalcAroundList(pos, radius); }

}
