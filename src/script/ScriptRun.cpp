#include "script/ScriptRun.h"

#include <pthread.h>
#include <time.h>

#include <atomic>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstring>
#include <thread>
#include <utility>

#include "script/Lua.h"

namespace Orvane {

namespace {
    constexpr int SIGNAL = SIGURG;    // nothing happens where nobody handles it

    std::atomic<ScriptRun*> sRunning = nullptr;    // the innermost one
    std::atomic<uint32_t> sCall = 0;               // the number of the client's last call
    std::atomic<uint32_t> sOverdue = 0;            // the one that has to end
    std::atomic<uint32_t> sEnds = 0;               // how often it was told to by an error
    std::atomic<bool> sIsStuck = false;            // it has to say where it is
    char sPlace[LUA_IDSIZE + 16];                  // its answer; "" without one

    void End(lua_State* lua, lua_Debug*) {
        ++sEnds;
        luaL_where(lua, 0);
        lua_pushstring(lua, "the scripts have run without a pause for too long: does a loop never end?");
        lua_concat(lua, 2);
        lua_error(lua);
    }

    // The innermost function that is written in a script. Takes no memory, of the interpreter or else.
    bool FindLine(lua_State* lua, lua_Debug& at) {
        for (int level = 0; lua_getstack(lua, level, &at); ++level)
            if (lua_getinfo(lua, "Sl", &at) && at.currentline > 0) return true;
        return false;
    }

    void Sleep(float seconds) { std::this_thread::sleep_for(std::chrono::duration<float>(seconds)); }

    // Another thread looks at the time, since a hook that does slows all scripts down to half their speed.
    void Watch(pthread_t scripts) {
        clockid_t clock;
        if (pthread_getcpuclockid(scripts, &clock) != 0) return;
        uint32_t call = 0, ends = 0;
        double begin = 0, sign = 0;    // of the call; the last one that it can be ended
        while (true) {
            Sleep(ScriptRun::limit / 10);
            timespec time{};
            clock_gettime(clock, &time);
            double now = double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
            const uint32_t before = std::exchange(call, sCall.load());
            if (!sRunning || before != call) begin = now;
            const uint32_t told = std::exchange(ends, sEnds.load());
            if (now - begin <= ScriptRun::limit || told != ends) sign = now;
            if (now - begin <= ScriptRun::limit) continue;
            sOverdue = call;
            sIsStuck = ScriptRun::onStuck && now - sign > ScriptRun::patience;
            pthread_kill(scripts, SIGNAL);
            if (!sIsStuck) continue;
            Sleep(0.1f);    // for the answer
            if (sRunning && sCall == call) ScriptRun::onStuck(sPlace);
        }
    }

    void BeginWatch(void (*interrupt)(int)) {
        struct sigaction action {};
        action.sa_handler = interrupt;
        action.sa_flags = SA_RESTART;
        sigaction(SIGNAL, &action, nullptr);
        std::thread(Watch, pthread_self()).detach();
    }
}

// On the thread of the scripts. The hooks stay, so that the call ends even if the script catches the error.
void ScriptRun::Interrupt(int) {
    if (sCall != sOverdue) return;
    for (ScriptRun* run = sRunning; run; run = run->mBefore) lua_sethook(run->mLua, End, LUA_MASKCOUNT, 1);
    ScriptRun* run = sRunning;
    lua_Debug at;
    if (!sIsStuck || !run || !FindLine(run->mLua, at)) return;
    size_t size = strnlen(at.short_src, LUA_IDSIZE);
    memcpy(sPlace, at.short_src, size);
    sPlace[size] = ':';
    *std::to_chars(sPlace + size + 1, std::end(sPlace) - 1, at.currentline).ptr = 0;
}

ScriptRun::ScriptRun(lua_State* lua, bool isLast)
    : mLua(lua), mBefore(sRunning.load(std::memory_order_relaxed)), mIsLast(isLast) {
    if (!mBefore) {
        static bool isWatched = (BeginWatch(Interrupt), true);
        (void)isWatched;
        sCall.store(sCall.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
    }
    sRunning.store(this, std::memory_order_release);
}

ScriptRun::~ScriptRun() {
    sRunning.store(mBefore, std::memory_order_relaxed);
    if (!mBefore && !mIsLast && lua_gethookmask(mLua)) lua_sethook(mLua, nullptr, 0, 0);
}

lua_State* ScriptRun::Running() {
    ScriptRun* run = sRunning;
    return run ? run->mLua : nullptr;
}

std::string ScriptRun::Where() {
    ScriptRun* run = sRunning;
    lua_Debug at;
    if (!run || !FindLine(run->mLua, at)) return "";
    return std::string(at.short_src) + ":" + std::to_string(at.currentline) + ": ";
}

}
