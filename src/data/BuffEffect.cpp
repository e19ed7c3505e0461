#include "data/BuffEffect.h"

#include <cmath>

#include "base/Text.h"
#include "data/BuffData.h"
#include "data/CosplayBuffEffect.h"
#include "data/EffectData.h"
#include "data/EntityHandlers.h"
#include "data/GestSkillData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "data/PropEffect.h"
#include "data/SkillCDData.h"
#include "engine/system/Time.h"
#include "resources/FlxFields.h"

namespace Orvane {

namespace {
    float ToFloat(const std::string& text) { return ParseNumber<float>(text).value_or(0); }

    // Effects that are states: others ask BuffData whether one is active.
    class TagBuffEffect : public BuffEffect {
        using BuffEffect::BuffEffect;
        bool isState() const override { return true; }
        void Excute() override {
            PropData& props = *mSelfData->coreProp;
            switch (effectType()) {
                case BuffEffectType::Stun:
                case BuffEffectType::Frozen: {
                    mSelfData->skillHandler->StopAttack();
                    PlayerData* player = isRunning() ? mSelfData->AsPlayer() : nullptr;
                    if (player && !player->isMagicFightMount) props.SetProp("rideId", 0);
                    break;
                }
                case BuffEffectType::Hide:
                    Fade(true);
                    if (isRunning()) props.SetProp("hadeState", true);
                    break;
                case BuffEffectType::LockMove:
                    props.SetProp("isFobidSprint", true);
                    if (isRunning()) mSelfData->moveHandler->StopMove();
                    break;
                case BuffEffectType::ForbidSprint: props.SetProp("isFobidSprint", true); break;
            }
        }
        void Destroy() override {
            auto has = [&](int32_t type) { return buffs().IsHaveEffect(type); };
            switch (effectType()) {
                case BuffEffectType::Hide:
                    if (has(BuffEffectType::Hide)) break;
                    mSelfData->coreProp->SetProp("hadeState", false);
                    if (mSelfData && !has(BuffEffectType::Hide))    // only the hero's soul is seen, and translucent
                        Fade(mSelfData->IsSoulState() && dynamic_cast<HeroData*>(mSelfData.get()));
                    break;
                case BuffEffectType::LockMove:
                case BuffEffectType::ForbidSprint:
                    if (!has(BuffEffectType::LockMove) && !has(BuffEffectType::ForbidSprint))
                        mSelfData->coreProp->SetProp("isFobidSprint", false);
                    if (effectType() == BuffEffectType::LockMove && mSelfData) WalkOn();
                    break;
            }
        }
        void Fade(bool isFaded) {
            int64_t id = mSelfData->id();
            mSelfData->effect->Trigger({SpecialEffect::Fade, id, id, isFaded});
        }
    };

    // Removes other buffs, or keeps new ones away. For the latter BuffData looks for this effect; nothing is done here.
    class DefBuffEffect : public BuffEffect {
        using BuffEffect::BuffEffect;
        void Excute() override {
            if (!mSelfData->IsSingleMode() || effectValue().empty()) return;
            if (effectType() == BuffEffectType::RemoveBuff) buffs().RemoveBuffByType(intValue());
            if (effectType() == BuffEffectType::RemoveBuffID) buffs().RemoveBuff(intValue());
        }
    };

    class SkillCDBuffEffect : public BuffEffect {
        using BuffEffect::BuffEffect;
        void Excute() override {
            if (effectType() == BuffEffectType::ClearCD)
                return mSelfData->skillCDData->Change(intValue(), CDHandleType::CLEAR);
            float speed = mConfig.heartbeat / ToFloat(effectValue());
            mSelfData->skillCDData->SpeedUp(std::isfinite(speed) ? speed : 1, CDHandleType::SPEED);
        }
        void Destroy() override {
            if (effectType() == BuffEffectType::SpeedUpCD) mSelfData->skillCDData->SpeedUp(1, CDHandleType::SPEED);
        }
    };

    class SkillBuffEffect : public BuffEffect {
        using BuffEffect::BuffEffect;
        void Excute() override {
            GestSkillData& skills = *mSelfData->gestData;
            if (effectType() == BuffEffectType::ChangeSkill) {
                mSkill = ParseNumber<int32_t>(mConfig.effectValue2).value_or(0);
                return skills.ChangeSkill(intValue(), mSkill);
            }
            mPower = ToFloat(mConfig.effectValue2);
            if (effectType() == BuffEffectType::AddSkillPower) skills.AddSkillPower(intValue(), mPower);
            else skills.AddTypePower(intValue(), mPower);
        }
        void Destroy() override {
            GestSkillData& skills = *mSelfData->gestData;
            switch (effectType()) {
                case BuffEffectType::ChangeSkill:    // unless another buff has replaced it since
                    if (skills.GetSkill(intValue()) == mSkill) skills.RemoveSkill(intValue());
                    break;
                case BuffEffectType::AddSkillPower: skills.RemoveSkillPower(intValue(), mPower); break;
                default: skills.RemoveTypePower(intValue(), mPower);
            }
        }
        int32_t mSkill = 0;
        float mPower = 0;    // the last step: what earlier heartbeats have added stays
    };
}

std::shared_ptr<BuffEffect> BuffEffect::CreateEffect(FightData* owner, const FlxMap& row) {
    BuffLayerEffectConfig config;
    ReadRow(row, config);
    switch (config.effectType) {
        case BuffEffectType::PropChange:
        case BuffEffectType::PropChangeRevert: return Make<PropEffect>(owner, config);
        case BuffEffectType::Stun:
        case BuffEffectType::Endure:
        case BuffEffectType::Invincible:
        case BuffEffectType::Hide:
        case BuffEffectType::Frozen:
        case BuffEffectType::LockMove:
        case BuffEffectType::ForbidSprint: return Make<TagBuffEffect>(owner, config);
        case BuffEffectType::RemoveBuff:
        case BuffEffectType::DefBuff:
        case BuffEffectType::RemoveBuffID:
        case BuffEffectType::DefBuffID: return Make<DefBuffEffect>(owner, config);
        case BuffEffectType::CosPlay:
        case BuffEffectType::CosPlayProp: return Make<CosplayBuffEffect>(owner, config);
        case BuffEffectType::ChangeSkill:
        case BuffEffectType::AddSkillPower:
        case BuffEffectType::AddTypeSkillPower: return Make<SkillBuffEffect>(owner, config);
        case BuffEffectType::SpeedUpCD:
        case BuffEffectType::ClearCD: return Make<SkillCDBuffEffect>(owner, config);
        default: return nullptr;
    }
}

void BuffEffect::Start() {
    if (mIsStart) return;
    mIsStart = true;
    if (isState()) buffs().AddState(effectType());
    mLastTime = Time::now();
    Excute();
}

void BuffEffect::Loop() {
    if (!isRunning() || mConfig.heartbeat <= 0 || Time::now() - mLastTime <= mConfig.heartbeat) return;
    mLastTime = Time::now();
    Excute();
}

void BuffEffect::Uninit() {
    if (!std::exchange(mIsStart, false) || !mSelfData) return;
    if (isState()) buffs().RemoveState(effectType());
    Destroy();
}

int32_t BuffEffect::intValue() const { return ParseNumber<int32_t>(effectValue()).value_or(0); }
BuffData& BuffEffect::buffs() const { return *mSelfData->buffData; }

void BuffEffect::StopAll() const {
    mSelfData->skillHandler->StopAttack();
    if (mSelfData) mSelfData->moveHandler->StopMove();
    if (mSelfData) WalkOn();
}

void BuffEffect::WalkOn() const {
    auto* hero = dynamic_cast<HeroData*>(mSelfData.get());
    if (hero && hero->stickData->IsHaveDir()) hero->stickData->DirtyData();
}

}
