#pragma once
#include "base/Delegate.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Component.h"

namespace Orvane {

class Camera;
class RenderTexture;

// A component that the frame calls. An exception that leaves a callback is logged, and the next one runs.
class Behaviour : public Component {
public:
    virtual void OnStart() {}                                  // once, before its first step or update
    virtual void OnFixedUpdate() {}                            // on each fixed step
    virtual void OnUpdate() {}                                 // each frame, in the order of creation
    virtual void OnLateUpdate() {}                             // each frame, after all updates, routines and tasks
    virtual void OnPause(bool isPaused) { (void)isPaused; }    // the application goes to the background, or returns
    virtual void OnQuit() {}                                   // the application ends

    virtual void OnGui() {}    // each frame, after the cameras: shows a panel for debugging, see Gui
    virtual void OnRenderObject(Camera& camera) { (void)camera; }    // after each camera has drawn the scene

    // Called on a camera's own object, before and after it draws. OnRenderImage has to draw the source, which is what
    // the camera has drawn, into the target (none: the screen).
    virtual void OnPreRender() {}
    virtual void OnPostRender() {}
    virtual void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
        (void)source, (void)target;
    }

    // Makes the call after `delay` seconds and then every `period` seconds of real time, also while this behaviour is
    // inactive, until it is gone. A long frame makes one call; with `catchUp` all that were due in it. A period of 0:
    // one call, after `delay` seconds of game time.
    void Repeat(Delegate<void()> call, double delay, double period, bool catchUp = false);
    void Invoke(Delegate<void()> call, double delay) { Repeat(std::move(call), delay, 0); }

protected:
    Behaviour() = default;
    Behaviour(const Behaviour&) = default;

private:
    friend class SceneObject;
    friend class Frame;
    friend class CameraDrawing;
    enum Callback : uint16_t {
        START = 1,
        FIXED = 2,
        UPDATE = 4,
        LATE = 8,
        PAUSE = 16,
        QUIT = 32,
        RENDER_OBJECT = 64,
        PRE_RENDER = 128,
        POST_RENDER = 256,
        RENDER_IMAGE = 512,
        GUI = 1024
    };
    void OnActiveChanged() override;
    bool Has(Callback callback) const { return mCallbacks & callback; }
    bool mIsStarted = false;
    bool mIsTicking = false;    // started and active

    // Which callbacks a class has of its own, so that the frame calls no empty ones.
    template <class T> static constexpr uint16_t CallbacksOf() {
        auto has = [](auto own, auto base, uint16_t bit) -> uint16_t {
            return std::same_as<decltype(own), decltype(base)> ? 0 : bit;
        };
        return has(&T::OnStart, &Behaviour::OnStart, START) | has(&T::OnFixedUpdate, &Behaviour::OnFixedUpdate, FIXED) |
               has(&T::OnUpdate, &Behaviour::OnUpdate, UPDATE) | has(&T::OnLateUpdate, &Behaviour::OnLateUpdate, LATE) |
               has(&T::OnPause, &Behaviour::OnPause, PAUSE) | has(&T::OnQuit, &Behaviour::OnQuit, QUIT) |
               has(&T::OnRenderObject, &Behaviour::OnRenderObject, RENDER_OBJECT) |
               has(&T::OnPreRender, &Behaviour::OnPreRender, PRE_RENDER) |
               has(&T::OnPostRender, &Behaviour::OnPostRender, POST_RENDER) |
               has(&T::OnRenderImage, &Behaviour::OnRenderImage, RENDER_IMAGE) | has(&T::OnGui, &Behaviour::OnGui, GUI);
    }
};

}
