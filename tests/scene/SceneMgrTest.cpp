#include "scene/SceneMgr.h"

#include <gtest/gtest.h>

#include "engine/drawing/MeshRenderer.h"
#include "engine/physics/Collider.h"
#include "scene/SceneStage.h"

using namespace Orvane;

namespace {
const char SHADER[] = "shader Test/Wall\nfloat _Dither 1\nkeywords DITHER\npass\nvertex\nend\nfragment\nend\n";

// The hero at the origin, seen from (0, 0, -30), with a wall in between.
struct Walls : SceneStage {
    Asset<Material> stone = Make<Material>(Shader::Parse(SHADER, "wall"));
    MeshRenderer* wall = Build(stone);

    std::vector<Asset<Material>> own{stone, Make<Material>(*stone)};

    Walls() {
        wall->set_sharedMaterials(own);
        EnterScene();
    }
    static MeshRenderer* Build(const Asset<Material>& material) {
        SceneObject* object = CreatePrimitive(Primitive::Cube);
        object->GetOrAddComponent<BoxCollider>();
        object->transform.set_position({0, 0, -15});
        auto* renderer = object->GetComponent<MeshRenderer>();
        renderer->set_sharedMaterial(material);
        return renderer;
    }
    void MoveTo(float x) { wall->transform().set_position({x, 0, -15}); }
    float Dither() const { return wall->sharedMaterial()->GetFloat("_Dither"); }
    bool IsFading() const { return wall->sharedMaterial()->IsKeywordEnabled("DITHER"); }
};
}

TEST(SceneMgr, WallsBeforeTheHeroFadeAndComeBack) {
    Walls walls;
    Asset<Material> plain = Make<Material>(Shader::Find("Orvane/Unlit/Color"));
    MeshRenderer* other = walls.Build(plain);    // its shader can't fade
    walls.Pass(9);
    EXPECT_TRUE(walls.IsFading());
    EXPECT_GT(walls.Dither(), 0.6f);
    walls.Pass(12);
    EXPECT_FLOAT_EQ(walls.Dither(), 0.35f);
    EXPECT_FLOAT_EQ(walls.stone->GetFloat("_Dither"), 1) << "other walls of this stone stay";
    EXPECT_EQ(other->sharedMaterial(), plain);

    walls.MoveTo(50);
    walls.Pass(9);
    float half = walls.Dither();
    EXPECT_TRUE(half > 0.5f && half < 0.9f) << half;
    walls.MoveTo(0);
    walls.Pass(2);
    EXPECT_LT(walls.Dither(), half) << "it goes on from where it was";
    walls.MoveTo(50);
    walls.Pass(25);
    EXPECT_EQ(walls.wall->sharedMaterials(), walls.own) << "drawn together with others again";
}

TEST(SceneMgr, AChangeOfSceneBringsWallsBackAtOnce) {
    Walls walls;
    walls.Pass(25);
    ASSERT_TRUE(walls.IsFading());
    walls.scene.DoChangeBefore();
    GlobalContext::tweenManager->DoChangeBefore();
    walls.scene.DoChangeAfter();
    EXPECT_EQ(walls.wall->sharedMaterials(), walls.own);

    walls.Pass(1);
    Destroy(&walls.wall->object());    // while it fades
    walls.Pass(25);
    EXPECT_FALSE(Contains(walls.log.text, "null")) << walls.log.text;
}
