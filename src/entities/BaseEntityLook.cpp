#include <algorithm>

#include "base/Text.h"
#include "components/BaseEffect.h"
#include "components/MaterialPreset.h"
#include "components/VxAnimation.h"
#include "components/VxEffect.h"
#include "components/VxMaterial.h"
#include "components/VxModel.h"
#include "components/VxMountAnimation.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/DataBehaviour.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "data/EntityTables.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "engine/motion/Animation.h"
#include "entities/BaseEntity.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    void SetScale(VxModel& model, const FlxMap& row) {    // a row without a size leaves the model as it was made
        if (float scale = row["modelScale"].AsFloat(); scale > 0) model.SetScale(scale);
    }
}

void BaseEntity::UpdateVisible(bool visible, bool isForce) {
    if (!mMotionReady || !mEntityData) return;
    bool isStory = mEntityData->coreProp->GetIntProp("isStory") == 1;
    SetActive(visible && SceneHelper::IsEntityVisible(id(), !isStory), isForce);
}

void BaseEntity::SetActive(bool value, bool isForce) {
    if (value == mIsActive && !isForce) return;
    // SetVisible fails before the model is loaded; the next call tries again.
    if (mModel && mModel->SetVisible(value)) mIsActive = value;
    if (mEntityData) {
        std::vector<int64_t> followers = mEntityData->createHandler->GetFollowList();
        for (int64_t follower : followers)
            if (auto* entity = SceneHelper::GetObjectById<BaseEntity>(follower)) entity->UpdateVisible(value, false);
    }
    GlobalContext::eventDispatcher->Execute(VxEventType::OnUpdateEntityActive, id(), value);
}

void BaseEntity::OnInHideChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (!prop || !mEntityData) return;
    if (prop->GetBoolValue()) return UpdateVisible(false, false);
    bool isStory = mEntityData->coreProp->GetIntProp("isStory") == 1;
    if (SceneHelper::IsEntityVisible(id(), !isStory)) return UpdateVisible(true, false);
    mEntityData->set_isInHide(true);
    UpdateVisible(false, false);
}

// A listener may remove the entity or give it another model: then the rest is left out.
void BaseEntity::OnGameObjectChanged(ValueList args) {
    SceneObject* object = args.empty() ? nullptr : args[0].As<SceneObject>();
    std::shared_ptr<EntityData> data = mEntityData;
    auto isCurrent = [&] { return data == mEntityData && (!object || object == GetGameObject()); };
    for (size_t i = 0; object && i < mComList.size() && isCurrent(); ++i)
        if (mComList[i].get() != mMountAnimation) mComList[i]->UpdateComponent(object);
    if (!isCurrent()) return;
    if (mModel) SetScale(*mModel, mModelConfig);
    if (SceneObject* shown = GetGameObject()) shown->GetOrAddComponent<DataBehaviour>()->id = id();
    if (!mAnimation) OnMotionLoadCompelte(0);
    UpdateVisible(true, true);
    if (data == mEntityData && data->IsHideState())    // a new model doesn't show it yet
        data->effect->Trigger({SpecialEffect::Fade, id(), id(), true});
    if (data == mEntityData) OnEquipEffectChange();
}

void BaseEntity::OnModelRelease(int64_t) {
    for (auto& com : mComList)
        if (com.get() != mModel && com.get() != mMountAnimation) com->ReleaseObject();
    ClearEquipEffect();                  // the effects are shown again on the next model
    mIsActive = mMotionReady = false;    // the next model is hidden until its motions are loaded
}

void BaseEntity::OnMotionLoadCompelte(int64_t) {
    mMotionReady = true;
    UpdateVisible(true, false);
}

void BaseEntity::OnRenderChanged(int64_t) {
    SceneObject* object = GetGameObject();
    if (mAnimation && object && !object->GetComponent<Animation>()) mAnimation->OnUpdateOtherComponent(object, true);
    if (!mEntityData) return;
    mEntityData->modelData->modelId = mEntityData->outlook->curModel();
    mEntityData->modelData->DirtyData();
}

void BaseEntity::OnMaterialsRead(int64_t) {
    if (mIsTranslucent) SetMaterialEffect(SpecialEffect::Fade, {true});
}

void BaseEntity::OnChangeOutLook(VxData* node) {
    if (auto* outlook = dynamic_cast<OutLookData*>(node)) UpdateOutLook(outlook);
}

void BaseEntity::UpdateOutLook(OutLookData* outlook) {
    int32_t modelId = outlook->curModel();
    if (mModelConfig.length() != 0 && mModelConfig["modelId"].AsInt() == modelId) return;
    std::shared_ptr<EntityData> data = mEntityData;
    ChangeModel(modelId, true);
    if (!data || data != mEntityData) return;
    data->modelData->modelId = modelId;
    data->modelData->DirtyData();
    if (data == mEntityData) OnCreateFollowEntity();
}

void BaseEntity::ChangeModel(int32_t modelId, bool updateAction) {
    if (modelId <= 0) return;
    mModelConfig = ConfigHelper::GetFlxConfig("model", modelId);
    if (mModelConfig.length() == 0)
        return LogHelper::Warning(Format("VxEntity ChangeModel() can't find {0} model in config", modelId));
    if (updateAction) {
        mActionListConfig = ConfigHelper::GetFlxConfigVector("frame_action", modelId);
        mActionModel = modelId;
    }
    mMotionReady = false;
    FlxMap row = mModelConfig;
    std::shared_ptr<EntityData> data = mEntityData;
    SetActive(false, false);
    if (data != mEntityData) return;    // a listener has removed the entity
    if (mAnimation) mAnimation->ChangeModel(modelId);
    UpdateMotionData(ConfigHelper::GetModelMotionPath(row));
    if (!mModel) return;
    mModel->ChangeModelByPath(ConfigHelper::GetModelPath(row), row["isNeedGenerateMesh"].AsInt() == 1);
    SetScale(*mModel, row);
}

void BaseEntity::UpdateMotionData(std::string path) {
    if (mAnimation) mAnimation->UpdateMotionData(std::move(path), true);
}

bool BaseEntity::LoadError(std::string path) {
    if (mModelConfig.length() == 0 || ConfigHelper::GetModelPath(mModelConfig) != path) return false;
    ChangeModel(EntityTables::GetDefaultModelID(mType), false);
    return true;
}

void BaseEntity::LoadComplete(std::string path) { mListener->Post(ComEvent::LOAD_COMPLETE, path); }

void BaseEntity::ShutDownShadow(bool isClose) {
    if (mModel) mModel->ShutDownShadow(isClose);
}

void BaseEntity::UpdateShadow() {
    bool isStory = mEntityData && mEntityData->storyData && mEntityData->storyData->GetIntValue() == 1;
    if (mModel) mModel->SetShadow(isStory ? ShadowType::None : ShadowType::Image);
}

void BaseEntity::OnCreateFollowEntity() {
    std::shared_ptr<EntityData> data = mEntityData;
    if (!data) return;
    OnDelFollowEntity();
    std::vector<int32_t> wanted = data->outlook->flowList;
    for (int32_t follower : wanted) {
        auto core = Make<FollowCoreData>();
        core->etype = EntityType::FOLLOW;
        core->configID = follower;
        core->belongID = id();
        core->set_position(data->coreData->position());
        data->createHandler->AddCreateData(core);
        if (data != mEntityData) return;
    }
}

void BaseEntity::OnDelFollowEntity() {
    if (!mEntityData) return;
    std::vector<int64_t> followers = std::exchange(mEntityData->createHandler->GetFollowList(), {});
    if (!followers.empty()) mEntityData->delHandler->AddDelData(followers);
}

void BaseEntity::OnEquipEffectChange() {
    if (!transform() || !mEntityData || !mEffect) return;
    mBodyEffectRecord = mEntityData->outlook->effectList;
    for (size_t i = mBodyEffect.size(); i-- > 0;) {
        auto still = std::ranges::find(mBodyEffectRecord, mBodyEffect[i]);
        if (still != mBodyEffectRecord.end()) {
            mBodyEffectRecord.erase(still);
        } else {
            int32_t gone = mBodyEffect[i];
            mBodyEffect.erase(mBodyEffect.begin() + int64_t(i));
            // Two things that he wears may have the same effect, which is shown once.
            if (!std::ranges::count(mBodyEffect, gone)) mEffect->RemoveByTagID(gone);
        }
    }
    followMoveEffectId = 0;
    for (int32_t effectId : std::exchange(mBodyEffectRecord, {})) {
        FlxMap row = ConfigHelper::GetFlxConfig("effect", effectId);
        if (row.length() == 0) continue;
        if (row["isFollowFloor"].AsBool() && (SceneHelper::IsHero(id()) || row["isShowByAoi"].AsBool())) {
            followMoveEffectId = effectId;
            int32_t interval = row["followInterval"].AsInt();
            mFollowMaxInterval = interval != 0 ? interval : 10;
        } else if (BaseEffect* shown = PlayEffect(effectId, BindType::Origin, nullptr, true, 0)) {
            shown->SetTagID(effectId);
            mBodyEffect.push_back(effectId);
        }
    }
}

void BaseEntity::ClearEquipEffect() {
    for (size_t i = mBodyEffect.size(); i-- > 0;)
        if (mEffect) mEffect->RemoveByTagID(mBodyEffect[i]);
    mBodyEffect.clear();
}

void BaseEntity::OnEffectChange(VxData* node) {
    auto* effect = dynamic_cast<EffectData*>(node);
    if (!effect || !mEntityData) return;
    auto show = [&](bool isShown, bool isTranslucent) {
        std::shared_ptr<EntityData> data = mEntityData;
        UpdateVisible(isShown, false);
        if (data != mEntityData) return;
        mIsTranslucent = isTranslucent;
        if (isTranslucent) SetMaterialEffect(SpecialEffect::Fade, {true});
        else SetMaterialEffect(SpecialEffect::None, {});
    };
    if (effect->type == SpecialEffect::Fade) {
        bool isStealthed = effect->dataParams.size() > 1 && effect->dataParams[1].ToBool();
        if (!mEntityData->coreProp->GetBoolProp("visibleFlag")) return show(false, false);
        if (!isStealthed) return show(true, false);
        bool isFriend = SceneHelper::IsHero(id()) || SceneHelper::IsHeroPet(id(), mEntityData.get()) ||
                        SceneHelper::IsHeroTeamMember(id());
        show(isFriend, isFriend);
    } else if (effect->type == SpecialEffect::BehitColor && !mEntityData->IsHideState()) {
        SetMaterialEffect(SpecialEffect::BehitColor, effect->dataParams);
    }
}

void BaseEntity::SetMaterialEffect(SpecialEffect effectType, const ValueList& args) {
    switch (effectType) {
        case SpecialEffect::None: return SetMaterialEffect(MaterialPreset::Default, args);
        case SpecialEffect::BehitColor: return SetMaterialEffect(MaterialPreset::HitFlash, args);
        case SpecialEffect::Fade: return SetMaterialEffect(MaterialPreset::Transparent, args);
        case SpecialEffect::UIPlayer: return SetMaterialEffect(MaterialPreset::UILight, args);
        default: return;
    }
}

void BaseEntity::SetMaterialEffect(int32_t effectType, const ValueList& args) {
    if (mMaterial) mMaterial->SetMaterialEffect(effectType, args);
}

}
