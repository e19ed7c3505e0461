#include "engine/objects/Frame.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "base/Clock.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/AudioMixer.h"
#include "engine/system/Log.h"
#include "engine/system/MainThread.h"
#include "engine/system/Settings.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "engine/widgets/Gui.h"

namespace Orvane {

namespace {
    // Never destroyed, since destructors that run at the end of the process still use it.
    struct State {
        std::deque<std::function<void()>> moments[Frame::MOMENTS];    // works may add further ones
        std::vector<Behaviour*> fresh, fixed, updates, lates, drawers, pauses, quits, guis;
        bool hasGone = false;

        struct Wait {
            Ref<Routine> waiter;
            double until;
        };
        std::vector<Wait> frameWaits, resuming, sleeps, realSleeps, endWaits;

        struct Repeated {
            Ref<Behaviour> owner;
            Delegate<void()> call;
            double next, period;
            bool catchUp;
        };
        std::vector<Repeated> repeated;
        double fixedRest = 0, lastStopwatch = -1;
    };
    State& state = *new State;

    template <void (Behaviour::*Callback)()> void CallAll(std::vector<Behaviour*>& all, const auto& isDue) {
        for (size_t i = 0; i < all.size();) {
            try {    // one for the whole walk; after an exception it goes on with the next behaviour
                for (; i < all.size(); ++i)
                    if (Behaviour* behaviour = all[i]; isDue(behaviour)) (behaviour->*Callback)();
            } catch (...) {
                Log::Exception(std::current_exception());
                ++i;
            }
        }
    }

    void RunMoment(Frame::Moment moment) {
        auto& works = state.moments[moment];
        for (size_t i = 0; i < works.size(); ++i) Guard(works[i]);
    }

    void Resume(std::vector<State::Wait>& waits, double now) {
        if (waits.empty()) return;
        state.resuming.swap(waits);    // a task that waits again now goes on in the next frame
        size_t kept = 0;
        for (size_t i = 0; i < state.resuming.size(); ++i) {
            auto wait = state.resuming[i];
            if (wait.until > now) state.resuming[kept++] = wait;
            else if (wait.waiter) wait.waiter->Resume();
        }
        state.resuming.resize(kept);
        if (kept == 0) return;
        state.resuming.insert(state.resuming.end(), waits.begin(), waits.end());
        waits.clear();
        state.resuming.swap(waits);
    }

    // What repeats serves the network and the timers, which go on while the game stands still.
    double TimeFor(double period) { return period > 0 ? Time::realtime() : Time::now(); }

    void RunRepeated() {
        size_t count = state.repeated.size();
        for (size_t i = 0; i < count; ++i) {
            const double period = state.repeated[i].period, now = TimeFor(period);
            while (state.repeated[i].owner && state.repeated[i].next <= now) {
                auto call = state.repeated[i].call;
                bool catchUp = state.repeated[i].catchUp;
                if (period <= 0) state.repeated[i].owner = {};
                else
                    state.repeated[i].next =
                        catchUp ? state.repeated[i].next + period : std::max(state.repeated[i].next + period, now);
                Guard(call);
                if (!catchUp) break;
            }
        }
        std::erase_if(state.repeated, [](auto& repeated) { return !repeated.owner; });
    }
}

void FrameWait::Add(Ref<Routine> waiter) const {
    bool isSleep = mKind == SECONDS || mKind == REAL_SECONDS;
    switch (isSleep && mSeconds <= 0 ? NEXT_FRAME : mKind) {
        case NEXT_FRAME: state.frameWaits.push_back({waiter, double(Time::frame() + 1)}); break;
        case SECONDS: state.sleeps.push_back({waiter, Time::now() + mSeconds}); break;
        case REAL_SECONDS: state.realSleeps.push_back({waiter, Time::realtime() + mSeconds}); break;
        case END_OF_FRAME: state.endWaits.push_back({waiter, 0}); break;
    }
}

void Behaviour::Repeat(Delegate<void()> call, double delay, double period, bool catchUp) {
    state.repeated.push_back({this, std::move(call), TimeFor(period) + delay, period, catchUp});
}

void Behaviour::OnActiveChanged() {
    mIsTicking = isActive() && mIsStarted;
    if (mIsStarted) return;
    if (isActive()) state.fresh.push_back(this);
    else state.hasGone = true;    // it may still be on the list `fresh`
}

void Frame::Register(Behaviour& behaviour, uint16_t callbacks) {
    if (callbacks & Behaviour::FIXED) state.fixed.push_back(&behaviour);
    if (callbacks & Behaviour::UPDATE) state.updates.push_back(&behaviour);
    if (callbacks & Behaviour::LATE) state.lates.push_back(&behaviour);
    if (callbacks & Behaviour::RENDER_OBJECT) state.drawers.push_back(&behaviour);
    if (callbacks & Behaviour::PAUSE) state.pauses.push_back(&behaviour);
    if (callbacks & Behaviour::QUIT) state.quits.push_back(&behaviour);
    if (callbacks & Behaviour::GUI) {
        Gui::Attach();
        state.guis.push_back(&behaviour);
    }
}

void Frame::TellDrawn(Camera& camera) {
    for (size_t i = 0; i < state.drawers.size(); ++i)
        if (Behaviour* behaviour = state.drawers[i]; behaviour->isActive())
            Guard([&] { behaviour->OnRenderObject(camera); });
}

const std::vector<Behaviour*>& Frame::GuiBehaviours() { return state.guis; }

void Frame::Forget() { state.hasGone = true; }

void Frame::Add(Moment moment, std::function<void()> work) { state.moments[moment].push_back(std::move(work)); }

void Frame::Run() {
    double now = Clock::Stopwatch();
    double passed = state.lastStopwatch < 0 ? 0 : std::max(now - state.lastStopwatch, 0.0);
    state.lastStopwatch = now;
    Run(passed);
}

void Frame::Run(double seconds) {
    if (!Routine::onError) Routine::onError = [](std::exception_ptr error) { Log::Exception(error); };

    ++Time::sFrame;
    Time::sUnscaledDelta = float(seconds);
    Time::sRealtime += seconds;
    // Scripts set the scale, perhaps by a division by 0: the clock would never be a number again.
    const float scale = std::isfinite(Time::scale) ? std::clamp(Time::scale, 0.0f, 100.0f) : 1;
    double delta = std::min(seconds, double(Time::maxDelta)) * scale;
    Time::sDelta = float(delta);
    Time::sNow += delta;

    MainThread::RunPosted();
    Log::Deliver();
    RunMoment(INPUT);

    CallAll<&Behaviour::OnStart>(state.fresh, [](Behaviour* behaviour) {
        if (!behaviour->isActive() || behaviour->mIsStarted) return false;
        return behaviour->mIsStarted = behaviour->mIsTicking = true;
    });
    state.fresh.clear();

    auto isTicking = [](Behaviour* behaviour) { return behaviour->mIsTicking; };
    state.fixedRest += delta;
    for (int steps = 0; state.fixedRest >= Time::fixedDelta && Time::fixedDelta > 0; ++steps) {
        state.fixedRest = steps < 100 ? state.fixedRest - Time::fixedDelta : 0;
        CallAll<&Behaviour::OnFixedUpdate>(state.fixed, isTicking);
    }
    RunMoment(AGENTS);
    CallAll<&Behaviour::OnUpdate>(state.updates, isTicking);

    RunRepeated();
    Resume(state.frameWaits, double(Time::frame()));
    Resume(state.sleeps, Time::now());
    Resume(state.realSleeps, Time::realtime());
    RunMoment(MOTIONS);
    RunMoment(EFFECTS);

    CallAll<&Behaviour::OnLateUpdate>(state.lates, isTicking);
    RunMoment(DRAW);
    Resume(state.endWaits, 0);
    End();
}

void Frame::End() {
    SceneObject::BuryDoomed();
    do {    // again for the objects of templates that go with their last owner
        if (!std::exchange(state.hasGone, false)) continue;
        for (auto* all : {&state.fresh, &state.fixed, &state.updates, &state.lates, &state.drawers, &state.pauses,
                          &state.quits, &state.guis})
            std::erase_if(*all, [](Behaviour* behaviour) { return behaviour->mIsDoomed && !behaviour->mIsAwake; });
    } while (Graveyard::Clear());
}

void Frame::Pause(bool isPaused) {
    AudioMixer::Pause(isPaused);
    for (size_t i = 0; i < state.pauses.size(); ++i)
        if (Behaviour* behaviour = state.pauses[i]; behaviour->isActive()) Guard([&] { behaviour->OnPause(isPaused); });
    if (isPaused) Settings::Save();    // phones may end a paused program without notice
}

void Frame::Quit() {
    CallAll<&Behaviour::OnQuit>(state.quits, [](Behaviour* behaviour) { return behaviour->isActive(); });
    for (size_t s = SceneObject::SceneCount(); s-- > 0;)
        while (!SceneObject::Roots(s).empty()) DestroyNow(&SceneObject::Roots(s).back()->object());
    Routine::StopAll();
    End();
}

}
