#pragma once
#include <memory>

#include "data/BuffConfig.h"

namespace Orvane {

class BuffData;
class FightData;
class FlxMap;

// What a buff does: one row of "buff_effect". It acts when the buff starts and again with every heartbeat; at the end it
// takes back what it did. A state of its owner counts while it runs, once, however often it acts. Whoever hears of a step
// may end the buff or remove the owner: then nothing more follows.
class BuffEffect : public Living {
public:
    BuffEffect(FightData* owner, BuffLayerEffectConfig config) : mConfig(std::move(config)), mSelfData(owner) {}
    virtual ~BuffEffect() = default;
    static std::shared_ptr<BuffEffect> CreateEffect(FightData* owner,
                                                    const FlxMap& row);    // null: there is nothing to do

    void Start();    // once
    void Loop();
    void Uninit();
    virtual void DelayExcute() {}    // the properties that it waited for have come

    int32_t effectType() const { return mConfig.effectType; }
    const std::string& effectValue() const { return mConfig.effectValue1; }
    int32_t intValue() const;    // 0 when it is no number

    int64_t belongID = 0;    // who gave the buff

protected:
    virtual void Excute() {}
    virtual void Destroy() {}
    virtual bool isState() const { return false; }
    bool isRunning() const { return mIsStart && mSelfData; }
    BuffData& buffs() const;
    void StopAll() const;    // attack and movement; the hero walks on if its stick is held
    void WalkOn() const;

    BuffLayerEffectConfig mConfig;
    Ref<FightData> mSelfData;

private:
    bool mIsStart = false;
    double mLastTime = 0;
};

}
