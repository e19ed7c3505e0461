/*
 * Checks the nodes that make up a chain: steps in sequence, a group that runs together, and checks
 * that choose between two children. Nodes are named and kept by the ChainNodeManager, which starts
 * them by name; some finish by themselves and LoadLua by an event sent with Tell. What is finished
 * is reported as OnFlowNodeDone, and the tests compare these reports as recorded by an EventEar.
 */
#include "flow/ChainNodeManager.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/objects/Frame.h"
#include "flow/VxNode.h"
#include "support/Client.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
void Tell(int32_t event, int64_t arg) { GlobalContext::eventDispatcher->Execute(event, arg); }

// The destructor ends the frames while log, a member, still exists.
struct Chains : testing::Test {
    LogWatch log;
    Chains() { StartClient(); }
    ~Chains() { Frame::Quit(); }
};

// Waits for OnABAllLoadComplete, then runs two steps together.
struct Steps : SNode {
    // Steps run in the order in which they are added. The names given to CommonTNode are its
    // children, which run side by side.
    Steps() : SNode("Steps") {
        AddNode("LoadLua");
        AddNode("CommonTNode", {"FirstPreload", "CennectLogicServerSuccessEmpty"});
    }
    // The tests hold this node themselves, so they also have to update it after each frame.
    void Run(int frames) {
        while (frames-- > 0) Frame::Run(0.01), Update();
    }
};

// A check whose result is fixed from the start. The place of a child decides its use: the first
// one follows SUCCESS, the second one FAILED.
struct Fork : CNode {
    Fork(CheckNodeState result, std::vector<std::string> childs) : CNode("Fork"), result(result) {
        for (auto& child : childs) AddNode(child);
    }
    CheckNodeState Check() override { return result; }
    CheckNodeState result;
};
}

TEST_F(Chains, RunStepsOneAfterTheOtherAndTogether) {
    auto steps = Make<Steps>();
    steps->Enter();
    EventEar ear({VxEventType::OnFlowNodeDone});
    steps->Run(3);
    Tell(VxEventType::OnABAllLoadComplete, 5);
    EXPECT_EQ(ear.TakeHeard(), "");    // another load
    // LoadLua ends with the argument 0. The reports then come from the inside outwards: both
    // children, their group, and the whole. The two children report in the order in which they
    // finish, not in which they are listed.
    Tell(VxEventType::OnABAllLoadComplete, 0);
    steps->Run(4);
    EXPECT_EQ(ear.TakeHeard(),
              "OnFlowNodeDone(0,LoadLua) OnFlowNodeDone(0,CennectLogicServerSuccessEmpty) "
              "OnFlowNodeDone(0,FirstPreload) OnFlowNodeDone(0,CommonTNode) OnFlowNodeDone(0,Steps) ");
    steps->Run(2);
    GlobalContext::chainNodeMgr->OnFlowNodeExcute({"LoadLua"});
    EXPECT_EQ(ear.TakeHeard(), "");    // what is done stays done

    steps->Reset();    // broken off after its first step and begun anew, it gets past that again
    // The first run is reset right after the event that ends LoadLua; the second one sends the
    // event again and goes on to the end.
    for (int run = 0; run < 2; ++run) {
        steps->Run(2);
        Tell(VxEventType::OnABAllLoadComplete, 0);
        if (run == 0) steps->Reset();
    }
    steps->Run(4);
    EXPECT_TRUE(steps->isDone());

    GlobalContext::chainNodeMgr->OnFlowNodeExcute(
        {"CommonTNode", Value::List({"ConnectLoginServerSuccess"})});    // free for the next one
    Frame::Run(0.01, 3);
    EXPECT_TRUE(GlobalContext::chainNodeMgr->GetNode("CommonTNode")->isDone());
}

TEST_F(Chains, AreDividedByChecks) {
    using enum CheckNodeState;
    // A failed check starts its second child without being reported as done itself. A third child
    // is refused with an error, but the first two still count. An empty error demands nothing of
    // the log, since find returns 0 for it.
    struct {
        CheckNodeState result;
        std::vector<std::string> childs;
        const char* done;
        const char* error;
    } cases[] = {
        {SUCCESS, {"FirstPreload", "LoadLua"}, "OnFlowNodeDone(0,Fork) OnFlowNodeDone(0,FirstPreload) ", ""},
        {FAILED,
         {"LoadLua", "FirstPreload", "InitSdk"},
         "OnFlowNodeDone(0,FirstPreload) ",
         "child count is not allow over 2"},
        {SUCCESS, {}, "OnFlowNodeDone(0,Fork) ", "can't child Index = 0"},
        {WAITING, {"FirstPreload", "FirstPreload"}, "", ""},
    };
    for (auto& c : cases) {
        // A finished node isn't run again, so without this the nodes of one case would stay silent
        // in the next.
        GlobalContext::chainNodeMgr->Clear();
        log.text.clear();
        EventEar ear({VxEventType::OnFlowNodeDone});
        auto check = Make<Fork>(c.result, c.childs);
        // The number of updates is limited because a waiting check is never done.
        for (int i = 0; i < 3 && !check->isDone(); ++i) check->Update();
        Frame::Run(0.01, 2);
        EXPECT_EQ(ear.TakeHeard(), c.done) << log.text;
        EXPECT_NE(log.text.find(c.error), log.text.npos) << log.text;
    }
}

TEST_F(Chains, HearNothingOfNodesThatHaveBeenReplaced) {
    GlobalContext::chainNodeMgr->OnFlowNodeExcute({"LoadLua"});
    auto old = GlobalContext::chainNodeMgr->GetNode("LoadLua");
    GlobalContext::chainNodeMgr->Clear();
    GlobalContext::chainNodeMgr->OnFlowNodeExcute({"LoadLua"});
    EventEar ear({VxEventType::OnFlowNodeDone});
    // The reference taken before Clear keeps the old node alive. Its late end must neither be
    // reported nor finish the new node of the same name.
    old->Done();
    EXPECT_EQ(ear.TakeHeard(), "");
    EXPECT_FALSE(GlobalContext::chainNodeMgr->GetNode("LoadLua")->isDone());
}
