#pragma once
#include "base/Value.h"
#include "base/Vector.h"
#include "net/FlowController.h"

namespace Orvane {

class SpObject;

// The requests of a scene change: asks the server for a scene, then, after a login, for the player's data, and tells it
// when the scene has been entered. It is paused while the scene loads.
class ChangeController : public FlowController {
public:
    enum Step { TRY_SCENE, PLAYER_INFO, ENTER_COMPLETE, DAMAGED = 20 };

    void DoLoop() override;
    void DoProto() override;
    void DoReset() override;    // the scene stays

    void WaitForComplete();
    int32_t type() const { return mType; }
    void set_type(int32_t type) { mType = type; }
    bool isSceneEntered() const { return mIsSceneEntered; }    // the server has granted it
    bool waitingForComplete() const { return mWaitingForComplete; }
    bool hasFailed() const { return mCompleted && mStep >= REFUSED; }

    int32_t preSceneId = 0;    // the scene to ask for; 0: the same again
    Vector3 scenePos;
    int64_t dungeonId = 0;
    int32_t errorCode = 0;    // why the server has refused

private:
    void OnTryScene(VxProto& proto);
    void OnGetPlayerInfo(VxProto& proto);
    template <class F> void Read(VxProto& proto, F read);
    void ReadPlayer(const SpObject& player);
    void UpdateProps(const SpObject& props);

    int32_t mType = 0;    // the kind of change, for the server
    bool mIsSceneEntered = false, mWaitingForComplete = false;
    ValueMap mExtraDic;
};

}
