/*
 * Plays motions on small figures and checks the order of key, end and break events, which file's
 * motion moves the arm, and that no file stays held. A test sets the figure and its motion file,
 * lets a few frames load them, plays a motion and compares the collected text or the arm's angle.
 * Many tests run twice, with and without an Animation component on the figure, since both ways
 * have to behave alike. Destroy ends a round and Begin starts the next one with the same object.
 */
#include "components/VxAnimation.h"

#include "components/Motions.h"
#include "engine/motion/MotionPlayer.h"

using namespace Orvane;

namespace {
struct AnimationTest : testing::Test, MotionStage {
    std::shared_ptr<VxAnimation> animation = Make<VxAnimation>();
    std::string heard;

    AnimationTest() {
        // The last number is the arm's angle, which differs in each motion and so tells which one
        // is playing. The two files with a "run" differ in it too, 10 and 50.
        files->files["people"] = MotionFile(
            {Motion("run", 1, "Loop", 10), Motion("hit", 1, "Once", 20), Motion("die", 1, "ClampForever", 30)});
        files->files["slow old"] = MotionFile({Motion("run", 1, "Loop", 50)});
        files->files["dance"] = MotionFile({Motion("dance", 1, "Loop", 60)});
        animation->AddEventListener(&bus);
        bus.AddEvent(ComEvent::MOTION_KEY_EVENT, Delegate<void(int64_t, int32_t)>([this](int64_t, int32_t index) {
                         // This listener comes before those of the tests, so a key is noted even
                         // if a later listener destroys the animation or plays something else.
                         heard += std::to_string(index) + " ";
                     }));
        Hear(ComEvent::MOTION_BREAK_EVENT, "breaks");
        Hear(ComEvent::MOTION_PLAY_END_EVENT, "ends");
        bus.AddEvent(ComEvent::MOTION_LOAD_COMPELTE, Delegate<void(int64_t)>([this](int64_t) { heard += "ready "; }));
        Begin();
    }
    void Hear(int32_t event, std::string what) {
        // what is captured by value, as the listener outlives this call.
        bus.AddEvent(event, Delegate<bool(std::string)>([this, what](std::string motion) {
                         heard += motion + " " + what + " ";
                         return true;
                     }));
    }
    void Begin() {
        animation->SetID(7);
        animation->Create();
    }
    std::string Tick(int frames) {
        for (int i = 0; i < frames; ++i) {
            // Loop looks at the motion before the frame moves it on, so an end is noticed one
            // round after it is reached. Four rounds make one second.
            animation->Loop();
            Frame::Run(0.25);
        }
        return std::exchange(heard, {});
    }
};
}

TEST_F(AnimationTest, TellsKeysOnceAPlayThrough) {
    struct {
        // first is what is told up to the first end, second how the text goes on. A looping motion
        // tells its keys again in the next pass, while one that has ended repeats its end alone.
        const char *motion, *first, *second;
    } cases[] = {{"run", "0 1 2 run ends ", "0 1 2 run ends "},    // the last key is beyond the end
                 {"hit", "0 1 2 hit ends ", "hit ends hit ends "},
                 {"none", "0 1 2 none ends ", "none ends "}};    // a motion that the model lacks takes a second
    for (bool hasAnimation : {false, true}) {
        for (auto& c : cases) {
            animation->UpdateComponent(Figure(hasAnimation));
            animation->UpdateMotionData("people", true);
            EXPECT_EQ(Tick(2), "ready ready ");
            animation->SetKeyData({{KeyFrameType::EFFECT, 0, false, 0},
                                   {KeyFrameType::EFFECT, 0.5f, false, 1},
                                   {KeyFrameType::EFFECT, 1.0f, false, 2}});
            animation->PlayMotion(c.motion, false, 1);
            std::string told;
            // Stops after a few frames if no end comes, so a failure doesn't hang the test.
            int frames = 0;
            while (told.find("ends") == told.npos && ++frames < 9) told += Tick(1);
            EXPECT_EQ(told, c.first) << hasAnimation;
            // One second takes four frames, and noticing the end one more.
            EXPECT_NEAR(frames, 5, 1);
            std::string again = Tick(5);
            // Only the beginning is compared, because five frames can hold further ends.
            EXPECT_EQ(again.substr(0, std::string_view(c.second).size()), c.second) << hasAnimation;
            EXPECT_EQ(again.find("0 ") == again.npos, c.motion != std::string("run"));
            animation->Destroy();
            EXPECT_EQ(files->Held(), 0);
            Begin();
            heard.clear();
        }
    }
}

// Otherwise who waits for its end never goes on.
TEST_F(AnimationTest, EndsAMotionThatIsMissingAlsoIfAskedBeforeTheModelIsThere) {
    for (bool hasAnimation : {false, true})
        for (const char* file : {"people", "missing", ""}) {
            // Asked for before there is a figure or a file. No file has this motion and there is
            // no replacement, but its end must still be told.
            animation->SetWaitAndReplaceAnim("appear", "");
            animation->UpdateMotionData(file, true);
            animation->UpdateComponent(Figure(hasAnimation));
            EXPECT_NE(Tick(8).find("appear ends"), std::string::npos) << file << hasAnimation;
            animation->Destroy();
            Begin();
        }
}

// A rider's motions are there, too, since he sits on the mount meanwhile.
TEST_F(AnimationTest, HasItsMotionsAfterAChangeThatIsTakenBack) {
    animation->UpdateComponent(Figure(true));
    animation->UpdateMotionData("people", true);
    Tick(2);
    // The first file is wanted again before this one need have arrived, so a late arrival must not
    // take the place of its motions.
    animation->UpdateMotionData("slow old", true);
    animation->AddMixMotionFile("dance");
    Tick(2);
    animation->UpdateMotionData("people", true);
    Tick(6);
    for (const char* motion : {"run", "hit", "dance"}) EXPECT_TRUE(animation->IsHaveMotion(motion)) << motion;
}

TEST_F(AnimationTest, BreaksWhatHasNotEnded) {
    auto* model = Figure();
    animation->UpdateComponent(model);
    animation->SetWaitAndReplaceAnim("flip", "hit");    // the file has only the second
    animation->UpdateMotionData("people", true);
    Tick(3);
    EXPECT_EQ(animation->motionName(), "hit");
    EXPECT_EQ(Angle(model), 20);
    animation->PlayMotion("run", true, 2);
    EXPECT_EQ(animation->length(), 2);
    // Playing run over itself is no break: the log below names hit alone.
    animation->PlayMotion("run", false, 1);
    EXPECT_EQ(Tick(2), "hit breaks ");
    EXPECT_EQ(Angle(model), 10);
    // A listener that plays the next motion when one ends causes no MOTION_BREAK_EVENT.
    bus.AddEvent(ComEvent::MOTION_PLAY_END_EVENT, Delegate<bool(std::string)>([&](std::string motion) {
                     if (motion == "run") animation->PlayMotion("die", false, 1);
                     return true;
                 }));
    // run ends and die begins inside that event, but die needs a second of its own and hasn't
    // ended yet.
    EXPECT_EQ(Tick(4), "run ends ");
}

TEST_F(AnimationTest, TakesTheFileAskedForLast) {
    for (bool hasAnimation : {false, true}) {
        auto* model = Figure(hasAnimation);
        animation->UpdateComponent(model);
        // If this file won, run would show the angle 50 instead of 10.
        animation->UpdateMotionData("slow old", true);
        animation->UpdateMotionData("people", true);
        animation->PlayExtraMotion("dance", "dance", false, 1);
        Tick(6);
        EXPECT_EQ(Angle(model), 60);
        animation->PlayMotion("run", false, 1);
        Tick(1);
        EXPECT_EQ(Angle(model), 10) << hasAnimation;
        EXPECT_EQ(animation->GetMotionLength("hit"), 1);
        EXPECT_EQ(animation->GetMotionLength("none"), 0);

        // Another model: it gets all motions, and the old model keeps none.
        animation->ReleaseObject();
        EXPECT_FALSE(animation->IsHaveMotion("run"));
        auto* player = model->GetComponent<MotionPlayer>();
        // The motions sit in the Animation component if the figure has one, else in the
        // MotionPlayer. Neither may keep any after the release.
        EXPECT_TRUE(hasAnimation ? model->GetComponent<Animation>()->states.empty() : player->states.empty());
        model = Figure(hasAnimation);
        animation->UpdateComponent(model);
        Tick(3);
        // The new figure goes on with run without being asked again.
        EXPECT_EQ(Angle(model), 10);
        EXPECT_TRUE(animation->IsHaveMotion("dance"));
        animation->UpdateMotionData("slow old", true);
        animation->Destroy();    // while a file is loading
        // Gives the load time to end; a file that arrives after Destroy must not stay held.
        Tick(5);
        EXPECT_EQ(files->Held(), 0);
        Begin();
    }
}

TEST_F(AnimationTest, PlaysOnFromTheLastKey) {
    for (bool hasAnimation : {false, true}) {
        animation->UpdateComponent(Figure(hasAnimation));
        animation->UpdateMotionData("people", true);
        Tick(2);
        animation->SetKeyData({{KeyFrameType::HITBACK, 1, false, 0}});
        // Kept in a variable, because RemoveEvent needs the same delegate again.
        auto playOn = Delegate<void(int64_t, int32_t)>([&](int64_t, int32_t index) {
            // The new keys raise this event too, and without this line they would start the motion
            // over and over.
            if (index != 0) return;
            animation->SetKeyData({{KeyFrameType::EFFECT, 0, false, 1}, {KeyFrameType::EFFECT, 0, false, 2}});
            animation->PlayMotion("die", false, 1);
        });
        bus.AddEvent(ComEvent::MOTION_KEY_EVENT, playOn);
        animation->Loop();
        // It is moved in this frame already, so it ends with its last key frame.
        animation->PlayMotion("hit", false, 1);
        Frame::Run(0.25);
        heard.clear();
        // After 0.25 seconds from the frame above, the four rounds look at 0.25, 0.5, 0.75 and 1.
        // The last finds the key at 1, whose listener breaks hit before its end is told. The new
        // keys wait for the next round.
        EXPECT_EQ(Tick(4), "0 hit breaks ") << hasAnimation;
        EXPECT_EQ(Tick(2), "1 2 ") << hasAnimation;
        bus.RemoveEvent(ComEvent::MOTION_KEY_EVENT, playOn);
        animation->Destroy();
        Begin();
    }
}

TEST_F(AnimationTest, EndsWithItsEntityInsideAnyEvent) {
    for (bool hasAnimation : {false, true})
        for (int32_t event : {ComEvent::MOTION_LOAD_COMPELTE, ComEvent::MOTION_KEY_EVENT,
                              ComEvent::MOTION_PLAY_END_EVENT, ComEvent::MOTION_BREAK_EVENT}) {
            auto end = [&] { animation->Destroy(); };
            auto onReady = Delegate<void(int64_t)>([&](int64_t) { end(); });
            auto onKey = Delegate<void(int64_t, int32_t)>([&](int64_t, int32_t) { end(); });
            // The comma runs end first and then gives true as the result.
            auto onText = Delegate<bool(std::string)>([&](std::string) { return end(), true; });
            animation->UpdateComponent(Figure(hasAnimation));
            animation->AddMixMotionFile("dance");
            // For the load event the file is asked for further down, after the listeners are in
            // place, or the event could be missed.
            if (event != ComEvent::MOTION_LOAD_COMPELTE) {
                animation->UpdateMotionData("people", true);
                Tick(2);
                animation->PlayMotion("run", false, 1);
                animation->AddKeyFrame(KeyFrameType::EFFECT, 0, 0);
                // A second key at the same time, so there is still one left to tell when the first
                // has destroyed the animation.
                animation->AddKeyFrame(KeyFrameType::EFFECT, 0, 1);
            }
            bus.AddEvent(event, onReady);
            bus.AddEvent(event, onKey);
            // The three delegates cover the different arguments that these events carry.
            bus.AddEvent(event, onText);
            if (event == ComEvent::MOTION_LOAD_COMPELTE) animation->UpdateMotionData("people", true);
            if (event == ComEvent::MOTION_BREAK_EVENT) animation->PlayMotion("dance", true, 1);
            Tick(7);
            EXPECT_EQ(animation->motionName(), "") << event;
            EXPECT_EQ(files->Held(), 0) << event;
            // The listeners refer to end, which is gone after this round, so they have to be
            // removed before it closes.
            bus.RemoveEvent(event, onReady);
            bus.RemoveEvent(event, onKey);
            bus.RemoveEvent(event, onText);
            Begin();
        }
}

TEST_F(AnimationTest, MovesTheRiderAlsoWhenHisClothesChange) {
    auto* model = Figure();
    animation->UpdateComponent(model);
    animation->UpdateMotionData("people", true);
    Tick(2);
    // Looked up before the move, since the rider's path changes with it.
    Transform* rider = model->transform.Find("figure");
    // Built like the model, with the same names inside, so a search by name could find the mount's
    // arm instead of the rider's.
    auto* mount = Figure();
    mount->transform.SetParent(&model->transform);
    rider->SetParent(&mount->transform);
    animation->OnUpdateOtherComponent(model, true);
    animation->PlayMotion("run", false, 1);
    Tick(2);
    // Rounded, because an angle read back from a rotation isn't exact.
    EXPECT_EQ(std::round(rider->Find("arm")->localEulerAngles().x), 10);
    EXPECT_EQ(Angle(mount), 0);
}
