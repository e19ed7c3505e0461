#include "scene/ResourceMgr.h"

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "entities/BaseEntity.h"
#include "platform/PerformManager.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "scene/SceneManager.h"

namespace Orvane {

void ResourceMgr::OnInit() {
    auto& events = *GlobalContext::eventDispatcher;
    events.Register(VxEventType::OnEntityObjRemove, Bind<&ResourceMgr::RemoveEntityGameObjectTask>(this));
    events.Register(VxEventType::OnResourceLoaded, Bind<&ResourceMgr::OnResourceLoaded>(this));
    events.Register(VxEventType::OnResourceLoadedError, Bind<&ResourceMgr::OnResourceLoadedError>(this));
}

void ResourceMgr::OnUninit() {
    auto& events = *GlobalContext::eventDispatcher;
    events.UnRegister(VxEventType::OnEntityObjRemove, Bind<&ResourceMgr::RemoveEntityGameObjectTask>(this));
    events.UnRegister(VxEventType::OnResourceLoaded, Bind<&ResourceMgr::OnResourceLoaded>(this));
    events.UnRegister(VxEventType::OnResourceLoadedError, Bind<&ResourceMgr::OnResourceLoadedError>(this));
    mEntityGameObjectPathList.clear();
}

void ResourceMgr::OnResourceLoaded(int64_t id, std::string path) {
    if (auto* entity = SceneHelper::GetObjectById<BaseEntity>(id)) entity->LoadComplete(path);
}
void ResourceMgr::OnResourceLoadedError(int64_t id, std::string path) {
    if (auto* entity = SceneHelper::GetObjectById<BaseEntity>(id)) entity->LoadError(path);
}
void ResourceMgr::RemoveEntityGameObjectTask(int64_t id, std::string) {
    std::erase_if(mEntityGameObjectPathList, [&](auto& request) { return request.notifyData == id; });
}

void ResourceMgr::PutEntityGameObjectLoadDataTask(std::string path, bool isSync, OnLoaded callback, int64_t notifyData,
                                                  bool isNeedCache) {
    if (path.empty()) return;
    mEntityGameObjectPathList.push_back(
        {std::move(path), isSync, std::move(callback), notifyData, isNeedCache, SceneHelper::IsHero(notifyData)});
}

void ResourceMgr::OnLoop() {
    if (mEntityGameObjectPathList.empty()) return;
    mCountFrame = GlobalContext::performManager->IsLowFps() ? mCountFrame + 1 : 0;
    bool isHeroOnly = mCountFrame >= 1 && mCountFrame <= 10;
    for (int32_t left = GlobalContext::resMgr->maxLoadAssetCount; left > 0 && !mEntityGameObjectPathList.empty();
         --left) {
        if (isHeroOnly && !mEntityGameObjectPathList[0].isMainPlayer) return;
        auto request = std::move(mEntityGameObjectPathList[0]);
        mEntityGameObjectPathList.erase(mEntityGameObjectPathList.begin());
        Load(request);
    }
}

void ResourceMgr::Load(const EntityGameObjectLoadData& request) {
    if (!request.finishedCallback) return;    // the caller no longer exists
    auto tell = [callback = request.finishedCallback](SceneObject* object) { callback(object, object != nullptr); };
    SceneObject* parked = request.isNeedCache ? sceneMgr.GetGO(request.path, request.notifyData) : nullptr;
    if (parked) tell(parked);
    else if (request.isSync) tell(ResourceHelper::LoadGameObject(request.path));
    else
        ResourceHelper::LoadGameObjectAsync(request.path,
                                            Delegate<void(SceneObject*)>(tell, request.finishedCallback.life()));
}

}
