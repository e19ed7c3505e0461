#pragma once
#include <cstddef>
#include <string>

#include "base/OrderedMap.h"
#include "engine/drawing/Graphics.h"

namespace Orvane {

class Scene;

// A scene's part of the engine's lightmaps.
struct SceneLightmapData {
    Lightmap startLightmapData;    // its first, by which it is found again
    size_t startIndex = 0, count = 0;
};

// All scenes share one list of lightmaps. The scene that is shown has its part in front, where its renderers look for
// it.
class SceneLightmapManager {
public:
    void Init() { mLatestLightmapDataCount = Graphics::lightmaps.size(); }
    void Uninit();

    bool IsLightmapLoaded(const Scene& scene) const;
    int32_t GetSceneLightmapStartIndex(const Scene& scene) const;    // -1: it has none

    // Moves its part to the front; returns where it was, -1: it has none.
    int32_t HandleSceneLoaded(const Scene& scene);
    void UnloadSceneLightmap(const Scene& scene);
    void HandleSceneUnloaded(const Scene& scene);
    void UpdateScenesLightmapData();    // finds all parts again

private:
    OrderedMap<std::string, SceneLightmapData> mSceneLightmapData;    // by scene
    size_t mLatestLightmapDataCount = 0;                              // what is behind belongs to the next scene
};

}
