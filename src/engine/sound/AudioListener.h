#pragma once
#include <vector>

#include "engine/objects/Component.h"

namespace Orvane {

// Sounds are heard from the place of the first active listener. Without one they are heard from that of the main
// camera, even while the camera is off.
class AudioListener : public Component {
public:
    static Transform* Ears();    // where sounds are heard; null: there is no camera either

protected:
    void OnActiveChanged() override;

private:
    static std::vector<AudioListener*>& sAll;
};

}
