#include "core/VxEvent.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "core/GlobalConstant.h"
#include "engine/system/Log.h"

using namespace Orvane;

namespace {
struct Ear : Living {
    std::string heard;
    VxEvent* bus = nullptr;
    Ear* other = nullptr;
    void OnLong(int64_t a) { heard += "l" + std::to_string(a) + " "; }
    void OnOther(int64_t) { heard += "o "; }
    void OnLongInt(int64_t, int32_t) { heard += "li "; }
    void OnFloats(float a, float b, float c) { heard += Value(a + b + c).ToText() + " "; }
    void OnList(const ValueList& args) { heard += "[" + std::to_string(args.size()) + "] "; }
    bool OnFlag(const std::string& text) {
        heard += text + " ";
        return true;
    }
    void OnRemoving(int64_t) { bus->Unreg(1, Bind<&Ear::OnLong>(other)); }
    void OnThrowing(int64_t) { throw std::runtime_error("no"); }
};
}

TEST(VxEvent, ReachesExactlyTheListenersOfItsTypes) {
    VxEvent bus("test");
    Ear a;
    bus.Reg(1, Bind<&Ear::OnLong>(&a));
    bus.Reg(1, Bind<&Ear::OnOther>(&a));
    bus.Reg(1, Bind<&Ear::OnLongInt>(&a));
    bus.Reg(1, Bind<&Ear::OnFlag>(&a));
    bus.Reg(2, Bind<&Ear::OnLong>(&a));
    bus.Exec(1, int64_t(5));
    bus.Exec(1, int64_t(5), 3);
    bus.Exec(1, "text");
    bus.Exec(3, int64_t(5));
    EXPECT_EQ(a.heard, "l5 o li text ");
    bus.Unreg(1, Bind<&Ear::OnLong>(&a));
    bus.Unreg(9, Bind<&Ear::OnLong>(&a));
    bus.Exec(1, int64_t(6));
    EXPECT_EQ(a.heard, "l5 o li text o ");
    bus.Clear();
    bus.Exec(2, int64_t(6));
    EXPECT_EQ(a.heard, "l5 o li text o ");
}

TEST(VxEvent, RefusesTheSameListenerTwice) {
    struct Logged : Living {
        std::string text;
        void On(std::string t, std::string, LogKind) { text = t; }
    } log;
    Log::Subscribe(Bind<&Logged::On>(&log));
    GlobalConstant::IS_SHOW_LOG = true;
    VxEvent bus("test");
    Ear a, b;
    for (Ear* ear : {&a, &b, &a}) bus.Reg(7, Bind<&Ear::OnLong>(ear));
    EXPECT_EQ(log.text, "reapeat reg event:7");
    bus.Exec(7, int64_t(1));
    EXPECT_EQ(a.heard + b.heard, "l1 l1 ");
}

TEST(VxEvent, RunsOnTheChainItStartedWith) {
    VxEvent bus("test");
    Ear first, second;
    first.bus = &bus;
    first.other = &second;
    bus.Reg(1, Bind<&Ear::OnRemoving>(&first));
    bus.Reg(1, Bind<&Ear::OnLong>(&second));
    bus.Exec(1, int64_t(1));
    bus.Exec(1, int64_t(2));
    EXPECT_EQ(second.heard, "l1 ");
}

TEST(VxEvent, AnExceptionEndsOneDispatch) {
    VxEvent bus("test");
    Ear a;
    bus.Reg(1, Bind<&Ear::OnLong>(&a));
    bus.Reg(1, Bind<&Ear::OnThrowing>(&a));
    bus.Reg(1, Bind<&Ear::OnOther>(&a));
    for (int i = 0; i < 2; ++i) EXPECT_THROW(bus.Exec(1, int64_t(1)), std::runtime_error);
    EXPECT_EQ(a.heard, "l1 l1 ");
}

TEST(EventDispatcher, PassesEventsInTheirForms) {
    EventDispatcher& events = *EventDispatcher::Instance();
    Ear ear;
    events.Register(1, Bind<&Ear::OnLong>(&ear));
    events.Register(1, Bind<&Ear::OnFloats>(&ear));
    events.Register(1, Bind<&Ear::OnList>(&ear));
    events.Execute(1, int64_t(4));
    events.Execute(1, 1.0f, 0.5f);    // the third is 0
    events.Execute(1, std::string("fps"), int64_t(0));
    events.Execute(1, {});
    events.Execute(1, {Value(1)});
    events.UnRegister(1, Bind<&Ear::OnLong>(&ear));
    events.Execute(1, int64_t(4));
    EXPECT_EQ(ear.heard, "l4 1.5 [2] [0] [1] ");
}
