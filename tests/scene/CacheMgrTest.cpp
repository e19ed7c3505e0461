/*
 * Parks objects in the scene's cache and takes them out again, checking what comes back, in which
 * state, and how long it is kept. The first test calls CacheGO and GetGO directly; the second goes
 * through a figure's model, which parks its object on Destroy and gets it back when the same path
 * is requested. Frame::Run moves time on, so anything that depends on a frame or on age needs it
 * before the check.
 */
#include "scene/CacheMgr.h"

#include <gtest/gtest.h>

#include "components/Figures.h"
#include "engine/system/Time.h"

using namespace Orvane;

TEST(CacheMgr, GivesBackWhatWasParkedFirst) {
    World world;
    CacheMgr& cache = *GlobalContext::sceneManager->mCacheMgr;
    Ref<SceneObject> first = SceneObject::Create("first"), second = SceneObject::Create("second"),
                     lost = SceneObject::Create("lost");
    auto* part = SceneObject::Create("part", &first->transform);
    part->AddComponent<SkinnedMeshRenderer>();
    // Switched off before it is parked, so the active state checked after GetGO must come from the
    // cache.
    part->SetActive(false);
    for (auto& object : {first, second}) cache.CacheGO("wolf", object.get());
    // With an empty key nothing is kept: the object is destroyed in the next frame and isn't among
    // the two counted.
    cache.CacheGO("", lost.get());
    Frame::Run(0.01);
    EXPECT_FALSE(lost);
    EXPECT_EQ(cache.GetCacheCount(), 2);
    EXPECT_EQ(cache.GetGO("", 0), nullptr);
    EXPECT_EQ(cache.GetGO("wolf", 0), first.get());
    EXPECT_TRUE(part->activeSelf());
    EXPECT_EQ(cache.GetGO("wolf", 0), second.get());
    EXPECT_EQ(cache.GetGO("wolf", 0), nullptr);
}

// The next owner may be a preview, or a chest that has to be tapped.
TEST(CacheMgr, InstancesComeBackAsTheirTemplateHasThem) {
    Figure<VxModel> figure;
    figure.models->templates["chest"] = [](SceneObject& chest) {
        chest.transform.set_localScale(Vector3(2));
        chest.AddComponent<CapsuleCollider>();
        AddChild(chest, "lid")->set_layer(Layer("ModelNormal"));
    };
    figure.model->ChangeModelByPath("chest", false);
    Frame::Run(0.1, 2);
    Ref<SceneObject> chest = figure.model->gameobject();
    ASSERT_TRUE(chest);
    figure.model->UpdateLayer(Layer("Entity"));
    figure.model->SetScale(5);
    chest->GetComponent<CapsuleCollider>()->set_enabled(false);
    auto* added = chest->AddComponent<BoxCollider>();
    // The template has no holder and so no layer for it; it takes the layer of the lid it hangs
    // on.
    SceneObject* holder = AddChild(chest->transform.Find("lid")->object(), "holder");
    holder->set_layer(Layer("Entity"));
    figure.model->Destroy();

    figure.Begin();
    figure.model->ChangeModelByPath("chest", false);
    ASSERT_EQ(figure.model->gameobject(), chest.get());
    EXPECT_EQ(chest->layer(), 0);
    EXPECT_EQ(chest->transform.Find("lid")->object().layer(), Layer("ModelNormal"));
    EXPECT_EQ(holder->layer(), Layer("ModelNormal"));
    EXPECT_EQ(chest->transform.localScale(), Vector3(2));
    EXPECT_TRUE(chest->GetComponent<CapsuleCollider>()->enabled());
    EXPECT_FALSE(added->enabled());
}

TEST(CacheMgr, LetsGoAfterAMinute) {
    World world;
    ResourceHelper::resLoader = std::make_unique<AssetBundleResLoader>();
    CacheMgr& cache = *GlobalContext::sceneManager->mCacheMgr;
    cache.CacheGO("wolf", SceneObject::Create("wolf"));
    Frame::Run(60);
    cache.ClearEntityCacheByTime();
    EXPECT_EQ(cache.GetCacheCount(), 1);
    Frame::Run(1);
    // No time passes here. The object is 61 seconds old by now, and one of these calls must clear
    // it; at 60 seconds it was still kept.
    for (int i = 0; i < 301; ++i) cache.OnLoop();
    EXPECT_EQ(cache.GetCacheCount(), 0);
}
