#pragma once
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "script/LuaManager.h"
#include "scriptapi/ClientTypes.h"

namespace Orvane {

// The only script that the client finds is Main.
struct MainScript : AssetBundleResLoader {
    const char* text;
    explicit MainScript(const char* text) : text(text) {}
    using AssetBundleResLoader::LoadTextAssetsAsync;
    Task<std::vector<Asset<TextAsset>>> LoadTextAssetsAsync(std::string) override {
        auto main = Make<TextAsset>(text);
        main->name = "Main.lua";
        co_return std::vector<Asset<TextAsset>>{main};
    }
};

// Starts the client's scripts: `main` is run in the next frame.
inline void StartScripts(const char* main) {
    ResourceHelper::resLoader = std::make_unique<MainScript>(main);
    GlobalContext::resMgr = ResLoaderMgr::Instance();
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    AddClientTypes();
    GlobalContext::luaManager = LuaManager::Instance();
}

}
