#pragma once
#include <cstdint>
#include <unordered_map>

#include "base/Vector.h"
#include "context/BaseMgr.h"

namespace Orvane {

class HeroData;
class HeroEntity;
class VxData;
class VxProto;

// Sends the hero's moves and skills to the server and handles the replies. It sends nothing while the hero is in SINGLE
// mode.
class HeroMgr : public BaseMgr {
public:
    // Seconds between two messages about a move; a stop is sent at once.
    static constexpr float MOVE_SEND_INTERVAL = 0.2f;

    explicit HeroMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "HeroMgr") {}

    void OnInit() override;
    void OnUninit() override;
    void OnBefore() override;
    void OnLoop() override;

private:
    void Clear();
    template <class Call> void ForNodes(HeroData& hero, Call&& call);

    void OnHeroCreate(int64_t id);
    void OnSkillLock(int64_t value);

    // Listeners of the hero's nodes.
    void OnHeroClickChange(VxData* node);
    void OnHeroStickChange(VxData* node);
    void OnHeroUseSkill(VxData* node);
    void OnHeroCosPlayChange(VxData* node);
    void OnHeroJumpInPart(VxData* node);

    void OnUseSkillResponse(VxProto& reply);
    void OnSprintResponse(VxProto& reply);
    void OnTransmitResponse(VxProto& reply);
    void OnSetVeteranMode(VxProto& reply);
    void ResetSkill(int32_t skillId);
    void RemoveBullets(int64_t bullet);

    bool IsTurning() const;    // the hero still turns to the first part of the way to a tapped point
    void TickSendMove(bool force);
    Vector3 NextPlace(const Vector3& direction, float speed) const;

    Ref<HeroEntity> mHero;
    Ref<HeroData> mHeroData;
    Vector3 mCurFace;             // direction in which the hero walks; zero: it stands
    Vector3 mPreSendFaceDir;      // direction that was sent last
    double mAsynTime = 0;         // real time at which it was sent
    bool isClick = false;         // true: the hero walks to a tapped point; false: the joystick leads it
    bool isTurnAround = false;    // ... and hasn't yet turned to the first part of the way
    // Skills whose requests aren't answered yet, by the seed of the request.
    std::unordered_map<int32_t, int32_t> mUseSkill;
};

}
