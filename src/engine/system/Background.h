#pragma once
#include <functional>

#include "base/Clock.h"
#include "base/Task.h"
#include "engine/system/MainThread.h"

namespace Orvane {

void RunInBackground(std::function<void()> work);    // on one of a few threads; what was given first begins first

// Work off the main thread: `Image image = co_await Background([file] { return DecodeImage(file); });`
// The closure owns all that it uses, and touches nothing Living. The task goes on when the next frame begins, or a
// later one; under a test's clock always the next.
template <class F, class R = std::invoke_result_t<F&>> Task<R> Background(F work) {
    struct State {
        F work;
        std::optional<R> result;
        std::exception_ptr error;
    };
    auto state = std::make_shared<State>(State{std::move(work), {}, {}});
    co_await Answer<bool>([&](Delegate<void(bool)> answer) {
        auto run = [state, answer]() mutable {
            try {
                state->result.emplace(state->work());
            } catch (...) { state->error = std::current_exception(); }
            MainThread::Post([state = std::move(state), answer] { answer(true); });    // and frees it there
        };
        if (Clock::IsSet()) run();
        else RunInBackground(std::move(run));
    });
    if (state->error) std::rethrow_exception(state->error);
    co_return std::move(*state->result);
}

}
