#include "engine/widgets/Toggle.h"

#include "engine/widgets/CanvasRenderer.h"

namespace Orvane {

std::vector<Ref<Toggle>> Toggle::OthersThatAreOn() const {
    std::vector<Ref<Toggle>> others;
    if (!mGroup) return others;
    for (auto& toggle : mGroup->mToggles)
        if (toggle && toggle.get() != this && toggle->mIsOn && !toggle->IsLeaving()) others.push_back(toggle);
    return others;
}

void Toggle::set_isOn(bool isOn) {
    if (isOn == mIsOn) return;
    if (!isOn && mGroup && isActive() && !mGroup->allowSwitchOff && OthersThatAreOn().empty()) return;
    mIsOn = isOn;
    ShowValue();
    Ref<Toggle> self = this;    // a listener may destroy it
    if (isOn)
        for (auto& other : OthersThatAreOn())
            if (other) other->set_isOn(false);
    if (self) onValueChanged(mIsOn);
}

void Toggle::set_group(const Ref<ToggleGroup>& group) {
    if (mGroup) std::erase(mGroup->mToggles, Ref<Toggle>(this));
    mGroup = group;
    if (mGroup) {
        std::erase(mGroup->mToggles, Ref<Toggle>());    // those that are gone
        mGroup->mToggles.emplace_back(this);
    }
    if (mIsOn && !OthersThatAreOn().empty()) set_isOn(false);
}

void Toggle::ShowValue() {
    if (mGraphic) mGraphic->canvasRenderer().set_alpha(mIsOn ? 1 : 0);
}

}
