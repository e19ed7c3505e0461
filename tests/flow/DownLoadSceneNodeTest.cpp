/*
 * Lets DownLoadSceneNode fetch the bundles of a scene from a local web server. The manifest is
 * completed first, then installed and read by the version manager, which finds out what is
 * missing. The tables lead from level 1001 to scene 1 and its name, and UpdateLevelData chooses it
 * before the node starts.
 */
#include <gtest/gtest.h>

#include "context/GlobalContext.h"
#include "core/VxCoroutine.h"
#include "flow/StartChangeSceneFlowNode.h"
#include "net/ProtoManager.h"
#include "resources/VersionMgr.h"
#include "scene/SceneManager.h"
#include "server/WebServer.h"
#include "support/Cdn.h"
#include "support/Tables.h"

using namespace Orvane;

// The scene comes with all that it needs, though the bundles need one another.
TEST(DownLoadSceneNode, FetchesWhatTheSceneLacks) {
    Cdn cdn;
    WebServer server;
    server.Serve("/", cdn.folder);
    StartUpdateServices(server.Url("/"));
    GlobalContext::coroutineEngine = VxCoroutine::Instance();
    // The ids in depends are places in this list, counted from 1. The scene needs the trees (2),
    // these need the leaves (3), and the leaves need both others (2, 1), so following them must
    // not go round forever. Nothing leads to "other".
    struct {
        const char* name;
        const char* key;
        ValueList depends;
    } bundles[] = {{"scene", "worlds/worldvalley=i", {2}},
                   {"trees", "trees=o", {3}},
                   {"leaves", "leaves=o", {2, 1}},
                   {"other", "other=o", {}}};
    ValueList records;
    for (auto& bundle : bundles) {
        cdn.Add(bundle.name, bundle.name);
        Value record = cdn.manifest["resources"].list().back();
        record.Set("key", bundle.key);
        record.Set("id", int32_t(records.size()) + 1);
        record.Set("depends", bundle.depends);
        records.push_back(record);
    }
    cdn.manifest.Set("resources", records);
    auto& versions = GlobalContext::verMgr;
    versions->SetServerVersion(1, 3);
    cdn.Install();
    versions->GenarateFileUpdatedDict(true);
    versions->InitAfterUpdateResourcesFiles();
    // All four are missing at first, so the checks at the end can't pass without a download.
    EXPECT_EQ(versions->GetMissingABsCount(), 4);

    SetTable("world", R"({"1001":{"sceneId":1}})");
    SetTable("scene", R"({"1":{"sceneName":"WorldValley"}})");
    GlobalContext::protoManager = ProtoManager::Instance();
    GlobalContext::sceneManager = SceneManager::Instance();
    GlobalContext::sceneManager->DoLoad();
    ASSERT_TRUE(GlobalContext::sceneManager->UpdateLevelData(1001, 0));

    auto node = Make<DownLoadSceneNode>();
    node->Enter();
    node->Update();
    RunUntil([&] { return node->isDone(); });
    for (auto* name : {"scene", "trees", "leaves"}) EXPECT_FALSE(versions->IsMissingBundleFile(name)) << name;
    node->Exit();
    Frame::Quit();
}
