#pragma once
#include <string>

struct lua_State;

namespace Orvane {

// While it exists, scripts run: a call from the client, or a coroutine within one. A call that takes longer than `limit` is
// ended by an error at the line that it has reached, so that a loop without an end costs that call only.
class ScriptRun {
public:
    explicit ScriptRun(lua_State* lua);
    ~ScriptRun();
    ScriptRun(const ScriptRun&) = delete;

    static std::string Where();    // the line that a script has reached: "Main.lua.txt:12: "; "" when none runs

    static inline float limit = 10;    // seconds of processor time

private:
    static void Interrupt(int signal);

    lua_State* const mLua;
    ScriptRun* const mBefore;    // what called it
};

}
