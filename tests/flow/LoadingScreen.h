/*
 * Sets up the loading scene with a loader that serves files from bundles, and reads back what the
 * scene shows. The constructor puts the loader in place first, then opens the scene, loads the
 * loading bundles and sets the resolution; the client starts last and can be left out. Tests steer
 * the loader by its fields.
 */
#pragma once
#include <map>

#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Frame.h"
#include "engine/system/Waits.h"
#include "engine/widgets/Text.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "support/Client.h"
#include "support/LoadingScene.h"

namespace Orvane {

// The sample's loading scene and what it may load, without the script that starts the client. Any other picture is
// there, too.
struct LoadingScreen {
    struct Loader : AssetBundleResLoader {
        std::map<std::string, int> held;    // how often each path was loaded and not released
        bool hasFiles = true;
        // The result comes a frame later, so callers go through the time when it isn't there yet.
        // hasFiles is read after that wait, so a change made meanwhile still counts.
        Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t, Bundle::Kind) override {
            co_await NextFrame();
            if (!hasFiles) co_return Asset<Resource>();
            Asset<Resource> found = Bundle::Find("Assets/Res/" + path);
            if (!found && path.ends_with(".png")) found = Make<Sprite>(Texture2D::White());
            if (found) ++held[path];
            co_return found;
        }
        bool Release(const std::string& path) override {
            if (--held[path] == 0) held.erase(path);
            return true;
        }
    };
    // ResourceHelper::resLoader owns it once the constructor has run; the pointer is good until
    // another loader takes that place.
    Loader* loader = new Loader;

    explicit LoadingScreen(bool hasServices = true) {
        ResourceHelper::resLoader.reset(loader);
        OpenLoadingScene();
        for (auto& path : ListFiles(App::packagePath + "/bundles", true))
            if (Contains(path, "/res_loading_")) Bundle::LoadFile(path);
        WindowHelper::InitResolution();
        if (hasServices) StartClient();
    }
    static SceneObject* Part(const char* path) {
        return SceneObject::Find(std::string("Canvas/LoadingUICamera/") + path);
    }
    static std::string TextOf(const char* path) {
        return Part(path) ? Part(path)->GetComponent<Text>()->text() : "(hidden)";
    }
};

}
