#include "core/VxData.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {
// Writes down who was told, in order.
struct Ear : Living {
    std::string heard;
    void On(VxData* data) { heard += data->name(); }
    OnDataNotify listener() { return Bind<&Ear::On>(this); }
};
std::shared_ptr<VxData> Add(VxData& parent, std::string name, bool isAtOnce = true, bool isUp = true) {
    auto node = Make<VxData>(std::move(name), isAtOnce, isUp);
    parent.AddData(node);
    return node;
}
}

TEST(VxData, TellsAtOnceOrOncePerWalk) {
    Ear ear;
    VxData root("r", false);
    auto later = Add(root, "d", false, false);
    auto now = Add(root, "n", true, false);
    for (VxData* node : {&root, later.get(), now.get()}) node->Bind(ear.listener());
    now->Bind(ear.listener());    // no second time
    for (int i = 0; i < 3; ++i) {
        later->DirtyData();
        now->DirtyData();
    }
    EXPECT_EQ(ear.heard, "nnn");
    root.Loop();
    root.Loop();    // a root tells on every walk
    EXPECT_EQ(ear.heard, "nnnrdr");
    now->UnBind(ear.listener());
    now->DirtyData();
    EXPECT_EQ(ear.heard, "nnnrdr");
}

// The walk leaves out nodes that have nothing to do; none may miss its turn by that.
TEST(VxData, TheWalkReachesAllThatWait) {
    Ear ear;
    VxData root("r");
    auto branch = Add(root, "b", true, false);
    auto first = Add(*branch, "1", false, false);
    auto second = Add(*branch, "2", false, false);
    struct : Living {
        VxData* other;
        bool isReady = false;
        void On(VxData*) {
            if (!std::exchange(isReady, true)) throw std::runtime_error("not yet");
            other->DirtyData();
        }
    } late;
    late.other = first.get();
    for (VxData* node : {first.get(), second.get()}) node->Bind(ear.listener());
    first->Bind(Bind<&decltype(late)::On>(&late));

    first->DirtyData();
    second->DirtyData();
    EXPECT_THROW(root.Loop(), std::runtime_error);
    EXPECT_EQ(ear.heard, "1");
    first->UnBind(Bind<&decltype(late)::On>(&late));
    second->Bind(Bind<&decltype(late)::On>(&late));
    root.Loop();    // both; the second marks the first, whose turn is over
    EXPECT_EQ(ear.heard, "112");
    root.Loop();
    root.Loop();
    EXPECT_EQ(ear.heard, "1121");

    auto outside = Make<VxData>("o", false);
    outside->Bind(ear.listener());
    outside->DirtyData();
    branch->AddData(outside);    // it brings its turn along
    root.Loop();
    EXPECT_EQ(ear.heard, "1121o");
}

TEST(VxData, ForgetsListenersThatHaveGone) {
    struct Node : VxData {
        size_t count() const { return mNotify.size(); }
    } node;
    Ear kept;
    node.Bind(kept.listener());
    for (int i = 0; i < 100; ++i) node.Bind(Ear().listener());
    EXPECT_LE(node.count(), 2u);
}

TEST(VxData, TellsUpward) {
    struct {
        bool parentAtOnce, parentUp;
        std::string now, afterWalk;
    } cases[] = {{true, true, "cpg", "cpgg"}, {true, false, "cp", "cpg"}, {false, true, "c", "cgpg"}};
    for (auto& c : cases) {
        Ear ear;
        VxData grand("g");
        auto parent = Add(grand, "p", c.parentAtOnce, c.parentUp);
        auto child = Add(*parent, "c");
        grand.Loop();
        for (VxData* node : {&grand, parent.get(), child.get()}) node->Bind(ear.listener());
        child->DirtyData();
        EXPECT_EQ(ear.heard, c.now);
        grand.Loop();
        EXPECT_EQ(ear.heard, c.afterWalk);
    }
}

TEST(VxData, AddingAndRemovingTellsTheParentOfTheReceiver) {
    Ear ear;
    VxData root("r");
    root.set_id(7);
    auto middle = Add(root, "m");
    for (VxData* node : {&root, middle.get()}) node->Bind(ear.listener());
    auto branch = Make<VxData>("b");
    Add(*branch, "leaf")->set_id(3);
    middle->AddData(branch);
    EXPECT_EQ(ear.heard, "r");
    EXPECT_EQ(root.GetData("leaf")->id(), 7);
    EXPECT_TRUE(middle->RemoveData(branch.get()));
    EXPECT_FALSE(middle->RemoveData(branch.get()));
    EXPECT_EQ(ear.heard, "rr");
    EXPECT_FALSE(branch->isCreate());
    EXPECT_EQ(branch->parent(), nullptr);
}

TEST(VxData, FindsDepthFirst) {
    VxData root;
    auto first = Add(root, "first");
    auto deep = Add(*first, "x");
    Add(root, "x");
    EXPECT_EQ(root.GetData("x"), deep.get());
    EXPECT_EQ(root.GetData("y"), nullptr);
}

TEST(VxData, CreatesChildrenFirstAndOnce) {
    struct Node : VxData {
        Node(std::string name, std::string& order) : VxData(std::move(name)), order(order) {}
        void OnCreate() override { order += mName; }
        std::string& order;
    };
    std::string order;
    Node root("r", order);
    root.AddData(Make<Node>("a", order));
    root.Create();
    root.Create();
    EXPECT_EQ(order, "ar");
    root.Destroy();
    root.Create();
    EXPECT_EQ(order, "arr");
}

TEST(VxData, AListenerMayDropTheNodeThatTells) {
    struct Dropper : Living {
        void On(VxData* data) { data->parent()->RemoveData(data); }
    } dropper;
    VxData root;
    Add(root, "child");
    VxData* child = root.GetData("child");
    child->Bind(Bind<&Dropper::On>(&dropper));
    child->DirtyData();
    EXPECT_TRUE(root.children().empty());
    root.Loop();
    Graveyard::Clear();
}

TEST(VxData, KnowsTheIdsOfTheServer) {
    VxData data;
    for (auto [id, isServers] : {std::pair{int64_t(0), true}, {2147483647, true}, {-1, true}, {2147483648, false}}) {
        data.set_id(id);
        EXPECT_EQ(data.IsServerObj(), isServers) << id;
    }
}
