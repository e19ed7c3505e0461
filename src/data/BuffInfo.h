#pragma once
#include <memory>
#include <vector>

#include "data/BuffEffect.h"
#include "data/EntityDefine.h"

namespace Orvane {

enum class BuffEvent : int32_t { NONE, ADD, Active, DEL };

// One buff of an entity. It waits for `config.waitTime`, then its effects run for `duration`. Times are seconds.
class BuffInfo : public Living {
public:
    BuffInfo(FightData* owner, int32_t buffId, const FlxMap& row, int32_t layer, int64_t creator);

    void Loop(bool isCos);
    // Ends the running effects and begins again with those of the current layer. False if "buff_effect" has no row for
    // it.
    bool CreateEffect(double passTime = 0);
    void DestoryEffect();
    void StartEffect();
    void Upgrade();    // the buff was given again: adds a layer or time, as the table says
    void Update(int32_t layer, float duration, float passTime);
    void DelayExcute();

    bool IsHaveEffect(int32_t effectType) const;
    bool CheckDefense(int32_t type) const { return IsDefense(BuffEffectType::DefBuff, type); }
    bool CheckDefenseID(int32_t id) const { return IsDefense(BuffEffectType::DefBuffID, id); }

    const int64_t number = ++sCount;
    int64_t creator;
    int32_t buffId;
    // Given while its owner was transformed; its effects act only in the form in which it was given.
    bool isCosPlay = false;
    int32_t layer;
    bool isActive = false;       // its effects have started
    bool removeState = false;    // its time is over: BuffData removes it in the next Loop
    EntityMode mode{};           // mode of its owner when the buff was given
    float duration;
    double passTime = 0;
    BuffConfig config;

private:
    using EffectList = std::vector<std::shared_ptr<BuffEffect>>;

    bool IsDefense(int32_t effectType, int32_t value) const;
    // The buff that its owner has under this id now: this one, one that was given later, or null.
    std::shared_ptr<BuffInfo> Known() const;
    void Tell(BuffEvent event, int32_t effectId);

    Ref<FightData> mSelfData;
    // Null while no effects run. Each call of CreateEffect makes a new list, so that code that has called listeners can
    // see whether the buff has been ended or begun again meanwhile.
    std::shared_ptr<EffectList> mEffects;
    double lastTime;
    static inline int64_t sCount = 0;
};

}
