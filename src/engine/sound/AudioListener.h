#pragma once
#include <vector>

#include "engine/objects/Component.h"

namespace Orvane {

// Sounds are heard from the place of the first active one, or, if there is none, from that of the main camera, even
// while it is off.
class AudioListener : public Component {
public:
    static Transform* Ears();    // that place; null: there is no camera either

protected:
    void OnActiveChanged() override;

private:
    static std::vector<AudioListener*>& sAll;
};

}
