#pragma once
#include <cstdint>

namespace Orvane {

// The ids of the scene's events, with their argument types where they are known: a listener with other types isn't called.
// Those below 500 are global events, too: see VxEventType.
enum class MgrEvent : int32_t {
    OnShakeCamera = 18,
    OnVoiceMessage = 19,
    OnMicLevelChange = 20,
    OnTestRecvPush = 21,
    OnTestRecvAoi = 22,
    OnRoleCreate = 51,
    OnRoleClear = 52,
    OnRoleRemove = 53,
    OnRoleDamage = 54,
    OnTouchEntity = 55,
    OnTouchGround = 56,
    OnHeroOutlookChange = 57,
    OnHeroCosplay = 58,
    OnHeroCosplayRevert = 59,
    OnFightBackUpdate = 60,
    OnHeroMoveEnd = 61,
    OnHeroTransmited = 62,
    OnEntityDead = 64,
    OnDeputyCreate = 65,
    OnBossBeAttack = 101,
    OnChangeJumpCamera = 102,
    OnTouchScreen = 103,
    OnTouchDrag = 128,
    OnTouchZoom = 129,
    OnFightFateChange = 140,
    OnSpeechToTextComplete = 150,

    OnNone = 500,
    OnRegEntity = 501,
    OnUnregEntity = 502,
    OnShowEntityByMode = 503,
    OnEntityModeChange = 504,    // int64
    OnEntityPhaseChange = 505,
    OnHeroCreate = 506,
    OnRoleChange = 507,
    OnRoleOutLookChange = 508,
    OnRoleDeathFade = 509,
    OnRoleDeathFadeCompleted = 510,
    OnTouchStop = 511,    // list
    OnDataBind = 512,
    OnDataUnBind = 513,
    OnEntityStoryChange = 514,
    OnWhiteScreen = 515,            // list
    OnRadialBlur = 516,             // list
    OnSceneEffect = 517,            // list
    OnEnableReflectionTex = 518,    // list
    OnMusicPause = 519,
    OnMusicChange = 520,          // int64: 1 on, 0 off
    OnAudioChange = 521,          // int64: 1 on, 0 off
    OnMaxPlayerChange = 522,      // int64: players shown at most
    OnEffectChange = 523,         // int64: 1 on, 0 off
    OnShowPetChange = 524,        // int64: 1 on, 0 off
    OnPlaySource = 525,           // int32, int32
    OnPlaySourceAsync = 526,      // int32, int32
    OnStopSource = 527,           // int64
    OnPlayLoginBgm = 528,         // int64
    OnSkillLock = 529,            // int64: 1 on, 0 off
    OnSetBgSourceVolume = 530,    // int64
    OnSetSourceVolume = 531,      // int32, int32
    OnIsShowMonster = 532,        // int64: 1 on, 0 off
};

}
