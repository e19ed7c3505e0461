#include "entities/LootEntity.h"

#include "base/Text.h"
#include "components/MaterialPreset.h"
#include "components/VxAnimation.h"
#include "components/VxAudio.h"
#include "components/VxEffect.h"
#include "components/VxMaterial.h"
#include "components/VxModel.h"
#include "components/VxName.h"
#include "components/VxTrack.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/RandomHelper.h"
#include "core/TweenUtil.h"
#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "engine/objects/Transform.h"
#include "engine/system/Time.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    constexpr float POP_OUT_TIME = 1, FADE_TIME = 0.5f;    // seconds
    constexpr float FLY_SCALE = 0.6f;

    LootCoreData& CoreOf(const EntityData& data) { return static_cast<LootCoreData&>(*data.coreData); }
    LootStateHandler& StateOf(const EntityData& data) { return *static_cast<const LootData&>(data).mLootStateHandler; }
}

void LootEntity::GenEntityConfig() {
    mConfigData.config = ConfigHelper::GetFlxConfig("loot_type", mEntityData->coreData->configID);
}

void LootEntity::InitComponent() {
    mName = AddCom(Make<VxName>());
    mMaterial = AddCom(Make<VxMaterial>());
    mModel = AddCom(Make<VxModel>());
    mListener = AddCom(Make<VxListener>());
    mAudio = AddCom(Make<VxAudio>());
    mAnimation = AddCom(Make<VxAnimation>());
    mTrack = AddCom(Make<VxTrack>());
    mEffect = AddCom(Make<VxEffect>());
}

void LootEntity::Init() {
    BaseEntity::Init();
    mModel->UpdateLayer(GlobalConstant::ENTITY_LAYER_VALUE);
    mListener->AddEvent(ComEvent::MODEL_RELEASE_EVENT, Bind<&LootEntity::OnModelReturns>(this));
}

void LootEntity::Uninit() {
    BaseEntity::Uninit();
    mStartTick = mQualityEffectTriggered = false;
    mPauseTrace = isShowName = true;
    mTimeProgress = 0;
    mQualityEffectId = 0;
}

void LootEntity::OnModelReturns(int64_t) { SetChildModelActive(true); }

void LootEntity::Loop() {
    BaseEntity::Loop();
    TriggerTick();
    TraceTarget();
}

void LootEntity::OnGameObjectChanged(ValueList args) {
    ItemEntity::OnGameObjectChanged(std::move(args));
    if (!mEntityData) return;
    OnTweenPos(CoreOf(*mEntityData).targetPos, POP_OUT_TIME, EaseType::OutQuad, RandomHelper::RandomFloat(5, 4));
    mStartTick = true;
}

void LootEntity::TriggerTick() {
    if (!mStartTick || !mEntityData) return;
    FlxMap row = mConfigData.config;
    mTimeProgress += Time::delta();
    if (mTimeProgress > POP_OUT_TIME && !mQualityEffectTriggered) {
        mQualityEffectTriggered = true;
        if (int32_t effect = row["effectModelid"].AsInt(); effect >= 1)
            mQualityEffectId = OnCreateEffectToEntity(effect, int32_t(BindType::Origin), false);
    }
    if (mTimeProgress < row["duration"].AsFloat()) return;
    mStartTick = isShowName = false;
    if (!row["isFlyModel"].AsBool()) {
        mMaterial->SetMaterialEffect(MaterialPreset::DeathFade, {FADE_TIME});    // calls OnFaded at its end
        return mEntityData->fadeHandler->set_faded(false);
    }
    if (mQualityEffectId != 0) OnRemoveEffectToEntity(std::exchange(mQualityEffectId, 0));
    float scale = mModelConfig["modelScale"].AsFloat();
    mModel->SetScale(FLY_SCALE * (scale > 0 ? scale : 1));
    CreatePath();
}

void LootEntity::OnFaded(int64_t) {
    int32_t effect = mConfigData.config["effectId"].AsInt();
    SetChildModelActive(false);
    mModel->CloseShadow(true);
    CreatePath();
    if (mEntityData) OnCreateEffectToEntity(effect, int32_t(BindType::Origin), false);
}

void LootEntity::CreatePath() {
    std::shared_ptr<EntityData> data = mEntityData;
    if (!data) return;
    std::string path = CoreOf(*data).param;
    if (path.empty()) return LogHelper::Warning("LootEntity:no path param");
    mPauseTrace = false;
    mTrack->SetTargetPos(position());    // stays where it is until TraceTarget finds who picked it up
    TraceTarget();
    try {
        GoTrack(path, Bind<&LootEntity::OnTraceFinish>(this));
    } catch (const std::exception&) {
        LogHelper::Info(Format("error param: {0}", path));
        return StateOf(*data).set_State(LootState::Overdue);
    }
    // An unknown type of path: the loot counts as arrived.
    if (data == mEntityData && !mTrack->IsOnPath()) OnTraceFinish({});
}

void LootEntity::TraceTarget() {
    if (mPauseTrace || !mEntityData) return;
    int64_t picker = CoreOf(*mEntityData).traceEid;
    EntityData* target = picker != 0 ? SceneHelper::GetEntityData(picker) : nullptr;
    if (target) mTrack->SetTargetPos(target->coreData->position());
}

void LootEntity::OnTraceFinish(ValueList) {
    if (mEntityData && StateOf(*mEntityData).State() != LootState::Overdue)
        StateOf(*mEntityData).set_State(LootState::Overdue);
}

}
