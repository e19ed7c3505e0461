#pragma once
#include <vector>

#include "engine/Component.h"

namespace Orvane {

// The ears: sounds are heard from the place of the first active one, or, if there is none, from the main camera's.
class AudioListener : public Component {
public:
    static Transform* Ears();    // null: there is no camera either

protected:
    void OnActiveChanged() override;

private:
    static std::vector<AudioListener*>& sAll;
};

}
