#include "entities/SpawnEntity.h"

#include "components/VxBehit.h"
#include "context/SceneHelper.h"
#include "core/RandomHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityTables.h"
#include "data/FightKinds.h"
#include "data/PropData.h"
#include "entities/EntityUtil.h"
#include "entities/MonsterSM.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

using S = EntityState;

namespace {
    constexpr float DEATH_FLY_WAY = 3, DEATH_FLY_TIME = 0.3f;    // seconds
}

float SpawnEntity::QUICK_SPEED_CHECK() { return ParamConfigHelper::GetFloat("monsterQuickRunSpeed"); }

void SpawnEntity::InitComponent() {
    FightEntity::InitComponent();
    mState = AddCom(Make<MonsterSM>());
    Color flash;
    ParseColor(ParamConfigHelper::GetString("behitColorMonster"), flash);
    mBehit->SetBehitColor(flash);
}

void SpawnEntity::GenEntityConfig() {
    mSpawnData = static_cast<SpawnData*>(mFightData);
    mMonsterConfig = mConfigData.config = ConfigHelper::GetFlxConfig("monster", mSpawnData->coreData->configID);
    int32_t camp = mMonsterConfig["monsterCamp"].AsInt();
    mSpawnData->set_camp(camp == -1 || camp == 0 ? Camp::Monster : Camp(camp));
}

void SpawnEntity::Init() {
    FightEntity::Init();
    if (!mSpawnData) return;
    mSpawnData->UpdatePropData();
    if (!mSpawnData) return;
    SetParamValue(StateParam::PARAM_HP, mSpawnData->coreProp->GetLongProp("hp"));
    SetCurState(mMonsterConfig["isUseAppearMotion"].AsBool() ? mSpawnData->initState() : int32_t(S::Stand));
}

void SpawnEntity::Uninit() {
    FightEntity::Uninit();
    mSpawnData = nullptr;
    mMonsterConfig = {};
}

bool SpawnEntity::LoadError(std::string path) {
    int32_t type = mMonsterConfig["monsterType"].AsInt();
    if (type != MonsterType::BOSS && type != MonsterType::SPECIAL) return FightEntity::LoadError(std::move(path));
    if (mModelConfig.length() == 0 || ConfigHelper::GetModelPath(mModelConfig) != path) return false;
    ChangeModel(EntityTables::GetDefaultBossID(), false);
    return true;
}

void SpawnEntity::OnFly(VxData* node) {
    if (!mMonsterConfig["isEndure"].AsBool()) FightEntity::OnFly(node);
}

void SpawnEntity::OnBehitStateHandler(BeHitBoxData* data) {
    int32_t state = EntityUtil::GetState(data->targetMotion());
    bool isHard = state == S::Float || state == S::Fly || state == S::Stun || state == S::Frozen;
    if (isHard && mMonsterConfig["isEndure"].AsBool()) return;
    if (IsStateOn(S::Float) && (state == S::Rigidity || state == S::Float)) return OnStateChange(S::Float);
    FightEntity::OnBehitStateHandler(data);
}

void SpawnEntity::OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) {
    int32_t fixed = mMonsterConfig["fixDamage"].AsInt();
    FightEntity::OnGotDamage(hitId, fixed >= 1 ? fixed : hurt, hitBoxData);
    if (!mSpawnData) return;
    OnDeathFlyCheck();
    if (!std::exchange(mSpawnData->isNeedDeathFly, false)) return;
    EntityData* hitter = SceneHelper::GetEntityData(mSpawnData->coreData->behitBox->hitId);
    Vector3 way = hitter ? Normalized(hitter->coreData->position() - position()) : forward();
    mSpawnData->flyHandler->pos = position() - way * DEATH_FLY_WAY;
    mSpawnData->flyHandler->duration = DEATH_FLY_TIME;
    mSpawnData->flyHandler->DirtyData();
}

void SpawnEntity::OnDeathFlyCheck() {
    float rate = mMonsterConfig["dieFlyRate"].AsFloat();
    bool isDead = mSpawnData->isDead || mSpawnData->propertyData()->GetLongProp("hp") < 1;
    if (!isDead || !(rate > 0) || std::exchange(mSpawnData->isDeathFlyCheck, true)) return;
    if (IsStateOn(S::Float) || IsStateOn(S::Fly) || IsStateOn(S::FloorDown)) return;
    mSpawnData->isNeedDeathFly = rate >= 1 || rate >= RandomHelper::RandomFloat(1, 0);
}

}
