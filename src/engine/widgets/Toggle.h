#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/Selectable.h"

namespace Orvane {

class Toggle;

// Of the toggles whose group this is, wherever they are, only one is on.
class ToggleGroup : public Component {
public:
    bool allowSwitchOff = false;    // the one that is on may be switched off

    template <class F> static void Fields(F& field) { field("allowSwitchOff", &ToggleGroup::allowSwitchOff); }

private:
    friend class Toggle;
    Uncopied<std::vector<Ref<Toggle>>> mToggles;    // they join in Toggle::set_group; those that are gone are false
};

// A switch, whose graphic shows while it is on.
class Toggle : public Selectable {
public:
    const Ref<Graphic>& graphic() const { return mGraphic; }
    void set_graphic(const Ref<Graphic>& graphic) { Set(mGraphic, graphic); }
    const Ref<ToggleGroup>& group() const { return mGroup; }
    // Switches it off if another toggle of the group is on. Also called for each clone, which joins the group of its
    // original, or the copy of the group if that was cloned as well.
    void set_group(const Ref<ToggleGroup>& group);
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

    template <class F> static void Fields(F& field) {
        Selectable::Fields(field);
        field("graphic", &Toggle::graphic, &Toggle::set_graphic);
        field("group", &Toggle::group, &Toggle::set_group);
        field("isOn", &Toggle::isOn, &Toggle::set_isOn);
    }

private:
    std::vector<Ref<Toggle>> OthersThatAreOn() const;    // in its group, also hidden ones
    void ShowValue() override;
    Ref<Graphic> mGraphic;
    Ref<ToggleGroup> mGroup;
    bool mIsOn = false;
};

}
