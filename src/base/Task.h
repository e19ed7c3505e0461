#pragma once
#include <concepts>
#include <coroutine>
#include <exception>
#include <optional>
#include <utility>
#include <vector>

#include "base/Delegate.h"

namespace Orvane {

struct TaskStopped {};    // thrown into a task whose awaited task was stopped; ends it, too, and isn't logged

// The running part of a task, whatever type it returns. To stop a task later, keep a Ref to its routine():
//     if (mLoad) mLoad->Stop();
class Routine : public Living {
public:
    void Resume();            // called when what the task waits for is ready
    void Stop();              // at once; a task that is running now, at its next wait
    static void StopAll();    // when the program ends

    // Called with errors that no awaiting task has caught.
    static inline void (*onError)(std::exception_ptr) = nullptr;

protected:
    Routine() : mIndex(sAll.size()) { sAll.push_back(this); }
    ~Routine();
    void Finish();
    void Release();    // called when the Task object is destroyed; the work goes on

    std::coroutine_handle<> mFrame;
    Life mOwner;
    Ref<Routine> mWaiter;
    std::exception_ptr mError;
    bool mIsAwaited = false;    // a task has awaited it, which may have ended since
    bool mIsWanted = true;      // the Task object still exists
    bool mIsRunning = false;
    bool mIsStopped = false;
    bool mIsDone = false;

private:
    static inline std::vector<Routine*>& sAll = *new std::vector<Routine*>;
    size_t mIndex;    // its place in sAll
    template <class> friend class Task;
    friend class IsForNobody;
};

// Work over several frames. It runs at once up to its first real wait, and goes on when the Task is dropped.
// A member function of a Living object ends with that object's life; one that has to finish all the same begins
// with `auto self = shared_from_this();`. Parameters are taken by value.
template <class T = void> class Task {
    struct Promise;

public:
    using promise_type = Promise;

    Task(Task&& other) noexcept : mPromise(std::exchange(other.mPromise, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(mPromise, other.mPromise);
        return *this;
    }
    ~Task() {
        if (mPromise) mPromise->Release();
    }

    bool IsDone() const { return mPromise->mIsDone; }
    Ref<Routine> routine() const { return IsDone() ? nullptr : static_cast<Routine*>(mPromise); }

    bool await_ready() const { return IsDone(); }
    template <class P> void await_suspend(std::coroutine_handle<P> waiter) {
        mPromise->mWaiter = &waiter.promise();
        mPromise->mIsAwaited = true;
    }
    T await_resume() const { return mPromise->Take(); }

private:
    explicit Task(Promise* promise) : mPromise(promise) {}
    Promise* mPromise;
};

namespace detail {
    template <class T> struct TaskResult {
        std::optional<T> value;
        template <class U> void return_value(U&& result) { value.emplace(std::forward<U>(result)); }
        T Get() { return std::move(*value); }
    };
    template <> struct TaskResult<void> {
        void return_void() {}
        void Get() {}
    };
}

template <class T> struct Task<T>::Promise : Routine, detail::TaskResult<T> {
    Promise() = default;
    // A member function's object comes first. (g++ 12 passes it with a type that is no plain reference, so that
    // `const Living&` would not match and the task would quietly have no owner.)
    template <class Owner, class... Args>
    requires requires(Owner& owner) { owner.life(); }
    Promise(Owner&& owner, Args&&...) { mOwner = owner.life(); }

    Task get_return_object() {
        mFrame = std::coroutine_handle<Promise>::from_promise(*this);
        return Task(this);
    }
    auto initial_suspend() {
        struct Start : std::suspend_always {
            void await_suspend(std::coroutine_handle<Promise> frame) const { frame.promise().Resume(); }
        };
        return Start{};
    }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() {
        try {
            throw;
        } catch (const TaskStopped&) { mIsStopped = true; } catch (...) {
            mError = std::current_exception();
        }
    }
    T Take() {
        if (mError) std::rethrow_exception(std::exchange(mError, nullptr));
        if (mIsStopped) throw TaskStopped{};
        return this->Get();
    }
};

inline Routine::~Routine() {
    if (mError && onError) onError(mError);
    sAll.back()->mIndex = mIndex;
    sAll[mIndex] = sAll.back();
    sAll.pop_back();
}

inline void Routine::Resume() {
    if (mOwner.IsOver()) return Stop();
    mIsRunning = true;
    mFrame.resume();
    mIsRunning = false;
    if (mFrame.done() || mIsStopped) Finish();
}

inline void Routine::Stop() {
    mIsStopped = true;
    if (!mIsRunning) Finish();
}

inline void Routine::Finish() {
    mIsDone = true;
    EndLife();    // so that what it waits for doesn't resume it
    Ref<Routine> waiter = mWaiter;
    if (!mIsWanted) mFrame.destroy();    // `this` is gone from here on
    if (waiter) waiter->Resume();
}

inline void Routine::Release() {
    mIsWanted = false;
    if (mIsDone) mFrame.destroy();
}

inline void Routine::StopAll() {
    for (size_t i = sAll.size(); i-- > 0;) {
        if (i >= sAll.size() || sAll[i]->mIsDone) continue;    // stopping one may end others
        sAll[i]->mWaiter = {};
        sAll[i]->Stop();
    }
}

// Awaits a call that answers through a callback, now or later:
//     Ref<Texture> picture = co_await Answer<Ref<Texture>>([&](auto answer) { LoadTexture(path, answer); });
template <class T> class Answer : public Living {
public:
    template <class F> explicit Answer(F&& start) { start(Bind<&Answer::Set>(this)); }

    bool await_ready() const { return mValue.has_value(); }
    template <class P> void await_suspend(std::coroutine_handle<P> waiter) { mWaiter = &waiter.promise(); }
    T await_resume() { return std::move(*mValue); }

private:
    void Set(T value) {
        if (mValue) return;
        mValue = std::move(value);
        if (mWaiter) mWaiter->Resume();
    }
    std::optional<T> mValue;
    Ref<Routine> mWaiter;
};

// Inside a task: true when nobody is left to receive its result, since the task that awaited it has ended and the owner
// of `callback` is gone. False for a task that was never awaited and got no callback. Doesn't wait.
//     if (co_await IsForNobody(callback)) co_return nullptr;
class IsForNobody {
public:
    template <class Listener> explicit IsForNobody(const Listener& listener)
        : mWasHeard(listener != Listener()), mIsHeard(bool(listener)) {}

    bool await_ready() const { return mIsHeard; }
    template <class P> bool await_suspend(std::coroutine_handle<P> task) {
        const Routine& routine = task.promise();
        bool isAwaited = routine.mWaiter && !routine.mWaiter->mOwner.IsOver();
        mResult = !isAwaited && (mWasHeard || routine.mIsAwaited);
        return false;    // no wait
    }
    bool await_resume() const { return mResult; }

private:
    bool mWasHeard;    // there is a callback
    bool mIsHeard;     // and its owner still exists
    bool mResult = false;
};

}
