#pragma once
#include <memory>

#include "data/BuffConfig.h"

namespace Orvane {

class BuffData;
class FightData;
class FlxMap;

// One effect of a buff, a row of "buff_effect". It acts when the buff starts and again with every heartbeat, and undoes
// its last step when the buff ends. A state (see isState) counts once while it runs, however often it acts. A listener
// may end the buff or remove the owner: then the rest is left out.
class BuffEffect : public Living {
public:
    BuffEffect(FightData* owner, BuffLayerEffectConfig config) : mConfig(std::move(config)), mSelfData(owner) {}
    virtual ~BuffEffect() = default;
    // Null for a type without an effect.
    static std::shared_ptr<BuffEffect> CreateEffect(FightData* owner, const FlxMap& row);

    void Start();    // acts for the first time; further calls do nothing
    void Loop();
    void Uninit();
    virtual void DelayExcute() {}    // called when the server has sent the full properties

    int32_t effectType() const { return mConfig.effectType; }
    const std::string& effectValue() const { return mConfig.effectValue1; }
    int32_t intValue() const;    // effectValue as a number, 0 if it is none

    int64_t belongID = 0;    // entity that gave the buff

protected:
    virtual void Excute() {}
    virtual void Destroy() {}
    virtual bool isState() const { return false; }
    bool isRunning() const { return mIsStart && mSelfData; }
    BuffData& buffs() const;
    void StopAll() const;    // stops the attack and the movement; the hero walks on if its stick is held
    void WalkOn() const;

    BuffLayerEffectConfig mConfig;
    Ref<FightData> mSelfData;

private:
    bool mIsStart = false;
    double mLastTime = 0;
};

}
