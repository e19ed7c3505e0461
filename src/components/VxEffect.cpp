/*
 * Keeps the list of an entity's effects and drives them once a frame. To stop an effect doesn't
 * take it off the list: Loop collects the ended ones in mDestoryList, and RemoveDestoryed then
 * takes them out, uninitialises them and parks all but part effects in a pool that the entities
 * share. RemoveAll and OnReleaseObject do the same without waiting for the Loop. Motion and
 * visibility events from the bus pick their effects by tag, by row or take the whole list.
 */
#include "components/VxEffect.h"

#include <algorithm>

#include "components/BaseEffect.h"
#include "components/VxListener.h"
#include "core/CommonHelper.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
    // Ended effects of all entities, kept to be used again.
    std::vector<std::shared_ptr<BaseEffect>>& spares = *new std::vector<std::shared_ptr<BaseEffect>>;

    // Part effects are made new each time, and RemoveDestoryed doesn't park them, so the pool
    // holds only ordinary ones. The last one parked is the first one taken.
    std::shared_ptr<BaseEffect> TakeSpare(bool isPartEffect) {
        if (isPartEffect || spares.empty()) return Make<BaseEffect>(isPartEffect);
        auto effect = std::move(spares.back());
        spares.pop_back();
        return effect;
    }

    // The first flag that is set wins: a row with both isMotionBreakRemove and isMovePlay gets
    // MOTION_BREAK_REMOVE, so MoveStateChange doesn't touch its effect.
    EffectType TagOf(const FlxMap& config) {
        if (config["isMotionBreakRemove"].AsBool()) return EffectType::MOTION_BREAK_REMOVE;
        if (config["isMotionEndBreak"].AsBool()) return EffectType::MOTION_END_REMOVE;
        return config["isMovePlay"].AsBool() ? EffectType::MOVE_PLAY : EffectType::DEFAULT;
    }
}

// `call` may add and remove effects.
template <class F> void VxEffect::ForEach(F&& call) {
    // Goes by index and holds a pointer of its own, because `call` may make the vector grow, which
    // would invalidate iterators, or drop the effect it is working on. Effects added at the end
    // meanwhile are visited too.
    for (size_t i = 0; i < mEffectList.size(); ++i) {
        auto effect = mEffectList[i];
        call(*effect);
    }
}

template <class F> void VxEffect::StopIf(F&& isMeant) {
    ForEach([&](BaseEffect& effect) {
        if (isMeant(effect)) effect.Stop();
    });
}

void VxEffect::Init() {
    mIsOver = false;
    AddEvent(ComEvent::MOTION_PLAY_END_EVENT, Bind<&VxEffect::OnMotionPlayOver>(this));
    AddEvent(ComEvent::MODEL_VISIBLE_EVENT, Bind<&VxEffect::OnVisible>(this));
    AddEvent(ComEvent::MOTION_BREAK_EVENT, Bind<&VxEffect::OnMotionBreak>(this));
    AddEvent(ComEvent::MOTION_EFFECT_MOTION, Bind<&VxEffect::OnPlayEffectMotion>(this));
}

void VxEffect::UnInit() {
    mIsOver = true;    // components that end later post events, whose listeners may play effects
    // Must precede set_inHide, which may call OnVisible: with the list already empty, no effect of
    // the old entity is shown again for a moment.
    RemoveAll();
    set_inHide(false);    // the next entity plays its first effects before it sets inHide
    RemoveEvent(ComEvent::MOTION_PLAY_END_EVENT, Bind<&VxEffect::OnMotionPlayOver>(this));
    RemoveEvent(ComEvent::MODEL_VISIBLE_EVENT, Bind<&VxEffect::OnVisible>(this));
    RemoveEvent(ComEvent::MOTION_BREAK_EVENT, Bind<&VxEffect::OnMotionBreak>(this));
    RemoveEvent(ComEvent::MOTION_EFFECT_MOTION, Bind<&VxEffect::OnPlayEffectMotion>(this));
}

void VxEffect::Loop() {
    if (mEffectList.empty()) return Rest();
    for (size_t i = 0; i < mEffectList.size(); ++i) {
        auto effect = mEffectList[i];
        // Moves only the local pointer. The entry in mEffectList stays until RemoveDestoryed, so
        // the indices don't shift during this pass.
        if (effect->IsDestory()) mDestoryList.push_back(std::move(effect));
        else effect->Loop();
    }
    RemoveDestoryed();
}

BaseEffect* VxEffect::AddEffect(const std::string& assetPath, const FlxMap& config, bool useCache, bool isLoadWait,
                                bool isHeroEffect) {
    if (mIsOver) return nullptr;
    EffectType tag = TagOf(config);
    BaseEffect* effect = GenEffect(assetPath, config, useCache, tag, isLoadWait, isHeroEffect);
    if (!effect) return nullptr;
    if (mOriginGameObject) CommonHelper::SetGOLayer(effect->transform(), mOriginGameObject->layer());
    effect->Play();
    // Starts paused; MoveStateChange(true) continues it.
    if (tag == EffectType::MOVE_PLAY) effect->Pause();
    return effect;
}

// Everything is set before Init, which may already bring the effect's object. Null if the object can't be loaded and a
// listener has removed the effect.
BaseEffect* VxEffect::GenEffect(const std::string& assetPath, const FlxMap& config, bool useCache, EffectType tag,
                                bool isLoadWait, bool isHeroEffect) {
    int32_t effectId = config["effectId"].AsInt();
    Ref<BaseEffect> effect = useCache ? CreateEffectByPath(effectId, tag) : nullptr;
    bool isNew = !effect;
    if (isNew) {
        mEffectList.push_back(TakeSpare(config["isPartEffect"].AsBool()));
        // Loop rests on an empty list, so without this the new effect would be neither driven nor
        // removed.
        Wake();
        effect = mEffectList.back().get();
        effect->Begin(assetPath, config["isStickFloor"].AsBool(), tag, GenUniqueId(), id());
    }
    // A reused effect has skipped Begin, and so keeps its id and asset path, but it takes over
    // these settings from the new call.
    effect->set_isLoadWait(isLoadWait);
    effect->set_effectID(effectId);
    effect->set_bindRoleType(EffectBindRoleType(config["bindRoleType"].AsInt()));
    effect->set_isBillboard(config["isBillboard"].AsBool());
    effect->set_isHeroEffect(isHeroEffect);
    effect->SetHide(inHide());
    effect->SetDuration(config["duration"].AsFloat());
    if (isNew) effect->Init();
    return effect.get();
}

BaseEffect* VxEffect::CreateEffectByPath(int32_t effectId, EffectType tag) const {
    for (auto& effect : mEffectList)
        if (effect->effectID() == effectId && effect->GetTag() == tag && !effect->IsLost()) return effect.get();
    return nullptr;
}

void VxEffect::RemoveDestoryed() {
    for (size_t i = 0; i < mDestoryList.size(); ++i) {
        auto effect = mDestoryList[i];
        if (!effect->IsDestory()) continue;    // it has been played again meanwhile
        // Uninit runs while the effect is in neither mEffectList nor the pool, so no search finds
        // it and TakeSpare can't hand it out meanwhile.
        std::erase(mEffectList, effect);
        effect->Uninit();
        if (!effect->IsPartEffect()) spares.push_back(std::move(effect));
    }
    mDestoryList.clear();
}

void VxEffect::RemoveAll() {
    ForEach([](BaseEffect& effect) { effect.Stop(); });
    // A copy, so that RemoveDestoryed can erase from mEffectList while it walks through the other
    // list.
    mDestoryList = mEffectList;
    RemoveDestoryed();
}

bool VxEffect::CheckBehitEffect() {
    for (auto& effect : mEffectList) {
        if (!effect->IsPlaying() || effect->GetTagID() != BEHIT_TAG) continue;
        effect->Stop();
        return true;
    }
    return false;
}

void VxEffect::Remove(int64_t id) {
    for (auto& effect : mEffectList)
        if (effect->id() == id) return effect->Stop();
}

void VxEffect::RemoveById(int64_t id) {
    StopIf([=](auto& effect) { return effect.id() == id; });
}
void VxEffect::Remove(EffectType tag) {
    StopIf([=](auto& effect) { return effect.GetTag() == tag; });
}
void VxEffect::RemoveByTagID(int32_t tagID) {
    StopIf([=](auto& effect) { return effect.GetTagID() == tagID; });
}
void VxEffect::RemoveSceneEffect(int32_t effectConfigId, int32_t sceneEffectTagId) {
    StopIf([=](auto& effect) {
        return effect.effectID() == effectConfigId && effect.sceneEffectTagID() == sceneEffectTagId;
    });
}

void VxEffect::AdjustPosRot() {
    ForEach([](BaseEffect& effect) { effect.AdjustPosRot(); });
}

void VxEffect::MoveStateChange(bool isMove) { Pause(!isMove, EffectType::MOVE_PLAY); }

void VxEffect::Pause(bool isPause, EffectType tag) {
    ForEach([=](BaseEffect& effect) {
        if (tag == EffectType::NULL_TYPE || effect.GetTag() == tag) isPause ? effect.Pause() : effect.Continue();
    });
}

// Both MODEL_VISIBLE_EVENT and set_inHide lead here: set_inHide(true) passes !true, which is 0,
// and hides the effects as the event does. Showing activates only those that are playing, so an
// effect that has stopped but is still in the list doesn't reappear.
void VxEffect::OnVisible(int64_t value) {
    mIsVisible = value == 1;
    ForEach([this](BaseEffect& effect) {
        effect.SetHide(!mIsVisible);
        effect.SetActive(mIsVisible && effect.IsPlaying());
    });
}

// At once, not in the next Loop: the model object may be used by another entity before that.
void VxEffect::OnReleaseObject() {
    for (size_t i = 0; i < mEffectList.size(); ++i) {
        auto effect = mEffectList[i];
        // ReleaseObject clears mTransform only after this call. Effects that don't hang on the
        // model keep running when it changes.
        if (!effect->HangsOn(*mTransform)) continue;
        effect->Stop();
        mDestoryList.push_back(std::move(effect));
    }
    RemoveDestoryed();
}

// The name is ignored, here and in OnMotionPlayOver: whichever motion it is, the effects with the
// tag are stopped.
bool VxEffect::OnMotionBreak(std::string) {
    Remove(EffectType::MOTION_BREAK_REMOVE);
    return true;
}

bool VxEffect::OnMotionPlayOver(std::string) {
    Remove(EffectType::MOTION_END_REMOVE);
    return true;
}

// `effectId` is the row, not the id from GenUniqueId. If the same row is shown several times, each
// of these effects plays the motion.
void VxEffect::OnPlayEffectMotion(int64_t effectId, std::string motionName) {
    ForEach([&](BaseEffect& effect) {
        if (effect.effectID() == effectId) effect.PlayMotion(motionName);
    });
}

}
