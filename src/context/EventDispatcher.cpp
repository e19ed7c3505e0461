#include "context/EventDispatcher.h"

#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "script/LuaManager.h"

namespace Orvane {

namespace {
    // Script errors are logged here. Exceptions of the client's listeners reach the caller of Execute.
    template <class... Args> void ToScripts(int32_t eventId, const Args&... args) {
        if (!GlobalContext::luaManager) return;
        try {
            GlobalContext::luaManager->DoEvent(eventId, {Value(args)...});
        } catch (...) { LogHelper::Exception(std::current_exception()); }
    }
}

void EventDispatcher::ExecuteLong(int32_t id, int64_t a) {
    mEvent.Exec(id, a);
    ToScripts(id, a);
}
void EventDispatcher::Execute(int32_t id, int64_t a, int32_t b) {
    mEvent.Exec(id, a, b);
    ToScripts(id, a, b);
}
void EventDispatcher::ExecuteFlag(int32_t id, int64_t a, bool b) {
    mEvent.Exec(id, a, b);
    ToScripts(id, a, b);
}
void EventDispatcher::Execute(int32_t id, int64_t a, const std::string& b) {
    mEvent.Exec(id, a, b);
    ToScripts(id, ValueList{a, b});
}
void EventDispatcher::Execute(int32_t id, int64_t a, int64_t b) {
    mEvent.Exec(id, a, b);
    ToScripts(id, a, b);
}
void EventDispatcher::Execute(int32_t id, int32_t a, int64_t b, int32_t c) {
    mEvent.Exec(id, a, b, c);
    ToScripts(id, int64_t(a), b, c);
}
void EventDispatcher::Execute(int32_t id, int32_t a, int32_t b) {
    mEvent.Exec(id, a, b);
    ToScripts(id, int64_t(a), b);
}
void EventDispatcher::Execute(int32_t id, float a, float b, float c) {
    mEvent.Exec(id, a, b, c);
    ToScripts(id, a, b, c);
}
void EventDispatcher::Execute(int32_t id, float a, float b) {
    mEvent.Exec(id, a, b, 0.0f);
    ToScripts(id, a, b);
}
void EventDispatcher::Execute(int32_t id, int64_t a, int64_t b, int32_t c, int32_t d) {
    mEvent.Exec(id, a, b, c, d);
    ToScripts(id, a, b, c, d);
}
void EventDispatcher::Execute(int32_t id, const std::string& a, int64_t b) { Execute(id, ValueList{a, b}); }
void EventDispatcher::Execute(int32_t id, const ValueList& args) { Execute(id, args, Value(args)); }
void EventDispatcher::Execute(int32_t id, const ValueList& args, const Value& table) {
    mEvent.Exec(id, args);
    ToScripts(id, table);
}

}
