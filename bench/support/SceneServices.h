#pragma once
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/Frame.h"
#include "flow/AppMgr.h"
#include "net/ProtoManager.h"
#include "scene/SceneManager.h"

namespace Orvane {

// The scene with what it needs, and nobody in it. Tables come before.
inline void StartScene() {
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::appMgr = AppMgr::Instance();
    GlobalContext::protoManager = ProtoManager::Instance();
    GlobalContext::sceneManager = SceneManager::Instance();
    GlobalContext::sceneManager->DoLoad();
    Frame::Run(0.3);
}

}
