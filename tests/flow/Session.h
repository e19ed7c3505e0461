/*
 * Readies a client that tests can send from world to world without real scene contents. On top of
 * Online, the constructor fills the tables and puts in its own loader and an empty Scenes::fill.
 * EnterWorld then logs in, connects and sends the chain EnterGame, in this order, and waits for
 * IsThere; Excute and IsThere also serve for further moves.
 */
#pragma once
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Scenes.h"
#include "flow/FlowManager.h"
#include "support/Client.h"
#include "support/LoadingScene.h"
#include "support/LogWatch.h"
#include "support/Online.h"
#include "support/Tables.h"
#include "support/TextLoader.h"

namespace Orvane {

// A client at the choice of its role, with two worlds to go to: 1001, where the role is, and 1002.
struct Session : Online {
    LogWatch log;

    explicit Session(const std::string& platformFile = "{}") : Online(platformFile) {
        SetTable("world", R"({"1001":{"sceneId":1,"mapName":"Valley","spawnPos":[[1,2,3]]},"1002":{"sceneId":2}})");
        SetTable("scene", R"({"1":{"sceneName":"WorldValley"},"2":{"sceneName":"WorldHill"},
                              "3":{"sceneName":"role","scenePath":"Assets/Scene/Levels/role.scene","isLoading":1}})");
        ResourceHelper::resLoader = std::make_unique<Loader>();
        mFill = std::exchange(Scenes::fill,
                              [](Ref<Scene>) -> Task<bool> { co_return true; });    // there is nothing in them
    }

    // From now on there is a place for messages to the player.
    void ShowPanels() {
        // The loading scene does need its contents, so the function kept in mFill is in force
        // while it opens. Afterwards scenes are empty again.
        auto empty = std::exchange(Scenes::fill, mFill);
        OpenLoadingScene();
        Scenes::fill = empty;
    }

    static void Excute(const char* chain) {
        GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeExcute, ValueList{chain});
    }
    static bool IsThere() {
        return GlobalContext::appMgr->isLoadComplete() && GlobalContext::flowManager->changeSucc();
    }
    static std::string AllScenes() {
        std::string names;
        for (size_t i = 0; i < Scenes::count(); ++i) names += Scenes::At(i)->name + " ";
        return names;
    }
    bool EnterWorld() {
        LogIn();
        Connect();
        Excute("EnterGame");
        // False if the world is not reached before Wait gives up.
        return Wait(IsThere);
    }

private:
    decltype(Scenes::fill) mFill;
    // Takes scene paths as relative to Assets/Scene/ and leaves other loading to TextLoader.
    struct Loader : TextLoader {
        Task<Ref<Scene>> LoadSceneAsync(std::string path, SceneMode mode) override {
            return Scenes::LoadAsync("Assets/Scene/" + path, mode);
        }
    };
};

}
