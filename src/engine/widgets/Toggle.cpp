#include "engine/widgets/Toggle.h"

#include <algorithm>
#include <iterator>

#include "engine/objects/SceneObject.h"
#include "engine/widgets/CanvasRenderer.h"

namespace Orvane {

std::vector<Ref<Toggle>> Toggle::OthersThatAreOn() const {
    std::vector<Ref<Toggle>> others;
    if (!mGroup) return others;
    auto all = SceneObject::FindAllByType<Toggle>();    // active ones anywhere, and hidden ones of its own window
    std::ranges::copy(transform().root().object().GetComponentsInChildren<Toggle>(true), std::back_inserter(all));
    for (Toggle* toggle : all)
        if (toggle != this && toggle->mIsOn && toggle->mGroup == mGroup) others.emplace_back(toggle);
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
    mGroup = group;
    if (mIsOn && !OthersThatAreOn().empty()) set_isOn(false);
}

void Toggle::ShowValue() {
    if (mGraphic) mGraphic->canvasRenderer().set_alpha(mIsOn ? 1 : 0);
}

}
