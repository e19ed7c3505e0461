/*
 * Checks that VxMountAnimation plays a waiting motion on the mount that is ridden now, whichever
 * of mount and motion file comes first. The two files turn by different angles, 10 and 50, so the
 * angle tells which one was played.
 */
#include "components/VxMountAnimation.h"

#include "components/Motions.h"

using namespace Orvane;

TEST(VxMountAnimation, PlaysOnTheMountThatIsRidden) {
    MotionStage stage;
    stage.files->files["stag"] = MotionFile({Motion("mount_run", 1, "Loop", 10)});
    stage.files->files["slow boar"] = MotionFile({Motion("mount_run", 1, "Loop", 50)});
    auto animation = Make<VxMountAnimation>();
    animation->AddEventListener(&stage.bus);
    animation->Create();
    animation->AppendMixMotion("mount_run");    // waits for a mount and its file
    auto* boar = stage.Figure();
    animation->UpdateComponent(boar);
    animation->AddMixMotionFile("slow boar");
    stage.bus.Post(ComEvent::UNLOAD_RIDE, int64_t(0));
    // The boar's file may still be loading. It must neither move the boar nor be played on the
    // stag later.
    animation->ClearMixMotionFile();

    auto* stag = stage.Figure();
    animation->AddMixMotionFile("stag");
    animation->UpdateComponent(stag);
    Frame::Run(0.1, 9);
    EXPECT_EQ(stage.Angle(stag), 10);
    EXPECT_EQ(stage.Angle(boar), 0);
    animation->ClearMixMotionFile();
    EXPECT_EQ(stage.files->Held(), 0);
    animation->AddMixMotionFile("slow boar");
    // Ends with a file just asked for. The frames after it let the load finish, and still no file
    // may be held.
    animation->Destroy();
    Frame::Run(0.1, 5);
    EXPECT_EQ(stage.files->Held(), 0);
}
