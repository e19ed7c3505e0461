#pragma once
#include <cstdint>

namespace Orvane {

// The ids of the global events, with their argument types: a listener with other types isn't called. Ids from 500 on belong
// to the scene: see MgrEvent.
struct VxEventType {
    enum Id : int32_t {
        OnNoneEvent = 0,
        OnShowMsg = 1,        // list {text}
        OnErrorCode = 2,      // int64 message code
        OnPause = 3,          // list {}
        OnResume = 4,         // list {}
        OnLoginWindow = 5,    // list {}
        OnRoleWindow = 6,     // list {}
        OnLoadingWindow = 7,
        OnQuitWindow = 8,      // list {}
        OnConnectInfo = 10,    // int64
        OnNetError = 11,       // int64 kind of error
        OnNetChange = 12,
        OnSceneLoaded = 13,    // 3 floats: position of the player
        OnViewAwake = 14,
        OnViewEnable = 15,
        OnViewDisable = 16,
        OnViewDestroy = 17,
        OnShakeCamera = 18,
        OnVoiceMessage = 19,
        OnMicLevelChange = 20,
        OnTestRecvPush = 21,
        OnTestRecvAoi = 22,
        OnSdkLoginCallback = 23,          // int32 success, int64 account switched, int32 has an account centre
        OnSdkLogoutCallback = 24,         // list {}
        OnSdkSwitchCallback = 25,         // list {}
        OnSdkPayCallback = 26,            // list {}
        OnHttpResponse = 30,              // int64 id, text
        OnResourceLoaded = 40,            // int64, text
        OnAllResourcesDownloaded = 42,    // list {}
        OnAllResourcesDownloadFailed = 43,
        OnResourceLoadedError = 44,    // int64, text
        OnFpsUpdate = 45,              // list {text, 0}
        OnAllAbListDownloaded = 46,
        OnRoleCreate = 51,
        OnRoleClear = 52,
        OnRoleRemove = 53,    // int64 entity id
        OnRoleDamage = 54,
        OnTouchEntity = 55,
        OnTouchGround = 56,    // list
        OnHeroOutlookChange = 57,
        OnHeroCosplay = 58,
        OnHeroCosplayRevert = 59,
        OnFightBackUpdate = 60,
        OnHeroMoveEnd = 61,
        OnHeroTransmited = 62,    // 3 floats
        OnChangeSceneEnd = 63,    // int64 scene id, bool success
        OnEntityDead = 64,
        OnDeputyCreate = 65,
        OnChangeAfterEnd = 70,        // list {}
        OnSceneWillLoad = 80,         // 3 floats: position of the player
        OnSceneActived = 81,          // list {scene name, bool}
        OnMainCameraUpdated = 82,     // list {}
        OnSceneChunkGOLoaded = 90,    // list
        OnStopAI = 100,
        OnBossBeAttack = 101,
        OnChangeJumpCamera = 102,
        OnTouchScreen = 103,
        OnTitleHideStateChange = 104,
        OnQualityyChange = 105,    // int64 quality
        OnDebugChangeCamera = 106,
        OnFlowNodeExcute = 110,          // list {node name, ...}
        OnFlowNodeDone = 111,            // int64 0, text node name
        OnFlowNodeReset = 112,           // int64 0, text node name
        OnABAllLoadComplete = 113,       // int64
        OnUpdateFileComplete = 114,      // int64
        OnDownloadFileComplete = 115,    // int64 0
        OnAssetAllLoadComplete = 116,
        OnLuaInitComplete = 117,             // int64 0
        OnShowLoadingWindow = 118,           // int64 0
        OnChangeSceneStart = 119,            // int64 0
        OnShowOrHideWaitCircle = 120,        // list {bool shown, text}
        OnFlowNodeBreak = 121,               // int64 0
        OnReconnectIsSuccess = 122,          // int64 0, bool success
        OnLoginServerSuccess = 123,          // int64 sub id
        OnEnterGameError = 124,              // int64 message code
        OnChangeSceneDownloadError = 125,    // int64
        OnFileDownloadSuccess = 126,
        OnMsgConfigLoadComplete = 127,    // int64 0
        OnTouchDrag = 128,
        OnTouchZoom = 129,
        OnUpdateMuchMount = 130,    // int32, int32
        OnEntityObjRemove = 131,    // int64 entity id, text ""
        OnApplicationQuit = 132,
        OnApplicationQuitCanel = 133,
        OnUpdateEntityActive = 135,    // int64 entity id, bool active
        OnFightFateChange = 140,
        OnLuaConfigLoadComplete = 145,    // int64 0
        OnConfigLoadComplete = 146,       // int64 0
        OnScreenSizeChange = 148,         // list {}
        AfterEnterComplete = 149,         // list {}
        OnSpeechToTextComplete = 150,
        OnShowLoadingWindowFinish = 151,    // int64 0
        OnSceneDownloadComplete = 152,      // int64 0
        OnLastEventId = 500,
    };
};

}
