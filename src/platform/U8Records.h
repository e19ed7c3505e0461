#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "base/Value.h"

namespace Orvane {

// Records that the client and the channel's SDK exchange as JSON. A missing text is sent as null.
using OptionalText = std::optional<std::string>;

struct U8InitData {
    bool isAudit = false;
    OptionalText reportUrl, channelKey, deviceId, extras;
};

// The state of the SDK's login.
struct U8LoginResult {
    bool isSuc = false;
    bool isSwitchAccount = false;    // the account can be changed
    bool isShowCenter = false;       // there is an account centre
    int32_t channelId = 0;
    std::string openId;
    std::string channelKey;
    std::string timestamp;
    std::string serverSign;    // for the game server; never logged
    int32_t platformId = 0;
    std::string deviceId;
    std::string subChannelKey;    // as the SDK told it
    std::string appId, appKey, openKey, pipeName, pfkey, extraData;
    std::string QMTuid, QMTtoken, QMTpf, QMTextend;

    void Reset(const std::string& cKey, int32_t platId, const std::string& devId);
    std::string ToText() const;    // for the log
};

struct U8PayParams {
    std::string userId, serverId, playerId, playerName, playerLevel;
    std::string productId, productName, productDesc;
    std::string postAmount, timestamp, custom, exchange, serverName;

    std::string ToText() const;    // for the log
};

// A step of the player that the SDK wants to know: a new role, a level, a login.
struct U8ExtraGameData {
    enum Type {
        TYPE_SELECT_SERVER = 1,
        TYPE_CREATE_ROLE = 2,
        TYPE_ENTER_GAME = 3,
        TYPE_LEVEL_UP = 4,
        TYPE_EXIT_GAME = 5,
        TYPE_AFTER_ENTER_GAME = 6,
        TYPE_VIP_UP = 7,
        TYPE_DAILY_SIGN = 8,
        TYPE_WEDDING = 9,
        TYPE_UI_OPERATE = 91
    };
    int32_t dataType = 0;
    OptionalText roleID, roleName, roleLevel;
    int32_t serverID = 0;
    OptionalText serverName;
    int64_t registTime = 0, changeTime = 0;    // seconds since 1970
    OptionalText custom, roleSex, partyName, roleType;
    int32_t vipLevel = 0;
    int64_t diamond = 0;
    OptionalText moneyType;
};

}
