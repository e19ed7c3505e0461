#pragma once
#include "base/Fields.h"
#include "engine/Behaviour.h"
#include "engine/Graphics.h"

namespace Orvane {

// Its camera draws with or without fog, whatever the scene has.
class CameraFogSetting : public Behaviour {
public:
    bool enbleFog = true;

    void OnPreRender() override { mbFogSetting = std::exchange(Graphics::fog.isOn, enbleFog); }
    void OnPostRender() override { Graphics::fog.isOn = mbFogSetting; }

    FIELDS(CameraFogSetting, enbleFog)

private:
    bool mbFogSetting = false;    // the scene's
};

}
