#include "engine/widgets/EventSystem.h"

#include <algorithm>
#include <tuple>

#include "engine/drawing/Camera.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    std::vector<EventSystem*>& systems = *new std::vector<EventSystem*>;
    std::vector<PointerTarget*>& targets = *new std::vector<PointerTarget*>;

    constexpr double DOUBLE_CLICK = 0.3;

    using Callback = void (PointerHandler::*)(PointerEvent&);
    constexpr Callback CALLBACKS[] = {
        &PointerHandler::OnPointerEnter, &PointerHandler::OnPointerExit,  &PointerHandler::OnPointerDown,
        &PointerHandler::OnPointerUp,    &PointerHandler::OnPointerClick, &PointerHandler::OnInitializePotentialDrag,
        &PointerHandler::OnBeginDrag,    &PointerHandler::OnDrag,         &PointerHandler::OnEndDrag,
        &PointerHandler::OnDrop,         &PointerHandler::OnScroll,       &PointerHandler::OnUpdateSelected,
        &PointerHandler::OnSelect,       &PointerHandler::OnDeselect,     &PointerHandler::OnMove,
        &PointerHandler::OnSubmit,       &PointerHandler::OnCancel};

    PointerHandler* HandlerIn(Component* component, PointerKind kind) {
        if (!component->isActive()) return nullptr;
        auto* handler = dynamic_cast<PointerHandler*>(component);
        return handler && handler->Hears(kind) ? handler : nullptr;
    }

    bool Hears(const SceneObject& object, PointerKind kind) {
        for (Component* component : object.components())
            if (HandlerIn(component, kind)) return true;
        return false;
    }
}

bool PointerHit::IsInFrontOf(const PointerHit& other) const {
    auto rank = [](const PointerHit& hit) {
        return std::tuple(!hit.camera, hit.cameraDepth, hit.sortingOrder, -hit.distance, hit.order);
    };
    return rank(*this) > rank(other);
}

void PointerTarget::Join() {
    if (std::find(targets.begin(), targets.end(), this) == targets.end()) targets.push_back(this);
}
void PointerTarget::Leave() { std::erase(targets, this); }

EventSystem* EventSystem::current() { return systems.empty() ? nullptr : systems[0]; }

void EventSystem::OnAwake() {
    Input::Attach();
    static bool isAttached = (Frame::Add(Frame::INPUT,
                                         [] {
                                             if (EventSystem* system = current()) system->Process();
                                         }),
                              true);
    (void)isAttached;
}

void EventSystem::OnEnable() { systems.push_back(this); }

void EventSystem::OnDisable() {
    std::erase(systems, this);
    for (size_t i = 0; i < mPointers.size(); ++i) {
        Release(*mPointers[i], true);
        Leave(*mPointers[i]);
    }
}

std::vector<InputModule*> EventSystem::inputModules() const { return object().GetComponents<InputModule>(); }

void EventSystem::Process() {
    InputModule* module = nullptr;
    bool hasAny = false;
    for (Component* component : object().components()) {
        auto* candidate = dynamic_cast<InputModule*>(component);
        hasAny |= candidate != nullptr;
        if (!module && candidate && candidate->isActive()) module = candidate;
    }
    if (!hasAny) module = object().AddComponent<InputModule>();
    if (module) module->Process(*this);
}

void EventSystem::RaycastAll(const Vector2& position, std::vector<PointerHit>& hits) const {
    hits.clear();
    for (size_t i = 0; i < targets.size(); ++i) targets[i]->FindHits(position, hits);
    std::sort(hits.begin(), hits.end(), [](const PointerHit& a, const PointerHit& b) { return a.IsInFrontOf(b); });
}

std::vector<PointerHit> EventSystem::RaycastAll(const Vector2& position) const {
    std::vector<PointerHit> hits;
    RaycastAll(position, hits);
    return hits;
}

bool EventSystem::IsPointerOverObject(int pointerId) const {
    // The record of a finger that is being lifted has left all objects already, and that of the mouse doesn't follow
    // the finger that stands for it. For both, what lies there counts.
    if (pointerId == -1 && Input::isMouseFinger()) return !RaycastAll(Input::mousePosition()).empty();
    for (auto& touch : Input::touches())
        if (touch.fingerId == pointerId) return !RaycastAll(touch.position).empty();
    for (auto& pointer : mPointers)
        if (pointer->pointerId == pointerId) return bool(pointer->pointerEnter);
    return false;
}

void EventSystem::Select(SceneObject* object) {
    if (object == mSelected.get()) return;
    PointerEvent& event = GetPointer(-1);
    Ref<SceneObject> before = mSelected;
    mSelected = object;
    Execute(before.get(), PointerKind::Deselect, event);
    if (mSelected.get() == object) Execute(object, PointerKind::Select, event);
}

bool EventSystem::Execute(SceneObject* object, PointerKind kind, PointerEvent& event) {
    if (!object) return false;
    bool isHeard = false;
    Ref<SceneObject> target = object;
    for (size_t i = 0; target && i < object->components().size(); ++i) {
        PointerHandler* handler = HandlerIn(object->components()[i], kind);
        if (!handler) continue;
        isHeard = true;
        Guard([&] { (handler->*CALLBACKS[size_t(kind)])(event); });
    }
    return isHeard;
}

SceneObject* EventSystem::GetHandler(SceneObject* object, PointerKind kind) {
    for (Transform* at = object ? &object->transform : nullptr; at; at = at->parent())
        if (Hears(at->object(), kind)) return &at->object();
    return nullptr;
}

SceneObject* EventSystem::ExecuteHierarchy(SceneObject* object, PointerKind kind, PointerEvent& event) {
    SceneObject* handler = GetHandler(object, kind);
    Execute(handler, kind, event);
    return handler;
}

PointerEvent& EventSystem::GetPointer(int pointerId) {
    for (auto& pointer : mPointers)
        if (pointer->pointerId == pointerId) return *pointer;
    mPointers.push_back(std::make_unique<PointerEvent>());
    mPointers.back()->pointerId = pointerId;
    mPointers.back()->button = pointerId < 0 ? -1 - pointerId : 0;
    return *mPointers.back();
}

// Sends Exit to all objects that the pointer has left, innermost first, then Enter to those that it has entered.
void EventSystem::Hover(PointerEvent& pointer, SceneObject* object) {
    if (pointer.pointerEnter.get() == object && (object || pointer.entered.empty())) return;
    pointer.pointerEnter = object;
    std::vector<Ref<SceneObject>> now;
    for (Transform* at = object ? &object->transform : nullptr; at; at = at->parent()) now.push_back(&at->object());
    const auto before = std::exchange(pointer.entered, now);
    auto tell = [&](PointerKind kind, const auto& objects, const auto& others) {
        for (auto& each : objects)
            if (std::find(others.begin(), others.end(), each) == others.end()) Execute(each.get(), kind, pointer);
    };
    tell(PointerKind::Exit, before, now);
    tell(PointerKind::Enter, now, before);
}

void EventSystem::Leave(PointerEvent& pointer) {
    pointer.hit = {};
    Hover(pointer, nullptr);
}

void EventSystem::Move(PointerEvent& pointer, const Vector2& position) {
    pointer.delta = position - pointer.position;
    pointer.position = position;
    RaycastAll(position, mHits);
    pointer.hit = mHits.empty() ? PointerHit{} : mHits[0];
    Hover(pointer, pointer.hit.object.get());

    if (!pointer.pointerDrag || pointer.delta == Vector2()) return;
    if (!pointer.dragging) {
        float way = glm::length(position - pointer.pressPosition);
        if (pointer.useDragThreshold && way < float(dragThreshold)) return;
        pointer.dragging = true;
        Execute(pointer.pointerDrag.get(), PointerKind::BeginDrag, pointer);
        if (pointer.pointerPress != pointer.pointerDrag) {    // as when a list is dragged by a button in it
            Execute(pointer.pointerPress.get(), PointerKind::Up, pointer);
            pointer.pointerPress = {};
            pointer.eligibleForClick = false;
        }
        // What lies around the dragged widget gets no click either, as a button around a slider.
        if (pointer.pointerDrag && pointer.pointerClick && pointer.pointerDrag != pointer.pointerClick &&
            pointer.pointerDrag->transform.IsChildOf(pointer.pointerClick->transform))
            pointer.eligibleForClick = false;
    }
    Execute(pointer.pointerDrag.get(), PointerKind::Drag, pointer);
}

void EventSystem::Press(PointerEvent& pointer) {
    auto over = [&] { return pointer.hit.object.get(); };    // null once a handler has destroyed it
    pointer.pressPosition = pointer.position;
    pointer.pressCamera = pointer.hit.camera;
    pointer.eligibleForClick = pointer.useDragThreshold = true;
    pointer.dragging = false;
    Select(GetHandler(over(), PointerKind::Select));

    pointer.pointerClick = GetHandler(over(), PointerKind::Click);
    Ref<SceneObject> pressed = ExecuteHierarchy(over(), PointerKind::Down, pointer);
    if (!pressed) pressed = pointer.pointerClick;
    bool isAgain = pressed && pressed == pointer.lastPress && Time::realtime() - pointer.clickTime < DOUBLE_CLICK;
    pointer.clickCount = isAgain ? pointer.clickCount + 1 : 1;
    pointer.clickTime = Time::realtime();
    pointer.pointerPress = pointer.lastPress = pressed;
    pointer.pointerDrag = GetHandler(over(), PointerKind::Drag);
    Execute(pointer.pointerDrag.get(), PointerKind::PotentialDrag, pointer);
}

void EventSystem::Release(PointerEvent& pointer, bool isCanceled) {
    Ref<SceneObject> pressed = pointer.pointerPress, dragged = pointer.pointerDrag, clicked = pointer.pointerClick;
    bool wasDragging = pointer.dragging, isClick = pointer.eligibleForClick && !isCanceled;
    Execute(pressed.get(), PointerKind::Up, pointer);
    SceneObject* over = pointer.hit.object.get();
    if (isClick && clicked && clicked.get() == GetHandler(over, PointerKind::Click))
        Execute(clicked.get(), PointerKind::Click, pointer);
    else if (wasDragging && !isCanceled) ExecuteHierarchy(over, PointerKind::Drop, pointer);
    if (wasDragging) Execute(dragged.get(), PointerKind::EndDrag, pointer);
    pointer.eligibleForClick = pointer.dragging = false;
    pointer.pointerPress = pointer.pointerDrag = pointer.pointerClick = {};
}

void InputModule::Process(EventSystem& system) {
    PointerEvent& left = system.GetPointer(-1);
    Ref<EventSystem> alive = &system;
    auto isGone = [&] { return !alive || !alive->isActive(); };    // a handler may end the system itself
    system.Execute(system.selected(), PointerKind::UpdateSelected, left);

    for (size_t i = 0; !isGone() && i < Input::touches().size(); ++i) {
        Touch touch = Input::touches()[i];
        PointerEvent& finger = system.GetPointer(touch.fingerId);
        if (touch.phase == TouchPhase::Began) finger.position = touch.position;
        system.Move(finger, touch.position);
        if (isGone()) return;
        if (touch.phase == TouchPhase::Began) system.Press(finger);
        if (isGone() || (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled)) continue;
        system.Release(finger, touch.phase == TouchPhase::Canceled);
        if (!isGone()) system.Leave(finger);
    }
    for (int button = 0; button < 3 && !Input::isMouseFinger() && !isGone(); ++button) {
        PointerEvent& pointer = system.GetPointer(-1 - button);
        if (button == 0 || Input::IsMouseHeld(button) || Input::IsMouseUp(button))
            system.Move(pointer, Input::mousePosition());
        if (!isGone() && Input::IsMouseDown(button)) system.Press(pointer);
        if (!isGone() && Input::IsMouseUp(button)) system.Release(pointer);
    }
    if (isGone()) return;

    if (Input::wheel() != Vector2()) {
        left.scrollDelta = Input::wheel();
        system.ExecuteHierarchy(left.hit.object.get(), PointerKind::Scroll, left);
    }
    if (isGone() || !system.selected()) return;
    Vector2 way(float(Input::IsKeyDown(KeyCode::Right)) - float(Input::IsKeyDown(KeyCode::Left)),
                float(Input::IsKeyDown(KeyCode::Up)) - float(Input::IsKeyDown(KeyCode::Down)));
    if (way != Vector2()) {
        left.scrollDelta = way;
        system.Execute(system.selected(), PointerKind::Move, left);
    }
    if (Input::IsKeyDown(KeyCode::Return) || Input::IsKeyDown(KeyCode::KeypadEnter))
        system.Execute(system.selected(), PointerKind::Submit, left);
    if (!isGone() && Input::IsKeyDown(KeyCode::Escape)) system.Execute(system.selected(), PointerKind::Cancel, left);
}

}
