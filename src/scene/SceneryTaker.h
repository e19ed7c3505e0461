#pragma once
#include <string>

#include "base/Value.h"
#include "engine/SceneObject.h"
#include "scene/ChunkScene.h"

namespace Orvane {

// Moves the scenery of a scene from its source into a chunk file, so that it is streamed: the templates that stand below
// "map/low", "map/mid" and "map/high". Objects without a template, and those that change something in theirs but its place,
// stay in the scene.
class SceneryTaker {
public:
    explicit SceneryTaker(std::string sceneName) { scene.name = std::move(sceneName); }
    static bool HasAny(const Value& source);
    void Take(Value& source, const SceneObject& built);    // what was built from the source, with its objects below

    ChunkScene scene;

private:
    void TakeBelow(Value& source, const SceneObject& built, const std::string& path);
    void Add(const std::string& prefab, const SceneObject& built, const std::string& parent);
    void MakeTree();
};

}
