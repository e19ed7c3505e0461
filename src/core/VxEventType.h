#pragma once
#include <cstdint>

#include "base/Enum.h"

namespace Orvane {

// The ids of the global events, with the argument types with which the client sends them: a listener with other types
// isn't called. "list" is one ValueList. Scripts get the id and each argument; a list, and an int64 with a text, come
// as one table. Events without types here are sent by nothing in the client; scripts may send them. Ids from 500 on
// belong to the scene: see MgrEvent.
struct VxEventType {
    enum Id : int32_t {
        OnNoneEvent = 0,
        OnShowMsg = 1,        // list {text}
        OnErrorCode = 2,      // int64 message code
        OnPause = 3,          // list {}: the application goes to the background
        OnResume = 4,         // list {}
        OnLoginWindow = 5,    // list {}: scripts show this window
        OnRoleWindow = 6,     // list {}
        OnLoadingWindow = 7,
        OnQuitWindow = 8,      // list {}
        OnConnectInfo = 10,    // int64 code of the failed login
        OnNetError = 11,       // int64 kind of error; -100: the connection was lost
        OnNetChange = 12,
        OnSceneLoaded = 13,    // 3 floats: position of the player
        OnViewAwake = 14,      // the scripts alone get these four, with the view's object
        OnViewEnable = 15,
        OnViewDisable = 16,
        OnViewDestroy = 17,
        OnShakeCamera = 18,     // list {int32 row of the shake, bool for everybody, ...}: the parameters of EffectData
        OnVoiceMessage = 19,    // list {text message id, float seconds, text what was said}
        OnMicLevelChange = 20,            // int64 level
        OnTestRecvPush = 21,              // list {int32 index, int64 time, text id}: a test message of the server
        OnTestRecvAoi = 22,               // the same
        OnSdkLoginCallback = 23,          // int32 success, int64 account switched, int32 has an account centre
        OnSdkLogoutCallback = 24,         // list {}
        OnSdkSwitchCallback = 25,         // list {}
        OnSdkPayCallback = 26,            // list {}
        OnHttpResponse = 30,              // int64 id, text
        OnResourceLoaded = 40,            // int64 id, text path: heard by the scene, sent by scripts
        OnAllResourcesDownloaded = 42,    // list {}
        OnAllResourcesDownloadFailed = 43,
        OnResourceLoadedError = 44,    // int64 entity id, text path
        OnFpsUpdate = 45,              // list {text, 0}
        OnAllAbListDownloaded = 46,
        OnRoleCreate = 51,            // int64 entity id
        OnRoleClear = 52,             // int64 entity id: after OnRoleRemove
        OnRoleRemove = 53,            // int64 entity id
        OnRoleDamage = 54,            // list {int64 attacker, int64 entity, value, DamageType, bool shown}
        OnTouchEntity = 55,           // int64 entity id
        OnTouchGround = 56,           // list {Vector3 point}
        OnHeroOutlookChange = 57,     // list {}
        OnHeroCosplay = 58,           // int64 row of "monster" that the hero has become
        OnHeroCosplayRevert = 59,     // list {}
        OnFightBackUpdate = 60,       // int64 player id, bool added
        OnHeroMoveEnd = 61,           // list {}
        OnHeroTransmited = 62,        // 3 floats: new position of the hero
        OnChangeSceneEnd = 63,        // int64 scene id, bool success
        OnEntityDead = 64,            // int64 entity id, int64 killer id; only in fights that the client itself decides
        OnDeputyCreate = 65,          // list {int64 entity id, list of skills}
        OnChangeAfterEnd = 70,        // list {}: the change of the scene is complete
        OnSceneWillLoad = 80,         // 3 floats: position of the player
        OnSceneActived = 81,          // list {scene name, bool it is a scene of the game}
        OnMainCameraUpdated = 82,     // list {}
        OnSceneChunkGOLoaded = 90,    // list {object}
        OnStopAI = 100,
        OnBossBeAttack = 101,            // int64 entity id
        OnChangeJumpCamera = 102,        // int64 part of the jump, from 1 on
        OnTouchScreen = 103,             // 2 floats: pixels
        OnTitleHideStateChange = 104,    // int64 0
        OnQualityyChange = 105,          // int64 quality
        OnDebugChangeCamera = 106,       // list
        OnFlowNodeExcute = 110,          // list {node name, ...}: starts the node
        OnFlowNodeDone = 111,            // int64 0, text node name
        OnFlowNodeReset = 112,           // int64 0, text node name
        OnABAllLoadComplete = 113,       // int64: heard by start-up nodes, sent by scripts
        OnUpdateFileComplete = 114,      // int64 1 for a patch: heard by a start-up node, sent by scripts
        OnDownloadFileComplete = 115,    // int64 0
        OnAssetAllLoadComplete = 116,
        OnLuaInitComplete = 117,             // int64 0
        OnShowLoadingWindow = 118,           // int64 0
        OnChangeSceneStart = 119,            // int64 0
        OnShowOrHideWaitCircle = 120,        // list {bool shown, text}
        OnFlowNodeBreak = 121,               // int64 0: stops all nodes
        OnReconnectIsSuccess = 122,          // int64 0, bool success
        OnLoginServerSuccess = 123,          // int64 sub id
        OnEnterGameError = 124,              // int64 message code
        OnChangeSceneDownloadError = 125,    // int64: heard by the flow, sent by scripts
        OnFileDownloadSuccess = 126,
        OnMsgConfigLoadComplete = 127,    // int64 0
        OnTouchDrag = 128,                // 2 floats: pixels since the last one
        OnTouchZoom = 129,                // list {float pixels}
        OnUpdateMuchMount = 130,          // int32, int32
        OnEntityObjRemove = 131,          // int64 entity id, text ""
        OnApplicationQuit = 132,
        OnApplicationQuitCanel = 133,
        OnUpdateEntityActive = 135,       // int64 entity id, bool active
        OnFightFateChange = 140,          // int32 attacker id, int64 target id, int32 value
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
template <> inline constexpr int ENUM_RANGE<VxEventType::Id> = 160;    // scripts know them by their names

}
