#include <gtest/gtest.h>

#include "base/Text.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"

using namespace Orvane;

TEST(Shader, SaysWhereATextIsWrong) {
    std::string log;
    Log::Subscribe([&](std::string text, std::string, LogKind) { log = text; });
    const std::string pass = "pass\nvertex\nend\nfragment\nend\n";
    struct {
        std::string text, reason;
    } cases[] = {
        {"", "line 0: the shader has no name"},
        {"shader A\n", "line 1: the shader has no pass"},
        {"shader A\npass\nvertex\n", "line 3: \"vertex\" has no \"end\""},
        {"shader A\n# remark\nfloat _X one\n" + pass, "line 3: \"one\" is no number"},
        {"shader A\npass\nblend some all\n", "line 3: \"some\" is unknown here"},
        {"shader A\nqueue transparent+x\n" + pass, "line 2: \"transparent+x\" is no queue"},
        {"shader A\nfloat\n" + pass, "line 2: \"float\" needs more after it"},
        {"shader A\ninclude Assets/none.txt\n" + pass, "line 2: there is no text Assets/none.txt"},
        {"PK\x03\x04garbage\n", "line 1: \"PK\x03\x04garbage\" is unknown, or belongs into a pass"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(Shader::Parse(c.text, "dir/a.shader"), nullptr);
        EXPECT_EQ(log, "The shader dir/a.shader can't be used: " + c.reason);
    }
    EXPECT_FALSE(Shader::Find("A"));

    log = "";
    auto first = Shader::Parse("shader A\n" + pass, "a.shader");
    auto again = Shader::Parse("shader A\n" + pass, "a.shader");
    EXPECT_EQ(log, "");
    auto second = Shader::Parse("shader A\n" + pass, "b.shader");
    EXPECT_EQ(log, "The shaders a.shader and b.shader have the same name, A: who asks for it gets the second.");
}

TEST(Material, ReadsDefaultsAndKeepsCopiesApart) {
    auto shader = Shader::Parse(
        "shader Test/Mine\nfloat _Power 2.5\ncolor _Color 1 0 0 1\ntexture _MainTex black\nkeywords RIM\n"
        "queue transparent-10\npass\nvertex\nend\nfragment\nend\n",
        "mine");
    Asset<Material> material = Make<Material>(Shader::Find("Test/Mine"));
    EXPECT_FLOAT_EQ(material->GetFloat("_Power"), 2.5f);
    EXPECT_EQ(material->mainTexture(), Texture2D::Black());
    EXPECT_EQ(material->mainTextureScale(), Vector2(1, 1));
    EXPECT_EQ(material->renderQueue(), 2990);
    EXPECT_TRUE(material->HasFloat("_Power") && !material->HasFloat("_Color") && !material->Has("_Other"));
    EXPECT_NE(Shader::PropertyToId("_Other"), 0);

    Asset<Material> copy = Make<Material>(*material);
    copy->SetFloat("_Power", 1);
    copy->EnableKeyword("RIM");
    copy->set_mainTextureOffset({0.5f, 0});
    EXPECT_FLOAT_EQ(material->GetFloat("_Power"), 2.5f);
    EXPECT_EQ(material->keywordBits(), 0u);
    material->CopyPropertiesFrom(*copy);
    EXPECT_FLOAT_EQ(material->GetFloat("_Power"), 1);
    EXPECT_EQ(material->keywordBits(), 1u);
    EXPECT_EQ(material->mainTextureOffset(), Vector2(0.5f, 0));
    Asset<Material> kept = material;
    Destroy(material);
    EXPECT_FALSE(kept);
}

TEST(Renderer, ChangesItsOwnCopiesOfSharedMaterials) {
    SceneObject* a = CreatePrimitive(Primitive::Cube);
    SceneObject* b = CreatePrimitive(Primitive::Cube);
    auto shared = a->GetComponent<Renderer>()->sharedMaterial();
    EXPECT_EQ(shared, b->GetComponent<Renderer>()->sharedMaterial());
    a->GetComponent<Renderer>()->material()->set_color({1, 0, 0, 1});
    EXPECT_EQ(shared->color(), Color());
    EXPECT_EQ(a->GetComponent<Renderer>()->material(), a->GetComponent<Renderer>()->sharedMaterial());
    auto* copy = Clone(*a)->GetComponent<Renderer>();
    a->GetComponent<Renderer>()->material()->set_color({0, 1, 0, 1});
    EXPECT_EQ(copy->material()->color(), Color(1, 0, 0, 1));
    a->transform.set_position({3, 0, 0});
    EXPECT_EQ(a->GetComponent<Renderer>()->bounds(), (Bounds{{3, 0, 0}, {0.5f, 0.5f, 0.5f}}));
}

TEST(Texture2D, ReadsAndWritesPartsAndRefusesDamagedPictures) {
    Texture2D texture(4, 4);
    texture.SetPixels(2, 2, 4, 4, std::vector<Color32>(16, Color32(9, 8, 7)));    // reaches over the edge
    EXPECT_EQ(texture.GetPixel(3, 3), Color32(9, 8, 7));
    EXPECT_EQ(texture.GetPixels(3, 3, 2, 1), (std::vector<Color32>{{9, 8, 7}, {0, 0, 0, 0}}));
    EXPECT_THROW(texture.SetPixels(0, 0, 2, 2, std::vector<Color32>(3)), std::runtime_error);
    EXPECT_THROW(Texture2D(0, 4), std::runtime_error);

    std::string log;
    Log::Subscribe([&](std::string text, std::string, LogKind) { log = text; });
    auto file = EncodePng(texture.ToPicture());
    auto again = Texture2D::Decode(file, "a.png");
    EXPECT_EQ(again->GetPixels(), texture.GetPixels());
    file.resize(file.size() / 2);
    EXPECT_EQ(Texture2D::Decode(file, "half.png"), nullptr);
    EXPECT_EQ(log, "The picture half.png can't be read: read beyond end of data");

    // One grey pixel with 16 bits, and nothing said of its gamma.
    std::string grey =
        *FromBase64("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABEAAAAABq7kcWAAAAC0lEQVR42mNISQEAAS8AyYy3Ce4AAAAASUVORK5CYII=");
    EXPECT_EQ(Texture2D::Decode(std::vector<uint8_t>(grey.begin(), grey.end()), "grey.png")->GetPixel(0, 0),
              Color32(100, 100, 100));

    Asset<Texture2D> sheet = Make<Texture2D>(8, 4);
    Sprite sprite(sheet, {2, 1, 4, 2}, {0, 0}, 2, {1, 0, 1, 0});
    EXPECT_EQ(sprite.uv(), (Rect{0.25f, 0.25f, 0.5f, 0.5f}));
    EXPECT_EQ(sprite.innerUv(), (Rect{0.375f, 0.25f, 0.25f, 0.5f}));
    EXPECT_EQ(sprite.bounds().max(), Vector3(2, 1, 0));
}

TEST(Texture2D, HoldsFloatsForShaders) {
    Texture2D texture(4, 2, PixelFormat::RgbaFloat);
    texture.SetVectors(2, 1, 4, 1, std::vector<Vector4>(4, Vector4(-7.5f, 1000, 0.25f, 1)));    // reaches over the edge
    EXPECT_EQ(texture.GetVector(3, 1), Vector4(-7.5f, 1000, 0.25f, 1));
    EXPECT_EQ(texture.GetVector(1, 1), Vector4());
    EXPECT_EQ(texture.GetVector(4, 1), Vector4());
    EXPECT_EQ(texture.GetPixel(3, 1), Color32(0, 255, 64));
    EXPECT_THROW(Texture2D(1, 1).SetVectors(0, 0, 1, 1, std::vector<Vector4>(1)), std::runtime_error);
}

TEST(Mesh, CombinesReadablePartsAndKeepsTheirChannelsAligned) {
    Asset<Mesh> plain = Make<Mesh>();
    plain->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    plain->set_indices(std::vector<uint32_t>{0, 1, 2});
    Asset<Mesh> colored = Make<Mesh>();
    colored->set_vertices(plain->vertices());
    colored->set_colors32(std::vector<Color32>(3, Color32(1, 2, 3)));
    colored->set_indices(plain->indices());
    Asset<Mesh> closed = Make<Mesh>();
    closed->set_vertices(plain->vertices());
    closed->Upload(true);
    EXPECT_EQ(closed->vertexCount(), 3u);
    EXPECT_EQ(closed->bounds().max(), Vector3(1, 1, 0));

    Mesh whole;
    Mesh::Part parts[] = {{plain, 0, Trs({10, 0, 0}, {}, {2, 2, 2})}, {closed}, {{}}, {plain, 5}, {colored}};
    whole.Combine(parts);
    ASSERT_EQ(whole.vertexCount(), 6u);
    EXPECT_EQ(whole.vertices()[2], Vector3(12, 0, 0));
    EXPECT_EQ(whole.colors32(), (std::vector<Color32>{{}, {}, {}, {1, 2, 3}, {1, 2, 3}, {1, 2, 3}}));
    EXPECT_EQ(std::vector(whole.indices().begin(), whole.indices().end()), (std::vector<uint32_t>{0, 1, 2, 3, 4, 5}));
    whole.Combine(parts, false, false);
    EXPECT_EQ(whole.subMeshCount(), 2u);
    EXPECT_EQ(whole.vertices()[2], Vector3(1, 0, 0));
}
