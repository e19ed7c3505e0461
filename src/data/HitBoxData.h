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

// A box that moves with its entity. It is a node of the entity's core record.
class BaseBoxData : public VxData {
public:
    explicit BaseBoxData(std::string name) : VxData(std::move(name), true, false) {}

    void SetBound(const Bounds& box);    // `box` is in world space; it is extended by 10 upwards and downwards
    virtual const Bounds& GetBound() { return mBox; }
    // Uses the box of the last SetBound; boxes that only touch collide, empty ones never do.
    bool IsCollide(const Bounds& box) const;

    Vector3 mMult;    // offset from the entity's position to the middle of the box; y is 0
    Bounds mBox;

protected:
    Vector3 EntityPos() const;
};

struct HitKind {
    bool isCrit = false, isRout = false, isBlock = false;
    int32_t pvpAttr = 0;    // 1 to 7: the number is shown as HH_HURT to WX_HURT; 0: none of them
};

// The damage that one skill does to one target. Each hit box takes off its share of it.
class HurtData : public HitKind {
public:
    HurtData() = default;
    HurtData(int32_t damage, const HitKind& kind)
        : HitKind(kind), isDodge(damage == 0), totalHurt(damage), restHurt(damage) {}

    int32_t GetDamage(float rate);    // takes off `rate` of the total and returns it; -1 when nothing is left
    bool IsHaveDamage() const { return restHurt > 0; }
    int32_t GetRestHurt() const { return restHurt; }

    bool isDodge = false;
    int32_t totalHurt = 0, restHurt = 0;
};

// The box with which an entity attacks, and the damage that it does to each target.
class HitBoxData : public BaseBoxData {
public:
    HitBoxData();

    // Does nothing if damage is known for the target.
    void AddDamage(int64_t id, int32_t damage, const HitKind& kind = {});
    HurtData* GetDamage(int64_t id);    // null if none is known
    void ClearDamage();                 // does all damage that is left to the targets, and empties the list

    int32_t belongType = 0;                                  // EntityType of the attacker
    std::vector<std::pair<int64_t, HurtData>> damageList;    // by target id, in the order in which they were added

private:
    // Swapped with damageList by ClearDamage; kept for its memory.
    std::vector<std::pair<int64_t, HurtData>> mCleared;
};

struct Hit : HitKind {
    int64_t hitId = 0;    // the attacker; for a bullet the entity that shot it
    int32_t hurt = 0;
    int32_t belongType = 0;                                        // EntityType of the attacker
    std::shared_ptr<const HitBoxStruct> hitBoxConfig = nullptr;    // the event of the motion that hit; may be null
    bool isShake = false;
    bool isAttackerHide = false;
    bool isShowBehitEffect = false;
};

// The box in which an entity can be hit, and the last hit. Its listeners are called at once for every hit.
class BeHitBoxData : public BaseBoxData, public Hit {
public:
    static constexpr const char* DEFAULT_MOTION = "rigidity_slight";

    BeHitBoxData();

    const Bounds& GetBound() override;          // moved to where the entity is now
    const std::string& targetMotion() const;    // the motion with which the entity reacts
    void Damage(Hit hit);

    bool isShowDamage = false;
};

}
