#pragma once
#include <atomic>
#include <cstdint>
#include <optional>
#include <string>

#include "base/Vector.h"
#include "core/Setting.h"
#include "engine/system/Settings.h"

namespace Orvane {

enum class LoadAssetType { LOCAL_ASSET = 1, AA_ASSET = 2, LOCAL_LUA = 3 };

// Constants of the whole process, and the switches that the parameter table and the scripts may set.
class GlobalConstant {
public:
    static constexpr const char* Vx_REQ_APPID = "vx_req_appid";    // stored settings that override the analytics'
    static constexpr const char* Vx_REQ_PATH = "vx_req_path";      // app id and report path
    static constexpr const char* SCENE_LOADING = "loading";
    static constexpr const char* SCENE_ROLE = "role";
    static constexpr const char* SCENE_LOGIN = "login";
    static constexpr const char* SCENE_LEVEL_CREATE = "LevelsACreate";
    static constexpr int MAX_CALC_FRAME = 60;
    static constexpr int INIT_PLAYER = 15;
    static constexpr int RESOURCES_PACKAGE_COUNT = 10;
    static constexpr const char* RESOURCES_PACKAGE_EXT = ".vx";
    static constexpr const char* RESOURCES_PACKAGE_ESSENTIAL = "Essential";
    static constexpr const char* RESOURCES_PACKAGE_OTHER = "Other";
    static constexpr const char* RESOURCES_UPDATED_PACKAGE_EXT = ".7z";
    static constexpr const char* RESOURCES_MANIFEST_EXT = ".manifest";
    static constexpr float ENTITY_OUTTER_DIS = 15;
    static constexpr int START_EVENT_CODE = 500;    // lower ids are global events, the others belong to the scene
    static constexpr int WARMUP_FONT_SIZE = 18;
    static constexpr const char* MANAGERS_GAMEOBJECT_NAME = "Managers";
    static constexpr int DOWNLOAD_TRY_COUNT = 2;
    static constexpr int ENTITY_LAYER_VALUE = 11;
    static constexpr int MODELRT_LAYER_VALUE = 13;
    static constexpr float SCREEN_RATIO = 0.8f;

    static inline int32_t MAX_PLAYER = 30;                           // players shown at most
    static inline Vector3 InVisiblePosition{10000, 10000, 10000};    // where hidden objects are parked
    static inline Vector2 InVisibleV2Position{10000, 10000};
    static inline bool isForceCalReflectionDis = false;
    static inline int32_t FRAME_PERIOD = 1;
    static inline bool IS_NETWORK = true;    // off: the client runs without servers
    static inline bool IS_DEBUG_MODE = true;
    static inline bool IS_CLEAN_LUACACHE = false;
    static inline bool IS_DEBUG_FIGHT = false;
    static inline bool IS_CHECK_FIGHT = false;
    static inline std::atomic<bool> IS_SHOW_LOG = false;    // info and warning lines are written; read by all threads
    static inline LoadAssetType LOAD_ASSET_TYPE = LoadAssetType::LOCAL_ASSET;
    static inline std::string LOCAL_RES_PATH;    // overrides the package's bundle path when set
    static inline int64_t PATHCH_SIZE = 0;       // patches from this size on are announced before unpacking
    static inline std::optional<std::string> LANG_ID = "cn";
    static inline int32_t NEWBIE_SCENE_ID = 0;
    static inline int32_t LOAD_CFG_TICK = 100;
    static inline bool NEW_DOWNLOAD = true;
    static inline bool IS_PREDOWNLOADED = false;
    static inline bool NEW_SCENE_CHUNK = true;
    static int32_t SINGLE_SCENE_ID() {    // the stored scene of the offline mode
        return Settings::GetInt(Setting::SCENE_ID, NEWBIE_SCENE_ID);
    }
    // Scripts know the next two as fields of GlobalContext.
    static inline bool isMobilePlatform = true;              // true also for a desktop build with a phone channel
    static inline std::atomic<bool> isTestUpdate = false;    // a desktop build updates as a phone does
};

}
