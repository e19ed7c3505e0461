#pragma once
#include "base/Delegate.h"
#include "engine/Component.h"

namespace Orvane {

// A component that the frame calls. An exception that leaves a callback is logged, and the next one runs.
class Behaviour : public Component {
public:
    virtual void OnStart() {}                // once, before its first step or update
    virtual void OnFixedUpdate() {}          // on each fixed step
    virtual void OnUpdate() {}               // each frame, in the order of creation
    virtual void OnLateUpdate() {}           // each frame, after all updates, routines and tasks
    virtual void OnPause(bool isPaused) { (void)isPaused; }     // the application goes to the background, or returns
    virtual void OnQuit() {}                 // the application ends

    // Calls on after `delay` and then every `period` seconds of game time, also while inactive, until this behaviour
    // is gone. At most once a frame, unless it catches up: then as often as was due. Without a period: once.
    void Repeat(Delegate<void()> call, double delay, double period, bool catchUp = false);
    void Invoke(Delegate<void()> call, double delay) { Repeat(std::move(call), delay, 0); }
    void StopRepeats();

protected:
    Behaviour() = default;
    Behaviour(const Behaviour&) = default;

private:
    friend class SceneObject;
    friend class Frame;
    enum Callback : uint8_t { START = 1, FIXED = 2, UPDATE = 4, LATE = 8, PAUSE = 16, QUIT = 32 };
    void OnActiveChanged() override;
    bool mIsStarted = false;
    bool mIsTicking = false;                 // started and active

    // Which callbacks a class has of its own, so that the frame calls no empty ones.
    template <class T> static constexpr uint8_t CallbacksOf() {
        auto has = [](auto own, auto base, uint8_t bit) -> uint8_t { return std::same_as<decltype(own), decltype(base)> ? 0 : bit; };
        return has(&T::OnStart, &Behaviour::OnStart, START) | has(&T::OnFixedUpdate, &Behaviour::OnFixedUpdate, FIXED) |
               has(&T::OnUpdate, &Behaviour::OnUpdate, UPDATE) | has(&T::OnLateUpdate, &Behaviour::OnLateUpdate, LATE) |
               has(&T::OnPause, &Behaviour::OnPause, PAUSE) | has(&T::OnQuit, &Behaviour::OnQuit, QUIT);
    }
};

}
