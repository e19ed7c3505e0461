#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/File.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/Packer.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/ShaderVariants.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/Log.h"
#include "engine/widgets/Font.h"
#include "engine/widgets/Toggle.h"

using namespace Orvane;

namespace {
struct PackerTest : testing::Test {
    std::string place = JoinPath(testing::TempDir(), testing::UnitTest::GetInstance()->current_test_info()->name());
    std::string folder = place + "/sources", output = place + "/packed", log;
    PackerTest() {
        RemoveFolder(place);
        Log::isOnConsole = false;
        Log::Subscribe([this](std::string text, std::string, LogKind) { log += text + "\n"; });
    }
    void Add(const std::string& path, std::string_view content) {
        ASSERT_TRUE(WriteFile(JoinPath(folder, path), content));
    }
    void AddPicture(const std::string& path, int width, int height) {
        auto file = EncodePng({width, height, std::vector<uint8_t>(size_t(width * height * 4), 200)});
        Add(path, AsText(file));
    }
    Bundle* Pack(const std::string& name) {
        Packer packer(folder, output);
        packer.WriteBundles();
        EXPECT_TRUE(packer.CheckBundles()) << log;
        return Bundle::LoadFile(JoinPath(output, name));
    }
};
}

TEST_F(PackerTest, MakesAssetsOfEveryKind) {
    Add("pack.json",
        R"({"bundles": {"first.bundle": ["Assets/*.png", "Assets/*.mat", "Assets/*.mesh", "Assets/*.shadervariants"],
                        "rest.bundle": ["Assets/*"]}})");
    AddPicture("Assets/icons.png", 8, 4);
    Add("Assets/icons.png.json",
        R"({"filter": "Point", "wrap": "Clamp", "sprites": {
            "sword": {"rect": [4, 0, 4, 4]}, "bow": {"rect": [0, 0, 4, 4], "border": [1, 1, 1, 1]}}})");
    AddPicture("Assets/lone.png", 2, 2);
    Add("Assets/red.mat",
        R"({"shader": "Orvane/UI", "renderQueue": 3100, "_MainTex": "Assets/lone.png", "_Color": [1, 0, 0], "_Stencil": 2})");
    Add("Assets/flag.mesh",
        R"({"vertices": [[0, 0, 0], [0, 1, 0], [1, 0, 0]], "uv": [[0, 0], [0, 1], [1, 0]], "triangles": [[0, 1, 2]]})");
    Add("Assets/all.shadervariants", R"({"variants": [{"shader": "Orvane/UI", "keywords": ["CLIP"]}]})");
    Add("Assets/notes.txt", "\xEF\xBB\xBFhello");    // with a byte order mark
    Add("Assets/plain.txt", "pass\nvertex\nend\nfragment\nend\n");
    Add("Assets/glow.shader", "shader Test/Glow\nfloat _Glow 3\ninclude Assets/plain.txt\ntag Kind Glow\n");
    auto font = ReadFile("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    if (font) Add("Assets/plain.ttf", *font);

    Bundle* first = Pack("first.bundle");
    ASSERT_TRUE(first);
    auto all = first->LoadAll();
    std::string names;
    for (auto& asset : all) names += asset->name + " ";
    EXPECT_EQ(names, "sword bow icons lone lone red flag all ");
    auto sword = first->Load<Sprite>("Assets/icons.png#sword");
    EXPECT_EQ(sword->rect, (Rect{4, 0, 4, 4}));
    EXPECT_EQ(sword->texture->filter, Filter::Point);
    EXPECT_EQ(first->Load("Assets/icons.png"), first->Load<Texture2D>("Assets/icons.png"));
    EXPECT_EQ(first->Load<Sprite>("Assets/lone.png")->rect, (Rect{0, 0, 2, 2}));
    auto red = first->Load<Material>("Assets/red.mat");
    EXPECT_EQ(red->color(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(red->mainTexture(), first->Load<Texture2D>("Assets/lone.png"));
    EXPECT_EQ(red->GetFloat("_Stencil"), 2);
    EXPECT_EQ(red->renderQueue(), 3100);
    EXPECT_EQ(first->Load<Mesh>("Assets/flag.mesh")->vertexCount(), 3u);
    EXPECT_EQ(first->Load<ShaderVariants>("Assets/all.shadervariants")->variants.size(), 1u);

    Bundle* rest = Bundle::LoadFile(JoinPath(output, "rest.bundle"));
    EXPECT_EQ(rest->Load<TextAsset>("Assets/notes.txt")->text(), "hello");
    auto glow = rest->Load<Shader>("Assets/glow.shader");
    EXPECT_EQ(glow->passes().size(), 1u);
    EXPECT_EQ(glow->Tag("Kind"), "Glow");
    if (font) EXPECT_TRUE(rest->Load<Font>("Assets/plain.ttf")->HasCharacter('a'));
    EXPECT_EQ(log, "");
}

TEST_F(PackerTest, AWindowKeepsOneOfItsTabsOn) {
    Add("pack.json", R"({"bundles": {"ui.bundle": ["Assets/*"]}})");
    Add("Assets/window.prefab", R"({"name": "window", "ToggleGroup": {}, "children": [
        {"name": "bag", "Toggle": {"group": ".", "isOn": true}}, {"name": "skills", "Toggle": {"group": "."}}]})");
    auto window = Pack("ui.bundle")->Load<Template>("Assets/window.prefab");
    auto open = [&] { return window->Instantiate()->GetComponentsInChildren<Toggle>(); };
    auto tabs = open(), others = open();
    tabs[1]->set_isOn(true);
    EXPECT_TRUE(!tabs[0]->isOn() && tabs[1]->isOn());
    EXPECT_TRUE(others[0]->isOn() && !others[1]->isOn());    // each window has a group of its own
    EXPECT_EQ(log, "");
}

TEST_F(PackerTest, TellsWhatCanNotBePacked) {
    Packer packer(folder, output);
    EXPECT_THROW(packer.WriteBundles(), std::runtime_error);
    Add("pack.json", R"({"bundles": {"a.bundle": ["none/*"]}})");
    EXPECT_THROW(packer.WriteBundles(), std::runtime_error);

    struct {
        const char* path;
        const char* content;
        const char* complaint;
    } cases[] = {
        {"a.png", "\x89PNG\r\n\x1a\n damaged", "a.png"},
        {"a.ttf", "no font", "a.ttf"},
        {"a.shader", "nonsense", "a.shader"},
        {"a.mat", R"({"shader": "none"})", "there is no shader none"},
        {"a.mesh", R"({"vertices": [[0, 0, 0]], "triangles": [[0, 1, 2]]})", "a triangle beyond the vertices"},
        {"a.mesh", R"({"vertices": [[0, 0, 0]], "bones": ["a"], "bindPoses": [[0, 0, 0]], "weights": [[1, 1]]})",
         "wrong bones at vertex 0"},
        {"a.mesh", R"({"vertices": [[0, 0, 0]], "bones": ["a"], "bindPoses": [[0, 0, 0]]})", "not every vertex"},
        {"a.anim", R"({"length": 1e9, "poses": [[0, {"a": [0, 0, 0]}]]})", "length can't be 1e+09"},
        {"a.anim", R"({"length": 1, "poses": [[0, {"a": [0, 0, 0]}], [0, {"a": [0, 0, 0]}]]})", "out of order"},
        {"a.anim", R"({"length": 1, "poses": [[0, {"a": [0, 0, 0]}], [1, {"b": [0, 0, 0]}]]})", "for a"},
        {"a.anim", R"({"length": 1, "poses": 3})", "no poses"},
        {"a.asset", R"({"type": "None"})", "unknown type None"},
        {"a.asset", R"({"tpye": "None"})", "it has no \"type\""},
        {"a.nav", "nonsense", "a.nav"},
        {"a.jpg.json", "{}", "a.jpg, which isn't there"},
        {"a.png.json", R"({"filter": "point"})", R"(a.png.json: filter can't be "point")"},
        {"a.png.json", R"({"boarder": [1, 1, 1, 1]})", "a.png.json: it has no field boarder"},
        {"a.png.json", R"({"sprites": {"sword": {"rect": "0,0,2,2"}}})", R"(sword.rect can't be "0,0,2,2")"},
        {"a.png.json", R"({"sprites": {"sword": {"rect": [2, 0, 4, 4]}}})", "sword.rect reaches beyond the picture"},
        {"a.png.json", R"({"sprites": {"sword": {}, "sword": {}}})",
         R"(a.png.json line 1: "sword" stands there for the second)"},
        {"a.mat", R"({"shader": "Orvane/UI", "renderQeue": 3000})", "a.mat: it has no field renderQeue"},
        {"a.mat", R"({"shader": "Orvane/UI", "_Colour": "#FF0000"})", "a.mat: Orvane/UI has no property _Colour"},
        {"a.mesh", R"({"vertices": [], "triangels": []})", "a.mesh: it has no field triangels"},
        {"a.mesh", R"({"vertices": [[0, 0, 0]], "triangles": [0, 0, 0]})", "a.mesh: triangles can't be read"},
        {"a.anim", R"({"length": 1, "warp": "Loop", "poses": [[0, {"a": [0, 0, 0]}]]})", "no field warp"},
        {"a.sound", R"({"length": 1, "voices": [{"pich": 440}]})", "a.sound: voices has no field pich"},
        {"a.scene", R"({"object": []})", "a.scene: it has no field object"},
        {"a.scene", R"({"objects": [{"Txet": {}}]})", "unknown component Txet"},
        {"a.scene", R"({"objects": [], "lightmaps": [{"color": "b.png"}]})", R"(lightmaps.color can't be "b.png")"},
        {"a.scene", R"({"objects": [{"template": "b.prefab"}]})", "a.scene: there is no template b.prefab"},
        {"a.prefab", R"({"Animator": {"clips": {"run": "Assets/run.anim"}}})",
         "a.prefab names Assets/run.anim, which isn't"},
        {"a.prefab", "{\"Text\": {\"text\": \"a\\\": {\"},\n\"Text\": {\"text\": \"b\"}}",
         R"(a.prefab line 2: "Text" stands)"},
    };
    for (auto& c : cases) {
        RemoveFolder(folder);
        Add("pack.json", R"({"bundles": {"a.bundle": ["a.*"]}})");
        Add(c.path, c.content);
        if (std::string_view(c.path) == "a.png.json") AddPicture("a.png", 4, 4);
        log.clear();
        Packer faulty(folder, output);
        bool isGood = false;
        try {
            faulty.WriteBundles();
            isGood = faulty.CheckBundles();
        }    // some faults show only beside the other assets
        catch (const std::runtime_error& error) {
            log += error.what();
        }
        EXPECT_FALSE(isGood) << c.path;
        EXPECT_NE(log.find(c.complaint), log.npos) << log;
    }
}

TEST_F(PackerTest, ShowsScenesWithAllThatTheyNeed) {
    Add("Assets/passes.txt", "pass\nvertex\nend\nfragment\nend\n");
    Add("Assets/common.txt", "include Assets/passes.txt\n");
    Add("Assets/glow.shader", "shader Test/Glow\ninclude Assets/common.txt\n");
    Add("Assets/glow.mat", R"({"shader": "Assets/glow.shader"})");
    Add("Assets/a.scene", R"({"objects": [{"MeshRenderer": {"materials": ["Assets/glow.mat"]}}]})");
    Packer(folder, output).ShowScene("Assets/a.scene", [&](const SceneObject& root) {
        auto& materials = root.GetComponentInChildren<MeshRenderer>(true)->sharedMaterials();
        EXPECT_EQ(materials.at(0)->shader()->passes().size(), 1u);
    });
    EXPECT_EQ(log, "");
}

// A copy of a scene that still names the first one's mesh would leave one of them without its ground.
TEST_F(PackerTest, ScenesShareABakedMeshOnlyWhereTheGroundIsTheSame) {
    Add("pack.json", R"({"bundles": {"all.bundle": ["Assets/*"]}})");
    Add("Assets/floor.mesh",
        R"({"vertices": [[-5, 0, -5], [-5, 0, 5], [5, 0, 5], [5, 0, -5]], "triangles": [[0, 1, 2, 0, 2, 3]]})");
    auto add = [&](const std::string& path, const std::string& scale) {    // an object's name mentions the mesh
        Add(path, R"({"objects": [{"name": "Assets/a.nav", "layer": "Ground", "scale": )" + scale +
                      R"(, "MeshCollider": {"mesh": "Assets/floor.mesh"}}]})");
    };
    add("Assets/a.scene", "[1, 1, 1]");
    add("Assets/b.scene", "[1, 1, 1]");
    EXPECT_TRUE(Pack("all.bundle"));
    add("Assets/b.scene", "[2, 1, 1]");
    try {
        Packer(folder, output).WriteBundles();
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("from Assets/a.scene and Assets/b.scene"));
    }
}

TEST_F(PackerTest, LosesNoFileByItsName) {
    struct {
        const char *bundles, *path, *other, *complaint;
    } cases[] = {
        {"*.bundle", "wolf_run.txt", "wolf/run.txt", "would both become wolf_run.txt.bundle"},
        {"*.bundle", "Hat.txt", "hat.txt", "would both become hat.txt.bundle"},
        {"all.bundle", "Hat.txt", "hat.txt", "rename one"},
        {"*.bundle", "hat#1.txt", "hat.txt", "without \"#\""},    // phones could not download it
    };
    for (auto& c : cases) {
        RemoveFolder(folder);
        Add("pack.json", std::string(R"({"bundles": {")") + c.bundles + R"(": ["Assets/*"]}})");
        for (std::string path : {c.path, c.other}) Add("Assets/" + path, path);
        try {
            Packer(folder, output).WriteBundles();
            ADD_FAILURE() << c.path;
        } catch (const std::runtime_error& error) { EXPECT_THAT(error.what(), testing::HasSubstr(c.complaint)); }
    }
}
