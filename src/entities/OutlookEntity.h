#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

class PlayerModel;

// Shows what somebody looks like, on foot or on a mount, for windows: it neither walks nor fights, and is always shown.
// Its data's outlook, which scripts fill, says everything.
class OutlookEntity : public BaseEntity {
public:
    void Init() override;
    void Uninit() override;
    void UpdateVisible(bool visible, bool isForce) override;
    bool LoadError(std::string path) override;
    void UpdateOutLook(OutLookData* outlook) override;
    void UpdateShadow() override {}    // it has none

protected:
    void GenEntityConfig() override {}
    void InitComponent() override;
    virtual void OnRideLoadComplete(int64_t);

private:
    void OnRide(int32_t modelId);
    void UnRide();

    PlayerModel* mPlayerModel = nullptr;       // also mModel
    int32_t mModelID = 0, mRideModelId = 0;    // as the outlook said last
    FlxMap mRideModelConfig;                   // the row of its mount
    std::string normalShow = "stand_fight";    // its motion when it has dismounted
    bool isRide = false;
};

}
