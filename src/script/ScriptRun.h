#pragma once
#include <string>

struct lua_State;

namespace Orvane {

// While it exists, scripts run: a call from the client, or a coroutine within one. A call that takes longer than
// `limit` is ended by an error at the line that it has reached, so that a loop without an end costs that call only. In
// a function of the language (`string.find`, `table.move`) and in a finalizer no error can be raised: `onStuck` is
// called then.
class ScriptRun {
public:
    explicit ScriptRun(lua_State* lua, bool isLast = false);    // isLast: the interpreter is closed meanwhile
    ~ScriptRun();
    ScriptRun(const ScriptRun&) = delete;

    static lua_State* Running();    // the interpreter, or the coroutine in it; null when no script runs
    static std::string Where();     // the line that a script has reached: "Main.lua.txt:12: "; "" when none runs

    static inline float limit = 10;      // seconds of processor time
    static inline float patience = 5;    // the same, for the call to end after that
    // Called on a thread of its own, with the place that the script has reached: "Main.lua.txt:12" or "". The scripts'
    // thread may hold any lock, that of the memory among them. Null, as in tests: the call runs on.
    static inline void (*onStuck)(const char* place) = nullptr;

private:
    static void Interrupt(int signal);

    lua_State* const mLua;
    ScriptRun* const mBefore;    // what called it
    const bool mIsLast;
};

}
