#pragma once
#include <memory>
#include <vector>

#include "data/BuffEffect.h"
#include "data/EntityDefine.h"

namespace Orvane {

enum class BuffEvent : int32_t { NONE, ADD, Active, DEL };

// One buff of an entity: it waits, then its effects start, then its time runs out. Times are seconds.
class BuffInfo : public Living {
public:
    BuffInfo(FightData* owner, int32_t buffId, const FlxMap& row, int32_t layer, int64_t creator);

    void Loop(bool isCos);
    bool CreateEffect();    // begins anew with the effects of its layer; false when the buff has none at all
    void DestoryEffect();
    void StartEffect();
    void Upgrade();    // given once more: a layer or time is added
    void Update(int32_t layer, float duration, float passTime);
    void DelayExcute();

    bool IsHaveEffect(int32_t effectType) const;
    bool CheckDefense(int32_t type) const { return IsDefense(BuffEffectType::DefBuff, type); }
    bool CheckDefenseID(int32_t id) const { return IsDefense(BuffEffectType::DefBuffID, id); }

    int64_t creator;
    int32_t buffId;
    bool isCosPlay = false;    // belongs to the form into which its owner was transformed
    int32_t layer;
    bool isActive = false;       // its effects have started
    bool removeState = false;    // it goes with the next walk, or is gone
    EntityMode mode{};           // of its owner when it was given
    float duration;
    double passTime = 0;
    BuffConfig config;

private:
    bool IsDefense(int32_t effectType, int32_t value) const;
    void Tell(BuffEvent event, int32_t effectId);

    Ref<FightData> mSelfData;
    std::vector<std::shared_ptr<BuffEffect>> mEffectList;
    bool mIsCreate = false;    // the effects exist
    double lastTime;
};

}
