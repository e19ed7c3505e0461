#pragma once
#include <cstdint>

#include "core/VxEventType.h"

namespace Orvane {

// The events of the scene (SceneManager::SendEvent): a listener with other argument types isn't called. "list" is a
// ValueList.
enum class MgrEvent : int32_t {
    // These are global events, too, and so reach the scripts. Their arguments are as VxEventType says, except where the
    // scene's listeners get others.
    OnShakeCamera = VxEventType::OnShakeCamera,
    OnVoiceMessage = VxEventType::OnVoiceMessage,
    OnMicLevelChange = VxEventType::OnMicLevelChange,
    OnTestRecvPush = VxEventType::OnTestRecvPush,
    OnTestRecvAoi = VxEventType::OnTestRecvAoi,
    OnRoleCreate = VxEventType::OnRoleCreate,
    OnRoleClear = VxEventType::OnRoleClear,
    OnRoleRemove = VxEventType::OnRoleRemove,
    OnRoleDamage = VxEventType::OnRoleDamage,    // or, from NotifyMgr, int64, int64, int32, int32, bool
    OnTouchEntity = VxEventType::OnTouchEntity,
    OnTouchGround = VxEventType::OnTouchGround,
    OnHeroOutlookChange = VxEventType::OnHeroOutlookChange,
    OnHeroCosplay = VxEventType::OnHeroCosplay,
    OnHeroCosplayRevert = VxEventType::OnHeroCosplayRevert,
    OnFightBackUpdate = VxEventType::OnFightBackUpdate,
    OnHeroMoveEnd = VxEventType::OnHeroMoveEnd,
    OnHeroTransmited = VxEventType::OnHeroTransmited,
    OnEntityDead = VxEventType::OnEntityDead,
    OnDeputyCreate = VxEventType::OnDeputyCreate,
    OnBossBeAttack = VxEventType::OnBossBeAttack,
    OnChangeJumpCamera = VxEventType::OnChangeJumpCamera,
    OnTouchScreen = VxEventType::OnTouchScreen,    // 3 floats, the last one 0
    OnTouchDrag = VxEventType::OnTouchDrag,        // the same
    OnTouchZoom = VxEventType::OnTouchZoom,
    OnFightFateChange = VxEventType::OnFightFateChange,
    OnSpeechToTextComplete = VxEventType::OnSpeechToTextComplete,

    // The scene alone knows these.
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
    OnSceneEffect = 517,               // list {int32 EffectMgr::ScreenEffectType, 3 floats}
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
