#include "scene/CacheMgr.h"

#include <gtest/gtest.h>

#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/system/Time.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "support/World.h"

using namespace Orvane;

TEST(CacheMgr, GivesBackWhatWasParkedFirst) {
    World world;
    CacheMgr& cache = *GlobalContext::sceneManager->mCacheMgr;
    Ref<SceneObject> first = SceneObject::Create("first"), second = SceneObject::Create("second"),
                     lost = SceneObject::Create("lost");
    auto* part = SceneObject::Create("part", &first->transform);
    part->AddComponent<SkinnedMeshRenderer>();
    part->SetActive(false);
    for (auto& object : {first, second}) cache.CacheGO("wolf", object.get());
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

TEST(CacheMgr, LetsGoAfterAMinute) {
    World world;
    ResourceHelper::resLoader = std::make_unique<AssetBundleResLoader>();
    CacheMgr& cache = *GlobalContext::sceneManager->mCacheMgr;
    cache.CacheGO("wolf", SceneObject::Create("wolf"));
    Frame::Run(60);
    cache.ClearEntityCacheByTime();
    EXPECT_EQ(cache.GetCacheCount(), 1);
    Frame::Run(1);
    for (int i = 0; i < 301; ++i) cache.OnLoop();
    EXPECT_EQ(cache.GetCacheCount(), 0);
}
