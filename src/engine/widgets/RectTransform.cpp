#include "engine/widgets/RectTransform.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Selectable.h"

namespace Orvane {

RectTransform* RectTransform::Of(const Transform* transform) {
    return transform ? transform->object().GetComponent<RectTransform>() : nullptr;
}

RectTransform::Widget* RectTransform::WidgetOf(const Component& component) {
    WidgetsChanged();
    RectTransform* rect =
        component.isActive() ? component.object().GetOrAddComponent<RectTransform>() : Of(&component.transform());
    return rect ? &rect->widget : nullptr;
}

Vector2 RectTransform::size() const {
    if (mAnchorMin == mAnchorMax) return mSizeDelta;
    const RectTransform* parent = Of(transform().parent());
    return parent ? parent->size() * (mAnchorMax - mAnchorMin) + mSizeDelta : mSizeDelta;
}

Rect RectTransform::rect() const {
    Vector2 size = this->size(), corner = -mPivot * size;
    return {corner.x, corner.y, size.x, size.y};
}

Vector2 RectTransform::AnchorPoint(const RectTransform* parent) const {
    if (!parent) return {};
    return parent->size() * (mAnchorMin + (mAnchorMax - mAnchorMin) * mPivot - parent->mPivot);
}

RectTransform::RectTransform(const RectTransform& other) : Component(other), TransformWatch(other) {
    const_cast<RectTransform&>(other).Place();    // a move by hand that it hasn't seen yet counts for the copy
    mAnchorMin = other.mAnchorMin;
    mAnchorMax = other.mAnchorMax;
    mPivot = other.mPivot;
    mSizeDelta = other.mSizeDelta;
    mAnchoredPosition = other.mAnchoredPosition;
    mIsPlaced = true;    // the copied transform was never moved
}

void RectTransform::Place() { Place(Of(transform().parent())); }

void RectTransform::Place(const RectTransform* parent) {
    Transform& transform = this->transform();
    Vector2 anchor = AnchorPoint(parent), now(transform.localPosition());
    bool isMoved = mIsPlaced ? transform.placings() != mPlacings : mAnchoredPosition == Vector2() && now != Vector2();
    if (isMoved) mAnchoredPosition = now - (mIsPlaced && mPlacedBelow == transform.parent() ? mPlacedFrom : anchor);
    bool hasNewParent = mIsPlaced && mPlacedBelow != transform.parent();
    mPlacedFrom = anchor;
    mPlacedBelow = transform.parent();
    mIsPlaced = true;
    Vector2 wanted = anchor + mAnchoredPosition;
    if (wanted != now) transform.set_localPosition({wanted, transform.localPosition().z});
    mPlacings = transform.placings();
    if (hasNewParent) Selectable::ShowStates(object());    // the groups above it are others
}

void RectTransform::PlaceMoved() {
    TakeMoved(sMoved, [](TransformWatch& watch) {
        auto& rect = static_cast<RectTransform&>(watch);
        const Transform* parent = rect.transform().parent();
        if (!parent || !rect.mIsPlaced || rect.transform().placings() == rect.mPlacings) return;
        if (auto* canvas = parent->object().GetComponentInParent<Canvas>(); canvas && canvas->isActive()) rect.Place();
    });
}

void RectTransform::OnActiveChanged() {
    WidgetsChanged();
    isActive() ? Watch(transform()) : Unwatch();
}

void RectTransform::PlaceChildren() const {
    for (Transform* child : transform().children()) {
        RectTransform* rect = Of(child);
        if (!rect) continue;
        rect->Place();
        if (rect->mAnchorMin != rect->mAnchorMax) rect->PlaceChildren();
    }
}

void RectTransform::Set(Vector2& field, const Vector2& value) {
    Place();
    if (field == value) return;
    field = value;
    Place();
    if (&field != &mAnchoredPosition) PlaceChildren();
}

const Vector2& RectTransform::anchoredPosition() {
    Place();
    return mAnchoredPosition;
}

void RectTransform::set_size(const Vector2& size) { set_sizeDelta(mSizeDelta + size - this->size()); }

void RectTransform::Stretch() {
    set_anchorMin({0, 0});
    set_anchorMax({1, 1});
    set_sizeDelta({});
    set_anchoredPosition({});
}

void RectTransform::GetWorldCorners(Vector3 corners[4]) const {
    Rect r = rect();
    const Vector2 own[] = {{r.x, r.y}, {r.x, r.yMax()}, {r.xMax(), r.yMax()}, {r.xMax(), r.y}};
    for (int i = 0; i < 4; ++i) corners[i] = transform().TransformPoint({own[i], 0});
}

bool RectTransform::Meet(const Ray& ray, Vector2& local, float& distance) const {
    const Matrix4& world = transform().localToWorld();
    Vector3 right(world[0]), up(world[1]), way = ray.origin - Vector3(world[3]);
    Vector3 normal = glm::cross(right, up);
    float slope = glm::dot(ray.direction, normal);
    distance = -glm::dot(way, normal) / slope;
    Vector3 point = way + ray.direction * distance;
    Vector2 along(glm::dot(point, right), glm::dot(point, up));    // right and up may be skewed: solve for both
    float rr = glm::dot(right, right), uu = glm::dot(up, up), ru = glm::dot(right, up), det = rr * uu - ru * ru;
    local = Vector2(along.x * uu - along.y * ru, along.y * rr - along.x * ru) / det;
    return std::isfinite(local.x) && std::isfinite(local.y);
}

bool RectTransform::ScreenPointToLocal(const Vector2& point, const Camera* camera, Vector2& local) const {
    float distance;
    return Meet(camera ? camera->ScreenPointToRay({point, 0}) : Ray{{point, 0}, FORWARD}, local, distance);
}

bool RectTransform::Contains(const Vector2& screenPoint, const Camera* camera) const {
    Vector2 local;
    return ScreenPointToLocal(screenPoint, camera, local) && rect().Contains(local);
}

}
