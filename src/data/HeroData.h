#pragma once
#include "base/Vector.h"
#include "data/PlayerData.h"

namespace Orvane {

class JumpPartData;
class StickData;

// The player at this machine. It stays when the scene changes.
class HeroData : public PlayerData {
public:
    explicit HeroData(std::shared_ptr<BaseCoreData> core);

    void OnCreate() override;
    void Loop() override;
    void UpdatePropData() override;
    void set_magicalList(std::vector<int32_t> list) override;
    void ParseProp(const ValueMap& values) override;
    void OnUpdateReversion() override;    // only where the client simulates, and it shows

    const Vector3& stickDirection() const { return mStickDirection; }
    void set_stickDirection(const Vector3& direction);
    bool IsFollowAttack(int64_t id) const { return id == mFollowAttackID; }
    void SetFollowAttack(int64_t id) { mFollowAttackID = id; }
    void SetFightTarget(int64_t id);
    void UpdateFeaturesList();    // the login remembers them

    Vector3 preStickDirection, mStickDirection;
    std::shared_ptr<StickData> stickData;
    std::shared_ptr<JumpPartData> jumpPartData;
    int64_t mFollowAttackID = 0;
    bool isLocked = false;    // neither moves nor attacks
    bool isSkillLock;         // keeps its target
};

}
