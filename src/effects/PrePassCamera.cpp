#include "effects/PrePassCamera.h"

#include "core/CommonHelper.h"
#include "engine/Camera.h"
#include "engine/SceneObject.h"

namespace Orvane::inline Effect {

Camera* GetPrePassCamera(Camera& of) {
    constexpr const char* NAME = "PrePassCamera";
    SceneObject* object = nullptr;
    for (size_t i = 0; i < of.transform().childCount() && !object; ++i)
        if (of.transform().GetChild(i)->object().name == NAME) object = &of.transform().GetChild(i)->object();
    if (!object) object = SceneObject::Create(NAME, &of.transform());
    auto* camera = object->GetOrAddComponent<Camera>();
    camera->set_enabled(false);
    camera->CopyFrom(of);
    camera->clearFlags = ClearFlags::Color;
    camera->backgroundColor = {0, 0, 0, 0};
    return camera;
}

}
