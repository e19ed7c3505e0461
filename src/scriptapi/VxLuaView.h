#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// Calls the scripts' onEvent when its object awakes, is enabled, disabled and destroyed, with the object as argument.
class VxLuaView : public Component {
public:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
};

}
