#pragma once
#include <concepts>
#include <memory>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "base/Delegate.h"
#include "base/Make.h"
#include "base/Value.h"

namespace Orvane {

// Tells listeners of numbered events, at once and in the order of registration. An event reaches only listeners
// of exactly its argument types: a call whose types fit no table does not compile, so `0` for an entity id has to
// be written as the int64_t that it is.
class VxEvent {
public:
    explicit VxEvent(std::string name) : mName(std::move(name)) {}
    const std::string& name() const { return mName; }

    template <class Listener> void Reg(int eventId, const Listener& listener) {
        auto& chain = std::get<Chains<Listener>>(mChains)[eventId];
        auto longer = Make<Chain<Listener>>();    // without listeners whose objects have gone
        if (chain) {
            for (auto& known : chain->listeners) {
                if (known == listener) return OnRepeated(eventId);
                if (known) longer->listeners.push_back(known);
            }
        }
        longer->listeners.push_back(listener);
        chain = std::move(longer);
    }
    template <class Listener> void Unreg(int eventId, const Listener& listener) {
        auto& chains = std::get<Chains<Listener>>(mChains);
        auto found = chains.find(eventId);
        if (found == chains.end()) return;
        auto shorter = Make<Chain<Listener>>();
        for (auto& known : found->second->listeners)
            if (known != listener) shorter->listeners.push_back(known);
        found->second = std::move(shorter);
    }
    template <class... Args> void Exec(int eventId, const Args&... args) {
        constexpr bool isFlag = std::same_as<std::tuple<Text<Args>...>,
                                             std::tuple<std::string>>;    // listeners with this argument return a bool
        using Listener = Delegate<std::conditional_t<isFlag, bool, void>(Text<Args>...)>;
        static_assert(Has<Chains<Listener>>((decltype(mChains)*)nullptr), "no event has these argument types");
        auto& chains = std::get<Chains<Listener>>(mChains);
        auto found = chains.find(eventId);
        if (found == chains.end()) return;
        for (auto& listener : found->second->listeners) listener(args...);
    }
    void Clear() { mChains = {}; }

private:
    // A change replaces the chain. The old one stays in memory until the end of the frame, since a dispatch may still
    // use it.
    template <class Listener> struct Chain : Living { std::vector<Listener> listeners; };
    template <class Listener> using Chains = std::unordered_map<int, std::shared_ptr<const Chain<Listener>>>;
    template <class T> using Text = std::conditional_t<std::convertible_to<const T&, std::string>, std::string, T>;

    template <class Table, class... Tables> static constexpr bool Has(std::tuple<Tables...>*) {
        return (std::same_as<Table, Tables> || ...);
    }
    static void OnRepeated(int eventId);

    std::string mName;
    std::tuple<Chains<Delegate<bool(std::string)>>, Chains<Delegate<void(int64_t)>>,
               Chains<Delegate<void(int64_t, bool)>>, Chains<Delegate<void(int64_t, int32_t)>>,
               Chains<Delegate<void(int64_t, std::string)>>, Chains<Delegate<void(int32_t, int32_t)>>,
               Chains<Delegate<void(int64_t, int64_t)>>, Chains<Delegate<void(int32_t, int64_t, int32_t)>>,
               Chains<Delegate<void(float, float, float)>>, Chains<Delegate<void(int64_t, int64_t, int32_t, int32_t)>>,
               Chains<Delegate<void(int64_t, int64_t, int32_t, int32_t, bool)>>, Chains<Delegate<void(ValueList)>>>
        mChains;
};

}
