#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

class RectTransform;

// A component that sizes its own rectangle or places those below it. All of them run once a frame before anything is
// drawn, the innermost first.
class Layout : public Component {
public:
    virtual void LayOut() = 0;
    static void LayOutAll();    // runs all of them at once, for whoever needs the sizes now

protected:
    void OnActiveChanged() override;
    RectTransform& rect() const;
};

}
