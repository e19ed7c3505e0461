#include "flow/AppMgr.h"

#include "engine/Camera.h"

namespace Orvane {

Camera* AppMgr::mainCamera() {
    if (!mMainCamera) mMainCamera = Camera::main();
    return mMainCamera.get();
}

}
