#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

class FightData;
class FollowData;

// A worn thing (a row of "magical_list") that is an entity of its own and follows its owner at a fixed offset.
class FollowEntity : public BaseEntity {
public:
    static float FOLLOW_DIS();      // distance to its owner
    static float FOLLOW_GUARD();    // the same for MagicType GUARD

    void Uninit() override;
    void Loop() override;
    bool SetPosition(const Vector3& pos) override;
    void UpdateOutLook(OutLookData* outlook) override;
    void UpdateShadow() override {}    // it has no shadow
    void Init() override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;

private:
    void FollowMaster();
    void StepToMaster(FightData& master);
    float DistanceTo() const;    // the distance that it keeps; 0: it has no distance of its own

    Ref<FightData> mMasterData;
    int32_t mShowType = 0;        // a MagicType
    bool mHasRow = false;         // it has a row in "magical_list"; otherwise it doesn't move
    Vector3 mFlowDevPos;          // offset from its owner to its place
    int32_t mFollowCount = 10;    // frames until it calculates its place again
    float mMasterSpeed = 0;       // last speed of its owner that was above 0: the owner's speed is 0 when it stands
};

}
