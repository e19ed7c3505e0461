#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/Selectable.h"

namespace Orvane {

class Toggle;

// Of the toggles that name it, only one is on.
class ToggleGroup : public Component {
public:
    bool allowSwitchOff = false;    // the one that is on may be switched off
    std::vector<Toggle*> toggles() const;

    template <class F> static void Fields(F& field) { field("allowSwitchOff", &ToggleGroup::allowSwitchOff); }
};

// A switch, whose graphic shows while it is on.
class Toggle : public Selectable {
public:
    const Ref<Graphic>& graphic() const { return mGraphic; }
    void set_graphic(const Ref<Graphic>& graphic) {
        mGraphic = graphic;
        if (isActive()) ShowValue();
    }
    Ref<ToggleGroup> group;
    Event<bool> onValueChanged;

    bool isOn() const { return mIsOn; }
    void set_isOn(bool isOn);
    void Click() {
        if (isActive() && IsInteractable()) set_isOn(!mIsOn);
    }

    bool Hears(PointerKind kind) const override {
        return kind == PointerKind::Click || kind == PointerKind::Submit || Selectable::Hears(kind);
    }
    void OnPointerClick(PointerEvent& event) override {
        if (event.button == 0) Click();
    }
    void OnSubmit(PointerEvent&) override { Click(); }
    void OnEnable() override;

    template <class F> static void Fields(F& field) {
        Selectable::Fields(field);
        field("graphic", &Toggle::graphic, &Toggle::set_graphic);
        field("group", &Toggle::group);
        field("isOn", &Toggle::isOn, &Toggle::set_isOn);
    }

private:
    void ShowValue();
    Ref<Graphic> mGraphic;
    bool mIsOn = false;
};

}
