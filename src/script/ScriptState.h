#pragma once
#include <atomic>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Delegate.h"
#include "script/Class.h"

namespace Orvane {

// An error in a script. Its text has the file, the line and the calls that led there.
struct ScriptError : std::runtime_error {
    using runtime_error::runtime_error;
};

// One interpreter, made with Make<ScriptState>(). Once it is disposed its life is over: what was kept of its scripts
// is false and does nothing.
class ScriptState : public Living {
public:
    ScriptState();
    ~ScriptState() { Dispose(); }

    void Run(std::string_view code, const char* name);
    // Everything that can fail in the interpreter happens in work(lua), which begins with an empty stack. Throws
    // ScriptError.
    template <class Work> void Call(Work&& work) {
        Call([](lua_State* lua, void* work) { (*static_cast<std::remove_reference_t<Work>*>(work))(lua); }, &work);
    }
    void Tick();       // called now and then: frees the script values whose last ScriptRef has gone
    void Dispose();    // closes the interpreter; called from inside a script: when the outermost call has returned

    static inline size_t memoryLimit = size_t(2) << 30;    // bytes; a script that wants more gets an error
    // Counts memory that the running script asks for outside of its interpreter, until the result goes. Throws when
    // that is more than it may have.
    static std::shared_ptr<void> Claim(size_t bytes);

    static ScriptState& Of(lua_State* lua) { return **static_cast<ScriptState**>(lua_getextraspace(lua)); }
    lua_State* const lua;

private:
    friend class ScriptRef;
    void Call(void (*run)(lua_State*, void*), void* work);
    static void* Allocate(void* state, void* block, size_t before, size_t size);

    size_t mMemory = 0;    // bytes that the interpreter has now
    std::shared_ptr<std::atomic<size_t>> mClaimed = std::make_shared<std::atomic<size_t>>(0);
    std::string mMemoryFailed;    // where a script wanted too much of it
    std::unordered_map<const void*, std::weak_ptr<class ScriptRef>> mKept;
    std::vector<int> mDropped;
    int mDepth = 0;
    bool mIsDisposed = false;
    bool mIsClosed = false;
};

// Keeps a script function or table alive for us. The same one gives the same ScriptRef while any is held.
class ScriptRef {
public:
    static std::shared_ptr<ScriptRef> Of(lua_State* lua, int index);
    ~ScriptRef();

    ScriptState* state() const { return mState.get(); }    // null once it is disposed
    void Push(lua_State* lua) const { mState ? void(lua_rawgeti(lua, LUA_REGISTRYINDEX, mKey)) : lua_pushnil(lua); }

private:
    ScriptRef(ScriptState& state, const void* address, int key) : mState(&state), mAddress(address), mKey(key) {}
    Ref<ScriptState> mState;
    const void* mAddress;
    int mKey;
};

// A script function where a listener is asked for: equal when it is the same function.
template <class R, class... Args> struct ScriptValue<Delegate<R(Args...)>> {
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || lua_isfunction(lua, i); }
    static Delegate<R(Args...)> Get(lua_State* lua, int i) {
        if (lua_isnoneornil(lua, i)) return {};
        auto function = ScriptRef::Of(lua, i);
        return {Call, function.get(), ScriptState::Of(lua).life(), function};
    }
    static R Call(void* function, Args... args) {
        auto& ref = *static_cast<ScriptRef*>(function);
        auto call = [&](lua_State* lua, int results) {
            ref.Push(lua);
            (ScriptValue<Args>::Push(lua, args), ...);
            lua_call(lua, lua_gettop(lua) - 1, results);
        };
        if constexpr (std::is_void_v<R>) ref.state()->Call([&](lua_State* lua) { call(lua, 0); });
        else {
            R result{};
            ref.state()->Call([&](lua_State* lua) {
                call(lua, 1);
                if (ScriptValue<R>::Fits(lua, 1)) result = ScriptValue<R>::Get(lua, 1);
            });
            return result;
        }
    }
};

// The same where nil is an error.
template <class Signature> struct Required { Delegate<Signature> function; };
template <class Signature> struct ScriptValue<Required<Signature>> {
    static bool Fits(lua_State* lua, int i) { return lua_isfunction(lua, i); }
    static Required<Signature> Get(lua_State* lua, int i) { return {ScriptValue<Delegate<Signature>>::Get(lua, i)}; }
};
template <class Signature> struct ScriptType<Required<Signature>> : ScriptType<Delegate<Signature>> {};

// Joins an event: .Method<&Listen<&E::Add, E, void(bool)>>("Add")
template <auto Add, class E, class Signature> void Listen(E* event, Required<Signature> listener) {
    (event->*Add)(std::move(listener.function));
}

// Several arguments in place of one.
template <> struct ScriptValue<std::span<const Value>> {
    static void Push(lua_State* lua, std::span<const Value> values) {
        for (auto& value : values) ScriptValue<Value>::Push(lua, value);
    }
};

// A script table that we hold, and not a copy of it: scripts see what is written. Keys are texts, or numbers from 1 on.
class ScriptTable {
public:
    explicit ScriptTable(std::shared_ptr<ScriptRef> table) : mTable(std::move(table)) {}
    static std::shared_ptr<ScriptTable> Create(ScriptState& state);

    template <class T = Value> T Get(const Value& key) const {    // T() when it is missing or something else
        T value{};
        Call([&](lua_State* lua) {
            ScriptValue<Value>::Push(lua, key);
            if (lua_gettable(lua, 1) != LUA_TNIL && ScriptValue<T>::Fits(lua, 2)) value = ScriptValue<T>::Get(lua, 2);
        });
        return value;
    }
    template <class T> void Set(const Value& key, const T& value) {
        Call([&](lua_State* lua) {
            ScriptValue<Value>::Push(lua, key);
            ScriptValue<T>::Push(lua, value);
            lua_settable(lua, 1);
        });
    }
    int64_t size() const {
        int64_t size = 0;
        Call([&](lua_State* lua) { size = luaL_len(lua, 1); });
        return size;
    }
    template <class T> T As() const {    // all of it, as a list or map
        T value{};
        Call([&](lua_State* lua) { value = ScriptValue<T>::Get(lua, 1); });
        return value;
    }
    void Push(lua_State* lua) const { mTable->Push(lua); }
    const std::shared_ptr<ScriptRef>& ref() const { return mTable; }

private:
    template <class Work> void Call(Work work) const {
        if (ScriptState* state = mTable->state())
            state->Call([&](lua_State* lua) {
                Push(lua);
                work(lua);
            });
    }
    std::shared_ptr<ScriptRef> mTable;
};
template <> struct ScriptValue<std::shared_ptr<ScriptTable>> {
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || lua_istable(lua, i); }
    static std::shared_ptr<ScriptTable> Get(lua_State* lua, int i) {
        return lua_istable(lua, i) ? std::make_shared<ScriptTable>(ScriptRef::Of(lua, i)) : nullptr;
    }
    static void Push(lua_State* lua, const std::shared_ptr<ScriptTable>& table) {
        table ? table->Push(lua) : lua_pushnil(lua);
    }
};

}
