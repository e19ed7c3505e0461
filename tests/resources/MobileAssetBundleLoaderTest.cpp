/*
 * Damages bundles on the device or in the package and checks that loads still give the right
 * content, fetching from a local server when no local copy will do. Each test fills a Cdn folder,
 * installs its manifest, plants files and tells the version manager about them before it loads
 * anything. The later tests cover bundles read as a whole, bundles that depend on a damaged one,
 * and downloads that keep failing while others wait.
 */
#include "resources/MobileAssetBundleLoader.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "engine/bundles/BundleFile.h"
#include "engine/objects/SceneObject.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/ResourceHelper.h"
#include "resources/VersionMgr.h"
#include "server/WebServer.h"
#include "support/Cdn.h"

using namespace Orvane;

namespace {
// The name leads the text, so a load that returned another bundle's content would be noticed.
std::string TextOf(std::string_view name) { return std::string(name) + std::string(3000, '.'); }
std::string BundleOf(const std::string& name) {
    return BundleFile::Write({{{"Assets/Res/" + name + ".txt", {}, {}}, TextOf(name)}});
}
BundleRecord Find(const std::string& name) {
    return GlobalContext::assetBundleManager->depInfoReader()->GetAssetBundleData(name);
}
std::string OnDevice(const std::string& name) { return VersionMgr::GetSdFilePath(name); }
std::string InPackage(const std::string& name) { return JoinPath(GlobalContext::appMgr->appAbPath, name); }

// Runs frames until the task is done and then takes its result. The task is moved in and can't be
// awaited again by the caller.
template <class T> T Wait(Task<T> task) {
    RunUntil([&] { return task.IsDone(); });
    return task.await_resume();
}

struct Bundles : testing::Test {
    WebServer server;
    Cdn cdn;
    Bundles() {
        StartUpdateServices(server.Url("/"));
        server.Serve("/", cdn.folder);
    }
    // The body runs before the members are destroyed, so the server and its folder still exist
    // while everything shuts down.
    ~Bundles() { Frame::Quit(); }
};

enum class Harm { None, Gone, Cut, Head, Inside };
// Puts a bundle at the path with the chosen damage. None writes it whole, and Gone has to return
// early, or the file would be written after all. Inside needs at least 8 bytes.
void Write(const std::string& path, std::string bytes, Harm harm) {
    if (harm == Harm::Gone) return void(RemoveFile(path));
    if (harm == Harm::Cut) bytes.resize(bytes.size() / 2);
    if (harm == Harm::Head) bytes[0] ^= 1;
    if (harm == Harm::Inside) bytes[bytes.size() - 8] ^= 1;    // it opens, but its asset can't be read
    WriteFile(path, bytes);
}
}

// The device, the package and the server stand in for one another, whatever is wrong with a file.
TEST_F(Bundles, ComeFromTheNextPlaceThatHasThem) {
    using enum Harm;
    // The server may be asked only when neither local copy can be used. In {Cut, None, 0} the
    // device has half a file but the package's is whole, so no request is made; in {Gone, Cut, 1}
    // both fail and one request follows.
    struct {
        Harm device, package;
        int asked;    // how often the server was
    } cases[] = {{None, Gone, 0}, {Gone, None, 0},   {Cut, None, 0},    {Head, Gone, 1},   {Gone, Cut, 1},
                 {Cut, Head, 1},  {Inside, None, 0}, {None, Inside, 0}, {Inside, Gone, 1}, {Inside, Inside, 1}};
    std::string record;
    for (size_t i = 0; i < std::size(cases); ++i) cdn.Add(std::to_string(i), BundleOf(std::to_string(i)));
    cdn.Install();
    for (size_t i = 0; i < std::size(cases); ++i) {
        std::string name = std::to_string(i);
        Write(OnDevice(name), BundleOf(name), cases[i].device);
        Write(InPackage(name), BundleOf(name), cases[i].package);
        GlobalContext::verMgr->UpdateFileRecordInSd(Find(name));
        // Every case gets its line of name and md5, whatever was done to its files, so the damage
        // shows only when a file is used. The list is written before WaitInit is called.
        record += name + "," + std::string(Find(name)->md5()) + "\n";
    }
    WriteFile(GlobalContext::appMgr->recordPath, record);
    bool isRead = false;
    GlobalContext::verMgr->WaitInit([&] { isRead = true; });
    RunUntil([&] { return isRead; });

    for (size_t i = 0; i < std::size(cases); ++i) {
        std::string name = std::to_string(i);
        EXPECT_EQ(Wait(ResourceHelper::LoadTxtAsync(name)), TextOf(name)) << name;
        EXPECT_EQ(server.Count(Cdn::PathOf(name)), cases[i].asked) << name;
    }
}

// Tables, scripts and whatever else is read as a whole.
TEST_F(Bundles, AreReadAgainAsAWholeWhenOneAssetWasDamaged) {
    // Two assets share the bundle, and the load must return both of them although only one byte
    // was flipped.
    std::string bytes = BundleFile::Write(
        {{{"Assets/Res/Config/a.bytes", {}, {}}, TextOf("a")}, {{"Assets/Res/Config/b.bytes", {}, {}}, TextOf("b")}});
    cdn.Add("config", bytes);
    // The record that Add made is also put under the manifest's own "config" key, so this has to
    // come after Add and before Install.
    cdn.manifest.Set("config", cdn.manifest["resources"][0]);
    cdn.Install();
    Write(OnDevice("config"), bytes, Harm::Inside);
    GlobalContext::verMgr->UpdateFileRecordInSd(Find("config"));
    auto texts = Wait(ResourceHelper::resLoader->LoadTextAssetsAsync("config"));
    ASSERT_EQ(texts.size(), 2u);
    EXPECT_EQ(texts[1]->text(), TextOf("b"));
    // The repair reaches the device too: the file there matches the undamaged bytes again.
    EXPECT_EQ(ReadFile(OnDevice("config")), bytes);
}

// The template "man" was made without the template "coat", whose bundle was damaged. After the repair it is made again,
// and so is "woman", whose bundle is opened meanwhile.
TEST_F(Bundles, AreReadAgainWhenWhatTheyNeedWasDamaged) {
    const char* coat = "Assets/Res/coat.prefab";
    std::string bytes = BundleFile::Write({{{coat, {}, {}}, R"({"name": "coat"})"}});
    cdn.Add("coat", bytes);
    for (std::string name : {"man", "woman"})
        cdn.Add(name, BundleFile::Write({{{"Assets/Res/" + name + ".prefab", {}, {}},
                                          R"({"children": [{"template": "Assets/Res/coat.prefab"}]})"}}));
    auto& records = cdn.manifest.EditMap()["resources"].EditList();
    // The 1 in "depends" is the id given here to the coat, not an index; index 1 in the list is
    // "man".
    records[0].Set("id", 1);
    for (size_t i : {1, 2}) records[i].Set("depends", Value::List({1}));
    cdn.Install();
    Write(OnDevice("coat"), bytes, Harm::Inside);
    GlobalContext::verMgr->UpdateFileRecordInSd(Find("coat"));
    // Both loads start before either is waited for, so "woman" is under way while the coat is
    // still being repaired.
    auto man = ResourceHelper::resLoader->LoadGameObjectAsync("man", {}, 0),
         woman = ResourceHelper::resLoader->LoadGameObjectAsync("woman", {}, 0);
    for (auto* load : {&man, &woman}) {
        auto figure = Wait(std::move(*load));
        ASSERT_TRUE(figure);
        EXPECT_TRUE(figure->transform.Find("coat"));
    }
}

// Loads whose download fails wait for their next try without a place among the others.
TEST_F(Bundles, ThatTheServerLacksHoldNobodyUp) {
    // With 20 missing bundles and a limit of 5, loads that kept their place while failing would
    // leave none for "here".
    AssetBundleManager::MAX_REQUEST = 5;
    GlobalContext::assetBundleManager->InitMaxRequestCount();
    for (int i = 0; i < 20; ++i) {
        cdn.Add("gone" + std::to_string(i), "");
        // The manifest still lists the bundle, but the server has no file to send for it.
        RemoveFile(cdn.folder + Cdn::PathOf("gone" + std::to_string(i)));
    }
    cdn.Add("here", BundleOf("here"));
    cdn.Install();
    WriteFile(OnDevice("here"), BundleOf("here"));
    GlobalContext::verMgr->UpdateFileRecordInSd(Find("here"));
    for (int i = 0; i < 20; ++i) GlobalContext::assetBundleManager->Load("gone" + std::to_string(i), 1, {});
    auto text = ResourceHelper::LoadTxtAsync("here");
    int most = 0;
    RunUntil([&] {
        // Sampled at each check, so this keeps the highest number of downloads seen at once, not
        // just the last.
        most = std::max(most, GlobalContext::downloadMgr->coCount);
        return text.IsDone();
    });
    EXPECT_EQ(text.await_resume(), TextOf("here"));
    EXPECT_LE(most, 5);

    WriteFile(cdn.folder + Cdn::PathOf("gone7"), "");    // it has come
    // Nobody asks for "gone7" again; the load from above has to try once more by itself. The empty
    // file matches the empty content that was added.
    RunUntil([] { return GlobalContext::verMgr->IsFileInSd("gone7", Find("gone7")->md5()); });
}
