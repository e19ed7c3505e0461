#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

class PlayerModel;

// Shows a player in a window, on foot or on a mount. It neither walks nor fights and is always shown. Scripts fill the
// outlook of its data.
class OutlookEntity : public BaseEntity {
public:
    void Init() override;
    void Uninit() override;
    void UpdateVisible(bool visible, bool isForce) override;
    bool LoadError(std::string path) override;
    void UpdateOutLook(OutLookData* outlook) override;
    void UpdateShadow() override {}    // it has no shadow

protected:
    void GenEntityConfig() override {}
    void InitComponent() override;
    virtual void OnRideLoadComplete(int64_t);

private:
    void OnRide(int32_t modelId);
    void UnRide();

    PlayerModel* mPlayerModel = nullptr;       // also mModel
    int32_t mModelID = 0, mRideModelId = 0;    // from the last outlook
    FlxMap mRideModelConfig;                   // the row of its mount
    std::string normalShow = "stand_fight";    // motion that it plays after dismounting
    bool isRide = false;
};

}
