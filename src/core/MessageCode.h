/*
 * Names the numbers under which message texts are looked up, so that code needn't spell out bare
 * values. The constants are plain int32_t, usable wherever an integer or a case label is needed.
 * They stand in ascending order and no two are equal, but nothing enforces that: a new code has to
 * be checked against the list by hand. A changed number selects another text, so it has to change
 * together with the texts.
 */
#pragma once
#include <cstdint>

namespace Orvane {

// The codes of the message texts that the client itself shows.
struct MessageCode {
    static constexpr int32_t SUCCESS = 1;
    // The COMMON_ codes begin at 10 and run without a gap up to 21.
    static constexpr int32_t COMMON_INIT_SDK = 10;
    static constexpr int32_t COMMON_CHECK_VERSION = 11;
    static constexpr int32_t COMMON_FETCH_SVRLIST = 12;
    static constexpr int32_t COMMON_LOGIN_SDK = 13;
    static constexpr int32_t COMMON_SELECT_SVR = 14;
    static constexpr int32_t COMMON_LOGIN_GAME = 15;
    static constexpr int32_t COMMON_ENTER_GAME = 16;
    static constexpr int32_t COMMON_CHANGE_SCENE = 17;
    static constexpr int32_t COMMON_RECONNECT_SVR = 18;
    static constexpr int32_t COMMON_EXIT_GAME = 19;
    static constexpr int32_t COMMON_LOAD_CONFIGS = 20;
    static constexpr int32_t COMMON_LOAD_RESOURCES = 21;
    // 22 and 23 have no name here, and neither have 27 and 28 further down; don't take the values
    // for a continuous range when looping over them.
    static constexpr int32_t COMMON_LOAD_LUA = 24;
    static constexpr int32_t COMMON_LOAD_SCENE_LOGIN = 25;
    static constexpr int32_t COMMON_LOAD_SCENE_AB = 26;
    static constexpr int32_t COMMON_UPDATE_NEWVERSION_PROMPT = 29;
    static constexpr int32_t COMMON_UPDATE_START_MISSING_PROMPT = 30;
    static constexpr int32_t COMMON_UPDATE_GAME_MISSING_PROMPT = 31;
    static constexpr int32_t COMMON_UPDATE_NO_WIFI_PROMPT = 32;
    static constexpr int32_t COMMON_UPDATE_WIFI_PROMPT = 33;
    static constexpr int32_t COMMON_UPDATE_LATER = 34;
    static constexpr int32_t COMMON_UPDATE_NOW = 35;
    static constexpr int32_t COMMON_DOWNLOAD_NOW = 36;
    static constexpr int32_t COMMON_UPDATE_NONETWORK_PROMPT = 37;
    static constexpr int32_t COMMON_SCENE_NOT_EXISTED = 38;
    static constexpr int32_t START_DECOMPRESS_COMFIRM = 39;
    // START_ fills 60 to 69 and UPDATE_ fills 70 to 79, so neither run has room for another code.
    static constexpr int32_t START_CHECK = 60;
    static constexpr int32_t START_DOWNLOAD_INFO = 61;
    static constexpr int32_t START_LOAD_INIT_CONFIG = 62;
    static constexpr int32_t START_LOAD_RESOURCES_MANIFEST = 63;
    static constexpr int32_t START_LOAD_INIT_RESOURCES = 64;
    static constexpr int32_t START_DECOMPRESS_PACK = 65;
    static constexpr int32_t START_COPY_PACK = 66;
    static constexpr int32_t START_DECOMPRESS_DETAIL = 67;
    static constexpr int32_t START_DECOMPRESS_DETAIL_2 = 68;
    static constexpr int32_t START_DECOMPRESS_DETAIL_3 = 69;
    static constexpr int32_t UPDATE_CHECK = 70;
    static constexpr int32_t UPDATE_DOWNLOAD_FILES = 71;
    static constexpr int32_t UPDATE_DOWNLOAD_RESOURCES = 72;
    static constexpr int32_t UPDATE_DOWNLOAD_MISSING_RESOURCES = 73;
    static constexpr int32_t UPDATE_LOAD_FILES = 74;
    static constexpr int32_t UPDATE_NEWVERSION = 75;
    static constexpr int32_t UPDATE_NEWVERSION_CONFIRM = 76;
    static constexpr int32_t UPDATE_NEW_RESOURCES_CONFIRM = 77;
    static constexpr int32_t UPDATE_DOWNLOAD_VERSION_FILE = 78;
    static constexpr int32_t UPDATE_DOWNLOAD_FIRST_RESOURCES = 79;
    // Apart from its START_ relatives, whose run up to 69 is full.
    static constexpr int32_t START_DECOMPRESS_COUNT_FORMAT = 90;
    // The ERROR_ codes lie between 110 and 136, and no code with another prefix falls among them.
    // 112 to 121, 123, 127 and 131 have no name here.
    static constexpr int32_t ERROR_START_DOWNLOAD_INFO = 110;
    static constexpr int32_t ERROR_START_DOWNLOAD_FILES = 111;
    static constexpr int32_t ERROR_RESOURCES_DOWNLOAD_VERSION = 122;
    static constexpr int32_t ERROR_RESOURCES_DOWNLOAD_AB = 124;
    static constexpr int32_t ERROR_RESOURCES_SAVE_AB = 125;
    static constexpr int32_t ERROR_RESOURCES_DECOMPRESS_AB = 126;
    static constexpr int32_t ERROR_RESOURCES_COPY_VERSION = 128;
    static constexpr int32_t ERROR_RESOURCES_DOWNLOAD_AB_NETERROR = 129;
    static constexpr int32_t ERROR_RESOURCES_LOAD_VERSION = 130;
    static constexpr int32_t ERROR_RESOURCES_LOAD_AB = 132;
    static constexpr int32_t ERROR_COMMON_DOWNLOAD_RETRY = 133;
    static constexpr int32_t ERROR_COMMON_NETWORK_NOT_REACHABLE = 134;
    static constexpr int32_t ERROR_SDK_INIT_FAILED = 135;
    static constexpr int32_t ERROR_INIT_FAILED = 136;
    // From here to 146 the values are continuous: three for AUDIT_, then four for QUIT_GAME_.
    static constexpr int32_t AUDIT_CHECK_UPDATE = 140;
    static constexpr int32_t AUDIT_DECOMPRESS = 141;
    static constexpr int32_t AUDIT_INIT = 142;
    static constexpr int32_t QUIT_GAME_MSG = 143;
    static constexpr int32_t QUIT_GAME_SURE = 144;
    static constexpr int32_t QUIT_GAME_CANEL = 145;
    static constexpr int32_t QUIT_GAME_TITLE = 146;
    // Android has a single code here, while iOS has three, with separate ones for OK and cancel;
    // code that picks by platform can't derive one from the other by a fixed offset.
    static constexpr int32_t ANDROID_DECOMPRESS_TIPS = 150;
    static constexpr int32_t IOS_DECOMPRESS_TIPS = 151;
    static constexpr int32_t IOS_DECOMPRESS_OK_TIPS = 152;
    static constexpr int32_t IOS_DECOMPRESS_CANCEL_TIPS = 153;
};

}
