#pragma once
#include "engine/Component.h"

namespace Orvane {

// On an object of the interface: the scripts' onEvent hears of its life, with the object.
class VxLuaView : public Component {
public:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
};

}
