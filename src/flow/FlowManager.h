#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/Vector.h"
#include "context/Whereabouts.h"
#include "core/IVxFlow.h"
#include "core/VxSingleton.h"
#include "flow/SceneLightmapManager.h"
#include "resources/WaitNotice.h"

namespace Orvane {

class ChangeController;
class Scene;
class SceneObject;
enum class SceneMode;

// Calls the flow objects (see IVxFlow) at the login, the logout and so on, and runs each change of the scene: the
// server grants the scene, the chain "StartChangeSceneFlow" loads it, then it is entered here and the flow objects go
// on.
class FlowManager : public VxSingleton<FlowManager> {
public:
    void Init() override;
    void Loop() override;    // tells the player when no bytes have come for a while of files that he waits for
    void Uninit() override;
    void DoClean() override;

    // Moments of a session: each is passed on to all flow objects.
    void AddFlowMgr(IVxFlow* flowObj);
    void LoginFlow();
    void LogoutFlow();
    void DailyFlow();
    void BeforeChangeScene();    // the last object first
    void OnEnterGame();

    // Scene changes; ignored while another one is under way. Scene 0 stands for the one that the player is in.
    void ChangeScene(int32_t sceneId, const Vector3& scenePos, int32_t type, int64_t dungeonId);
    // The same without looking whether there is such a scene, and whether the player is in it already.
    void ChangeFlow(int32_t sceneId, const Vector3& scenePos, int32_t type, int64_t dungeonId);
    void TryChangeScene();                        // called every 10 ms: one step of the changeController
    bool PrepareChangeScene(bool isReconnect);    // pauses the flow objects; false when there is no such scene
    void HandleReconnect();                       // the same step, after a lost connection
    void LoadScene(const std::string& path);      // beside the others; when it can't be had the player is told
    bool isLoadingScene() const { return mSceneLoad || mRoleLoad; }
    void HandleSceneLoaded(Ref<Scene> scene) { OnSceneLoaded(scene); }
    Task<> SetActiveScene(std::string sceneName);
    void UpdatePlayerInfo();
    Task<> ChangeAfter();    // one object a frame
    void ChangeComplete();
    void ChangeReset();
    void ChangeEnd();
    void Stop();    // ends a scene change, also the steps after the scene was entered

    // Scenes and their lightmaps.
    void OnSceneLoaded(Ref<Scene> scene);
    static void SetSceneRootObjectsActive(const Scene& scene, bool value);
    void UpdateSceneRenderersLightmapIndex(const Scene& scene, int32_t oldLightmapStartIndex);    // its part has moved

    // What scripts know of Whereabouts.
    int32_t sceneId() const { return Whereabouts::player().granted; }
    void set_sceneId(int32_t sceneId) { Whereabouts::player().granted = sceneId; }
    bool isChangingScene() const { return Whereabouts::player().isChangingScene; }
    void set_isChangingScene(bool isChanging) { Whereabouts::player().isChangingScene = isChanging; }
    bool isFirstChangeScene() const { return Whereabouts::player().isFirstChange; }
    void set_isFirstChangeScene(bool isFirst) { Whereabouts::player().isFirstChange = isFirst; }
    bool changeSucc() const { return Whereabouts::player().change() == Whereabouts::Change::None; }
    bool isHeroShow() const { return Whereabouts::player().isHeroShown(); }
    void set_isHeroShow(bool isShow) { Whereabouts::player().ShowHero(isShow); }

    bool isAwaitingHero() const;    // the loading window covers the scene until the hero's model is shown
    static void ShowLoadingWindow(bool isShow);    // if there is one

    std::shared_ptr<ChangeController> changeController;
    SceneLightmapManager sceneLightmapManager;

private:
    using Moment = std::function<void(IVxFlow&)>;
    void OnLoaded(Ref<Scene> scene, SceneMode) { OnSceneLoaded(scene); }
    void OnSceneUnloaded(Ref<Scene> scene);
    bool IsUnderWay() const;
    Task<> PreloadCreatePlayer();
    void TakeSinglePlayer();
    void TellNoWay(const std::string& reason);
    Task<> AwaitScene(std::string path);
    template <class Wait> Task<> Pause(Wait wait, int32_t session);
    void TellOne(size_t index, const Moment& moment);    // an exception is logged, and the change goes on
    void Tell(const Moment& moment);
    void TellLastFirst(const Moment& moment);
    void Resume();

    std::vector<IVxFlow*> mFlowObjs;
    uint32_t mTimerId = 0;    // of TryChangeScene; 0: there is none
    int32_t mSession = 0;     // another one after each DoClean and Stop: tasks of the last one stop
    Ref<SceneObject> mRefusal;
    WaitNotice mNotice;
    Ref<Routine> mSceneLoad, mRoleLoad;
};

}
