#include "core/VxSingleton.h"

#include <cxxabi.h>

#include "base/Text.h"
#include "core/GlobalConstant.h"

namespace Orvane {

std::string FullNameOf(const std::type_info& type) {
    char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    std::string full = Replace(name ? name : type.name(), "::", ".");
    free(name);
    return full;
}

void PlaceUnderManagers(SceneObject& object) {
    auto* managers = SceneObject::Find(GlobalConstant::MANAGERS_GAMEOBJECT_NAME);
    if (!managers) {
        managers = SceneObject::Create(GlobalConstant::MANAGERS_GAMEOBJECT_NAME);
        KeepAcrossScenes(managers);
    }
    object.transform.SetParent(&managers->transform);
}

}
