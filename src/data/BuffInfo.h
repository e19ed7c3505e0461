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
    // Begins anew, with the effects of its layer; false when the buff has none at all.
    bool CreateEffect(double passTime = 0);
    void DestoryEffect();
    void StartEffect();
    void Upgrade();    // given once more: a layer or time is added
    void Update(int32_t layer, float duration, float passTime);
    void DelayExcute();

    bool IsHaveEffect(int32_t effectType) const;
    bool CheckDefense(int32_t type) const { return IsDefense(BuffEffectType::DefBuff, type); }
    bool CheckDefenseID(int32_t id) const { return IsDefense(BuffEffectType::DefBuffID, id); }

    const int64_t number = ++sCount;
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
    using EffectList = std::vector<std::shared_ptr<BuffEffect>>;

    bool IsDefense(int32_t effectType, int32_t value) const;
    std::shared_ptr<BuffInfo> Known() const;    // what its owner has under this id: this, null, or one given later
    void Tell(BuffEvent event, int32_t effectId);

    Ref<FightData> mSelfData;
    // Null without effects. Each beginning has a list of its own: whoever tells others goes on only if it is still there.
    std::shared_ptr<EffectList> mEffects;
    double lastTime;
    static inline int64_t sCount = 0;
};

}
