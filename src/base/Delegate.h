#pragma once
#include <concepts>
#include <memory>
#include <type_traits>

#include "base/Life.h"

namespace Orvane {

template <class Signature> class Delegate;

// A function together with the object that it belongs to. Two are equal when both match, however they were
// made. Once the object's life is over it is false, and a call does nothing.
template <class R, class... Args> class Delegate<R(Args...)> {
public:
    using Call = R (*)(void* target, Args... args);

    Delegate() = default;
    Delegate(Call call, void* target, Life life, std::shared_ptr<void> kept = nullptr)
        : mCall(call), mTarget(target), mLife(life), mKept(std::move(kept)) {}

    // A closure, equal only to its own copies.
    template <class F>
    requires std::is_invocable_r_v<R, F&, Args...> &&(!std::same_as<F, Delegate>)Delegate(F func, Life life = {})
        : mLife(life), mKept(std::make_shared<F>(std::move(func))) {
        mTarget = mKept.get();
        mCall = [](void* target, Args... args) -> R { return (*static_cast<F*>(target))(std::forward<Args>(args)...); };
    }

    explicit operator bool() const { return mCall && !mLife.IsOver(); }
    R operator()(Args... args) const {
        if (!*this) return R();
        auto kept = mKept;    // the call may assign to this delegate
        return mCall(mTarget, std::forward<Args>(args)...);
    }
    Life life() const { return mLife; }
    bool operator==(const Delegate& other) const {
        return mCall == other.mCall && mTarget == other.mTarget && mLife == other.mLife;
    }

private:
    Call mCall = nullptr;
    void* mTarget = nullptr;
    Life mLife;
    std::shared_ptr<void> mKept;
};

namespace detail {
    template <class T> struct Plain { using Type = T; };    // a parameter `const std::string&` counts as `std::string`
    template <class T> struct Plain<const T&> { using Type = T; };

    template <auto Method, class Type = decltype(Method)> struct Bound;
    template <auto Method, class R, class C, class... Args> struct Bound<Method, R (C::*)(Args...)> {
        using Class = C;
        using Result = Delegate<R(typename Plain<Args>::Type...)>;
        static R Call(void* target, typename Plain<Args>::Type... args) {
            return (static_cast<C*>(target)->*Method)(std::forward<typename Plain<Args>::Type>(args)...);
        }
    };
}

// Bind<&T::OnX>(this) makes a delegate that turns false when the object's life is over. Given a shared_ptr, it keeps
// the object alive instead.
template <auto Method, class T> auto Bind(T* target) {
    using B = detail::Bound<Method>;
    return typename B::Result(&B::Call, static_cast<typename B::Class*>(target), target->life());
}
template <auto Method, class T> auto Bind(const std::shared_ptr<T>& target) {
    using B = detail::Bound<Method>;
    return typename B::Result(&B::Call, static_cast<typename B::Class*>(target.get()), {}, target);
}

}
