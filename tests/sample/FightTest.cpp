#include "data/EntityData.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "entities/BaseEntity.h"
#include "sample/SampleGame.h"
#include "scene/SceneManager.h"

using namespace Orvane;

namespace {
struct Deaths : Living {
    std::vector<int64_t> ids;
    void Hear(int64_t id) {
        EntityData* data = GlobalContext::sceneManager->GetEntityData(id);
        if (data && data->isDead) ids.push_back(id);
    }
};
}

// The sample's scripts lead the hero to a boar, and the server's damage kills it.
using Fight = SampleGame;
TEST_F(Fight, GoesFromTheLoginToTheDeathOfABoar) {
    SceneManager& scene = *GlobalContext::sceneManager;
    Deaths fallen;
    scene.AddEvent(MgrEvent::OnDataUnBind, Bind<&Deaths::Hear>(&fallen));
    ASSERT_TRUE(PlayUntil([&] { return !fallen.ids.empty(); })) << "nobody has died" << errors;
    EXPECT_FALSE(scene.IsEntityExist(fallen.ids[0]));
    EXPECT_TRUE(Has("skill")) << "the hero has fought";
    EXPECT_TRUE(PlayUntil([&] { return scene.IsEntityExist(fallen.ids[0]); })) << "it comes again";

    auto depth = [](const char* name) { return SceneObject::Find(name)->GetComponent<Camera>()->depth; };
    EXPECT_GT(depth("HudCamera"), depth("image_effect_camera")) << "the scene's picture covers what stands above heads";
}
