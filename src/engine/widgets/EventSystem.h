#pragma once
#include <string>
#include <vector>

#include "engine/objects/Behaviour.h"

namespace Orvane {

class Camera;
class SceneObject;

// Something of the UI or the scene that lies under a point of the screen.
struct PointerHit {
    Ref<SceneObject> object;
    Ref<Camera> camera;       // the camera that shows it; null: it lies right on the screen
    float cameraDepth = 0;    // this and what follows sort the hits: what is drawn later comes first
    int sortingOrder = 0;
    int order = 0;
    float distance = 0;
    bool IsInFrontOf(const PointerHit& other) const;
};

// What a mouse button or a finger is doing. Each has one record, which changes with every event.
class PointerEvent : public Living {
public:
    int pointerId = -1;    // fingers from 0; -1, -2, -3: left, right and middle mouse button
    int button = 0;
    Vector2 position;    // in screen pixels
    Vector2 delta;
    Vector2 pressPosition;
    Vector2 scrollDelta;
    Ref<Camera> pressCamera;    // the camera that showed what was pressed
    bool dragging = false;
    bool useDragThreshold = true;    // a handler of the potential drag may switch it off
    bool eligibleForClick = false;
    int clickCount = 0;
    double clickTime = 0;
    PointerHit hit;    // what lies under it now
    Ref<SceneObject> pointerEnter, pointerPress, lastPress, pointerDrag;
    // pointerEnter and the objects above it when the pointer came, innermost first.
    std::vector<Ref<SceneObject>> entered;
    Ref<SceneObject> pointerClick;    // hears the click; the press may have gone to an object above it
};

enum class PointerKind {
    Enter,
    Exit,
    Down,
    Up,
    Click,
    PotentialDrag,
    BeginDrag,
    Drag,
    EndDrag,
    Drop,
    Scroll,
    UpdateSelected,
    Select,
    Deselect,
    Move,
    Submit,
    Cancel
};

// The second base class of components that take pointer events and those of the selection.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    virtual bool Hears(PointerKind kind) const = 0;    // false: the event goes on to the object above

    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerExit(PointerEvent&) {}
    virtual void OnPointerDown(PointerEvent&) {}
    virtual void OnPointerUp(PointerEvent&) {}
    virtual void OnPointerClick(PointerEvent&) {}
    virtual void OnInitializePotentialDrag(PointerEvent&) {}
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}
    virtual void OnEndDrag(PointerEvent&) {}
    virtual void OnDrop(PointerEvent&) {}
    virtual void OnScroll(PointerEvent&) {}
    virtual void OnUpdateSelected(PointerEvent&) {}    // each frame while it is selected
    virtual void OnSelect(PointerEvent&) {}
    virtual void OnDeselect(PointerEvent&) {}
    virtual void OnMove(PointerEvent&) {}    // arrow keys; the way is in scrollDelta
    virtual void OnSubmit(PointerEvent&) {}
    virtual void OnCancel(PointerEvent&) {}
};

// Base of what finds the things under a point of the screen: a canvas finds its widgets, a PhysicsRaycaster colliders.
class PointerTarget {
public:
    virtual void FindHits(const Vector2& position, std::vector<PointerHit>& hits) = 0;

protected:
    void Join();
    void Leave();
    ~PointerTarget() { Leave(); }
};

class EventSystem;

// Turns the input into events of the UI. The event system asks the first of its modules that is enabled.
class InputModule : public Component {
public:
    virtual void Process(EventSystem& system);
};

// Sends pointer events to the UI, and knows which widget is selected.
class EventSystem : public Behaviour {
public:
    static EventSystem* current();    // the first that is enabled, or null

    std::vector<InputModule*> inputModules() const;    // of its object; one is made when there is none
    int dragThreshold = 10;                            // pixels

    void RaycastAll(const Vector2& position, std::vector<PointerHit>& hits) const;    // from front to back
    std::vector<PointerHit> RaycastAll(const Vector2& position) const;
    bool IsPointerOverObject(int pointerId = -1) const;

    SceneObject* selected() const { return mSelected.get(); }
    void Select(SceneObject* object);

    // Execute sends the event to the object alone, and returns whether it hears it. GetHandler finds the object that
    // hears such events: this one or the nearest above it; ExecuteHierarchy sends the event there, and returns that
    // object.
    static bool Execute(SceneObject* object, PointerKind kind, PointerEvent& event);
    static SceneObject* ExecuteHierarchy(SceneObject* object, PointerKind kind, PointerEvent& event);
    static SceneObject* GetHandler(SceneObject* object, PointerKind kind);

    // One step of a pointer, for input modules.
    PointerEvent& GetPointer(int pointerId);
    void Move(PointerEvent& pointer, const Vector2& position);
    void Press(PointerEvent& pointer);
    void Release(PointerEvent& pointer, bool isCanceled = false);
    void Leave(PointerEvent& pointer);    // the finger has left the screen

    template <class F> static void Fields(F& field) { field("dragThreshold", &EventSystem::dragThreshold); }

    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;    // ends all presses and hovering

private:
    void Hover(PointerEvent& pointer, SceneObject* object);
    void Process();

    Uncopied<std::vector<std::unique_ptr<PointerEvent>>> mPointers;
    Uncopied<Ref<SceneObject>> mSelected;
    mutable std::vector<PointerHit> mHits;
};

}
