#pragma once
#include <cstdint>
#include <string>

#include "base/Multicast.h"
#include "core/Service.h"

namespace Orvane {

class Camera;
class SceneObject;
class Transform;
class AppMgr;
class AssetBundleManager;
class CAtlasMng;
class ChunkSystem;
class DynamicAtlasMgr;
class EventDispatcher;
class FlowManager;
class HUDNumberRender;
class HUDTalkRender;
class HUDTitleRender;
class HttpDownloadMgr;
class HttpManager;
class HudSetting;
class LangManager;
class LoadingCanvas;
class LogManager;
class LuaManager;
class PerformManager;
class PlatformManager;
class SkinManager;
class StreamManager;
class TimerManager;
class ToolManager;
class TweenManager;
class VersionMgr;
class VxCoroutine;
struct ProgressInfo;
inline namespace Game {
    class ChainNodeManager;
    class LoginManager;
    class NetworkManager;
    class ProtoManager;
    class ResLoaderMgr;
    class SceneManager;
}
inline namespace Test {
    class CaseManager;
}

// Every long-lived service, the roots of the scene, and the flags of the whole process. Init brings the services of a
// stage up in their fixed order. Everything here is open to the scripts. Its source lies in flow/.
class GlobalContext {
public:
    enum class ContextType { None, Start, Game, Update, Reconnect, Relogin };

    static void Init(ContextType type);
    static void Relogin(bool bReset);    // stops the session's services; a reset also ends the scripts and the scene
    static void Reconnect();             // ends the lost connection's services before a reconnect
    static void Clean();                 // called when the application quits
    static void DoLoad(bool bFirst);     // sets the switches from the parameter table

    static void AssignModelRoot(Transform* transform);
    static void AssignPoolRoot(Transform* transform);
    static int32_t GetGamePoolCount();
    static int32_t GetModelRTCount();
    static void VxCompreStr(const std::string& onestr);

    static ProgressInfo& progressInfo();    // what the loading windows show
    static StreamManager* streamcfgManager();
    static Camera* mainCamera();
    static Camera* viewCamera();    // scenery is loaded around this camera; null while it is disabled

    static inline Ref<SceneObject> poolParent;      // "Pools": parked objects
    static inline Ref<SceneObject> modelParent;     // "Models": entities' models
    static inline Ref<SceneObject> effectParent;    // "EffectContainer"
    static inline Ref<SceneObject> nameParent;      // name plates
    static inline Ref<SceneObject> audioBgm;
    static inline Ref<SceneObject> videoCamera;
    static inline Ref<SceneObject> gameParent;    // "GamePools"
    static inline ContextType currContextType = ContextType::None;

    static inline Service<LogManager> logManager{"logManager"};
    static inline Service<HttpManager> httpManager{"httpManager"};
    static inline Service<VxCoroutine> coroutineEngine{"coroutineEngine"};
    static inline Service<EventDispatcher> eventDispatcher{"eventDispatcher"};
    static inline Service<TimerManager> timerManager{"timerManager"};
    static inline Service<LangManager> langManager{"langManager"};
    static inline Service<PerformManager> performManager{"performManager"};
    static inline Service<TweenManager> tweenManager{"tweenManager"};
    static inline Service<PlatformManager> platformManager{"platformManager"};
    static inline Service<ToolManager> toolManager{"toolManager"};
    static inline Service<NetworkManager> networkManager{"networkManager"};
    static inline Service<ProtoManager> protoManager{"protoManager"};
    static inline Service<SkinManager> skinManager{"skinManager"};
    static inline Service<HUDNumberRender> hudNumberRender{"hudNumberRender"};
    static inline Service<HUDTitleRender> hudTitleRender{"hudTitleRender"};
    static inline Service<HUDTalkRender> hudTalkRender{"hudTalkRender"};
    static inline Service<HudSetting> hudSetting{"hudSetting"};
    static inline Service<CAtlasMng> atlasMng{"atlasMng"};
    static inline int32_t versionDownLoadTime = 20;    // seconds that the version manifest may take
    static inline Service<StreamManager> streamManager{"streamManager"};
    static inline Service<AppMgr> appMgr{"appMgr"};
    static inline Service<VersionMgr> verMgr{"verMgr"};
    static inline Service<ResLoaderMgr> resMgr{"resMgr"};
    static inline Service<HttpDownloadMgr> downloadMgr{"downloadMgr"};
    static inline Service<ChainNodeManager> chainNodeMgr{"chainNodeMgr"};
    static inline Service<AssetBundleManager> assetBundleManager{"assetBundleManager"};
    static inline Service<DynamicAtlasMgr> dynamicAtlasMgr{"dynamicAtlasMgr"};
    static inline Service<FlowManager> flowManager{"flowManager"};
    static inline Service<LoginManager> loginManager{"loginManager"};
    static inline Service<LuaManager> luaManager{"luaManager"};
    static inline Service<SceneManager> sceneManager{"sceneManager"};
    static inline Service<CaseManager> caseManager{"caseManager"};
    static inline Service<ChunkSystem> chunkSystem{"chunkSystem"};
    static inline Service<LoadingCanvas> loadingCanvas{"loadingCanvas"};

    static inline Multicast<std::string> onLoadResourceAB;    // (path) of each bundle that is loaded

    static inline bool isAuditMode = false;
    static inline bool isMD5AuditMode = false;
    static inline bool isSubmitMode = false;
    static inline bool isUseSDKRealName = false;
    static inline bool isAllowQuitting = false;
    static inline bool isUseAntiAddiction = false;
    static inline bool isAuditIPMode = false;
    static inline std::string mpigfile = "game_config";    // the game configuration file
    static inline bool isAllCleanedLastScene = false;
    static inline Ref<Camera> mUiCamera;

private:
    static void InitByStart();
    static void InitByUpdateFinish();
    static void InitByGame();
    static void InitLogicMgr();
    static void CleanFlowMgrs();
};

}
