#include <gtest/gtest.h>

#include "LoadingScreen.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/ResourceDefine.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/Button.h"
#include "flow/ChainNodeManager.h"
#include "flow/VxNode.h"
#include "resources/FlxValue.h"
#include "resources/ResLoaderMgr.h"
#include "script/LuaManager.h"
#include "server/WebServer.h"
#include "support/Cdn.h"
#include "support/Client.h"
#include "support/LogWatch.h"
#include "support/TextLoader.h"

using namespace Orvane;

namespace {
// In place of the loading window.
struct Window : Living {
    Window() { GlobalContext::eventDispatcher->Register(VxEventType::OnShowLoadingWindow, Bind<&Window::Show>(this)); }
    void Show(int64_t) { GlobalContext::eventDispatcher->Execute(VxEventType::OnShowLoadingWindowFinish, int64_t(0)); }
};
}

// A desktop client with all its files, from the first node to the running scripts.
TEST(InitLoad, LeadsFromThePlatformFileToTheScripts) {
    WebServer web;
    LogWatch log;
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn","resource_version":3,"version":1})"});
    web.On("/static/server/publish.json", {.body = "[]"});
    web.On("/static/notice/login/publish.json", {.body = "{}"});
    StartClient(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
    TextLoader& loader = TextLoader::Use();
    loader.labels["config"]["config"] = FlxValue::Write(Json::Parse(R"({"langId":"vn"})"));
    loader.labels["lua"]["Main.lua"] = "started = (started or 0) + 1";
    loader.labels["config_lua"]["buff.lua"] = "return {}";
    for (const char* label : {"cs_proto", "config_msg_cn"}) loader.labels[label] = {};
    const std::string package = GlobalContext::appMgr->appAbPath;
    for (const char* name : {"3_res_init_version.bytes", "3_res_version.bytes"})
        WriteFile(JoinPath(package, name), FlxValue::Write(Json::Parse(R"({"resources":[],"patches":[]})")));
    WriteFile(JoinPath(package, "publish.txt"), R"({"date":"","appVersion":1,"resVersion":2})");
    GlobalContext::resMgr->shaderloaded = GlobalContext::resMgr->fontTextureWarmedUp = true;
    Scenes::SetActive(Scenes::Create(GlobalConstant::SCENE_LOADING));
    Window window;

    auto& chains = *GlobalContext::chainNodeMgr;
    chains.Run();
    auto isDone = [&] { return chains.GetNode("InitLoad")->isDone(); };
    for (int i = 0; i < 3000 && !isDone(); ++i) Frame::Run(0.01), std::this_thread::yield();
    ASSERT_TRUE(isDone()) << chains.currentNodeName() << "\n" << log.text;
    EXPECT_TRUE(GlobalContext::luaManager->IsComplete());
    EXPECT_TRUE(GlobalContext::appMgr->isGetServerListSuccess());
    EXPECT_EQ(GlobalConstant::LANG_ID, "vn");
    Frame::Quit();
}

TEST(InitLua, AsksBeforeItRunsScriptsAgainThatHaveHung) {
    LoadingScreen screen;
    TextLoader::Use();
    App::lastFailure = "Main.lua.txt:12";
    auto& node = *GlobalContext::chainNodeMgr->GetNode("InitLua");
    auto run = [&] {
        for (int i = 0; i < 3; ++i) node.Excute(), Frame::Run(0.01);
    };
    run();
    auto* panel = SceneObject::Find(FileNameOf(ResourceDefine::msgPanelPath));
    ASSERT_TRUE(panel);
    EXPECT_TRUE(Contains(panel->transform.Find("msgText")->object().GetComponent<Text>()->text(), "Main.lua.txt:12"));
    EXPECT_FALSE(GlobalContext::luaManager);
    panel->transform.Find("btnPanel/sureBtn")->object().GetComponent<Button>()->Click();
    run();
    EXPECT_TRUE(GlobalContext::luaManager);
}
