#include "engine/widgets/ScrollRect.h"

#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "engine/widgets/Scrollbar.h"

namespace Orvane {

namespace {
    constexpr float WHEEL_STEP = 60;      // units
    constexpr float SLOWDOWN = 0.135f;    // what is left of the velocity after a second
    constexpr float SWING_BACK = 15;      // how quickly the way back over an end shrinks, per second
    constexpr float STIFFNESS = 0.55f;    // of the content that is pulled over its end

    // How far the content follows a pointer that pulls it so far over its end: never as far as the view is long.
    float Stretch(float way, float length) {
        return length > 0 ? (1 - 1 / (std::abs(way) * STIFFNESS / length + 1)) * length * (way < 0 ? -1.0f : 1.0f) : 0;
    }
}

RectTransform& ScrollRect::view() const { return viewport ? *viewport : *object().GetOrAddComponent<RectTransform>(); }

Rect ScrollRect::ContentIn(const RectTransform& view) const {
    content->Place();
    Rect own = content->rect();
    Matrix4 toView = view.transform().worldToLocal() * content->transform().localToWorld();
    Vector2 a(TransformPoint(toView, {own.x, own.y, 0})), b(TransformPoint(toView, {own.xMax(), own.yMax(), 0}));
    Vector2 low = glm::min(a, b), high = glm::max(a, b);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vector2 ScrollRect::GetPull(const Vector2& way) const {
    if (movement == ScrollMovement::Unrestricted) return {};
    Rect seen = view().rect(), whole = ContentIn(view());
    whole.x += way.x;
    whole.y += way.y;
    Vector2 pull;
    if (whole.x > seen.x || whole.width <= seen.width) pull.x = seen.x - whole.x;
    else if (whole.xMax() < seen.xMax()) pull.x = seen.xMax() - whole.xMax();
    if (whole.yMax() < seen.yMax() || whole.height <= seen.height) pull.y = seen.yMax() - whole.yMax();
    else if (whole.y > seen.y) pull.y = seen.y - whole.y;
    return {horizontal ? pull.x : 0, vertical ? pull.y : 0};
}

void ScrollRect::MoveBy(const Vector2& way) {
    if (way != Vector2()) content->set_anchoredPosition(content->anchoredPosition() + way);
}

Vector2 ScrollRect::normalizedPosition() const {
    if (!content) return {};
    Rect seen = view().rect(), whole = ContentIn(view());
    auto part = [](float way, float room, float none) { return room > 0.01f ? way / room : none; };
    return {part(seen.x - whole.x, whole.width - seen.width, 0), part(seen.y - whole.y, whole.height - seen.height, 1)};
}

void ScrollRect::set_normalizedPosition(const Vector2& position) {
    if (!content) return;
    Rect seen = view().rect(), whole = ContentIn(view());
    Vector2 room = glm::max(Vector2(whole.width - seen.width, whole.height - seen.height), Vector2(0));
    StopMovement();
    MoveBy((normalizedPosition() - position) * room);
}

bool ScrollRect::Hears(PointerKind kind) const {
    return kind == PointerKind::PotentialDrag || kind == PointerKind::BeginDrag || kind == PointerKind::Drag ||
           kind == PointerKind::EndDrag || kind == PointerKind::Scroll;
}

void ScrollRect::Hold(PointerEvent& event, const Vector2& position) {
    if (event.button != 0 || !content) return;
    if (view().ScreenPointToLocal(position, event.pressCamera.get(), mHeldAt)) mHolder = &event;
    mStart = content->anchoredPosition();
}

void ScrollRect::OnBeginDrag(PointerEvent& event) { Hold(event, event.pressPosition); }

void ScrollRect::OnEndDrag(PointerEvent& event) {
    if (mHolder.get() == &event) mHolder = {};
}

void ScrollRect::OnDrag(PointerEvent& event) {
    // A second finger had taken the drag over, and was lifted.
    if (!mHolder) Hold(event, event.position - event.delta);
    Vector2 local;
    if (mHolder.get() != &event || !content ||
        !view().ScreenPointToLocal(event.position, event.pressCamera.get(), local))
        return;
    Vector2 wanted = mStart + (local - mHeldAt) * Vector2(horizontal, vertical), now = content->anchoredPosition();
    Vector2 pull = GetPull(wanted - now);
    wanted += pull;
    if (movement == ScrollMovement::Elastic)
        wanted -= Vector2(Stretch(pull.x, view().size().x), Stretch(pull.y, view().size().y));
    MoveBy(wanted - now);
}

void ScrollRect::OnScroll(PointerEvent& event) {
    if (!content) return;
    Vector2 way = event.scrollDelta * Vector2(-WHEEL_STEP);
    if (horizontal && !vertical && way.x == 0) way.x = -way.y;    // one wheel serves both
    way *= Vector2(horizontal, vertical);
    StopMovement();
    MoveBy(way + GetPull(way));
}

void ScrollRect::OnEnable() {    // a clone takes over neither the pointer that drags the original nor its movement
    mHolder = {};
    StopMovement();
}

void ScrollRect::GoOn(float seconds) {
    Vector2 pull = GetPull({}), way;
    for (int axis = 0; axis < 2; ++axis) {
        if (pull[axis] != 0) {
            velocity[axis] = 0;
            way[axis] = std::abs(pull[axis]) < 0.1f ? pull[axis] : pull[axis] * (1 - std::exp(-SWING_BACK * seconds));
        } else if (velocity[axis] != 0) {
            velocity[axis] *= inertia ? std::pow(SLOWDOWN, seconds) : 0;
            if (std::abs(velocity[axis]) < 1) velocity[axis] = 0;
            way[axis] = velocity[axis] * seconds;
        }
    }
    if (movement == ScrollMovement::Clamped) way += GetPull(way);
    MoveBy(way);
}

void ScrollRect::FollowScrollbars() {
    Vector2 position = normalizedPosition(), wanted = position;
    for (int axis = 0; axis < 2; ++axis)
        if (const Scrollbar* bar = (axis ? verticalScrollbar : horizontalScrollbar).get())
            if (bar->value() != mBarValues[axis] && !std::isnan(mBarValues[axis])) wanted[axis] = bar->value();
    if (wanted != position) set_normalizedPosition(wanted);
}

void ScrollRect::ShowOnScrollbars() {
    if (!horizontalScrollbar && !verticalScrollbar) return;
    Rect seen = view().rect(), whole = ContentIn(view());
    Vector2 sizes(seen.width / std::max(whole.width, 0.01f), seen.height / std::max(whole.height, 0.01f));
    Vector2 values = glm::clamp(normalizedPosition(), Vector2(0), Vector2(1));
    Ref<ScrollRect> self = this;    // a listener of a scrollbar may destroy it
    for (int axis = 0; self && axis < 2; ++axis) {
        Ref<Scrollbar> bar = axis ? verticalScrollbar : horizontalScrollbar;
        if (!bar) continue;
        mBarValues[axis] = values[axis];
        bar->set_size(sizes[axis]);
        bar->set_value(values[axis]);
    }
}

void ScrollRect::OnLateUpdate() {
    if (!content) return;
    FollowScrollbars();
    float seconds = Time::unscaledDelta();
    if (!mHolder) GoOn(seconds);
    else if (inertia && seconds > 0)
        velocity += ((content->anchoredPosition() - mBefore) / seconds - velocity) * std::min(seconds * 10, 1.0f);
    mBefore = content->anchoredPosition();

    Vector2 position = normalizedPosition();
    bool hasMoved = position != mTold && !std::isnan(mTold.x);
    mTold = position;
    Ref<ScrollRect> self = this;
    ShowOnScrollbars();    // also when it hasn't moved: the content may have grown
    if (self && hasMoved) onValueChanged(position);
}

}
