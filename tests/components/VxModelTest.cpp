/*
 * Checks how VxModel swaps the object of an entity while loads overlap, fail or come late, and
 * what it keeps across a swap: place, scale, visibility, shadow and turning. The fixture registers
 * small templates by path and writes the model's events into one string, so a test compares their
 * order as well as their number. Objects that are no longer wanted must turn up in the cache. The
 * last test does the same for the particles of BulletModel.
 */
#include "components/VxModel.h"

#include "components/Figures.h"
#include "engine/drawing/ParticleSystem.h"

using namespace Orvane;

namespace {
struct ModelTest : testing::Test, Figure<VxModel> {
    // Each event adds a few words, so one comparison finds missing, doubled and misplaced events.
    std::string heard;
    ModelTest() {
        for (const char* path : {"boar", "fox", "slow elk"})
            models->templates[path] = [](SceneObject& object) {
                // GetBone has to find these by name: the test expects effect2 for LeftWeapon, and
                // for Back a child of the spine.
                auto* spine = AddChild(object, "Bip001 Spine");
                AddChild(object, "effect2");
                AddSkin(object, "hide", {spine});
            };
        models->templates[VxModel::SHADOW_PATH] = [](SceneObject&) {};
        bus.AddEvent(ComEvent::MODEL_CHANGE_EVENT, Delegate<void(ValueList)>([this](ValueList args) {
                         heard += args[0].As<SceneObject>()->name + " came. ";
                     }));
        bus.AddEvent(ComEvent::MODEL_RELEASE_EVENT,
                     Delegate<void(int64_t)>([this](int64_t) { heard += model->gameobject()->name + " goes. "; }));
        bus.AddEvent(ComEvent::LOAD_NULL_ERROR, Delegate<void(int64_t)>([this](int64_t) { heard += "none. "; }));
    }
    SkinnedMeshRenderer& Skin() { return *model->gameobject()->GetComponentInChildren<SkinnedMeshRenderer>(); }
};
}

TEST_F(ModelTest, ShowsTheLastModelAskedForWhereTheFormerStood) {
    model->SetIntialTransform({1, 2, 3}, {});
    // Replaced by the boar before it has loaded. When it arrives, it must go straight to the cache
    // without a MODEL_CHANGE_EVENT.
    model->ChangeModelByPath("slow elk", false);
    model->ChangeModelByPath("boar", false);
    // Set while there is no object yet, so the model has to remember it and apply it to the boar
    // on arrival.
    model->SetScale(2);
    Frame::Run(0.01, 6);
    EXPECT_EQ(heard, "boar came. ");
    EXPECT_EQ(Parked("slow elk"), 1u);
    EXPECT_EQ(model->transform()->localScale(), Vector3(2));
    EXPECT_FALSE(Skin().enabled());    // until the entity shows it
    model->SetVisible(true);
    EXPECT_TRUE(Skin().enabled());

    model->SetPosition({5, 0, 5});
    model->ChangeModelByPath("fox", false);
    // Takes the place of the fox, which therefore is never announced, although its template
    // exists.
    model->ChangeModelByPath("missing", false);
    Frame::Run(0.01, 2);
    model->ChangeModelByPath("missing", false);
    EXPECT_EQ(heard, "boar came. boar goes. none. ");
    // The boar went back to the cache, so its bones mustn't be used.
    EXPECT_FALSE(model->GetBone(EffectLocType::Back));
    model->ChangeModelByPath("boar", false);    // the boar in the cache is used at once
    EXPECT_EQ(heard, "boar came. boar goes. none. boar came. ");
    // The position was given to the former object. The model carries it over to the next one, even
    // with a failed load between them.
    EXPECT_EQ(model->transform()->position(), Vector3(5, 0, 5));
    EXPECT_EQ(model->GetBone(EffectLocType::LeftWeapon)->object().name, "effect2");
    EXPECT_EQ(model->GetBone(EffectLocType::Target), model->transform());
    Transform* spine = model->GetBone(EffectLocType::Back)->parent();
    EXPECT_EQ(spine->object().name, "Bip001 Spine");
    EXPECT_EQ(spine->childCount(), 1u);    // the attach point that was created before is used again
}

TEST_F(ModelTest, ComesOnceItsMissingResourceIsThere) {
    model->ChangeModelByPath("owl", false);
    Frame::Run(0.01, 2);
    models->templates["owl"] = [](SceneObject&) {};
    bus.Post(ComEvent::LOAD_COMPLETE, std::string("owl"));
    Frame::Run(0.01, 2);
    // The owl is there by now, so a second notice must not load or announce it again.
    bus.Post(ComEvent::LOAD_COMPLETE, std::string("owl"));
    Frame::Run(0.01, 2);
    EXPECT_EQ(heard, "none. owl came. ");
}

TEST_F(ModelTest, LeavesNothingBehindWhenItEndsWhileAllIsLoading) {
    model->SetShadow(ShadowType::Image);
    model->ChangeModelByPath("boar", false);
    Frame::Run(0.01, 2);
    // At this moment the shadow, the boar and the fox may each be at a different stage of loading,
    // and Destroy has to deal with all of them.
    model->ChangeModelByPath("fox", false);
    model->Destroy();
    Begin();
    Frame::Run(0.01, 4);
    EXPECT_FALSE(model->gameobject());
    size_t alive = 0;
    for (auto& object : models->made) alive += bool(object);
    // The list made keeps a reference to each object, which turns false once the object is
    // destroyed. What still lives must be parked; an object left in the scene would make alive
    // larger than the sum.
    EXPECT_EQ(Parked("boar") + Parked("fox") + Parked(VxModel::SHADOW_PATH), alive);
}

TEST_F(ModelTest, HasOneShadowOfTheKindAskedFor) {
    struct {
        ShadowType type;
        bool casts;
        size_t pictures;
    } cases[] = {{ShadowType::None, false, 0}, {ShadowType::Light, true, 0}, {ShadowType::Image, false, 1}};
    for (auto& c : cases) {
        model->SetShadow(c.type);
        model->ChangeModelByPath("boar", false);
        // Replaces the boar at once, so a shadow asked for on behalf of the first model must not
        // be added to that of the second.
        model->ChangeModelByPath("fox", false);
        Frame::Run(0.01, 1);
        bus.Post(ComEvent::LOAD_COMPLETE, std::string(VxModel::SHADOW_PATH));    // the shadow is asked for again
        Frame::Run(0.01, 3);
        EXPECT_EQ(Skin().castsShadows, c.casts);
        size_t pictures = 0;
        for (Transform* child : model->transform()->children())
            pictures += child->object().name == VxModel::SHADOW_PATH;
        EXPECT_EQ(pictures, c.pictures);
        model->Destroy();
        // Otherwise the next case could get a fox whose castsShadows was set by this one, and
        // would pass without the model setting anything.
        GlobalContext::sceneManager->mCacheMgr->ClearEntityCache();
        Begin();
    }
}

TEST_F(ModelTest, TurnsAsFastAsAsked) {
    model->ChangeModelByPath("boar", false);
    Frame::Run(0.01, 2);
    auto facing = [&] { return model->transform()->eulerAngles().y; };
    model->FaceToPoint({0.05f, 9, 0}, false, 0);    // without the height the point is too near
    EXPECT_FLOAT_EQ(facing(), 0);
    // Seen from the origin this point lies at 90 degrees. At 45 degrees a second the model is at
    // 45 after 1 second, and after 3 it must stop at 90 instead of going on to 135.
    model->FaceToPoint({10, 9, 0}, true, 45);
    Frame::Run(1);
    model->Loop();
    EXPECT_NEAR(facing(), 45, 4);    // halfway between both directions
    Frame::Run(2);
    model->Loop();
    EXPECT_NEAR(facing(), 90, 0.01f);
    // Only 0.01 degrees remain and the frame takes 0 seconds. A division of zero by zero would
    // give a NaN, which fails EXPECT_NEAR.
    model->SetRotation(FromEuler({0, 90.01f, 0}), true, 45);
    Frame::Run(0);
    model->Loop();    // with nearly no angle left, and no time
    EXPECT_NEAR(facing(), 90, 0.1f);
}

TEST(BulletModel, ShowsItsParticlesInEachFlight) {
    Figure<BulletModel> bullet;
    bullet.models->templates["arrow"] = [](SceneObject& object) {
        auto* sparks = object.AddComponent<ParticleSystem>();
        sparks->playOnAwake = sparks->isLooping = false;
        sparks->duration = 100;
        // Leaves the burst at time 0 as the only source of particles. The first flight uses about
        // 9.5 of the 100 seconds, so the second gets a burst only if the system starts from the
        // beginning.
        sparks->rateOverTimeMultiplier = 0;
        sparks->bursts = {{0, 3, 3}};
    };
    for (int flight = 0; flight < 2; ++flight) {    // the second has the object of the first
        bullet.model->ChangeModelByPath("arrow", false);
        Frame::Run(0.01, 2);
        bullet.model->SetVisible(true);
        Frame::Run(0.1, 5);
        EXPECT_GT(bullet.model->gameobject()->GetComponent<ParticleSystem>()->particleCount(), 0u) << flight;
        Frame::Run(1, 9);
        bullet.model->Destroy();
        bullet.Begin();
    }
}
