#pragma once
#include <cstdint>

namespace Orvane {

// The events of the scene (SceneManager::SendEvent), with their argument types: a listener with others isn't
// called. "list" is a ValueList. Those below 500 are also global events with the same number, see VxEventType, and so
// reach the scripts.
enum class MgrEvent : int32_t {
    OnShakeCamera = 18,       // list {int32 row of the shake, bool for everybody, ...}: the parameters of EffectData
    OnVoiceMessage = 19,      // list {text message id, float duration, text what was said}
    OnMicLevelChange = 20,    // int64 level
    OnTestRecvPush = 21,      // list {int32 index, int64 time, text id}: a test message of the server
    OnTestRecvAoi = 22,       // the same
    OnRoleCreate = 51,        // int64 entity id
    OnRoleClear = 52,         // int64 entity id: after OnRoleRemove
    OnRoleRemove = 53,        // int64 entity id
    // List {int64 attacker, int64 target, value, DamageType, bool shown}. In the scene NotifyMgr sends these as int64,
    // int64, int32, int32, bool.
    OnRoleDamage = 54,
    OnTouchEntity = 55,              // int64 entity id
    OnTouchGround = 56,              // list {Vector3 point}
    OnHeroOutlookChange = 57,        // list {}
    OnHeroCosplay = 58,              // int64 row of "monster" that the hero has become
    OnHeroCosplayRevert = 59,        // list {}
    OnFightBackUpdate = 60,          // int64 player id, bool added
    OnHeroMoveEnd = 61,              // list {}
    OnHeroTransmited = 62,           // 3 floats: new position of the hero
    OnEntityDead = 64,               // int64 entity id, int64 killer id
    OnDeputyCreate = 65,             // list {int64 entity id, list of skills}
    OnBossBeAttack = 101,            // int64 entity id
    OnChangeJumpCamera = 102,        // int64 part of the jump, from 1
    OnTouchScreen = 103,             // x, y in pixels; globally 2 floats, in the scene 3, the last one 0
    OnTouchDrag = 128,               // x, y in pixels, as OnTouchScreen
    OnTouchZoom = 129,               // list {float pixels}
    OnFightFateChange = 140,         // int32 attacker id, int64 target id, int32 value
    OnSpeechToTextComplete = 150,    // unused

    OnNone = 500,                      // unused
    OnRegEntity = 501,                 // int64 entity id, bool at once: asks for its view
    OnUnregEntity = 502,               // int64 entity id: asks for its removal
    OnShowEntityByMode = 503,          // int64 EntityMode whose entities are shown; NONE: all
    OnEntityModeChange = 504,          // int64 entity id
    OnEntityPhaseChange = 505,         // int64 entity id
    OnHeroCreate = 506,                // int64 entity id
    OnRoleChange = 507,                // int64 entity id: it has a new model
    OnRoleOutLookChange = 508,         // unused
    OnRoleDeathFade = 509,             // unused
    OnRoleDeathFadeCompleted = 510,    // int64 entity id
    OnTouchStop = 511,                 // list {}: the hero no longer follows a touch or the joystick
    OnDataBind = 512,                  // int64 entity id: its view exists
    OnDataUnBind = 513,                // int64 entity id: its view is about to end
    OnEntityStoryChange = 514,         // int64 entity id
    OnWhiteScreen = 515,               // list {float seconds}
    OnRadialBlur = 516,                // list {float seconds, float distance, float strength}
    OnSceneEffect = 517,               // list {int32 ScreenEffectType, 3 floats}
    OnEnableReflectionTex = 518,       // list {bool on}
    OnMusicPause = 519,                // int64: 1 pause, 0 go on
    OnMusicChange = 520,               // int64: 1 on, 0 off
    OnAudioChange = 521,               // int64: 1 on, 0 off
    OnMaxPlayerChange = 522,           // int64: most players that are shown
    OnEffectChange = 523,              // int64: 1 other players' effects are shown, 0 not
    OnShowPetChange = 524,             // int64: 1 pets are shown, 0 not
    OnPlaySource = 525,                // int32 channel, int32 row of "sound"
    OnPlaySourceAsync = 526,           // int32 channel, int32 row of "sound"
    OnStopSource = 527,                // int64 channel
    OnPlayLoginBgm = 528,              // int64 row of "sound"
    OnSkillLock = 529,                 // int64: 1 on, 0 off; see HeroData::isSkillLock
    OnSetBgSourceVolume = 530,         // int64 volume
    OnSetSourceVolume = 531,           // int32 channel, int32 volume
    OnIsShowMonster = 532,             // int64: 1 monsters are shown, 0 not
};

}
