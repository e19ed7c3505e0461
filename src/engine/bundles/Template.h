#pragma once
#include "base/Task.h"
#include "engine/objects/Asset.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"

namespace Orvane {

struct Lightmap;

// A tree of objects to be copied into scenes. Its own objects are inactive; they can be read and changed.
//
// Sources of templates and scenes are JSON: what begins with a capital is a component with its fields.
//     {"name": "ok", "layer": "UI", "position": [0, 10, 0], "rotation": [0, 90, 0], "active": false,
//      "Image": {"sprite": "Assets/Res/UI/ok.png", "color": "#FFFFFF80"}, "Button": {"targetGraphic": "."},
//      "children": [{"template": "Assets/Res/UI/label.prefab", "Text": {"text": "OK"}}]}
// "template" begins with a copy of that template; children of the same names then go into its own.
class Template : public Resource {
public:
    explicit Template(SceneObject& root) : mRoot(&root) {}
    ~Template() { OnUnload(); }
    static std::shared_ptr<Template> FromSource(const Value& source, const std::string& file);

    SceneObject& root() const { return *mRoot; }
    SceneObject* Instantiate(Transform* parent = nullptr) const { return Clone(*mRoot, parent); }

private:
    void OnUnload() override { DestroyNow(mRoot); }
    Ref<SceneObject> mRoot;
};

// The source of a scene: {"objects": [...], "lightmaps": [{"color": "Assets/..."}]}. Its lightmaps are appended to
// Graphics::lightmaps; the "lightmapIndex" of its renderers counts from the scene's own first one.
class SceneSource : public Resource {
public:
    SceneSource(Value source, std::string file) : mSource(std::move(source)), mFile(std::move(file)) {}
    const std::string& file() const { return mFile; }
    void Fill(Scene& scene) const;
    // Makes its objects below an object, which is usually inactive, and returns them.
    std::vector<SceneObject*> Build(Transform& parent) const;
    std::vector<Lightmap> ReadLightmaps() const;

private:
    void AddLightmaps(const SceneObject& objects) const;
    Value mSource;
    std::string mFile;
};

}
