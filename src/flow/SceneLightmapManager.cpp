#include "flow/SceneLightmapManager.h"

#include <algorithm>

#include "engine/objects/Scenes.h"

namespace Orvane {

namespace {
    bool IsLightMapEqual(const Lightmap& a, const Lightmap& b) {
        return a.color == b.color && a.direction == b.direction && a.shadowMask == b.shadowMask;
    }
}

void SceneLightmapManager::Uninit() {
    mLatestLightmapDataCount = 0;
    mSceneLightmapData = {};
}

bool SceneLightmapManager::IsLightmapLoaded(const Scene& scene) const { return mSceneLightmapData.Has(scene.name); }

int32_t SceneLightmapManager::GetSceneLightmapStartIndex(const Scene& scene) const {
    auto* part = mSceneLightmapData.Find(scene.name);
    return part ? int32_t(part->startIndex) : -1;
}

int32_t SceneLightmapManager::HandleSceneLoaded(const Scene& scene) {
    auto& all = Graphics::lightmaps;
    size_t first = std::exchange(mLatestLightmapDataCount, all.size());
    if (!IsLightmapLoaded(scene)) {
        if (first >= all.size()) return -1;
        mSceneLightmapData.Set(scene.name, {all[first], first, all.size() - first});
    }
    auto [lightmap, start, count] = *mSceneLightmapData.Find(scene.name);
    if (start > 0 && start + count <= all.size()) {
        auto begin = all.begin();
        std::rotate(begin, begin + std::ptrdiff_t(start), begin + std::ptrdiff_t(start + count));
        UpdateScenesLightmapData();
    }
    return int32_t(start);
}

void SceneLightmapManager::UnloadSceneLightmap(const Scene& scene) {
    auto* part = mSceneLightmapData.Find(scene.name);
    if (!part) return;
    auto& all = Graphics::lightmaps;
    size_t first = std::min(part->startIndex, all.size()), end = std::min(first + part->count, all.size());
    for (size_t i = first; i < end; ++i) Destroy(all[i].color);
    all.erase(all.begin() + std::ptrdiff_t(first), all.begin() + std::ptrdiff_t(end));
    mLatestLightmapDataCount -= end - first;    // behind may be lightmaps of a scene that is just loading
    HandleSceneUnloaded(scene);
}

void SceneLightmapManager::HandleSceneUnloaded(const Scene& scene) {
    if (!IsLightmapLoaded(scene)) return;
    mSceneLightmapData.Remove(scene.name);
    UpdateScenesLightmapData();
}

void SceneLightmapManager::UpdateScenesLightmapData() {
    auto& all = Graphics::lightmaps;
    for (auto& [name, part] : mSceneLightmapData) {
        auto found = std::ranges::find_if(
            all, [&](auto& lightmap) { return IsLightMapEqual(lightmap, part.startLightmapData); });
        if (found != all.end()) part.startIndex = size_t(found - all.begin());
    }
}

}
