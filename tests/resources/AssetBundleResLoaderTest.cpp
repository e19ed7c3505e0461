#include "resources/AssetBundleResLoader.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/ShaderVariants.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Scenes.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/FlxValue.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "resources/VersionMgr.h"
#include "support/LogWatch.h"
#include "support/Package.h"

using namespace Orvane;

namespace {
using Manifest = AssetBundleDataReader;

AssetBundleInfo* Loaded(std::string_view name) { return GlobalContext::assetBundleManager->GetBundleInfo(name); }

std::string Png() { return std::string(AsText(EncodePng({2, 3, std::vector<uint8_t>(24)}))); }

// One who asks, and may have gone when it comes.
struct Asker : Living {
    int heard = 0;
    void OnText(Asset<TextAsset> text) { heard += bool(text); }
    void OnObject(SceneObject* object) { heard += object != nullptr; }
    Task<> Await() {
        heard += bool(co_await ResourceHelper::LoadResourceAsync<TextAsset>("a.txt"));
        heard += bool(co_await ResourceHelper::LoadGameObjectAsync("man.prefab"));
        heard += bool(
            co_await ResourceHelper::resLoader->LoadGameObjectAsync("man.prefab", Vector3(), Quaternion(), nullptr));
    }
};
}

TEST(AssetBundleResLoader, CountsWhoHoldsABundle) {
    LogWatch log;
    Package package;
    package.AddText("a");
    package.AddAs("config", Manifest::configName,
                  {{"Assets/Res/Config/a.bytes", "1"}, {"Assets/Res/Config/b.bytes", "2"}});
    package.AddAs("lua", Manifest::luaName, {{"Assets/Res/Lua/Main.lua.txt", "return 1"}});
    package.Install();
    EXPECT_EQ(ResourceHelper::LoadTxt("a.txt"), "");    // not yet, but it comes
    Frame::Run(0.1, 3);
    EXPECT_EQ(ResourceHelper::LoadTxt("a.txt"), "a");
    EXPECT_EQ(Wait(ResourceHelper::LoadTxtAsync("a.txt")), "a");
    EXPECT_EQ(Loaded("a")->refCount, 3);
    for (int left = 2; left >= 0; --left) {
        EXPECT_TRUE(ResourceHelper::Release("a.txt"));
        EXPECT_EQ(Loaded("a")->refCount, left);
    }
    EXPECT_EQ(Wait(ResourceHelper::LoadTxtAsync("none.txt")), "");
    EXPECT_FALSE(ResourceHelper::Release("none.txt"));

    auto& loader = *ResourceHelper::resLoader;
    auto tables = Wait(loader.LoadTextAssetsAsync("config"));
    ASSERT_EQ(tables.size(), 2u);
    EXPECT_EQ(tables[1]->name + tables[1]->text(), "b2");
    EXPECT_EQ(Loaded(Manifest::configName)->refCount, 0);
    EXPECT_EQ(Wait(loader.LoadTextAssetsAsync("lua")).size(), 1u);
    EXPECT_EQ(Loaded(Manifest::luaName)->refCount, 2);
    EXPECT_TRUE(loader.Release("lua"));
    int heard = 0;
    auto hear = [&](ResLoaderInterface::TextAssets) { ++heard; };
    for (auto* label : {"nobody", "my distributestream", "config_lua"})
        EXPECT_TRUE(Wait(loader.LoadTextAssetsAsync(label, hear)).empty()) << label;
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(Wait(loader.LoadTextAssetsAsync("config", hear)).size(), 2u);
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(Wait(loader.PreLoadCacheAsync("a.txt", {}, true)), "a.txt");
    EXPECT_TRUE(Loaded("a")->alwaysRef);
    loader.ForceUnloadAsset("a");
    EXPECT_FALSE(Loaded("a"));
    EXPECT_EQ(log.text, "");
}

// The bundle of the sparks is opened first, and that of the horn, which the sparks need, last.
TEST(AssetBundleResLoader, WaitsForAllOfThoseThatNeedEachOther) {
    LogWatch log;
    Package package;
    auto with = [](const std::string& child) {
        return R"({"children": [{"name": "part", "template": "Assets/Res/)" + child + R"(.prefab"}]})";
    };
    package.Add("monsters", {{"Assets/Res/monster.prefab", with("hit")}, {"Assets/Res/horn.prefab", "{}"}}, {2});
    package.Add("effects", {{"Assets/Res/hit.prefab", with("sparks")}}, {3});
    package.Add("particles", {{"Assets/Res/sparks.prefab", with("horn")}}, {1});
    package.Install();
    auto monster = ResourceHelper::LoadGameObjectAsync("monster.prefab"),
         sparks = ResourceHelper::LoadGameObjectAsync("sparks.prefab");
    auto *whole = Wait(std::move(monster)).get(), *part = Wait(std::move(sparks)).get();
    ASSERT_TRUE(whole && part) << log.text;
    EXPECT_TRUE(whole->transform.Find("part/part/part") && part->transform.Find("part"));
    EXPECT_EQ(log.text, "");
}

TEST(AssetBundleResLoader, GivesBackWhatNobodyWaitsForAnyMore) {
    Package package;
    package.AddText("a");
    package.Add("man", {{"Assets/Res/man.prefab", R"({"name": "man"})"}});
    package.Install();
    for (bool isPatient : {false, true}) {
        auto asker = Make<Asker>();
        ResourceHelper::LoadResourceAsync<TextAsset>("a.txt", Bind<&Asker::OnText>(asker.get()));
        ResourceHelper::LoadGameObjectAsync("man.prefab", Bind<&Asker::OnObject>(asker.get()));
        asker->Await();
        std::shared_ptr<Asker> kept = isPatient ? asker : nullptr;
        asker = nullptr;
        Frame::Run(0.1, 10);
        EXPECT_EQ(kept ? kept->heard : 0, isPatient ? 5 : 0);
        EXPECT_EQ(Loaded("a")->refCount, isPatient ? 2 : 0);
        EXPECT_EQ(Loaded("man")->UpdateReference(), isPatient ? 3 : 0);
        GlobalContext::assetBundleManager->RemoveBundle("man");
        GlobalContext::assetBundleManager->RemoveBundle("a");
    }
}

TEST(AssetBundleResLoader, PlacesObjectsAndOpensScenes) {
    Package package;
    package.Add("man", {{"Assets/Res/man.prefab", R"({"name": "man", "position": [9, 9, 9]})"}});
    package.Add("town", {{"Assets/Scene/Levels/Town.scene", R"({"objects": [{"name": "house"}]})"}});
    package.Install();
    auto& loader = *ResourceHelper::resLoader;
    SceneObject* parent = SceneObject::Create("parent");
    parent->transform.set_position({0, 5, 0});
    auto man = Wait(loader.LoadGameObjectAsync("man.prefab", {1, 2, 3}, FromEuler({0, 90, 0}), &parent->transform));
    EXPECT_EQ(man->transform.parent(), &parent->transform);
    EXPECT_EQ(man->transform.position(), Vector3(1, 2, 3));
    EXPECT_NEAR(man->transform.eulerAngles().y, 90, 0.001);
    EXPECT_TRUE(ResourceHelper::ReleaseGameObject(man.get()));
    EXPECT_FALSE(ResourceHelper::ReleaseGameObject(nullptr));
    EXPECT_FALSE(Wait(ResourceHelper::LoadGameObjectAsync("none.prefab")));
    EXPECT_TRUE(loader.IsResExist("man=o"));
    EXPECT_FALSE(loader.IsResExist(std::string(Manifest::configName)));    // this manifest has none
    EXPECT_ANY_THROW(ResourceHelper::LoadGameObject("man.prefab"));

    auto town = Wait(loader.LoadSceneAsync("Levels/Town.scene", SceneMode::Additive));
    ASSERT_TRUE(town);
    EXPECT_TRUE(SceneObject::Find("house"));
    EXPECT_EQ(Loaded("town")->refCount, 1);
    EXPECT_TRUE(ResourceHelper::ReleaseScene(town));
    EXPECT_EQ(Loaded("town")->refCount, 0);
    Frame::Run(0.1, 2);
    EXPECT_FALSE(SceneObject::Find("house"));
    EXPECT_FALSE(ResourceHelper::ReleaseScene(Scenes::Create("loading")));

    auto early = GlobalContext::resMgr->LoadScene("Levels/Town.scene", SceneMode::Additive);
    early();    // before it is there
    Frame::Run(0.1, 10);
    EXPECT_FALSE(SceneObject::Find("house"));
    EXPECT_EQ(Loaded("town")->refCount, 0);
}

TEST(AssetBundleResLoader, FindsSprites) {
    LogWatch log;
    Package package;
    package.Add("sheet", {{"Assets/Res/UI/sword.png", Png()}, {"Assets/Res/UI/bow.png", Png()}});
    package.Add("loose",
                {{"Assets/Res/UI/TextureTogether/cap.png", Png()}, {"Assets/Res/UI/TextureTogether/hat.png", Png()}},
                {}, "UI/TextureTogether");
    package.Install();
    auto& loader = *ResourceHelper::resLoader;
    struct {
        const char *path, *name;
        bool isThere;
    } cases[] = {{"UI/sword.png", "bow", true},
                 {"UI/sword.png", "axe", false},
                 {"UI/none.png", "bow", false},
                 {"UI/TextureTogether", "hat", true},
                 {"UI/TextureTogether", "bow", false}};
    for (auto& c : cases)
        EXPECT_EQ(bool(Wait(loader.LoadSubSpriteAsync(c.path, c.name, {}))), c.isThere) << c.path << c.name;
    EXPECT_EQ(Wait(ResourceHelper::LoadTextureSprites("UI/sword.png")).size(), 2u);

    GlobalContext::assetBundleManager->RemoveBundle("loose");    // its textures are in the atlas
    auto hat = Wait(loader.LoadSubSpriteAsync("UI/TextureTogether", "hat", {}));
    EXPECT_EQ(hat->rect.height, 3);
    EXPECT_FALSE(Loaded("loose"));

    GlobalContext::Relogin(true);    // the atlas stays
    EXPECT_TRUE(Wait(loader.LoadSubSpriteAsync("UI/TextureTogether", "hat", {})));
    EXPECT_FALSE(Loaded("loose"));

    GlobalContext::verMgr->SetServerVersion(1, 2);    // which may have another hat
    WriteFile(JoinPath(GlobalContext::appMgr->appAbPath, "2_res_version.bytes"), FlxValue::Write(package.manifest));
    GlobalContext::assetBundleManager->Init(true, {});
    EXPECT_TRUE(Wait(loader.LoadSubSpriteAsync("UI/TextureTogether", "hat", {})));
    EXPECT_TRUE(Loaded("loose"));
}

TEST(ResLoaderMgr, KeepsShadersByTheirNames) {
    LogWatch log;
    Package package;
    const std::string color = "Assets/Res/" + ResLoaderMgr::GetShader(ShaderType::Color);
    const char* source =
        "shader Test/Color\npass\nvertex\nvoid main() { gl_Position = vec4(0); }\nend\nfragment\nvoid main() {}\nend\n";
    package.AddAs("shader", Manifest::shaderName,
                  {{color, source}, {"Assets/Res/Shader/all.shadervariants", R"({"variants": []})"}});
    package.Install();
    auto& manager = *GlobalContext::resMgr;
    EXPECT_FALSE(manager.GetShaderAsset(ShaderType::Color));    // its bundle has to be there
    Wait(manager.WarmUpShaderVariants());
    EXPECT_TRUE(manager.shaderloaded);
    auto shader = manager.GetShaderAsset(ShaderType::Color);
    ASSERT_TRUE(shader) << log.text;
    EXPECT_EQ(shader->name, "Test/Color");
    EXPECT_EQ(manager.GetShaderByPath(ResLoaderMgr::GetShader(ShaderType::Color)), shader);
    EXPECT_EQ(Wait(ResourceHelper::LoaderShaderAsync(ResLoaderMgr::GetShader(ShaderType::Color))), shader);
    EXPECT_EQ(Loaded(Manifest::shaderName)->refCount, 1);
    EXPECT_FALSE(manager.GetShaderAsset(ShaderType::VxMatcap));
    manager.DoClean();
    EXPECT_FALSE(manager.shaderloaded);
}
