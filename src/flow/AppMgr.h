#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

class Camera;

// Paths, pause, relogin, reconnect and quitting.
class AppMgr : public VxSingleton<AppMgr> {
public:
    Camera* mainCamera();                    // kept until it is gone, so that nobody searches for it each frame

private:
    Ref<Camera> mMainCamera;
};

}
