#include "effects/PrePassCamera.h"

#include "core/CommonHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Orvane::inline Effect {

Camera* GetPrePassCamera(Camera& of) {
    constexpr const char* NAME = "PrePassCamera";
    Transform* child = of.transform().Find(NAME);
    SceneObject* object = child ? &child->object() : nullptr;
    if (!object) object = SceneObject::Create(NAME, &of.transform());
    auto* camera = object->GetOrAddComponent<Camera>();
    camera->set_enabled(false);
    camera->CopyFrom(of);
    camera->clearFlags = ClearFlags::Color;
    camera->backgroundColor = {0, 0, 0, 0};
    return camera;
}

}
