#include "engine/widgets/Toggle.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/CanvasRenderer.h"

namespace Orvane {

std::vector<Toggle*> ToggleGroup::toggles() const {
    std::vector<Toggle*> all = object().transform.root().object().GetComponentsInChildren<Toggle>(true);
    std::erase_if(all, [&](Toggle* toggle) { return toggle->group.get() != this; });
    return all;
}

void Toggle::set_isOn(bool isOn) {
    if (isOn == mIsOn) return;
    if (!isOn && group && isActive() && !group->allowSwitchOff) {
        auto all = group->toggles();
        if (std::none_of(all.begin(), all.end(), [&](Toggle* other) { return other != this && other->mIsOn; })) return;
    }
    mIsOn = isOn;
    ShowValue();
    if (isOn && group)
        for (Toggle* other : group->toggles())
            if (other != this) other->set_isOn(false);
    onValueChanged(mIsOn);
}

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (mIsOn && group)
        for (Toggle* other : group->toggles()) mIsOn &= other == this || !other->mIsOn;    // a clone of the one that is on
    ShowValue();
}

void Toggle::ShowValue() {
    if (mGraphic) mGraphic->canvasRenderer().set_alpha(mIsOn ? 1 : 0);
}

}
