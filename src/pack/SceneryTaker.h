#pragma once
#include <set>
#include <string>

#include "base/Value.h"
#include "engine/objects/SceneObject.h"
#include "scene/ChunkScene.h"

namespace Orvane {

// Used by `pack`: moves the scenery of a scene from its source into a chunk file, from which ChunkSystem loads it.
// Taken are the templates below "map/low", "map/mid" and "map/high". Objects without a template stay in the scene, and
// so do those that change more of their template than its place.
class SceneryTaker {
public:
    explicit SceneryTaker(std::string sceneName) { scene.name = std::move(sceneName); }
    static bool HasAny(const Value& source);
    void Take(Value& source, const SceneObject& built);    // `built` is the object that was built from `source`

    ChunkScene scene;

private:
    void TakeGroup(Value& source, const SceneObject& built, const std::string& parent);
    void TakeBelow(Value& source, const SceneObject& built, const std::string& path);
    void Add(const std::string& prefab, const SceneObject& built, const std::string& parent);
    void MakeTree();
    std::set<std::string> mPaths;    // of the objects that stay in the scene
};

}
