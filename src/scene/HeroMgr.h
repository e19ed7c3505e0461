#pragma once
#include <cstdint>
#include <unordered_map>

#include "base/Vector.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class HeroData;
class HeroEntity;
class VxData;
class VxProto;

// Speaks for the hero to the server: tells where he goes and which skills he uses, and hears whether he may. It is silent
// while the client decides about him.
class HeroMgr : public BaseMgr {
public:
    static constexpr float MOVE_SEND_INTERVAL = 0.2f;    // seconds between two moves; a stop is told at once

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
    void OnSetVeteranMode(VxProto& reply);
    void ResetSkill(int32_t skillId);
    void RemoveBullets(int64_t bullet);

    bool IsTurning() const;    // to the beginning of the way to a tapped point
    void TickSendMove(bool force);
    Vector3 NextPlace(const Vector3& direction, float speed) const;

    Ref<HeroEntity> mHero;
    Ref<HeroData> mHeroData;
    Vector3 mCurFace;             // where he goes; zero: he stands
    Vector3 mPreSendFaceDir;      // where he went when the server was told last
    double mAsynTime = 0;         // when that was, in real time
    bool isClick = false;         // he walks to a point that was tapped; else the joystick leads him
    bool isTurnAround = false;    // ... and still turns to the beginning of the way
    std::unordered_map<int32_t, int32_t> mUseSkill;    // skills by the seed of their request, until it is answered
};

}
