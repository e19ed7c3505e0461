#include "data/BuffInfo.h"

#include <algorithm>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/BuffData.h"
#include "data/FightData.h"
#include "engine/Time.h"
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
    if (!isActive && passTime > config.waitTime) StartEffect();
    if (!isActive) return;
    if (isCos == isCosPlay)
        for (size_t i = 0; i < mEffectList.size(); ++i) mEffectList[i]->Loop();
    if (passTime < duration + config.waitTime) return;
    removeState = true;
    if (mode == EntityMode::SINGLE) DestoryEffect();
}

bool BuffInfo::CreateEffect() {
    DestoryEffect();
    FlxVector rows = ConfigHelper::GetFlxConfigVector("buff_effect", config.buffEffectId);
    if (rows.length() == 0) {
        LogHelper::Error(
            Format("buff: can't find config in buff_effect.txt !! buffEffectId = {0} ", config.buffEffectId));
        return false;
    }
    for (int32_t i = 0; i < rows.length(); ++i) {
        FlxMap row = rows[i].AsMap();
        auto effect = row["layer"].AsInt() == layer ? BuffEffect::CreateEffect(mSelfData.get(), row) : nullptr;
        if (!effect) continue;
        effect->belongID = creator;
        mEffectList.push_back(std::move(effect));
    }
    isActive = removeState = false;
    passTime = 0;
    mIsCreate = true;
    Tell(BuffEvent::ADD, config.beginEffectId);
    if (config.waitTime == 0 && mIsCreate && !isActive) StartEffect();
    return true;
}

void BuffInfo::DestoryEffect() {
    if (!std::exchange(mIsCreate, false)) return;
    for (auto& effect : std::exchange(mEffectList, {})) effect->Uninit();
    Tell(BuffEvent::DEL, config.removeEffectId);
}

// What an effect does may remove this very buff, or begin it anew.
void BuffInfo::StartEffect() {
    isActive = true;
    for (size_t i = 0; i < mEffectList.size(); ++i) {
        BuffEffect* effect = mEffectList[i].get();
        effect->Start();
        if (i >= mEffectList.size() || mEffectList[i].get() != effect) return;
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
    lastTime = Time::now();
    CreateEffect();
    this->duration = duration;
    this->passTime = passTime;
}

void BuffInfo::DelayExcute() {
    for (size_t i = 0; i < mEffectList.size(); ++i) mEffectList[i]->DelayExcute();
}

bool BuffInfo::IsHaveEffect(int32_t effectType) const {
    return std::any_of(mEffectList.begin(), mEffectList.end(),
                       [&](auto& effect) { return effect->effectType() == effectType; });
}

bool BuffInfo::IsDefense(int32_t effectType, int32_t value) const {
    return std::any_of(mEffectList.begin(), mEffectList.end(),
                       [&](auto& effect) { return effect->effectType() == effectType && effect->intValue() == value; });
}

void BuffInfo::Tell(BuffEvent event, int32_t effectId) { mSelfData->buffData->OnCallBack(event, buffId, effectId); }

}
