/*
 * Checks how the lightmaps of several scenes share the one list Graphics::lightmaps. A new scene's
 * lightmaps are appended, HandleSceneLoaded moves them to the front, and the renderers' indices
 * must follow, since they count from the start of the whole list. Lightmaps() writes the list as
 * names, so that a wrong order or a leftover shows.
 */
#include "flow/SceneLightmapManager.h"

#include <gtest/gtest.h>

#include "context/GlobalContext.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Texture2D.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Scenes.h"
#include "flow/FlowManager.h"
#include "support/Client.h"

using namespace Orvane;

namespace {
std::string Lightmaps() {
    std::string names;
    for (auto& lightmap : Graphics::lightmaps) names += (lightmap.color ? lightmap.color->name : "-") + " ";
    return names;
}
// As the engine does it: the new scene's lightmaps come last, and its renderers know where.
MeshRenderer* Fill(Scene* scene, size_t count) {
    size_t first = Graphics::lightmaps.size();
    for (size_t i = 0; i < count; ++i) {
        auto texture = Make<Texture2D>(1, 1);
        texture->name = scene->name + std::to_string(i);
        Graphics::lightmaps.push_back({texture, {}, {}});
    }
    // The wall has to belong to this scene, so the scene is made active before the wall is
    // created.
    Scenes::SetActive(scene);
    auto* renderer = SceneObject::Create("wall")->AddComponent<MeshRenderer>();
    renderer->lightmapIndex = int(first + count) - 1;
    return renderer;
}
}

TEST(SceneLightmapManager, TheShownSceneHasItsLightmapsInFront) {
    StartClient();
    auto& flow = *GlobalContext::flowManager;
    auto& manager = flow.sceneLightmapManager;
    Scene* a = Scenes::Create("A");
    Scene* b = Scenes::Create("B");
    auto* wallOfA = Fill(a, 3);
    EXPECT_EQ(manager.HandleSceneLoaded(*a), 0);
    auto* wallOfB = Fill(b, 2);
    // The wall of B points at 3 + 2 - 1 = 4. With B's two lightmaps in front it must say 1, and A
    // now starts at 2.
    flow.UpdateSceneRenderersLightmapIndex(*b, manager.HandleSceneLoaded(*b));
    EXPECT_EQ(Lightmaps(), "B0 B1 A0 A1 A2 ");
    EXPECT_EQ(manager.GetSceneLightmapStartIndex(*a), 2);
    EXPECT_EQ(wallOfB->lightmapIndex, 1);
    EXPECT_EQ(manager.HandleSceneLoaded(*Scenes::Create("dark")), -1);

    manager.HandleSceneLoaded(*a);    // shown again
    EXPECT_EQ(Lightmaps(), "A0 A1 A2 B0 B1 ");
    // Fill gave this wall 0 + 3 - 1 = 2, and with A in front that is A2 again.
    EXPECT_EQ(wallOfA->lightmapIndex, 2);
    manager.UnloadSceneLightmap(*a);
    EXPECT_EQ(Lightmaps(), "B0 B1 ");
    EXPECT_EQ(manager.GetSceneLightmapStartIndex(*b), 0);

    Scene* c = Scenes::Create("C");
    Fill(c, 1);
    // C0 is in the list, but the manager has not handled C yet. Removing B's two must leave it
    // there.
    Scenes::UnloadAsync(b);    // while C is still loading
    Frame::Run(0.01, 2);
    EXPECT_EQ(Lightmaps(), "C0 ");
    EXPECT_EQ(manager.HandleSceneLoaded(*c), 0);
    Frame::Quit();
}
