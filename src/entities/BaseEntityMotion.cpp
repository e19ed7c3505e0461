#include "components/BaseEffect.h"
#include "components/MaterialPreset.h"
#include "components/VxAnimation.h"
#include "components/VxAudio.h"
#include "components/VxEffect.h"
#include "components/VxMaterial.h"
#include "components/VxModel.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/CommonHelper.h"
#include "data/ActionConfig.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "engine/objects/SceneObject.h"
#include "entities/BaseEntity.h"
#include "entities/EntityUtil.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    FlxMap FindByName(const FlxVector& rows, std::string_view name) {
        for (int32_t i = 0; i < rows.length(); ++i) {
            FlxMap row = rows[i].AsMap();
            if (row["name"].AsString() == name) return row;
        }
        return {};
    }

    // The rotation of an effect at `place` that points away from the attacker, in the space of `parent` (null: the
    // world).
    Quaternion AwayFrom(const Vector3& attacker, const Vector3& place, Transform* parent) {
        Vector3 direction = place - attacker, up = UP;
        direction.y = 0;
        if (!parent) return LookRotation(direction, up);
        return LookRotation(parent->InverseTransformVector(direction), parent->InverseTransformVector(up));
    }
}

// What a new effect hangs on and follows, and where it begins.
struct BaseEntity::EffectPlace {
    bool isBound = false;                                  // it moves with what it hangs on
    Transform* parent = nullptr;                           // what it hangs on
    Transform *position = nullptr, *rotation = nullptr;    // whose position and rotation it follows
    Vector3 offset;                                        // relative to `position`
    Quaternion selfRotation;
    // Relative to `parent` if it is bound; otherwise in the world.
    Vector3 start;
    Quaternion startRotation;
};

void BaseEntity::PlayMotion(std::string motionName, bool isFix, std::string extraMotionPath) {
    if (motionName.empty() || !mAnimation) return;
    if (!mMotionReady) return mAnimation->SetWaitAndReplaceAnim(motionName, GetFixMotion(motionName));
    std::string motion = isFix && extraMotionPath.empty() ? GetFixMotion(motionName) : "";
    if (motion.empty()) motion = motionName;

    mMotionConfig = GetActionFrameCfg(motionName);
    int32_t rideId = mEntityData ? mEntityData->outlook->rideModelId() : 0;
    EntityUtil::AddActionKey(mActionModel, mMotionConfig, *mAnimation, rideId);
    int32_t loopCount = mMotionConfig.length() != 0 ? mMotionConfig["loops"].AsInt() : 1;
    bool isCrossFade = EntityUtil::GetState(motion) != 0 && EntityUtil::IsCrossFade(GetCurState());
    if (extraMotionPath.empty()) mAnimation->PlayMotion(motion, isCrossFade, loopCount);
    else mAnimation->PlayExtraMotion(std::move(extraMotionPath), motion, isCrossFade, loopCount);
    SetParamValue(StateParam::PARAM_MOTION_DONE, false);    // breaking off the last motion has set it to true
}

void BaseEntity::PlayRunMotion(float quickSpeed) {
    if (!mEntityData || !mAnimation || mStateMotion.size() < 2 || !mEntityData->GetMotion(GetCurState()).empty())
        return;
    bool isQuick = mEntityData->propertyData()->GetFloatProp("speed", true) >= quickSpeed;
    const std::string& motion = mStateMotion[isQuick];
    const std::string& playing = mAnimation->motionName();
    if (playing != motion && playing != GetFixMotion(motion)) PlayMotion(motion, true, "");
}

std::string BaseEntity::GetFixMotion(const std::string& motionName) {
    if (!mAnimation || mAnimation->IsHaveMotion(motionName)) return motionName;
    return ConfigHelper::GetFlxConfig("motion_compatible", motionName)["replaceMotion"].AsString();
}

FlxMap BaseEntity::GetActionFrameCfg(std::string_view motionName) const {
    FlxMap row = FindByName(mActionListConfig, motionName);
    return row.length() != 0 ? row : GetExtraActionFrameCfg(motionName);
}
FlxMap BaseEntity::GetExtraActionFrameCfg(std::string_view motionName) const {
    return FindByName(mExtraActionListConfig, motionName);
}

void BaseEntity::AddKeyFrame(KeyFrameType type, float time) {
    if (mAnimation) mAnimation->AddKeyFrame(type, time, -1);
}

bool BaseEntity::OnMotionPlayOver(std::string) {
    SetParamValue(StateParam::PARAM_MOTION_DONE, true);
    return true;
}
bool BaseEntity::OnMotionBreak(std::string) {
    SetParamValue(StateParam::PARAM_MOTION_DONE, true);
    return true;
}

void BaseEntity::OnStateChange(int64_t curState) {
    std::shared_ptr<EntityData> data = mEntityData;
    if (!data) return;
    PropData& prop = *data->coreProp;
    if (curState == EntityState::Throne) {
        if (prop.GetBoolProp("hadeState")) return;
        if (prop.GetLongProp("driverId") != 0 || prop.GetIntProp("driverMagicalId") != 0) {
            prop.SetProp("throneStates", 0);
            return;
        }
        bool isRiding = prop.GetIntProp("rideId") >= 1, hasThrone = prop.GetIntProp("throneMagicId") >= 1;
        if (isRiding &&
            ConfigHelper::GetFlxConfig("effect", prop.GetIntProp("rideMagicId"))["isMagicFightMount"].AsBool())
            return;
        if (hasThrone) {
            if (isRiding) prop.SetProp("rideId", 0);
            prop.SetProp("throneStates", 1);
            return;
        }
    } else if (prop.GetIntProp("throneStates") == 1) {
        prop.SetProp("throneStates", 0);
        if (data != mEntityData) return;    // a listener may have removed the entity
    }

    int32_t state = int32_t(curState);
    if (!data->GetMotion(state).empty()) {
        PlayMotion(data->GetMotion(state), false, data->GetMotionPath(state));
    } else {
        mStateMotion = EntityUtil::GetMotion(state);
        if (!mStateMotion.empty()) PlayMotion(mStateMotion[0], true, "");
    }
    data->stateData->set_state(state);
    if (data != mEntityData || data->stateData->state() != EntityState::DisAppear) return;
    data->fadeHandler->set_faded(false);
    if (mMaterial && data == mEntityData) mMaterial->SetMaterialEffect(MaterialPreset::DeathFade, {1.0f});
}

void BaseEntity::OnMotionKey(int64_t type, int32_t index) {
    if (mMotionConfig.length() == 0 || !mEntityData) return;
    std::shared_ptr<EntityData> data = mEntityData;
    FlxMap row = mMotionConfig;
    auto entry = [&](const char* list) { return row[list].AsVector()[index].AsMap(); };
    switch (KeyFrameType(type)) {
        case KeyFrameType::EFFECT:
            if (!CanShowSkillEffect()) return;
            for (int32_t effectId : EffectStruct(entry("actionEffect")).effectIds)
                if (data == mEntityData) PlayEffect(effectId, BindType::Origin, nullptr, false, 0);
            return;
        case KeyFrameType::OFFSET:
            if (FlxMap frame = entry("offset"); frame.length() != 0) {
                OffsetStruct offset(frame);
                OnUpdateMotionOffset(offset.offset, offset.duration);
            }
            return;
        default: return OnScreenKey(KeyFrameType(type), row, index, id());
    }
}

void BaseEntity::OnScreenKey(KeyFrameType type, const FlxMap& row, int32_t index, int64_t owner) {
    EffectData& effect = *mEntityData->effect;
    auto entry = [&](const char* list) { return row[list].AsVector()[index].AsMap(); };
    switch (type) {
        case KeyFrameType::CAMERA_SHAKE:
            if (FlxMap frame = entry("screenVibration"); frame.length() != 0) {
                ShakeStruct shake(frame);
                effect.Trigger({SpecialEffect::ShakeCamera, owner, shake.shakeID, shake.forceShake});
            }
            return;
        case KeyFrameType::WHITE_COVER:
            if (float duration = FlickWhiteStruct(entry("flickWhite")).duration; duration > 0)
                effect.Trigger({SpecialEffect::WhiteScreen, owner, duration});
            return;
        case KeyFrameType::RADIAL_BLUR:
            if (BlurStruct blur(entry("radialBlur")); blur.duration > 0)
                effect.Trigger({SpecialEffect::RadialBlur, owner, blur.duration, blur.dist, blur.strength});
            return;
        default: return;
    }
}

bool BaseEntity::CanShowSkillEffect() {
    if (!mEntityData) return false;
    if (mEntityData->coreProp->GetIntProp("isStory") == 1) return true;
    return mEntityData->isInView && !mEntityData->isInHide() && mEntityData->isShowEffect() &&
           SceneHelper::CanShowEffect();
}

BaseEffect* BaseEntity::PlayEffect(int32_t effectId, BindType bindType, Transform* parent, bool isLoadWait,
                                   int64_t relatedEntityId) {
    if (effectId == 0 || !mEffect || !mModel) return nullptr;
    FlxMap row = ConfigHelper::GetFlxConfig("effect", effectId);
    if (row.length() == 0) return nullptr;
    std::string path = ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", row["modelId"].AsInt()));
    if (path.empty()) return nullptr;

    auto place = FindEffectPlace(row, bindType, parent, relatedEntityId);
    if (!place) return nullptr;

    if (mEntityData) mEffect->set_inHide(mEntityData->isInHide());    // it may have changed since the last Loop
    BaseEffect* effect = mEffect->AddEffect(path, row, true, isLoadWait, SceneHelper::IsHero(id()));
    if (!effect) return nullptr;
    effect->SetBindRole(place->isBound);
    effect->SetInitialParent(place->parent);
    effect->SetPosTranform(place->position);
    effect->SetRotTranform(place->rotation);
    effect->SetOffsetPos(place->offset);
    effect->SetSelfRotation(place->selfRotation);
    if (float size = row["effectSize"].AsFloat(); size > 0) effect->Scale(size);
    if (transform()) {
        int32_t layer = transform()->object().layer();
        effect->SetLayout(layer);
        CommonHelper::SetGOLayer(effect->transform(), layer);
    }
    effect->SetIntialTransform(place->start, place->startRotation);
    return effect;
}

std::optional<BaseEntity::EffectPlace> BaseEntity::FindEffectPlace(const FlxMap& row, BindType bindType,
                                                                   Transform* parent, int64_t hitterId) {
    auto point = EffectLocType(row["effectType"].AsInt());
    auto bindRole = EffectBindRoleType(row["bindRoleType"].AsInt());
    bool isAtTarget = point == EffectLocType::Target, isBound = bindRole != EffectBindRoleType::None;
    Transform* found = isAtTarget ? GetTargetTransform() : mModel->GetBone(point);
    Transform* anchor = found ? found : transform();
    if (!anchor) return {};
    Transform* world = GlobalContext::effectParent ? &GlobalContext::effectParent->transform : nullptr;

    EffectPlace place;
    place.isBound = isBound;
    place.parent = parent;
    place.position = place.rotation = anchor;
    if (bindRole == EffectBindRoleType::PosHorizontalRot) place.rotation = transform();
    else if (bindRole == EffectBindRoleType::Pos) place.rotation = world;
    if (!parent && !isBound) place.parent = place.position = place.rotation = world;
    else if (!parent) place.parent = bindRole == EffectBindRoleType::All || isAtTarget ? anchor : transform();

    place.offset = row[isAtTarget && found ? "targetPos" : "selfPos"].AsVector().ToVector3();
    if (bindType == BindType::Behit && mModelConfig.length() != 0)
        place.offset += mModelConfig["beHitEffectPosition"].AsVector().ToVector3();
    place.selfRotation = FromEuler(row["selfRot"].AsVector().ToVector3());
    Vector3 start = anchor->TransformPoint(place.offset);
    Quaternion rotation = isBound ? Quaternion() : anchor->rotation();
    BaseEntity* hitter = nullptr;
    if (bindType == BindType::Behit && hitterId > 0) hitter = SceneHelper::GetObjectById<BaseEntity>(hitterId);
    if (hitter) {
        if (!hitter->transform() || !transform()) return {};
        rotation = AwayFrom(hitter->transform()->position(), start, isBound ? anchor : nullptr);
    }
    place.start = isBound ? place.offset : start;
    place.startRotation = place.selfRotation * rotation;
    return place;
}

void BaseEntity::OnCreateBehitEffect(int32_t effectId, int64_t hitId, int32_t type) {
    if (!SceneHelper::IsHeroAbout(hitId) && !SceneHelper::IsHero(id())) return;
    if (mEffect) mEffect->CheckBehitEffect();
    if (BaseEffect* effect = PlayEffect(effectId, BindType(type), nullptr, false, hitId))
        effect->SetTagID(VxEffect::BEHIT_TAG);
}

int64_t BaseEntity::OnCreateEffectToEntity(int32_t effectId, int32_t bindType, bool isLoadWait) {
    BaseEffect* effect = PlayEffect(effectId, BindType(bindType), nullptr, isLoadWait, 0);
    return effect ? effect->id() : 0;
}

int64_t BaseEntity::OnCreateEffectFaceToPoint(int32_t effectId, int32_t bindType, const Vector3& point,
                                              bool isLoadWait) {
    BaseEffect* effect = PlayEffect(effectId, BindType(bindType), nullptr, isLoadWait, 0);
    if (!effect) return 0;
    effect->set_isFacePoint(true);
    effect->set_facePoint(point);
    return effect->id();
}

void BaseEntity::OnRemoveEffectToEntity(int64_t effectId) {
    if (mEffect) mEffect->Remove(effectId);
}

void BaseEntity::OnCreattSpecialEffect(ValueList args) {
    if (mEntityData) mEntityData->effect->Trigger(args);
}

void BaseEntity::OnFaded(int64_t) {
    if (mEntityData) mEntityData->fadeHandler->set_faded(true);
}

void BaseEntity::PlayAudio(int32_t soundId) {
    if (soundId == 0 || !mAudio || !SceneHelper::GetAudioOpenState()) return;
    FlxMap row = ConfigHelper::GetFlxConfig("sound", soundId);
    if (row.length() != 0)
        mAudio->PlayAudio(row["soundPath"].AsString(), soundId, row["isLoop"].AsBool(), row["delayTime"].AsFloat(), 1);
}

}
