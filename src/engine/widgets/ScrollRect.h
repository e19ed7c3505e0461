#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

class Scrollbar;

enum class ScrollMovement : uint8_t {
    Unrestricted,
    Elastic,    // the content may be pulled over its end, and swings back
    Clamped
};

// A view on something larger, which is moved by dragging, the wheel and scrollbars. A mask on the viewport cuts off
// what lies outside.
class ScrollRect : public Behaviour, public PointerHandler {
public:
    Ref<RectTransform> content;
    // The part of the screen in which the content is seen; unless set, its own rectangle.
    Ref<RectTransform> viewport;
    Ref<Scrollbar> horizontalScrollbar, verticalScrollbar;
    bool horizontal = true, vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    bool inertia = true;              // the content moves on for a while when it is let go
    Event<Vector2> onValueChanged;    // the new normalizedPosition

    // (0, 0): the content's lower left corner is seen; (1, 1): its upper right one.
    Vector2 normalizedPosition() const;
    void set_normalizedPosition(const Vector2& position);
    float horizontalNormalizedPosition() const { return normalizedPosition().x; }
    float verticalNormalizedPosition() const { return normalizedPosition().y; }
    void set_horizontalNormalizedPosition(float x) { set_normalizedPosition({x, normalizedPosition().y}); }
    void set_verticalNormalizedPosition(float y) { set_normalizedPosition({normalizedPosition().x, y}); }
    Vector2 velocity;    // of the content, in units a second
    void StopMovement() { velocity = {}; }

    bool Hears(PointerKind kind) const override;
    void OnInitializePotentialDrag(PointerEvent&) override { StopMovement(); }
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnEnable() override;
    void OnLateUpdate() override;

    template <class F> static void Fields(F& field) {
        field("content", &ScrollRect::content);
        field("viewport", &ScrollRect::viewport);
        field("horizontalScrollbar", &ScrollRect::horizontalScrollbar);
        field("verticalScrollbar", &ScrollRect::verticalScrollbar);
        field("horizontal", &ScrollRect::horizontal);
        field("vertical", &ScrollRect::vertical);
        field("movement", &ScrollRect::movement);
        field("inertia", &ScrollRect::inertia);
    }

private:
    RectTransform& view() const;
    Rect ContentIn(const RectTransform& view) const;    // its rectangle, in the view's space
    Vector2 GetPull(const Vector2& way) const;          // the way back to where it covers the view, after moving `way`
    void MoveBy(const Vector2& way);
    void Hold(PointerEvent& event, const Vector2& position);
    void GoOn(float seconds);    // moves the content by its velocity while nobody drags it
    void FollowScrollbars();
    void ShowOnScrollbars();

    Ref<PointerEvent> mHolder;       // the pointer that drags the content; of several fingers the last one
    Vector2 mHeldAt, mStart;         // the pointer in the view's space, and the content, when the drag began
    Vector2 mBefore;                 // where the content was in the last frame
    Vector2 mBarValues{NAN, NAN};    // the scrollbars' values as they were set here; others: the user has moved a bar
    Vector2 mTold{NAN, NAN};         // what onValueChanged was last called with
};

}
