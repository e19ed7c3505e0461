#include "context/GlobalContext.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/PlayerInfo.h"
#include "core/GlobalConstant.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Time.h"
#include "flow/FlowManager.h"
#include "resources/AssetBundleManager.h"
#include "script/LuaManager.h"

using namespace Orvane;
using Context = GlobalContext::ContextType;

namespace {
std::string Services() {
    std::string names;
    if (auto* managers = SceneObject::Find("Managers"))
        for (auto* child : managers->transform.children())
            names += child->object().name.substr(child->object().name.rfind('.') + 1) + " ";
    return names;
}
const std::string START =
    "LogManager HttpManager VxCoroutine EventDispatcher TimerManager PerformManager TweenManager AppMgr VersionMgr "
    "ResLoaderMgr "
    "HttpDownloadMgr ChainNodeManager AssetBundleManager DynamicAtlasMgr LangManager PlatformManager ToolManager "
    "FlowManager "
    "SkinManager ";
}

// One whole life of the application, as the first scene, the login, a relogin, a reconnect and the end drive it.
TEST(GlobalContext, BringsTheServicesUpAndDownInOrder) {
    GlobalContext::Init(Context::Start);
    EXPECT_EQ(Services(), START);
    EXPECT_TRUE(GlobalContext::hudSetting && GlobalContext::atlasMng && GlobalContext::audioBgm);
    EXPECT_FALSE(GlobalContext::networkManager);
    Frame::Run(0.1);

    GlobalContext::Init(Context::Update);
    EXPECT_EQ(Services(),
              START + "NetworkManager ProtoManager LoginManager LuaManager SceneManager CaseManager ChunkSystem ");
    Frame::Run(0.1);
    GlobalContext::Init(Context::Game);
    auto* models = GlobalContext::modelParent.get();
    GlobalContext::Init(Context::Game);    // finds what is there
    EXPECT_EQ(GlobalContext::modelParent.get(), models);
    SceneObject::Create("parked", &GlobalContext::gameParent->transform);
    EXPECT_EQ(GlobalContext::GetGamePoolCount(), 1);

    auto* lua = GlobalContext::luaManager.get();
    auto* chunks = GlobalContext::chunkSystem.get();
    Time::scale = 0;    // by a window that has stopped the game
    GlobalContext::Relogin(false);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_EQ(GlobalContext::luaManager.get(), lua);
    EXPECT_FALSE(GlobalContext::modelParent || SceneObject::Find("GamePools"));
    EXPECT_EQ(GlobalContext::GetGamePoolCount(), 0);

    PlayerInfo::player().vip = 3;
    GlobalContext::Reconnect();
    EXPECT_EQ(PlayerInfo::player().vip, 3);
    GlobalContext::Relogin(true);
    EXPECT_EQ(PlayerInfo::player().vip, 0) << "another account may log in";
    EXPECT_FALSE(GlobalContext::luaManager || GlobalContext::sceneManager || GlobalContext::caseManager);
    EXPECT_TRUE(GlobalContext::networkManager && GlobalContext::audioBgm);
    EXPECT_EQ(GlobalContext::currContextType, Context::Game);
    Frame::Run(0.1);
    GlobalContext::Init(Context::Update);
    GlobalContext::Init(Context::Game);
    EXPECT_TRUE(GlobalContext::luaManager && GlobalContext::modelParent);
    EXPECT_EQ(GlobalContext::chunkSystem.get(), chunks);    // its object was kept
    Frame::Run(0.1);

    GlobalContext::Reconnect();
    GlobalContext::Init(Context::Reconnect);
    EXPECT_EQ(GlobalContext::currContextType, Context::Game);
    Frame::Run(0.1);

    GlobalContext::Clean();
    EXPECT_EQ(Services(), "");
    EXPECT_FALSE(GlobalContext::logManager || GlobalContext::flowManager || GlobalContext::audioBgm);
    EXPECT_TRUE(SceneObject::Find("GamePools"));
    Frame::Run(0.1);
    Frame::Quit();
}

TEST(GlobalContext, CleansBeforeMuchIsThere) {
    GlobalContext::Reconnect();
    GlobalContext::Relogin(true);
    GlobalContext::Clean();
    EXPECT_EQ(Services(), "");
    Frame::Quit();
}

TEST(GlobalContext, ServicesOutliveTheScene) {
    GlobalContext::Init(Context::Start);
    Scenes::UnloadAsync(Scenes::active());
    Frame::Run(0.1, 2);
    EXPECT_TRUE(GlobalContext::eventDispatcher && SceneObject::Find("EventSystem"));
    Frame::Quit();
}

TEST(GlobalContext, MissingParametersTurnSwitchesOff) {
    GlobalConstant::IS_DEBUG_MODE = true;
    GlobalContext::DoLoad(false);
    EXPECT_TRUE(GlobalConstant::IS_DEBUG_MODE);
    EXPECT_FALSE(GlobalConstant::NEW_DOWNLOAD || GlobalConstant::NEW_SCENE_CHUNK);
    EXPECT_EQ(GlobalConstant::LANG_ID, std::nullopt);
    EXPECT_EQ(AssetBundleManager::MAX_REQUEST, 50);
    GlobalContext::DoLoad(true);    // on a phone
    EXPECT_FALSE(GlobalConstant::IS_DEBUG_MODE);
}
