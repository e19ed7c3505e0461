#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Vector.h"
#include "core/VxData.h"

namespace Orvane {

inline namespace Config {
    struct HitBoxStruct;
}

// A box that goes with its entity, in the entity's core record.
class BaseBoxData : public VxData {
public:
    explicit BaseBoxData(std::string name) : VxData(std::move(name), true, false) {}

    void SetBound(const Bounds& box);    // in the world; it is made 10 higher up and down
    virtual const Bounds& GetBound() { return mBox; }
    bool IsCollide(const Bounds& box) const;    // where the box was last; touching counts, empty boxes touch nothing

    Vector3 mMult;    // from the entity to the middle of the box, on the ground
    Bounds mBox;

protected:
    Vector3 EntityPos() const;
};

struct HitKind {
    bool isCrit = false, isRout = false, isBlock = false;
    int32_t pvpAttr = 0;    // 1 to 7: shown as a damage kind of its own
};

// The damage of one strike for one target. It is taken off in several shares.
class HurtData : public HitKind {
public:
    HurtData() = default;
    HurtData(int32_t damage, const HitKind& kind)
        : HitKind(kind), isDodge(damage == 0), totalHurt(damage), restHurt(damage) {}

    int32_t GetDamage(float rate);    // the next share of the whole; -1 when nothing is left
    bool IsHaveDamage() const { return restHurt > 0; }
    int32_t GetRestHurt() const { return restHurt; }

    bool isDodge = false;
    int32_t totalHurt = 0, restHurt = 0;
};

// The box with which an entity strikes, and the damage of the strike for each target.
class HitBoxData : public BaseBoxData {
public:
    HitBoxData();

    void AddDamage(int64_t id, int32_t damage, const HitKind& kind = {});    // does nothing if the target has some
    HurtData* GetDamage(int64_t id);                                         // null when there is none
    void ClearDamage();    // hits the targets with the shares that are left

    int32_t belongType = 0;                                  // the kind of who strikes
    std::vector<std::pair<int64_t, HurtData>> damageList;    // by target, in the order in which they were struck

private:
    std::vector<std::pair<int64_t, HurtData>> mCleared;    // memory for ClearDamage
};

struct Hit : HitKind {
    int64_t hitId = 0;    // the attacker; for bullets who shot them
    int32_t hurt = 0;
    int32_t belongType = 0;                              // the kind of the attacker
    std::shared_ptr<const HitBoxStruct> hitBoxConfig;    // the moment of the motion that hit, if there is one
    bool isShake = false;
    bool isAttackerHide = false;
    bool isShowBehitEffect = false;
};

// The box in which an entity is struck, and the last hit. Its listeners are called for every hit, at once.
class BeHitBoxData : public BaseBoxData, public Hit {
public:
    static constexpr const char* DEFAULT_MOTION = "rigidity_slight";

    BeHitBoxData();

    const Bounds& GetBound() override;          // moved to where the entity is now
    const std::string& targetMotion() const;    // how the entity reacts
    void Damage(Hit hit);

    bool isShowDamage = false;
};

}
