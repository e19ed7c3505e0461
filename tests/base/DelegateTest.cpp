#include <gtest/gtest.h>

#include "base/Delegate.h"
#include "base/Make.h"
#include "core/VxEvent.h"

using namespace Orvane;

namespace {
struct Listener : Living {
    int64_t heard = 0;
    void OnId(int64_t id) { heard += id; }
    void OnOther(int64_t id) { heard += id; }
    void OnText(int64_t, const std::string& text) { heard += int64_t(text.size()); }
    void OnFlag(int64_t, bool) { heard = -1; }
};
}

TEST(Delegate, IsEqualForTheSameObjectAndFunction) {
    Listener one, two;
    EXPECT_EQ(Bind<&Listener::OnId>(&one), Bind<&Listener::OnId>(&one));
    EXPECT_FALSE(Bind<&Listener::OnId>(&one) == Bind<&Listener::OnId>(&two));
    EXPECT_FALSE(Bind<&Listener::OnId>(&one) == Bind<&Listener::OnOther>(&one));
}

TEST(Delegate, IsSilentOnceTheLifeOfItsObjectIsOver) {
    Listener pooled;
    auto before = Bind<&Listener::OnId>(&pooled);
    pooled.EndLife();
    before(1);
    Bind<&Listener::OnId> (&pooled)(10);
    EXPECT_FALSE(before);
    EXPECT_EQ(pooled.heard, 10);
}

TEST(Make, KeepsTheMemoryOfTheDeadUntilTheFrameIsOver) {
    struct Panel : Living {
        std::shared_ptr<Panel>* owner;
        std::string text = "closed by its own button";
        void OnClick() {
            owner->reset();
            text += "!";
        }
    };
    auto panel = Make<Panel>();
    panel->owner = &panel;
    Ref<Panel> seen = panel.get();
    Bind<&Panel::OnClick>(panel.get())();
    EXPECT_FALSE(seen);
    Graveyard::Clear();
}

TEST(VxEvent, ReachesListenersOfExactlyItsTypes) {
    VxEvent event("global");
    Listener listener;
    event.Reg(1, Bind<&Listener::OnText>(&listener));
    event.Reg(1, Bind<&Listener::OnFlag>(&listener));
    event.Exec(1, int64_t(0), "text");
    EXPECT_EQ(listener.heard, 4);
    event.Unreg(1, Bind<&Listener::OnText>(&listener));
    event.Exec(1, int64_t(0), "text");
    EXPECT_EQ(listener.heard, 4);
}
