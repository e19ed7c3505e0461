/*
 * Runs tweens of many kinds, through the manager's frames or by calling Execute and Loop directly,
 * and records the values and callbacks they produce. A tween is taken from a pool, given
 * parameters and executed; its finish callback comes in the frame after it has ended, and then it
 * returns to the pool with its callbacks cleared. Groups hold other tweens and run them together
 * or in turn. The final test checks the easing curves alone.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "core/EffectHelper.h"
#include "core/TweenManager.h"
#include "engine/objects/Frame.h"
#include "engine/system/Log.h"

using namespace Orvane;

namespace {
struct TweenManagerTest : testing::Test {
    std::string heard;
    std::vector<Vector3> path;
    // Records positions in the order they are reported, so a test can check intermediate steps as
    // well as the end.
    Delegate<void(Vector3)> onChange = [this](Vector3 at) { path.push_back(at); };

    TweenManagerTest() {
        TweenManager::Instance();
        Frame::Run(0);
    }
    Delegate<void()> Say(std::string word) {
        return [=, this] { heard += word; };
    }
    Delegate<void(ValueList)> SayArgs() {
        return [this](ValueList args) {
            for (auto& arg : args) heard += arg.ToText();
        };
    }
    // Without arguments SetParam is skipped, which groups need and which leaves other tweens as
    // the pool gave them.
    template <class T, class... Args> std::shared_ptr<T> Tween(Args... args) {
        auto tween = EffectHelper::CreateTween<T>();
        if constexpr (sizeof...(Args) > 0) tween->SetParam(args...);
        return tween;
    }
    // Returns what was heard up to and including this frame and clears it, so words spoken before
    // the frame count as well.
    std::string Run(double seconds) {
        Frame::Run(seconds);
        return std::exchange(heard, "");
    }
};
const Vector3 A(0), B(4, 2, 0);
}

TEST_F(TweenManagerTest, MovesToTheTargetAndGoesBackToItsPool) {
    auto tween = Tween<PositionTween>(A, B, 1.0f, EaseType::Linear);
    tween->onChange = onChange;
    tween->onFinish = Say("done");
    EffectHelper::ExecuteTween(tween);
    // Two executions report the start twice, but one frame still moves the tween by one step, as
    // the path below shows.
    EffectHelper::ExecuteTween(tween);    // begins anew, but is run once
    Ref<PositionTween> watched = tween.get();
    EXPECT_EQ(Run(0.5), "");
    // This brings the time to exactly 1, the full duration: the target is reached, but the tween
    // isn't finished yet.
    Run(0.5);
    EXPECT_FALSE(tween->finished());    // it has to be past its time
    Run(0.5);
    EXPECT_EQ(path, (std::vector<Vector3>{A, A, B / 2.0f, B, B}));
    EXPECT_EQ(Run(0.1), "done");
    // Going back to the pool ends weak references, although the shared pointer here still holds
    // the object.
    EXPECT_FALSE(watched);
    EXPECT_FALSE(tween->onFinish);
    EXPECT_EQ(EffectHelper::CreateTween(TweenType::Position), tween);
    EXPECT_EQ(EffectHelper::CreateTween(TweenType(9)), nullptr);
}

TEST_F(TweenManagerTest, ThrowsAndJumps) {
    struct {
        float toY, height, expectedTop;
    } drops[] = {{0, 2, 2}, {-6, 2, 2}, {1, 2, 2}};
    // The height is measured from the start, not from the target: a target at 1 with height 2
    // still peaks at 2.
    for (auto& c : drops) {
        auto drop = Tween<PositionTween>(A, Vector3(1, c.toY, 0), 1.0f, EaseType::Linear);
        drop->SetDropTweenParam(c.height);
        drop->onChange = onChange;
        path.clear();
        drop->Execute();
        // Steps of a millisecond keep the highest sampled point close to the true top.
        for (int i = 0; i < 1000; ++i) {
            Frame::Run(0.001);
            drop->Loop();
        }
        float top = 0;
        for (auto& at : path) top = std::max(top, at.y);
        EXPECT_NEAR(top, c.expectedTop, 0.001f) << c.toY;
        EXPECT_NEAR(path.back().y, c.toY, 0.05f) << c.toY;
    }
    // Up derives the fall from the given time. The others derive the time from gravity: falling 5
    // with 10 takes sqrt(2 * 5 / 10) = 1 second, which replaces the 9 given.
    struct {
        Vector3 to;
        float time;
        JumpTweenType type;
        float gravity;
    } jumps[] = {{{3, 1, 2}, 1, JumpTweenType::Up, 0},
                 {{3, -5, 2}, 9, JumpTweenType::Down, -10},
                 {{3, -5, 2}, 9, JumpTweenType::None, -10}};
    for (auto& c : jumps) {
        auto jump = Tween<JumpTween>(A, c.to, c.time, c.type, c.gravity);
        jump->onChange = onChange;
        path.clear();
        jump->Execute();
        while (!jump->finished()) {
            Frame::Run(0.001);
            jump->Loop();
        }
        EXPECT_NEAR(jump->time(), 1, 0.003f);
        EXPECT_LT(Distance(path.back(), c.to), 0.05f) << int(c.type);
    }
}

TEST_F(TweenManagerTest, ImpossibleArcsEndAtTheTarget) {
    // No arc exists without time, without gravity, for a fall to a higher target, or from a point
    // to itself. Such a jump ends inside Execute with a single report of the target, so nothing is
    // divided by zero later.
    struct {
        Vector3 to;
        float time;
        JumpTweenType type;
        float gravity;
    } jumps[] = {{B, 0, JumpTweenType::Up, 0},
                 {B, 1, JumpTweenType::Down, 0},
                 {B, 1, JumpTweenType::Down, -10},
                 {A, 1, JumpTweenType::None, -10}};
    for (auto& c : jumps) {
        auto jump = Tween<JumpTween>(A, c.to, c.time, c.type, c.gravity);
        jump->onChange = onChange;
        path.clear();
        jump->Execute();
        EXPECT_TRUE(jump->finished());
        EXPECT_EQ(path, std::vector<Vector3>{c.to});
    }
    // A duration of 0 also reaches the target within Execute.
    auto tween = Tween<PositionTween>(A, B, 0.0f, EaseType::InOutSine);
    tween->onChange = onChange;
    tween->Execute();
    EXPECT_EQ(path.back(), B);
}

// The interval ends in the third frame, at 0.12, and the callback follows in the fourth. The
// parallel group starts in the fifth, where the callback appended later is heard first.
TEST_F(TweenManagerTest, GroupsRunTogetherOrOneAfterTheOther) {
    auto sequence = Tween<SequenceTween>();
    sequence->AppendInterval(0.1f);
    sequence->AppendOneParamCallback(SayArgs(), 1);
    auto both = Tween<ParallelTween>();
    both->AppendCallback(SayArgs(), {2, "x"});
    both->Append(Tween<CallbackTween>(Say("3")));
    both->AppendInterval(0.1f);
    sequence->Append(both);
    sequence->onFinish = Say("done");
    EffectHelper::ExecuteTween(sequence);
    std::string frames;
    for (int i = 0; i < 12; ++i) frames += Run(0.04) + ".";
    EXPECT_EQ(frames, "...1.32x......done..");
    // A finished group gives up its children, which return to the pool on their own.
    EXPECT_EQ(sequence->childCount(), 0u);
    // Two callbacks with arguments were used. If one of them had been put into the pool twice,
    // both calls would return the same object.
    EXPECT_NE(EffectHelper::CreateTween(TweenType::ParamsCallback),
              EffectHelper::CreateTween(TweenType::ParamsCallback));

    auto empty = Tween<ParallelTween>();
    EffectHelper::ExecuteTween(empty);
    // With no children there is nothing to wait for, so the group ends while being executed.
    EXPECT_TRUE(empty->finished());
}

TEST_F(TweenManagerTest, AGroupIsNoPartOfItself) {
    auto group = Tween<SequenceTween>();
    auto part = Tween<ParallelTween>();
    group->Append(part);
    EXPECT_THROW(group->Append(group), std::invalid_argument);
    // The check also looks deeper: the group already contains this part, and a ring of groups
    // could neither run nor end.
    EXPECT_THROW(part->Append(group), std::invalid_argument);
}

TEST_F(TweenManagerTest, StoppedOnesCompleteButASceneChangeForgetsThem) {
    auto stopped = Tween<IntervalTween>(5.0f);
    auto group = Tween<ParallelTween>();
    group->Append(stopped);
    group->onFinish = Say("done");
    EffectHelper::ExecuteTween(group);
    // Stopping a group counts as completing it, so onFinish still comes with the next frame, long
    // before the 5 seconds are over.
    group->Stop();
    EffectHelper::ExecuteTween(group);    // listed once, though it was stopped
    group->Stop();
    EXPECT_EQ(Run(0.1), "done");
    EXPECT_EQ(Run(0.1), "");

    auto forgotten = Tween<CallbackTween>(Say("called"));
    EffectHelper::ExecuteTween(forgotten);
    auto again = Tween<ParallelTween>();
    again->onFinish = Say("never");
    EffectHelper::ExecuteTween(again);
    // The empty group has already ended, but its onFinish would wait for the next frame;
    // forgetting it first keeps that from happening.
    TweenManager::Instance()->DoChangeBefore();
    EXPECT_EQ(Run(0.1), "called");
}

TEST_F(TweenManagerTest, CallbacksMayRecycleEverythingAndThrow) {
    Log::isOnConsole = false;
    auto* manager = TweenManager::Instance();
    // More running tweens, so the manager has several entries when the callback below makes it
    // drop everything.
    for (int i = 0; i < 3; ++i) EffectHelper::ExecuteTween(Tween<IntervalTween>(5.0f));
    auto group = Tween<ParallelTween>();
    group->AppendCallback(
        [&](ValueList) {
            // Recycles the sequence and its group while the manager is still in the middle of
            // running them. The frame has to get through this without touching what was just given
            // back.
            manager->DoChangeBefore();
            heard += "gone ";
        },
        {});
    group->AppendInterval(1);
    auto sequence = Tween<SequenceTween>();
    sequence->AppendInterval(0.05f);
    sequence->Append(group);
    sequence->onFinish = Say("never");
    EffectHelper::ExecuteTween(sequence);
    for (int i = 0; i < 4; ++i) Frame::Run(0.1);
    EXPECT_EQ(Run(0.1), "gone ");
    // It was dropped, not completed, so neither its state nor onFinish reports an end.
    EXPECT_FALSE(sequence->finished());

    auto thrower = Tween<ParallelTween>();
    thrower->onFinish = [] { throw std::runtime_error("thrown on purpose"); };
    auto next = Tween<ParallelTween>();
    next->onFinish = Say("next");
    EffectHelper::ExecuteTween(next);
    EffectHelper::ExecuteTween(thrower);
    // One callback's error keeps the other from neither its call nor its way back to the pool.
    EXPECT_EQ(Run(0.1), "next");
    EXPECT_EQ(EffectHelper::CreateTween(TweenType::Parallel), next);
}

TEST_F(TweenManagerTest, KeepsTwoHundredIdleOnes) {
    // Holds on to the tweens, so a newly created one can't get the address of an old one and be
    // mistaken for it.
    std::vector<std::shared_ptr<BaseTween>> tweens;
    for (int i = 0; i < 201; ++i) tweens.push_back(Tween<IntervalTween>());
    // The pool is full after 200, so the last one isn't kept.
    for (auto& tween : tweens) TweenManager::Instance()->CollectTween(tween);
    TweenManager::Instance()->CollectTween(tweens[0]);    // it is there already
    // They come back in reverse, the last one collected first.
    for (int i = 199; i >= 0; --i) ASSERT_EQ(EffectHelper::CreateTween(TweenType::Interval), tweens[size_t(i)]);
    EXPECT_FALSE(std::ranges::count(tweens, EffectHelper::CreateTween(TweenType::Interval)));
}

TEST_F(TweenManagerTest, ChangesMaterials) {
    auto material = Make<Material>(Asset<Shader>());
    auto tween =
        Tween<MaterialTween>(Asset<Material>(material), PropertyId("_Alpha"), 1.0f, 3.0f, 1.0f, EaseType::Linear);
    EffectHelper::ExecuteTween(tween);
    EXPECT_TRUE(tween->finished());    // there is no such property
    // Setting a value creates the property, so the same tween can now run. No frame has passed
    // since it ended, so it isn't in the pool yet.
    material->SetFloat("_Alpha", 0);
    EffectHelper::ExecuteTween(tween);
    Run(0.5);
    // Halfway from 1 to 3.
    EXPECT_EQ(material->GetFloat("_Alpha"), 2);
    // Far past the duration, the value stops at the end instead of running beyond it.
    Run(5);
    EXPECT_EQ(material->GetFloat("_Alpha"), 3);

    auto gpu = Tween<GpuMaterialTween>(int64_t(7), 3, 1.0f, 0.0f, 1.0f, EaseType::Linear);
    gpu->onChanged = [this](int64_t id, int32_t property, float value) {
        heard += Format("{0}.{1}={2} ", id, property, value);
    };
    gpu->onFinish = [this](int64_t id) { heard += Format("{0} done", id); };
    EffectHelper::ExecuteTween(gpu);
    // The start is reported on execution, before the frame that reports the middle.
    EXPECT_EQ(Run(0.5), "7.3=1 7.3=0.5 ");
    // At 1.1 seconds the end value comes first; the finish call follows a frame later.
    EXPECT_EQ(Run(0.6), "7.3=0 ");
    EXPECT_EQ(Run(0.1), "7 done");
}

TEST(TweenUtil, Equations) {
    using enum EaseType;
    float half = std::sqrt(0.5f), circle = std::sqrt(0.75f);
    struct {
        // InExpo is 2 to the power of 10 * (u - 1), so it starts at 1/1024 instead of 0.
        EaseType type;
        float start, quarter, middle, end;
    } cases[] = {// the ways in; the others mirror them
                 {Linear, 0, 0.25f, 0.5f, 1},
                 {InQuad, 0, 1 / 16.0f, 0.25f, 1},
                 {InCubic, 0, 1 / 64.0f, 0.125f, 1},
                 {InQuart, 0, 1 / 256.0f, 1 / 16.0f, 1},
                 {InQuint, 0, 1 / 1024.0f, 1 / 32.0f, 1},
                 {InSine, 0, 0.0761205f, 1 - half, 1},
                 {InExpo, 1 / 1024.0f, 0.005524272f, 1 / 32.0f, 1},
                 {InCirc, 0, 0.0317542f, 1 - circle, 1}};
    for (auto& c : cases) {
        // Turns the result, which goes from 10 to 20 over 3 seconds, back into a share from 0 to
        // 1. Adding 1 or 2 to the type selects the curve's other two forms, so the enum has to
        // keep them in this order.
        auto at = [&](int further, float u) {
            return TweenUtil::EaseValue(EaseType(int(c.type) + further), 10, 20, u * 3, 3) / 10 - 1;
        };
        EXPECT_NEAR(at(0, 0), c.start, 1e-6);
        EXPECT_NEAR(at(0, 0.25f), c.quarter, 1e-6);
        EXPECT_NEAR(at(0, 0.5f), c.middle, 1e-6);
        EXPECT_NEAR(at(0, 1), c.end, 1e-6);
        // Linear has no other forms; the next numbers belong to another curve.
        if (c.type == Linear) continue;
        // The way out is the way in, turned around: out(u) = 1 - in(1 - u). For InQuad that makes
        // 1 - 1/16 at 0.75.
        EXPECT_NEAR(at(1, 0.5f), 1 - c.middle, 1e-6) << int(c.type);
        EXPECT_NEAR(at(1, 0.75f), 1 - c.quarter, 1e-6) << int(c.type);
        // The combined form runs the way in at double speed and half size: for InQuad, 0.25 / 2 =
        // 0.125 at a quarter, and 0.875 at three quarters.
        EXPECT_NEAR(at(2, 0.25f), c.middle / 2, 1e-6) << int(c.type);
        EXPECT_NEAR(at(2, 0.5f), 0.5f, 1e-6) << int(c.type);
        EXPECT_NEAR(at(2, 0.75f), 1 - c.middle / 2, 1e-6) << int(c.type);
    }
    // An unknown type stays at the start value.
    EXPECT_EQ(TweenUtil::EaseValue(EaseType(22), 10, 20, 1), 10);
}
