#pragma once
#include <vector>

#include "base/Delegate.h"
#include "engine/drawing/Camera.h"

namespace Orvane {

struct Sphere {
    Vector3 center;
    float radius = 0;
};

// Tells which of many spheres come into a camera's sight and leave it. Looked at once a frame, before the cameras draw.
class CullingGroup : public Living {
public:
    CullingGroup();
    ~CullingGroup();
    CullingGroup(const CullingGroup&) = delete;

    struct Event {
        size_t index;
        bool hasBecomeVisible;    // else it is out of sight now
    };
    Delegate<void(Event)> onStateChanged;
    Ref<Camera> targetCamera;    // none: nothing is looked at

    // The caller's own array, which has to outlive this group or the next call.
    void SetBoundingSpheres(const Sphere* spheres) { mSpheres = spheres; }
    void SetBoundingSphereCount(size_t count);    // every sphere is told of afresh after it
    void Dispose();                               // from now on the spheres are neither looked at nor told of

private:
    friend class Graphics;
    enum State : uint8_t { UNKNOWN, VISIBLE, INVISIBLE };
    void Update();
    static void UpdateAll();
    static std::vector<CullingGroup*>& sAll;
    const Sphere* mSpheres = nullptr;
    std::vector<State> mStates;
};

}
