#include "resources/AssetBundleManager.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "engine/bundles/BundleFile.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/Settings.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/ResLoaderMgr.h"
#include "resources/VersionMgr.h"
#include "server/WebServer.h"
#include "support/Cdn.h"
#include "support/LoadingScene.h"
#include "support/LogWatch.h"
#include "support/Package.h"

using namespace Orvane;

namespace {
// What was loaded, and what those heard who had asked for it.
struct Ear : Living {
    std::string loaded, heard;
    Ear() { GlobalContext::onLoadResourceAB.Add(Bind<&Ear::OnLoad>(this)); }
    void OnLoad(std::string name) { loaded += name + " "; }
    std::string TakeLoaded() { return std::exchange(loaded, {}); }
    std::string TakeHeard() { return std::exchange(heard, {}); }
    void Ask(const std::string& path, int32_t priority = 0) {
        GlobalContext::assetBundleManager->Load(path, priority, [=, this](Ref<AssetBundleInfo> bundle) {
            heard += path + (bundle ? "=" + bundle->bundleName : " none") + " ";
        });
    }
};

AssetBundleInfo* Loaded(const char* name) { return GlobalContext::assetBundleManager->GetBundleInfo(name); }
}

TEST(AssetBundleManager, LoadsEachBundleOnceAfterWhatItDependsOn) {
    LogWatch log;
    Package package;
    Ear ear;
    int shared = package.AddText("Shared");
    int left = package.AddText("left", {shared, 5});    // which needs it as well
    int right = package.AddText("right", {shared});
    package.AddText("Top", {left, 77, right});    // nobody knows 77
    package.AddText("circle", {left});
    package.Install();
    for (auto* path : {"top.txt", "top.txt", "Shared.txt", "nothing.txt"}) ear.Ask(path);
    EXPECT_EQ(ear.TakeHeard(), "nothing.txt none ");
    Frame::Run(0.1, 10);
    EXPECT_EQ(ear.TakeLoaded(), "Shared circle right left Top ");
    EXPECT_EQ(ear.TakeHeard(), "Shared.txt=shared top.txt=top top.txt=top ");
    EXPECT_EQ(log.text, "Cant load AB : 77\n");
    EXPECT_EQ(Loaded("shared")->refCount, 2);
    EXPECT_EQ(Loaded("shared")->depChildren(), (std::unordered_set<std::string>{"left", "right"}));

    ear.Ask("top.txt");
    EXPECT_EQ(ear.TakeHeard(), "top.txt=top ");
    EXPECT_FALSE(GlobalContext::assetBundleManager->isCurrentLoading());
}

TEST(AssetBundleManager, LoadsTheUrgentFirstWhileThereIsRoom) {
    Package package;
    Ear ear;
    AssetBundleManager::MAX_REQUEST = 1;
    GlobalContext::assetBundleManager->InitMaxRequestCount();
    const char* names[] = {"res_prefab_assets_prefab/effect/a",
                           "res_map_assets_map/a",
                           "other",
                           "res_prefab_assets_prefab/roleneed/monster/a",
                           "res_prefab_assets_prefab/roleneed/npc/a",
                           "res_prefab_assets_prefab/roleneed/player/a",
                           "scene_scenes_levels_a",
                           "res_prefab_assets_prefab/ui/a"};
    int needed = package.AddText("needed");    // by the most urgent one
    for (auto* name : names) package.AddText(name, name == names[7] ? std::vector{needed} : std::vector<int>());
    package.AddText("given");
    package.Install();
    ear.Ask("needed.txt");
    for (auto* name : names) ear.Ask(std::string(name) + ".txt");
    ear.Ask("given.txt", -1);

    GlobalContext::downloadMgr->coCount = 11;
    Frame::Run(0.1, 5);
    EXPECT_EQ(ear.TakeLoaded(), "");
    GlobalContext::downloadMgr->coCount = 10;
    Frame::Run(0.1, 2);
    EXPECT_EQ(ear.loaded, "given ");    // one at a time
    Frame::Run(0.1, 20);
    EXPECT_EQ(
        ear.TakeLoaded(),
        "given needed res_prefab_assets_prefab/ui/a scene_scenes_levels_a res_prefab_assets_prefab/roleneed/player/a "
        "res_prefab_assets_prefab/roleneed/npc/a res_prefab_assets_prefab/roleneed/monster/a other "
        "res_map_assets_map/a "
        "res_prefab_assets_prefab/effect/a ");
}

TEST(AssetBundleManager, UnloadsWhatNobodyUses) {
    Package package;
    Ear ear;
    int skin = package.AddText("skin");
    package.Add("man", {{"Assets/Res/man.prefab", R"({"name": "man"})"}}, {skin});
    for (auto* name : {"held", "preloaded", "always", "free"}) package.AddText(name);
    package.Install();
    for (auto* path : {"man.prefab", "held.txt", "preloaded.txt", "always.txt", "free.txt"}) ear.Ask(path);
    Frame::Run(0.1, 5);
    auto left = [] {
        std::string names;
        for (auto* name : {"skin", "man", "held", "preloaded", "always", "free"})
            if (Loaded(name)) names += std::string(name) + " ";
        return names;
    };
    SceneObject* man = Loaded("man")->Instantiate();
    ASSERT_TRUE(man);
    EXPECT_EQ(man->name, "man");
    Loaded("held")->Retain();
    Loaded("preloaded")->PreLoadRetain();
    Loaded("always")->AlwaysRetain();
    Asset<TextAsset> text = Loaded("free")->GetObject<TextAsset>("free.txt");

    Frame::Run(4.5);
    EXPECT_EQ(left(), "skin man held preloaded always free ");    // everything stays for five seconds
    Frame::Run(5);
    EXPECT_EQ(left(), "skin man held preloaded always ");
    EXPECT_FALSE(text);
    Destroy(man);
    Loaded("held")->Release();
    Loaded("preloaded")->Retain();
    Loaded("preloaded")->Release();
    Frame::Run(5);
    Frame::Run(5);
    EXPECT_EQ(left(), "always ");    // the skin in the same scan as its man

    ear.TakeLoaded();
    ear.Ask("man.prefab");
    Frame::Run(0.1, 5);
    EXPECT_EQ(ear.TakeLoaded(), "skin man ");
}

TEST(AssetBundleManager, UnloadsWhatTwoHaveShared) {
    Package package;
    Ear ear;
    int skin = package.AddText("skin");
    for (auto* name : {"man", "woman"})
        package.Add(name, {{std::string("Assets/Res/") + name + ".txt", "text"}}, {skin});
    package.Install();
    for (auto* path : {"man.txt", "woman.txt"}) ear.Ask(path);
    Frame::Run(0.1, 5);
    Loaded("woman")->Retain();
    for (int scans = 0; scans < 3; ++scans) Frame::Run(5);
    EXPECT_FALSE(Loaded("man"));
    EXPECT_TRUE(Loaded("skin"));
    Loaded("woman")->Release();
    for (int scans = 0; scans < 3; ++scans) Frame::Run(5);
    EXPECT_FALSE(Loaded("skin"));
}

TEST(AssetBundleManager, KeepsTwoThatNeedEachOther) {
    Package package;
    Ear ear;
    package.AddText("monsters", {2});
    package.AddText("effects", {1});
    package.Install();
    for (auto* path : {"monsters.txt", "effects.txt"}) ear.Ask(path);
    Frame::Run(0.1, 5);
    Loaded("effects")->Retain();
    for (int scans = 0; scans < 3; ++scans) Frame::Run(5);
    EXPECT_TRUE(Loaded("monsters"));
}

TEST(AssetBundleManager, UnloadsAlsoWhileAFileStaysAway) {
    WebServer server;
    Cdn cdn;
    StartUpdateServices(server.Url("/"));
    auto bundle = BundleFile::Write({{{"Assets/Res/a.txt", {}, {}}, "text"}});
    for (auto* name : {"free", "needed", "gone", "waiting"}) cdn.Add(name, bundle);
    ValueList& records = cdn.manifest.EditMap()["resources"].EditList();
    for (size_t i = 0; i < records.size(); ++i) records[i].Set("id", int32_t(i) + 1);
    records.back().Set("depends", Value::List({2, 3}));
    cdn.Install();
    for (auto* name : {"free", "needed", "waiting"}) server.On(Cdn::PathOf(name), {200, bundle});
    Ear ear;
    for (auto* name : {"free", "waiting"}) ear.Ask(name);
    RunUntil([&] { return server.Count(Cdn::PathOf("gone")) > 3 && !Loaded("free"); });
    EXPECT_TRUE(Loaded("needed"));    // by the one that still waits
    EXPECT_FALSE(Loaded("waiting"));

    server.On(Cdn::PathOf("gone"), {200, bundle});
    RunUntil([] { return Loaded("waiting"); });
    EXPECT_EQ(Loaded("waiting")->deps().size(), 2u);
}

TEST(AssetBundleManager, ARelogInLeavesNobodyWaiting) {
    Package package;
    Ear ear;
    package.AddText("res_font_assets_all.bundle");
    int slow = package.AddText("slow");
    package.AddText("top", {slow});
    package.AddText("old");
    package.Install();
    for (auto* path : {"res_font_assets_all.bundle.txt", "old.txt"}) ear.Ask(path);
    Frame::Run(0.1, 5);
    Asset<TextAsset> text = Loaded("old")->GetObject<TextAsset>("old.txt");
    ear.Ask("top.txt");
    Frame::Run(0.1);
    ear.Ask("slow.txt");
    ear.TakeHeard();
    GlobalContext::assetBundleManager->DoClean();
    EXPECT_EQ(ear.TakeHeard(), "top.txt none slow.txt none ");
    EXPECT_EQ(GlobalContext::assetBundleManager->GetLoadedAssetBundleCount(), 1);
    EXPECT_TRUE(Loaded("res_font_assets_all.bundle"));
    EXPECT_TRUE(text);
    EXPECT_FALSE(GlobalContext::assetBundleManager->isCurrentLoading());

    ear.TakeLoaded();
    ear.Ask("top.txt");
    Frame::Run(0.1, 5);
    EXPECT_EQ(ear.TakeLoaded(), "slow top ");
}

TEST(AssetBundleManager, FetchesWhatIsOnlyOnTheServer) {
    LogWatch log;
    WebServer server;
    Cdn cdn;
    server.Serve("/", cdn.folder);
    StartUpdateServices(server.Url("/"));
    Ear ear;
    auto bundle = [](const char* text) { return BundleFile::Write({{{"Assets/Res/a.txt", {}, {}}, text}}); };
    cdn.Add("far", bundle("far"));
    cdn.Add("bad", "this is no bundle");
    cdn.Install();
    for (int time = 0; time < 2; ++time) {    // again when it was unloaded
        for (auto* path : {"far", "bad"}) ear.Ask(path);
        RunUntil([&] { return !GlobalContext::assetBundleManager->isCurrentLoading(); });
        EXPECT_TRUE(Contains(ear.heard, "far=far") && Contains(ear.heard, "bad none")) << ear.heard;
        EXPECT_EQ(Loaded("far")->GetObject<TextAsset>("whatever")->text(), "far");
        GlobalContext::assetBundleManager->RemoveBundle("far");
        RemoveFile(VersionMgr::GetSdFilePath("far"));
        GlobalContext::verMgr->DeleteFileRecordInSd(
            GlobalContext::assetBundleManager->depInfoReader()->GetAssetBundleData("far"));
        ear.TakeHeard();
    }
    EXPECT_EQ(server.Count(Cdn::PathOf("far")), 2);
    EXPECT_EQ(server.Count(Cdn::PathOf("bad")), 1);
    EXPECT_TRUE(Contains(log.text, "bundle load failed:bad")) << log.text;

    Cdn next;    // an update, while the file of before is on its way
    next.Add("far", bundle("newer"));
    next.manifest.EditMap()["resources"].EditList().back().Set("ver", 4);
    WriteFile(cdn.folder + "/Resources/Windows/Res/4/far", bundle("newer"));
    WriteFile(cdn.folder + Cdn::PathOf("far"), bundle("far"));
    GlobalContext::downloadMgr->DownloadServerAB(
        GlobalContext::assetBundleManager->depInfoReader()->GetAssetBundleData("far"));
    GlobalContext::assetBundleManager->DoClean();
    next.Install();
    ear.Ask("far");
    RunUntil([&] { return !GlobalContext::assetBundleManager->isCurrentLoading(); });
    ASSERT_TRUE(Loaded("far"));
    EXPECT_EQ(Loaded("far")->GetObject<TextAsset>("whatever")->text(), "newer");
}

TEST(AssetBundleManager, TakesTheManifestFromTheDeviceThePackageOrTheServer) {
    LogWatch log;
    OpenLoadingScene();
    WebServer server;
    StartUpdateServices(server.Url("/"));
    auto manifest = [](const char* name) {
        return FlxValue::Write(Value::Map({{"resources", Value::List({Value::Map({{"name", name}})})}}));
    };
    auto inUse = [] { return GlobalContext::assetBundleManager->depInfoReader()->infoMap.At(0).second->name(); };
    int done = 0;
    auto init = [&](bool isFull) { GlobalContext::assetBundleManager->Init(isFull, [&] { ++done; }); };
    std::string onDevice = VersionMgr::GetSdFilePath("0_res_version.bytes"),
                older = VersionMgr::GetSdFilePath("older.bytes");
    std::string url = "/Resources/Windows/Version/0_res_version.bytes";

    WriteFile(JoinPath(GlobalContext::appMgr->appAbPath, "0_res_init_version.bytes"), manifest("package"));
    init(false);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(inUse(), "package");

    WriteFile(onDevice, "damaged");
    WriteFile(older, "");
    Settings::SetText(AssetBundleManager::LAST_VERSION_NAME, "older.bytes");
    server.On(url, {.body = FlxValue::Write(Value())});    // what is left of one that was cut off can read so
    init(true);
    RunUntil([] { return SceneObject::Find("msgPanel"); });
    EXPECT_EQ(done, 1);
    EXPECT_EQ(inUse(), "package");
    EXPECT_FALSE(FileExists(onDevice) || FileExists(older));
    server.On(url, {.body = manifest("server")});
    Tap(SceneObject::Find("msgPanel")->transform.Find("btnPanel/sureBtn")->object());
    RunUntil([&] { return done == 2; });
    EXPECT_EQ(inUse(), "server");
    EXPECT_EQ(Settings::GetText(AssetBundleManager::LAST_VERSION_NAME), "0_res_version.bytes");

    init(true);    // from the device now
    EXPECT_EQ(done, 3);
    EXPECT_EQ(server.Count(url), 2);

    // Without room for its digest it isn't kept: damage would not be noticed.
    RemoveFile(onDevice);
    RemoveFile(onDevice + ".md5");
    MakeFolders(onDevice + ".md5");
    init(true);
    RunUntil([&] { return done == 4; });
    EXPECT_EQ(inUse(), "server");
    EXPECT_FALSE(FileExists(onDevice));
}
