#include "engine/objects/Scenes.h"

#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/Waits.h"

namespace Orvane {

std::vector<Scene*>& Scenes::sAll = *new std::vector<Scene*>;

namespace {
    std::vector<Scenes::LoadedListener>& onLoaded = *new std::vector<Scenes::LoadedListener>;
    std::vector<Scenes::UnloadedListener>& onUnloaded = *new std::vector<Scenes::UnloadedListener>;

    template <class Listener, class... Args> void Tell(std::vector<Listener>& listeners, const Args&... args) {
        auto chain = listeners;
        for (auto& listener : chain) Guard([&] { listener(args...); });
    }
}

Scene& Scenes::kept() {
    if (sAll.empty()) {
        sAll.push_back(new Scene);
        sAll[0]->name = "kept";
        sAll[0]->isLoaded = true;
    }
    return *sAll[0];
}

Scene* Scenes::Create(std::string name) {
    kept();
    auto* scene = new Scene;
    scene->name = std::move(name);
    scene->isLoaded = true;
    sAll.push_back(scene);
    if (!sActive) sActive = scene;
    return scene;
}

Scene* Scenes::active() { return sActive ? sActive : Create("main"); }

bool Scenes::SetActive(Scene* scene) {
    if (!scene || !scene->isLoaded) return false;
    sActive = scene;
    return true;
}

size_t Scenes::count() { return sAll.empty() ? 0 : sAll.size() - 1; }
Scene* Scenes::At(size_t index) { return index < count() ? sAll[index + 1] : nullptr; }

Scene* Scenes::Find(std::string_view nameOrPath) {
    for (size_t i = 0; i < count(); ++i)
        if (At(i)->name == nameOrPath || At(i)->path == nameOrPath) return At(i);
    return nullptr;
}

void Scenes::Remove(Scene& scene) {
    while (!scene.roots().empty()) DestroyNow(&scene.roots().back()->object());
    std::erase(sAll, &scene);
    if (sActive == &scene) {
        sActive = nullptr;
        for (size_t i = 0; i < count() && !sActive; ++i)
            if (At(i)->isLoaded) sActive = At(i);
    }
    scene.isLoaded = false;
    Tell(onUnloaded, Ref<Scene>(&scene));
    Graveyard::Bury(&scene);
}

Task<Ref<Scene>> Scenes::LoadAsync(std::string pathOrName, SceneMode mode) {
    Scene* scene = Create(pathOrName.substr(pathOrName.rfind('/') + 1));
    scene->name = scene->name.substr(0, scene->name.rfind('.'));
    scene->path = pathOrName;
    scene->isLoaded = false;
    if (sActive == scene) sActive = nullptr;
    Ref<Scene> loading = scene;
    auto isNext = [&] {    // loads take effect in the order in which they were asked for
        for (size_t i = 0; i < count() && At(i) != scene; ++i)
            if (!At(i)->isLoaded) return false;
        return true;
    };
    do co_await EndOfFrame();
    while (loading && !isNext());
    Ref<Scene> before = sActive;
    // New objects go there, also those that its own objects create.
    if (loading && mode == SceneMode::Single) sActive = scene;
    bool isGood = false;
    std::vector<Ref<Scene>> old;
    for (size_t i = 0; i < count(); ++i)
        if (At(i) != scene && At(i)->isLoaded) old.push_back(At(i));
    try {
        isGood = loading && fill && co_await fill(loading);
    } catch (...) { Log::Exception(std::current_exception(), "scene " + pathOrName); }
    if (!loading) co_return Ref<Scene>();
    if (!isGood) {
        Log::Error("The scene " + pathOrName + " could not be loaded.");
        if (sActive == scene) sActive = before.get();
        while (!scene->roots().empty()) DestroyNow(&scene->roots().back()->object());
        std::erase(sAll, scene);
        Graveyard::Bury(scene);
        co_return Ref<Scene>();
    }
    scene->isLoaded = true;
    if (!sActive) sActive = scene;
    if (mode == SceneMode::Single)
        for (auto& other : old)
            if (other) Remove(*other);
    Tell(onLoaded, loading, mode);
    co_return loading;
}

Task<> Scenes::UnloadAsync(Ref<Scene> scene) {
    co_await EndOfFrame();
    if (scene && scene.get() != &kept()) Remove(*scene);
}

void Scenes::OnLoaded(LoadedListener listener) {
    RemoveOnLoaded(listener);
    onLoaded.push_back(std::move(listener));
}
void Scenes::OnUnloaded(UnloadedListener listener) {
    RemoveOnUnloaded(listener);
    onUnloaded.push_back(std::move(listener));
}
void Scenes::RemoveOnLoaded(const LoadedListener& listener) {
    std::erase_if(onLoaded, [&](auto& l) { return !l || l == listener; });
}
void Scenes::RemoveOnUnloaded(const UnloadedListener& listener) {
    std::erase_if(onUnloaded, [&](auto& l) { return !l || l == listener; });
}

}
