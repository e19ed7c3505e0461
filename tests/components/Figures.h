#pragma once
#include <gtest/gtest.h>

#include <functional>

#include "base/File.h"
#include "components/VxListener.h"
#include "components/VxModel.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "core/TweenManager.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/BundleFile.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "scene/CacheMgr.h"
#include "support/World.h"

namespace Orvane {

// Makes models without files. Each is loaded one frame after it was asked for, those whose path begins with "slow"
// after four. An undefined path gives null.
struct Models : AssetBundleResLoader {
    // Functions that fill a new object, by path.
    OrderedMap<std::string, std::function<void(SceneObject&)>> templates;
    std::vector<Ref<SceneObject>> made;
    OrderedMap<std::string, Asset<Resource>> assets;    // other assets, by path
    std::string released;
    using AssetBundleResLoader::LoadGameObjectAsync;

    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        for (int i = path.starts_with("slow") ? 4 : 1; i > 0; --i) co_await NextFrame();
        Ref<SceneObject> object;
        if (co_await IsForNobody(callback)) co_return object;
        if (auto* build = templates.Find(path)) {
            object = SceneObject::Create(path);
            (*build)(*object);
            made.push_back(object);
        }
        callback(object.get());
        co_return object;
    }
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t, Bundle::Kind) override {
        co_await NextFrame();
        co_return assets[path];
    }
    bool Release(const std::string& path) override {
        released += path + " ";
        return true;
    }
    Asset<Shader> LoaderShader(const std::string& path) override { return Bundle::Find<Shader>("Assets/" + path); }
};

// Services that must exist before the world runs its first frame.
struct Services {
    Services() {
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::appMgr = AppMgr::Instance();
        GlobalContext::tweenManager = TweenManager::Instance();
        GlobalContext::poolParent = SceneObject::Create("Pools");
    }
};

// A component with a bus, models to load and the scene's cache.
template <class Component> struct Figure : Services, World {
    Figure() {
        auto loader = std::make_unique<Models>();
        models = loader.get();
        ResourceHelper::resLoader = std::move(loader);
        model->AddEventListener(&bus);
        Begin();
    }
    void Begin() {
        model->SetID(7);
        model->Create();
    }
    size_t Parked(const std::string& path) {    // takes all unused instances out of the cache and returns their number
        size_t count = 0;
        while (GlobalContext::sceneManager->GetGO(path, 0)) ++count;
        return count;
    }

    Models* models;
    VxListener bus;
    std::shared_ptr<Component> model = Make<Component>();
};

// Loads the sample's shaders in these folders.
inline void LoadShaders(std::initializer_list<const char*> folders) {
    std::vector<BundleFile::Source> sources;
    for (const char* folder : folders)
        for (auto& file : ListFiles(std::string("sample/Assets/Shader/Orvane/") + folder, false))
            sources.push_back({{file.substr(file.find("Assets/")), {}, {}}, *ReadFile(file)});
    std::string file = JoinPath(testing::TempDir(), "shaders.bundle");
    WriteFile(file, BundleFile::Write(sources));
    Bundle::LoadFile(file);
}

inline SceneObject* AddChild(SceneObject& parent, const std::string& name) {
    return SceneObject::Create(name, &parent.transform);
}

// A triangle whose bones are these objects.
inline SkinnedMeshRenderer* AddSkin(SceneObject& parent, const std::string& name, std::vector<SceneObject*> bones,
                                    const Asset<Mesh>& shape = {}) {
    auto mesh = shape ? shape : Asset<Mesh>(Make<Mesh>());
    if (!shape) {
        Vector3 corners[] = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
        uint32_t indices[] = {0, 1, 2};
        mesh->set_vertices(corners);
        mesh->set_boneWeights(std::vector<Mesh::BoneWeight>(3, {{uint32_t(bones.size() - 1)}, {1}}));
        mesh->set_bindPoses(std::vector<Matrix4>(bones.size(), Matrix4(1)));
        mesh->set_indices(indices);
    }
    auto* skin = AddChild(parent, name)->AddComponent<SkinnedMeshRenderer>();
    skin->sharedMesh = mesh;
    for (SceneObject* bone : bones) skin->bones.push_back(&bone->transform);
    skin->set_sharedMaterial(Make<Material>(Shader::Find("Orvane/Unlit/Color")));
    skin->sharedMaterial()->name = name;
    return skin;
}

}
