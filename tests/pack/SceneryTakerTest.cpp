#include "pack/SceneryTaker.h"

#include <gtest/gtest.h>

#include "base/Json.h"

using namespace Orvane;

namespace {
// Builds objects from their source like a scene, but without templates.
void Build(const Value& source, SceneObject& at) {
    for (auto& child : source.list())
        Build(child["children"], *SceneObject::Create(child["name"].text(), &at.transform));
}
}

TEST(SceneryTaker, TakesTemplatesThatOnlyHaveAPlace) {
    Value source = Json::Parse(R"({"objects": [{"name": "sun"}, {"name": "map", "children": [
        {"template": "Assets/Res/sky.prefab", "name": "sky"},
        {"name": "low", "children": [
            {"template": "Assets/Res/fir.prefab", "name": "fir", "position": [1, 2, 3]},
            {"template": "Assets/Res/fir.prefab", "name": "lamp", "Light": {}},
            {"name": "rocks", "children": [{"template": "Assets/Res/rock.prefab", "name": "rock"}]},
            {"name": "rocks", "children": [{"template": "Assets/Res/stone.prefab", "name": "stone"}]}]},
        {"name": "high", "children": [{"template": "Assets/Res/moss.prefab", "name": "moss"}]}]}]})");
    ASSERT_TRUE(SceneryTaker::HasAny(source));
    SceneObject* built = SceneObject::Create("scene");
    Build(source["objects"], *built);
    SceneryTaker taker("Valley");
    taker.Take(source, *built);

    std::string taken;
    for (auto& item : taker.scene.items) taken += item.parent + ":" + item.prefab + " ";
    EXPECT_EQ(taken, "map/low:fir.prefab map/low/rocks:rock.prefab map/low/rocks 2:stone.prefab map/high:moss.prefab ");
    EXPECT_EQ(taker.scene.tree.count, 4);
    const Value& map = source["objects"][1]["children"];
    ASSERT_EQ(map[1]["children"].size(), 3u);
    EXPECT_EQ(map[1]["children"][0]["name"].text(), "lamp");
    EXPECT_EQ(map[1]["children"][1]["children"].size(), 0u);
    EXPECT_EQ(map[1]["children"][2]["name"].text(), "rocks 2") << "so that its own pieces find it";
    EXPECT_EQ(map[0]["name"].text(), "sky");
}
