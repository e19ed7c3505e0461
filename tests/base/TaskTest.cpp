#include <gtest/gtest.h>

#include "base/Make.h"
#include "base/Task.h"

using namespace Orvane;

namespace {
std::vector<Ref<Routine>> gWaiting;

struct NextFrame {
    bool await_ready() const { return false; }
    template <class P> void await_suspend(std::coroutine_handle<P> task) { gWaiting.push_back(&task.promise()); }
    void await_resume() const {}
};
void Frames(int count) {
    while (count--) {
        for (auto& task : std::exchange(gWaiting, {})) {
            if (task) task->Resume();
        }
        Graveyard::Clear();
    }
}

Task<int> After(int frames, int value) {
    while (frames--) co_await NextFrame();
    co_return value;
}
Task<> FailAfter(int frames) {
    co_await After(frames, 0);
    throw std::runtime_error("failed");
}

struct Loader : Living, std::enable_shared_from_this<Loader> {
    int* done;
    explicit Loader(int* d) : done(d) {}
    Task<> Load() { *done = co_await After(2, 1); }
    Task<> Save() {
        auto self = shared_from_this();
        *done = co_await After(2, 2);
    }
};
}

TEST(Task, RunsAtOnceUpToItsFirstRealWait) {
    Task<int> sum = [](int first) -> Task<int> { co_return first + co_await After(0, 2); }(1);
    EXPECT_TRUE(sum.IsDone());
    EXPECT_EQ(sum.await_resume(), 3);
}

TEST(Task, EndsWithItsObjectUnlessItHoldsIt) {
    int done = 0;
    Make<Loader>(&done)->Load();
    Frames(3);
    EXPECT_EQ(done, 0);
    Make<Loader>(&done)->Save();
    Frames(3);
    EXPECT_EQ(done, 2);
}

TEST(Task, StopsByItsRoutineAndEndsWhoeverWaits) {
    bool isPast = false;
    Ref<Routine> inner;
    auto outer = [](bool& past, Ref<Routine>& stop) -> Task<> {
        auto wait = After(5, 0);
        stop = wait.routine();
        co_await wait;
        past = true;
    }(isPast, inner);
    inner->Stop();
    EXPECT_TRUE(outer.IsDone());
    EXPECT_FALSE(isPast || inner);
}

TEST(Task, LosesNoException) {
    static int reported;
    reported = 0;
    Routine::onError = [](std::exception_ptr) { ++reported; };
    FailAfter(0);
    FailAfter(1);
    Frames(2);
    EXPECT_EQ(reported, 2);
    auto awaited = FailAfter(0);
    EXPECT_THROW(awaited.await_resume(), std::runtime_error);
    EXPECT_EQ(reported, 2);
}

TEST(Answer, WaitsForACallbackNowOrLater) {
    Delegate<void(std::string)> later;
    auto ask = [](Delegate<void(std::string)>& out) -> Task<std::string> {
        co_return co_await Answer<std::string>([&](auto answer) { out = answer; });
    };
    auto reply = ask(later);
    later("yes");
    later("twice");
    EXPECT_EQ(reply.await_resume(), "yes");
    ask(later);
    Routine::StopAll();
    EXPECT_FALSE(later);
}
