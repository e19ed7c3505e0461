#include "scene/CacheMgr.h"

#include <algorithm>

#include "context/GlobalContext.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/NavAgent.h"
#include "engine/system/Time.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

SceneObject* CacheMgr::GetGO(const std::string& path, int64_t) {
    auto* parked = USE_POOL && !path.empty() ? mEntityCacheDic.Find(path) : nullptr;
    while (parked && !parked->empty()) {
        Ref<SceneObject> object = parked->front().object;
        parked->erase(parked->begin());
        --mCacheCount;
        if (object) return object.get();    // skips instances that were destroyed with the pool's root
    }
    return nullptr;
}

void CacheMgr::CacheGO(const std::string& path, SceneObject* go) {
    if (!go) return;
    if (!USE_POOL) {
        ResourceHelper::ReleaseGameObject(go);
        return;
    }
    if (path.empty()) return Destroy(go);
    mEntityCacheDic[path].push_back({go, Time::now()});
    ++mCacheCount;
    for (Camera* camera : go->GetComponentsInChildren<Camera>(true)) {
        camera->targetTexture = {};
        camera->object().SetActive(false);
    }
    for (auto* renderer : go->GetComponentsInChildren<SkinnedMeshRenderer>(true)) renderer->object().SetActive(true);
    DestroyNow(go->GetComponent<NavAgent>());
    go->transform.set_localPosition(VISIBLE_POS);
    auto known = mOriginals.find(path);
    if (known != mOriginals.end()) {
        SetLayers(*go, known->second.layers);
        auto& enabled = known->second.colliders;
        auto colliders = go->GetComponents<Collider>();    // its owners may have added some
        for (size_t i = 0; i < colliders.size(); ++i) colliders[i]->set_enabled(i < enabled.size() && enabled[i]);
    }
    go->transform.set_localScale(known != mOriginals.end() ? known->second.scale : VISIBLE_SCALE);
    GlobalContext::AssignPoolRoot(&go->transform);
}

void CacheMgr::OnNewGO(const std::string& path, const SceneObject& go) {
    if (mOriginals.contains(path)) return;
    Original& original = mOriginals[path];
    original.layers = LayersOf(go);
    original.scale = go.transform.localScale();
    for (auto* collider : go.GetComponents<Collider>()) original.colliders.push_back(collider->enabled());
}

CacheMgr::Layers CacheMgr::LayersOf(const SceneObject& object) {
    Layers layers{object.name, object.layer(), {}};
    for (Transform* child : object.transform.children()) layers.children.push_back(LayersOf(child->object()));
    return layers;
}

// Objects that owners have added get the layer of their parent.
void CacheMgr::SetLayers(SceneObject& object, const Layers& layers) {
    object.set_layer(layers.layer);
    for (Transform* child : object.transform.children()) {
        auto known = std::ranges::find(layers.children, child->object().name, &Layers::name);
        if (known != layers.children.end()) SetLayers(child->object(), *known);
        else child->object().SetLayer(layers.layer, true);
    }
}

void CacheMgr::ClearEntityCacheByTime() {
    for (size_t i = 0; i < mEntityCacheDic.size(); ++i) {
        auto& parked = mEntityCacheDic.At(i).second;
        for (size_t j = parked.size(); j-- > 0;) {
            if (Time::now() - parked[j].time <= OBJ_CACHE_SCEONDS) continue;
            if (parked[j].object) ResourceHelper::ReleaseGameObject(parked[j].object.get());
            parked.erase(parked.begin() + int64_t(j));
            --mCacheCount;
        }
    }
}

void CacheMgr::ClearEntityCache() {
    auto all = std::exchange(mEntityCacheDic, {});
    mCacheCount = 0;
    for (auto& [path, parked] : all)
        for (auto& entry : parked)
            if (entry.object) ResourceHelper::ReleaseGameObject(entry.object.get());
}

void CacheMgr::OnBefore() {
    if (!USE_POOL) ClearEntityCache();
}

void CacheMgr::OnLoop() {
    if (mCountFrame >= CHECK_FRAME && USE_POOL) {
        ClearEntityCacheByTime();
        mCountFrame = 0;
    }
    ++mCountFrame;
}

}
