#pragma once
#include "base/Fields.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Switches fog on or off for its camera, whatever the scene's setting is.
class CameraFogSetting : public Behaviour {
public:
    bool enbleFog = true;

    void OnPreRender() override { mbFogSetting = std::exchange(Graphics::fog.isOn, enbleFog); }
    void OnPostRender() override { Graphics::fog.isOn = mbFogSetting; }

    FIELDS(CameraFogSetting, enbleFog)

private:
    bool mbFogSetting = false;    // the scene's setting
};

}
