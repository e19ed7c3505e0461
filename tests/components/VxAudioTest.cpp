/*
 * Takes VxAudio through the lives of its sounds: asked for, loading, playing, started again,
 * stopped, and cut off by the end of the model. The tests judge by the number of AudioSource
 * components on one object, and by the clips handed back to the fixture's models. Time passes only
 * in Run, which follows each engine frame with a step of the model.
 */
#include "components/VxAudio.h"

#include "components/Figures.h"
#include "engine/sound/AudioSource.h"

using namespace Orvane;

namespace {
struct AudioTest : testing::Test, Figure<VxAudio> {
    SceneObject* object = SceneObject::Create("singer");

    AudioTest() {
        models->assets["song"] = Make<AudioClip>(1, 8000, size_t(8000), [] { return AudioClip::Samples(8000, 100); });
        model->UpdateComponent(object);
    }
    void Run(double seconds) {
        // Adding 0.5 rounds to the nearest whole frame, so 0.2 seconds become int(4.5), which is 4
        // frames.
        for (int i = int(seconds * 20 + 0.5); i > 0; --i) Frame::Run(0.05), model->Step();
    }
    size_t Sources() { return object->GetComponents<AudioSource>().size(); }
};
}

TEST_F(AudioTest, PlaysEachSoundOnceUntilItEndsOrIsStopped) {
    model->PlayAudio("song", 1, false, 0.5f, 1);
    model->PlayAudio("song", 2, true, 0, 0.5f);
    model->PlayAudio("song", 2, true, 0, 0.5f);    // while it loads
    Run(0.2);
    EXPECT_EQ(Sources(), 2u);
    EXPECT_FLOAT_EQ(model->GetAudio(2)->volume, 0.5f);
    model->PlayAudio("song", 2, true, 0, 1);    // starts again from the beginning
    EXPECT_EQ(Sources(), 2u);
    EXPECT_NEAR(model->GetAudio(2)->time(), 0, 0.01f);
    Run(1);
    EXPECT_TRUE(model->GetAudio(1));    // it was started later
    Run(1);
    EXPECT_FALSE(model->GetAudio(1));
    model->StopAudio(2);
    Run(0.05);
    EXPECT_EQ(Sources(), 0u);

    model->PlayAudio("song", 3, true, 0, 1);
    model->StopAudio(3);    // before its clip is there
    object->SetActive(false);
    model->PlayAudio("song", 4, true, 0, 1);
    object->SetActive(true);
    model->PlayAudio("song", 5, true, 0, 1);
    model->Destroy();
    Begin();
    Run(0.5);
    EXPECT_EQ(Sources(), 0u);
    EXPECT_EQ(models->released, "song song song song ");    // one for each load
}
