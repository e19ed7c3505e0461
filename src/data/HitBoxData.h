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

// What one strike does to one target, paid out in shares.
class HurtData {
public:
    HurtData() = default;
    HurtData(int32_t damage, bool isCrit, bool isRout, bool isBlock, int32_t pvpAttr)
        : isCrit(isCrit),
          isRout(isRout),
          isBlock(isBlock),
          isDodge(damage == 0),
          totalHurt(damage),
          restHurt(damage),
          pvpAttr(pvpAttr) {}

    int32_t GetDamage(float rate);    // the next share of the whole; -1 when nothing is left
    bool IsHaveDamage() const { return restHurt > 0; }
    int32_t GetRestHurt() const { return restHurt; }

    bool isCrit = false, isRout = false, isBlock = false, isDodge = false;
    int32_t totalHurt = 0, restHurt = 0;
    int32_t pvpAttr = 0;
};

// The box with which an entity strikes, and the damage of the strike for each target.
class HitBoxData : public BaseBoxData {
public:
    HitBoxData();

    // The first for a target counts.
    void AddDamage(int64_t id, int32_t damage, bool isCrit, bool isRout, bool isBlock, int32_t pvpAttr);
    HurtData* GetDamage(int64_t id);    // null when there is none
    void ClearDamage();                 // targets get what wasn't paid out yet

    int32_t belongType = 0;                                  // the kind of who strikes
    std::vector<std::pair<int64_t, HurtData>> damageList;    // by target, in the order in which they were struck

private:
    std::vector<std::pair<int64_t, HurtData>> mCleared;    // memory for ClearDamage
};

// The box in which an entity is struck, and the last hit. Its listeners hear of every hit at once.
class BeHitBoxData : public BaseBoxData {
public:
    static constexpr const char* DEFALUT_MOTION = "rigidity_slight";

    BeHitBoxData();

    const Bounds& GetBound() override;          // moved to where the entity is now
    const std::string& targetMotion() const;    // how the entity reacts
    void Damage(int64_t hitID, int32_t hurt, bool isCrit, bool isRout, bool isBlock, int32_t pvpAttr, bool isShake,
                std::shared_ptr<const HitBoxStruct> config, int32_t belongType, bool inHide, bool isShowEffect);

    bool isShowDamage = false;
    bool isAttackerHide = false;
    bool isCrit = false, isRout = false, isBlock = false;
    bool isShowBehitEffect = false;
    bool isShake = false;
    int32_t belongType = 0;    // the kind of the attacker
    int32_t pvpAttr = 0;       // 1 to 7: shown as a damage kind of its own
    int32_t hurt = 0;
    int64_t hitId = 0;                                   // the attacker; for bullets who shot them
    std::shared_ptr<const HitBoxStruct> hitBoxConfig;    // the moment of the motion that hit, if there is one
};

}
