#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Task.h"
#include "engine/objects/Transform.h"

namespace Orvane {

enum class SceneMode { Single, Additive };

class Scene : public Living {
public:
    std::string name;
    std::string path;
    bool isLoaded = false;

    const std::vector<Transform*>& roots() const { return mRoots.Read(); }

private:
    friend class Scenes;
    friend class Transform;
    friend class SceneObject;
    TransformList mRoots;
};

Task<bool> FillScene(Ref<Scene> scene);    // from the loaded bundles, see Template.h

// The scenes in memory. A load takes effect at the end of the frame, or later if its content isn't there yet; then the
// events tell of it.
class Scenes {
public:
    // By path ("Assets/Scene/Levels/A.scene") or by bare name. Single: replaces everything but the kept objects.
    static void Load(std::string pathOrName, SceneMode mode = SceneMode::Single) {
        LoadAsync(std::move(pathOrName), mode);
    }
    static Task<Ref<Scene>> LoadAsync(std::string pathOrName, SceneMode mode = SceneMode::Single);    // null on failure
    static Task<> UnloadAsync(Ref<Scene> scene);

    static Scene* Create(std::string name);    // empty and loaded at once
    static Scene* Find(std::string_view nameOrPath);
    static Scene* active();    // where new objects go; never the scene of the kept objects
    static bool SetActive(Scene* scene);
    static size_t count();    // without the scene of the kept objects; some may still be loading
    static Scene* At(size_t index);

    using LoadedListener = Delegate<void(Ref<Scene>, SceneMode)>;
    using UnloadedListener = Delegate<void(Ref<Scene>)>;
    static void OnLoaded(LoadedListener listener);    // heard once per scene, until removed
    static void OnUnloaded(UnloadedListener listener);
    static void RemoveOnLoaded(const LoadedListener& listener);
    static void RemoveOnUnloaded(const UnloadedListener& listener);

    // Fills a scene from its content and completes its path and name; false when there is none by that name.
    static inline std::function<Task<bool>(Ref<Scene> scene)> fill = FillScene;

private:
    friend class SceneObject;
    friend class Frame;
    static Scene& kept();
    static void Remove(Scene& scene);
    static std::vector<Scene*>& sAll;    // the first is that of the kept objects
    static inline Scene* sActive = nullptr;
};

}
