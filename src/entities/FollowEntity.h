#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

class FightData;
class FollowData;

// A thing of "magical_list" that has a body of its own and follows who wears it, at a fixed offset.
class FollowEntity : public BaseEntity {
public:
    static float FOLLOW_DIS();      // how far from its master: things of defence
    static float FOLLOW_GUARD();    // ... guards

    void Uninit() override;
    void Loop() override;
    bool SetPosition(const Vector3& pos) override;
    void UpdateOutLook(OutLookData* outlook) override;
    void UpdateShadow() override {}    // it has none
    void Init() override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;

private:
    void FollowMaster();
    void StepToMaster(FightData& master);
    float DistanceTo() const;    // that it keeps; 0: it just follows

    Ref<FightData> mMasterData;
    int32_t mShowType = 0;        // a MagicType
    bool mHasRow = false;         // without one it stays where it is
    Vector3 mFlowDevPos;          // from its master to its place
    int32_t mFollowCount = 10;    // loops until it looks where that is
    float mMasterSpeed = 0;       // the last above 0: who has arrived has none
};

}
