#pragma once
#include "engine/objects/Component.h"
#include "engine/objects/TransformWatch.h"

namespace Orvane {

class Camera;
class Canvas;
class CanvasGroup;
class CanvasRenderer;
class Graphic;
class Mask;
class RectMask2D;

// The rectangle of a UI object. Its anchors are a rectangle within the parent's (0..1 on both axes): the size is that
// of the anchors plus sizeDelta, and anchoredPosition leads from their pivot point to that of the rectangle. Moving the
// transform by hand is as good as setting anchoredPosition.
class RectTransform final : public Component, TransformWatch {
public:
    RectTransform() : TransformWatch(sMoved) {}
    RectTransform(const RectTransform& other);

    const Vector2& anchorMin() const { return mAnchorMin; }
    const Vector2& anchorMax() const { return mAnchorMax; }
    const Vector2& pivot() const { return mPivot; }
    const Vector2& sizeDelta() const { return mSizeDelta; }
    const Vector2& anchoredPosition();
    void set_anchorMin(const Vector2& anchor) { Set(mAnchorMin, anchor); }
    void set_anchorMax(const Vector2& anchor) { Set(mAnchorMax, anchor); }
    void set_pivot(const Vector2& pivot) { Set(mPivot, pivot); }
    void set_sizeDelta(const Vector2& size) { Set(mSizeDelta, size); }
    void set_anchoredPosition(const Vector2& position) { Set(mAnchoredPosition, position); }    // infinite: not seen

    Rect rect() const;    // in its own space, where the pivot is the origin
    Vector2 size() const;
    void set_size(const Vector2& size);    // sets sizeDelta so that this is the size
    void Stretch();                        // covers its parent from now on

    void GetWorldCorners(Vector3 corners[4]) const;    // lower left, upper left, upper right, lower right
    // Where the screen's point lies on the plane of this rectangle, in its own space. False when there is no such
    // point.
    bool ScreenPointToLocal(const Vector2& point, const Camera* camera, Vector2& local) const;
    bool Contains(const Vector2& screenPoint, const Camera* camera) const;
    bool Meet(const Ray& ray, Vector2& local, float& distance) const;

    void Place();                               // brings the transform up to date after the parent has changed
    void Place(const RectTransform* parent);    // the same, with the parent's rectangle; null: the parent has none
    static void PlaceMoved();                   // takes over where transforms on canvases were moved to by hand
    static RectTransform* Of(const Transform* transform);    // null for null

    // The active components of its object that a canvas needs, so that the canvas has to look at the rectangles alone.
    struct Widget {
        CanvasRenderer* renderer = nullptr;
        Graphic* graphic = nullptr;
        CanvasGroup* group = nullptr;
        Canvas* canvas = nullptr;
        Mask* mask = nullptr;
        RectMask2D* rectMask = nullptr;
    } widget;
    // Called by each of these components when it becomes active or inactive: Note(*this, &Widget::mask). If another one
    // has taken the place meanwhile, as when a component is replaced within a frame, the one that goes leaves it there.
    template <class T> static void Note(T& component, T* Widget::*place) {
        Widget* widget = WidgetOf(component);
        if (!widget) return;
        if (component.isActive()) widget->*place = &component;
        else if (widget->*place == &component) widget->*place = nullptr;
    }
    // Another number after each change of which widgets are active, or of how a canvas goes over them.
    static uint32_t widgetVersion() { return sWidgetVersion; }
    static void WidgetsChanged() { ++sWidgetVersion; }

    template <class F> static void Fields(F& field) {
        field("anchorMin", &RectTransform::mAnchorMin);
        field("anchorMax", &RectTransform::mAnchorMax);
        field("pivot", &RectTransform::mPivot);
        field("sizeDelta", &RectTransform::mSizeDelta);
        field("anchoredPosition", &RectTransform::mAnchoredPosition);
    }

private:
    // The record for the component's object, which is about to change. Null when that has no rectangle and needs none.
    static Widget* WidgetOf(const Component& component);
    void OnActiveChanged() override;
    void OnDestroy() override { WidgetsChanged(); }    // it may have been disabled
    void Set(Vector2& field, const Vector2& value);
    void PlaceChildren() const;
    Vector2 AnchorPoint(const RectTransform* parent) const;    // in the parent's space

    Vector2 mAnchorMin{0.5f, 0.5f}, mAnchorMax{0.5f, 0.5f}, mPivot{0.5f, 0.5f}, mSizeDelta{100, 100}, mAnchoredPosition;
    // When Place() last set the transform: the anchor point, the parent, and transform().placings().
    Vector2 mPlacedFrom;
    const Transform* mPlacedBelow = nullptr;
    uint32_t mPlacings = 0;
    bool mIsPlaced = false;

    static inline List& sMoved = *new List;
    static inline uint32_t sWidgetVersion = 1;
};

}
