#include "data/BuffInfo.h"

#include <algorithm>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/BuffData.h"
#include "data/FightData.h"
#include "engine/system/Time.h"
#include "resources/ConfigHelper.h"
#include "resources/FlxFields.h"

namespace Orvane {

BuffInfo::BuffInfo(FightData* owner, int32_t buffId, const FlxMap& row, int32_t layer, int64_t creator)
    : creator(creator), buffId(buffId), layer(layer), mSelfData(owner), lastTime(Time::now()) {
    ReadRow(row, config);
    duration = config.duration;
}

void BuffInfo::Loop(bool isCos) {
    if (removeState) return;
    passTime += Time::now() - lastTime;
    lastTime = Time::now();
    auto effects = mEffects;
    if (!isActive && passTime > config.waitTime) StartEffect();
    for (size_t i = 0; effects && isActive && isCos == isCosPlay && i < effects->size() && mEffects == effects; ++i)
        (*effects)[i]->Loop();
    if (mEffects != effects || !isActive || passTime < duration + config.waitTime) return;
    removeState = true;
    if (mode == EntityMode::SINGLE) DestoryEffect();
}

bool BuffInfo::CreateEffect(double passTime) {
    DestoryEffect();
    // A listener of the end event has started this buff again, or removed it.
    if (mEffects || Known().get() != this) return true;
    FlxVector rows = ConfigHelper::GetFlxConfigVector("buff_effect", config.buffEffectId);
    if (rows.length() == 0) {
        LogHelper::Error(
            Format("buff: can't find config in buff_effect.txt !! buffEffectId = {0} ", config.buffEffectId));
        return false;
    }
    auto effects = std::make_shared<EffectList>();
    for (int32_t i = 0; i < rows.length(); ++i) {
        FlxMap row = rows[i].AsMap();
        auto effect = row["layer"].AsInt() == layer ? BuffEffect::CreateEffect(mSelfData.get(), row) : nullptr;
        if (!effect) continue;
        effect->belongID = creator;
        effects->push_back(std::move(effect));
    }
    mEffects = effects;
    isActive = removeState = false;
    this->passTime = passTime;
    Tell(BuffEvent::ADD, config.beginEffectId);
    if (config.waitTime == 0 && mEffects == effects) StartEffect();
    return true;
}

void BuffInfo::DestoryEffect() {
    auto effects = std::exchange(mEffects, nullptr);
    if (!effects) return;
    isActive = false;
    for (auto& effect : *effects) effect->Uninit();
    // A listener may have given the buff again. The event below hides the effect of both, so the new one's is shown
    // again after it.
    auto again = Known();
    bool isShown = again && again->mEffects;
    Tell(BuffEvent::DEL, config.removeEffectId);
    if (isShown && Known() == again) again->Tell(BuffEvent::ADD, config.beginEffectId);
    // The view shows an effect once, also for several buffs, and hides it with the buff that it was last shown for.
    if (mSelfData && config.keepEffectId > 0) mSelfData->buffData->ShowLastingEffects(config.keepEffectId);
}

void BuffInfo::StartEffect() {
    isActive = true;
    auto effects = mEffects;
    for (size_t i = 0; effects && i < effects->size(); ++i) {
        (*effects)[i]->Start();
        if (mEffects != effects) return;
    }
    Tell(BuffEvent::Active, config.keepEffectId);
}

void BuffInfo::Upgrade() {
    if (mode == EntityMode::MULT) return;
    if (config.overlayType == OverlayType::LAYER) layer = std::min(layer + 1, config.maxLayer);
    else duration += duration - float(passTime);
    CreateEffect();
}

void BuffInfo::Update(int32_t layer, float duration, float passTime) {
    this->layer = std::min(layer, config.maxLayer);
    this->duration = duration;
    lastTime = Time::now();
    CreateEffect(passTime);
}

void BuffInfo::DelayExcute() {
    auto effects = mEffects;
    for (size_t i = 0; effects && i < effects->size(); ++i) (*effects)[i]->DelayExcute();
}

bool BuffInfo::IsHaveEffect(int32_t effectType) const {
    return mEffects && std::any_of(mEffects->begin(), mEffects->end(),
                                   [&](auto& effect) { return effect->effectType() == effectType; });
}

bool BuffInfo::IsDefense(int32_t effectType, int32_t value) const {
    return mEffects && std::any_of(mEffects->begin(), mEffects->end(), [&](auto& effect) {
               return effect->effectType() == effectType && effect->intValue() == value;
           });
}

std::shared_ptr<BuffInfo> BuffInfo::Known() const {
    auto* known = mSelfData ? mSelfData->buffData->mBuffDic.Find(buffId) : nullptr;
    return known ? *known : nullptr;
}

void BuffInfo::Tell(BuffEvent event, int32_t effectId) {
    if (mSelfData) mSelfData->buffData->OnCallBack(event, buffId, effectId);
}

}
