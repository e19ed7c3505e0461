#pragma once
#include <functional>

#include "context/EventDispatcher.h"
#include "core/TweenManager.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "scene/CacheMgr.h"
#include "scene/EffectMgr.h"
#include "support/World.h"

namespace Orvane {

// Makes objects of any path, some frames after they were asked for. Shaders have no code.
struct MadeObjects : AssetBundleResLoader {
    int frames = 0;
    int loads = 0;
    std::function<void(SceneObject&)> furnish = [](SceneObject& object) {
        object.AddComponent<MeshRenderer>();
        object.AddComponent<ParticleSystem>();
    };
    using AssetBundleResLoader::LoadGameObjectAsync;

    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        ++loads;
        for (int i = frames; i > 0; --i) co_await NextFrame();
        SceneObject* made =
            path.ends_with("missing.prefab") ? nullptr : SceneObject::Create(path.substr(path.rfind('/') + 1));
        if (made) furnish(*made);
        callback(made);
        co_return made;
    }
    Asset<Shader> LoaderShader(const std::string& path) override {
        auto& shader = shaders[path];
        if (!shader) shader = Make<Shader>("shader " + path + "\nfloat _Radius 1\npass\nvertex\nend\nfragment\nend\n");
        return shader;
    }
    std::map<std::string, Asset<Shader>> shaders;
};

// A scene with a main camera at (0, 0, -10), a root for effects, and effect 1; 9 has no model.
struct EffectStage : World {
    EffectStage() {
        auto made = std::make_unique<MadeObjects>();
        loader = made.get();
        ResourceHelper::resLoader = std::move(made);
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        GlobalContext::performManager = PerformManager::Instance();
        GlobalContext::effectParent = SceneObject::Create("EffectContainer");
        main = SceneObject::Create("Main Camera")->AddComponent<Camera>();
        main->object().tag = "MainCamera";
        main->transform().set_position({0, 0, -10});
        SetTable("model", R"({"1":{"modelId":1,"path":"Effect","modelPrefabName":"spark.prefab"}})");
        SetTable("effect", R"({"1":{"effectId":1,"modelId":1,"selfRot":[0,90,0]},"9":{"effectId":9,"modelId":7}})");
    }
    void Tick(double seconds = 0.02, int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            Frame::Run(seconds);
            effects().OnLoop();
            effects().OnLateLoop();
        }
    }
    EffectMgr& effects() { return *GlobalContext::sceneManager->mEffectMgr; }

    MadeObjects* loader;
    Camera* main;
};

}
