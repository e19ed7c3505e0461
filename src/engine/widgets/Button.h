#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/Selectable.h"

namespace Orvane {

class Button : public Selectable {
public:
    Event<> onClick;
    void AddClick(Event<>::Listener listener) { onClick.Add(std::move(listener)); }    // it may destroy the button
    void RemoveAllClicks() { onClick.Clear(); }
    void Click() {
        if (isActive() && IsInteractable()) onClick();
    }

    bool Hears(PointerKind kind) const override {
        return kind == PointerKind::Click || kind == PointerKind::Submit || Selectable::Hears(kind);
    }
    void OnPointerClick(PointerEvent& event) override {
        if (event.button == 0) Click();
    }
    void OnSubmit(PointerEvent&) override { Click(); }
};

}
