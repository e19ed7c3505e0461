#pragma once
#include "core/VxEvent.h"
#include "core/VxEventType.h"
#include "core/VxSingleton.h"

namespace Orvane {

// The global event bus: first the client's listeners hear an event, then the scripts.
//     GlobalContext::eventDispatcher->Register(VxEventType::OnScreenSizeChange, Bind<&HudMgr::OnResize>(this));
class EventDispatcher : public VxSingleton<EventDispatcher> {
public:
    template <class Listener> void Register(int32_t eventId, const Listener& listener) {
        mEvent.Reg(eventId, listener);
    }
    template <class Listener> void UnRegister(int32_t eventId, const Listener& listener) {
        mEvent.Unreg(eventId, listener);
    }

    // The argument types are exact: an entity id is written as int64_t(0).
    template <std::same_as<int64_t> A> void Execute(int32_t eventId, A a) { ExecuteLong(eventId, a); }
    void Execute(int32_t eventId, int64_t a, int32_t b);
    template <std::same_as<bool> B> void Execute(int32_t eventId, int64_t a, B b) { ExecuteFlag(eventId, a, b); }
    void Execute(int32_t eventId, int64_t a, const std::string& b);
    void Execute(int32_t eventId, int64_t a, const char* b) { Execute(eventId, a, std::string(b)); }
    void Execute(int32_t eventId, int64_t a, int64_t b);
    void Execute(int32_t eventId, int32_t a, int64_t b, int32_t c);
    void Execute(int32_t eventId, int32_t a, int32_t b);
    void Execute(int32_t eventId, float a, float b, float c);
    void Execute(int32_t eventId, float a, float b);
    void Execute(int32_t eventId, int64_t a, int64_t b, int32_t c, int32_t d);
    void Execute(int32_t eventId, const std::string& a, int64_t b);    // the list {a, b}
    void Execute(int32_t eventId, const ValueList& args);              // also for `{}`
    // `table` is what scripts get: their own table, when one of them has sent the event.
    void Execute(int32_t eventId, const ValueList& args, const Value& table);
    template <class... Args>
    void Execute(int32_t eventId, Args... args) = delete;    // no event has these argument types

    VxEvent mEvent{"global"};

private:
    void ExecuteLong(int32_t eventId, int64_t a);
    void ExecuteFlag(int32_t eventId, int64_t a, bool b);
};

}
