#pragma once
#include "base/Vector.h"
#include "data/PlayerData.h"

namespace Orvane {

class JumpPartData;
class StickData;

// Data of the player's own character. It is kept when the scene changes.
class HeroData : public PlayerData {
public:
    explicit HeroData(std::shared_ptr<BaseCoreData> core);

    void OnCreate() override;
    void Loop() override;
    void UpdatePropData() override;
    void set_magicalList(std::vector<int32_t> list) override;
    void ParseProp(const ValueMap& values) override;
    void OnUpdateReversion() override;    // only in SINGLE mode; the recovered hp are shown as a number

    const Vector3& stickDirection() const { return mStickDirection; }
    void set_stickDirection(const Vector3& direction);
    bool IsFollowAttack(int64_t id) const { return id == mFollowAttackID; }
    void SetFollowAttack(int64_t id) { mFollowAttackID = id; }
    void SetFightTarget(int64_t id);
    // Copies the list of features into the login's data, from which the next scene takes it.
    void UpdateFeaturesList();

    Vector3 preStickDirection, mStickDirection;
    std::shared_ptr<StickData> stickData;
    std::shared_ptr<JumpPartData> jumpPartData;
    int64_t mFollowAttackID = 0;
    bool isLocked = false;           // neither moves nor attacks
    bool isAwaitingPlace = false;    // locked until the server has sent the place that he has asked for
    bool isSkillLock;                // a setting of the player: the hero turns to its target when it casts
};

}
