#pragma once
#include <functional>
#include <vector>

#include "base/Task.h"

namespace Orvane {

// Each call of Run is one frame. ARCHITECTURE.md tells what happens in which order.
class Frame {
public:
    static void Run();                  // as long after the last one as the clock says
    static void Run(double seconds);    // as if it came exactly this long after the last one
    static void Run(double seconds, int frames) {
        while (frames-- > 0) Run(seconds);
    }

    // Further work of the engine at its moment in each frame, in the order in which it was added.
    enum Moment {
        INPUT,
        AGENTS,     // before the updates: navigation agents walk
        MOTIONS,    // after the updates: motions move bones
        EFFECTS,    // after MOTIONS, before the late updates: particles fly
        DRAW,
        MOMENTS
    };
    static void Add(Moment moment, std::function<void()> work);

    static void Pause(bool isPaused);    // tells all behaviours that the application sleeps or wakes
    static void Quit();                  // tells all behaviours, then ends every object and task

private:
    friend class SceneObject;
    friend class Behaviour;
    friend class FrameWait;
    friend class CameraDrawing;
    friend class Gui;
    static void Register(class Behaviour& behaviour, uint16_t callbacks);
    static void TellDrawn(class Camera& camera);    // calls the OnRenderObject of all behaviours that have one
    static const std::vector<class Behaviour*>& GuiBehaviours();
    static void Forget();    // called when a registered behaviour is gone
    static void End();       // the last moment of a frame
};

}
