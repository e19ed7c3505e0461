#include "pack/SceneryTaker.h"

#include <algorithm>
#include <stdexcept>

#include "engine/drawing/MeshRenderer.h"

namespace Orvane {

namespace {
    constexpr std::string_view LEVELS[] = {"low", "mid", "high"};    // lowest picture quality that shows the object
    constexpr std::string_view PLACE[] = {"template", "name", "position", "rotation", "scale"};
    constexpr float SMALLEST = 8;       // side of the smallest node, in world units
    constexpr size_t MOST = 1 << 16;    // most objects of a chunk file

    bool IsMap(const Value& object) { return object["name"].text() == "map" && !object.Has("template"); }
    bool IsLevel(const Value& object) {
        return std::ranges::count(LEVELS, object["name"].text()) > 0 && !object.Has("template");
    }
    bool IsPlaced(const Value& object) {
        return object.Has("template") && std::ranges::all_of(object.map(), [](auto& field) {
                   return std::ranges::count(PLACE, std::string_view(field.first)) > 0;
               });
    }
}

bool SceneryTaker::HasAny(const Value& source) {
    return std::ranges::any_of(source["objects"].list(), [](const Value& object) {
        return IsMap(object) && std::ranges::any_of(object["children"].list(), IsLevel);
    });
}

void SceneryTaker::Take(Value& source, const SceneObject& built) {
    ValueList& objects = source.EditMap()["objects"].EditList();
    for (size_t i = 0; i < objects.size(); ++i) {
        if (!IsMap(objects[i])) continue;
        const SceneObject& map = built.transform.GetChild(i)->object();
        ValueList& levels = objects[i].EditMap()["children"].EditList();
        for (size_t j = 0; j < levels.size(); ++j)
            if (IsLevel(levels[j])) TakeGroup(levels[j], map.transform.GetChild(j)->object(), "map");
    }
    MakeTree();
}

// The client finds the parent of a piece by its path, and takes the first object that has it: another group with the
// same path gets a number.
void SceneryTaker::TakeGroup(Value& source, const SceneObject& built, const std::string& parent) {
    std::string name = built.name;
    for (int i = 2; !mPaths.insert(parent + "/" + name).second; ++i) name = built.name + " " + std::to_string(i);
    size_t before = scene.items.size();
    TakeBelow(source, built, parent + "/" + name);
    if (name != built.name && scene.items.size() > before) source.Set("name", name);
}

void SceneryTaker::TakeBelow(Value& source, const SceneObject& built, const std::string& path) {
    if (!source.Has("children")) return;
    ValueList left;
    for (size_t i = 0; i < source["children"].size(); ++i) {
        Value child = source["children"][i];
        const SceneObject& object = built.transform.GetChild(i)->object();
        if (IsPlaced(child)) {
            Add(child["template"].text(), object, path);
            continue;
        }
        if (child.Has("template")) mPaths.insert(path + "/" + object.name);
        else TakeGroup(child, object, path);
        left.push_back(std::move(child));
    }
    source.Set("children", std::move(left));
}

void SceneryTaker::Add(const std::string& prefab, const SceneObject& built, const std::string& parent) {
    constexpr std::string_view ROOT = "Assets/Res/";
    const Transform& at = built.transform;
    ChunkObject object;
    object.parent = parent;
    object.name = built.name;
    object.prefab = prefab.starts_with(ROOT) ? prefab.substr(ROOT.size()) : prefab;
    object.pos = at.position();
    object.rotation = at.rotation();
    object.scale = at.localScale();
    Bounds box{object.pos, {}};
    bool isFirst = true;
    for (auto* renderer : built.GetComponentsInChildren<MeshRenderer>(true)) {
        object.lights.emplace_back();
        if (renderer->lightmapIndex >= 0)
            object.lights.back() = LightParam{int16_t(renderer->lightmapIndex), renderer->lightmapScaleOffset};
        if (!renderer->mesh()) continue;
        if (std::exchange(isFirst, false)) box = renderer->bounds();
        else box.Encapsulate(renderer->bounds());
    }
    object.center = box.center;
    object.extents = box.extents;
    scene.items.push_back(std::move(object));
}

void SceneryTaker::MakeTree() {
    if (scene.items.size() > MOST) throw std::runtime_error(scene.name + " has more than 65,536 pieces of scenery.");
    Bounds all;
    for (size_t i = 0; i < scene.items.size(); ++i) {
        Bounds box{scene.items[i].center, scene.items[i].extents};
        if (i == 0) all = box;
        else all.Encapsulate(box);
    }
    // A little larger, so that rounding leaves no object outside.
    float side = std::max({all.size().x, all.size().y, all.size().z, SMALLEST}) * 1.01f;
    scene.tree = Octree(all.center, Vector3(side), SMALLEST);
    for (size_t i = 0; i < scene.items.size(); ++i) scene.tree.AddObject(scene.items[i], uint16_t(i));
}

}
