#pragma once
#include <functional>
#include <vector>

#include "base/Task.h"

namespace Orvane {

// The heart of the engine: one call, one frame. ARCHITECTURE.md tells what happens in which order.
class Frame {
public:
    static void Run();                  // as much time has passed as really has
    static void Run(double seconds);    // exactly so much has passed, for whoever reads the frame's time
    static void Run(double seconds, int frames) {
        while (frames-- > 0) Run(seconds);
    }

    // Further work of the engine at its moment in each frame, in the order in which it was added.
    enum Moment {
        INPUT,
        AGENTS,     // before the updates: who walks by itself
        MOTIONS,    // between the updates and the late updates: bones,
        EFFECTS,    // and what follows them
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
    static void TellDrawn(class Camera& camera);    // behaviours that draw after each camera
    static const std::vector<class Behaviour*>& GuiBehaviours();
    static void Forget();    // some registered behaviour is gone
    static void End();       // the last moment of a frame
};

}
