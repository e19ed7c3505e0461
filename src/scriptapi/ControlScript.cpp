#include "engine/widgets/Button.h"
#include "engine/widgets/CanvasScaler.h"
#include "engine/widgets/ContentSizeFitter.h"
#include "engine/widgets/GraphicRaycaster.h"
#include "engine/widgets/GridLayoutGroup.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/Outline.h"
#include "engine/widgets/RawImage.h"
#include "engine/widgets/RectMask2D.h"
#include "engine/widgets/ScrollRect.h"
#include "engine/widgets/Scrollbar.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "scriptapi/EngineScript.h"
#include "scriptapi/ShownEvent.h"

namespace Orvane {

void RegisterControlsForScripts() {
    ShowEvent<>("Orvane.Event");
    ShowEvent<bool>("Orvane.BooleanEvent");
    ShowEvent<float>("Orvane.NumberEvent");
    ShowEvent<Vector2>("Orvane.Vector2Event");

    Enum<SliderDirection>("Orvane.SliderDirection");
    Enum<ScrollMovement>("Orvane.ScrollMovement");
    Enum<InputContent>("Orvane.InputContent");

    Class<Button, Selectable>("Orvane.Button")
        .Property<&Events<&Button::onClick>::Get>("onClick")
        .Method<&Button::Click>("Click");
    Class<ToggleGroup, Component>("Orvane.ToggleGroup").Fields();
    Class<Toggle, Selectable>("Orvane.Toggle")
        .Property<&Toggle::isOn, &Toggle::set_isOn>("isOn")
        .Property<&Toggle::graphic, &Toggle::set_graphic>("graphic")
        .Property<&Toggle::group, &Toggle::set_group>("group")
        .Property<&Events<&Toggle::onValueChanged>::Get>("onValueChanged");
    Class<Slider, Selectable>("Orvane.Slider")
        .Property<&Slider::value, &Slider::set_value>("value")
        .Property<&Slider::normalizedValue, &Slider::set_normalizedValue>("normalizedValue")
        .Property<&Slider::minValue, &Slider::set_minValue>("minValue")
        .Property<&Slider::maxValue, &Slider::set_maxValue>("maxValue")
        .Property<&Slider::wholeNumbers, &Slider::set_wholeNumbers>("wholeNumbers")
        .Property<&Slider::direction, &Slider::set_direction>("direction")
        .Property<&Slider::fillRect, &Slider::set_fillRect>("fillRect")
        .Property<&Slider::handleRect, &Slider::set_handleRect>("handleRect")
        .Property<&Events<&Slider::onValueChanged>::Get>("onValueChanged");
    Class<Scrollbar, Selectable>("Orvane.Scrollbar")
        .Property<&Scrollbar::value, &Scrollbar::set_value>("value")
        .Property<&Scrollbar::size, &Scrollbar::set_size>("size")
        .Property<&Scrollbar::direction, &Scrollbar::set_direction>("direction")
        .Property<&Scrollbar::handleRect, &Scrollbar::set_handleRect>("handleRect")
        .Property<&Events<&Scrollbar::onValueChanged>::Get>("onValueChanged");
    Class<ScrollRect, Behaviour>("Orvane.ScrollRect")
        .Fields()
        .Property<&ScrollRect::normalizedPosition, &ScrollRect::set_normalizedPosition>("normalizedPosition")
        .Property<&ScrollRect::horizontalNormalizedPosition, &ScrollRect::set_horizontalNormalizedPosition>(
            "horizontalNormalizedPosition")
        .Property<&ScrollRect::verticalNormalizedPosition, &ScrollRect::set_verticalNormalizedPosition>(
            "verticalNormalizedPosition")
        .Field<&ScrollRect::velocity>("velocity")
        .Property<&Events<&ScrollRect::onValueChanged>::Get>("onValueChanged")
        .Method<&ScrollRect::StopMovement>("StopMovement");
    Class<InputField, Selectable>("Orvane.InputField")
        .Fields()
        .Property<&InputField::isFocused>("isFocused")
        .Property<&Events<&InputField::onValueChanged>::Get>("onValueChanged")
        .Property<&Events<&InputField::onEndEdit>::Get>("onEndEdit");

    Class<RawImage, Graphic>("Orvane.RawImage")
        .Property<&RawImage::texture, &RawImage::set_texture>("texture")
        .Property<&RawImage::uvRect, &RawImage::set_uvRect>("uvRect");
    Class<Mask, Component>("Orvane.Mask").Fields();
    Class<RectMask2D, Component>("Orvane.RectMask2D");
    Class<Outline, Shadow>("Orvane.Outline");
    Enum<GridConstraint>("Orvane.GridConstraint");
    Enum<GridAxis>("Orvane.GridAxis");
    Enum<GridCorner>("Orvane.GridCorner");
    Enum<FitMode>("Orvane.FitMode");
    Enum<ScaleMode>("Orvane.ScaleMode");
    Enum<ScreenMatchMode>("Orvane.ScreenMatchMode");
    Class<GridLayoutGroup, Component>("Orvane.GridLayoutGroup").Fields();
    Class<ContentSizeFitter, Component>("Orvane.ContentSizeFitter").Fields();
    Class<CanvasScaler, Component>("Orvane.CanvasScaler").Fields();
    Class<GraphicRaycaster, Component>("Orvane.GraphicRaycaster");
}

}
