#pragma once

namespace Orvane {

// The names of the device's stored settings, as Settings and PerformManager::GetSetting take them. A switch is on if
// its setting is 1.
struct Setting {
    static constexpr const char* IS_NETWORK = "isNetwork";
    static constexpr const char* IS_SHOW_LOG = "isShowLog";
    static constexpr const char* IS_DEBUG_FIGHT = "isDebugFight";
    static constexpr const char* IS_SHOW_FPS = "isShowFps";
    static constexpr const char* IS_DEBUG_MODE = "isDebugMode";
    static constexpr const char* IS_OPEN_VOICE = "role_info_voice";    // music
    static constexpr const char* IS_OPEN_SOUND = "role_info_sound";
    static constexpr const char* IS_OPEN_VASYN = "isOpenVAsyn";         // frames wait for the display
    static constexpr const char* SCENE_ID = "sceneID_single";           // of the offline mode
    static constexpr const char* LAST_SCENE_POS = "scenePos_single";    // "x|y|z"
    static constexpr const char* SKIP_UPDATE = "skipUpdate";
    static constexpr const char* CDN = "cdn";
    static constexpr const char* PLAYER_COUNTS = "role_info_screen_players";    // shown at most
    static constexpr const char* QUALITY_TYPE = "role_info_picture_quality";    // 0 to 2
    static constexpr const char* IS_SHOW_EFFECT = "IsShowEffect";               // of players
    static constexpr const char* IS_SHOW_PET = "IsShowpet";
    static constexpr const char* IS_SHOW_TITTLE = "IsShowTittle";
    static constexpr const char* SKILL_LOCK_TYPE = "isSkillLock";
    static constexpr const char* IS_LOG_LOADING_AB = "isLogLoadingAB";
    static constexpr const char* IS_FINISHED_LOADING_VIDEO = "isFinishedLoadingVideo";
    static constexpr const char* IS_CAMERA_SHAKE = "isCameraShake";
    static constexpr const char* IS_SHOW_MONSTER = "isShowMonster";
    static constexpr const char* DEFAULT_QUALITY = "defaultQuality";
    static constexpr const char* IS_SHOW_BUFFEFF = "isShowBuffEff";
};

}
