#pragma once
#include <cstdint>

#include "core/GlobalContext.h"
#include "scene/SceneManager.h"

namespace Orvane {

// Short ways to what the current scene holds.
class SceneHelper {
public:
    template <class T> static T* GetObjectById(int64_t id) {     // null when there is none, or it is no T
        return GlobalContext::sceneManager ? GlobalContext::sceneManager->GetObjectById<T>(id) : nullptr;
    }
};

}
