#include "scriptapi/ScriptRoutine.h"

#include "core/VxCoroutine.h"
#include "engine/system/Waits.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    struct Running {
        std::shared_ptr<ScriptRef> table;
        bool isStopped = false;
    };
    std::vector<std::weak_ptr<Running>>& sRunning = *new std::vector<std::weak_ptr<Running>>;

    enum class Step { Over, NextFrame, EndOfFrame };
    Step MoveNext(const ScriptRef& routine) {
        Step step = Step::Over;
        auto moveNext = [&](lua_State* lua) {
            routine.Push(lua);
            lua_getfield(lua, 1, "MoveNext");
            lua_pushvalue(lua, 1);
            lua_call(lua, 1, 1);
            if (!lua_toboolean(lua, -1)) return;
            lua_getfield(lua, 1, "Current");
            const ScriptObject* wait = ScriptObject::Find(lua, lua_gettop(lua));
            step = wait && wait->Is(ScriptClass::Of<ScriptEndOfFrame>()) ? Step::EndOfFrame : Step::NextFrame;
        };
        if (ScriptState* state = routine.state()) state->Call(moveNext);
        return step;
    }
    Task<> Run(std::shared_ptr<Running> routine) {
        while (!routine->isStopped) {
            Step step = MoveNext(*routine->table);
            if (step == Step::Over) break;
            if (step == Step::EndOfFrame) co_await EndOfFrame();
            else co_await NextFrame();
        }
    }
}

void ScriptRoutine::Start(const std::shared_ptr<ScriptTable>& routine) {
    std::erase_if(sRunning, [](const auto& each) { return each.expired(); });
    auto running = std::make_shared<Running>(routine->ref());
    sRunning.push_back(running);
    VxCoroutine::Execute([weak = std::weak_ptr(running)] { return Run(weak.lock()); });
}

void ScriptRoutine::Stop(const std::shared_ptr<ScriptTable>& routine) {
    for (auto& each : sRunning)
        if (auto running = each.lock(); running && running->table == routine->ref()) running->isStopped = true;
}

}
