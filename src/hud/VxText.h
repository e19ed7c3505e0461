#pragma once
#include "engine/widgets/Text.h"

namespace Orvane {

// A text that enlarges its rectangle on platforms whose fonts need more room.
class VxText : public Text {
public:
    void OnStart() override;
};

namespace Editor {    // not inline: there are two of this name
    class VxText : public Orvane::VxText {};
}

}
