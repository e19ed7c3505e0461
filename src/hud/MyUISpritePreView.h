#pragma once
#include <string>

#include "engine/objects/Component.h"

namespace Orvane {

// Holds the name of a sprite; scripts read it and show the sprite.
class MyUISpritePreView : public Component {
public:
    std::string spritename;

    const std::string& name() const { return spritename; }
    void set_name(std::string name) { spritename = std::move(name); }
    bool isValid() const { return !spritename.empty(); }

    template <class F> static void Fields(F& field) { field("spritename", &MyUISpritePreView::spritename); }
};

}
