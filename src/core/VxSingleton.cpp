#include "core/VxSingleton.h"

#include "core/GlobalConstant.h"

namespace Orvane {

void PlaceUnderManagers(SceneObject& object) {
    auto* managers = SceneObject::Find(GlobalConstant::MANAGERS_GAMEOBJECT_NAME);
    if (!managers) {
        managers = SceneObject::Create(GlobalConstant::MANAGERS_GAMEOBJECT_NAME);
        KeepAcrossScenes(managers);
    }
    object.transform.SetParent(&managers->transform);
}

}
