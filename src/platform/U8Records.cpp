/*
 * Resets the login record and writes the login and payment records as single log lines.
 */
#include "platform/U8Records.h"

#include "base/Text.h"

namespace Orvane {

// The texts must not be fields of this same record: they come by reference, and the first
// assignment would empty them before they are copied.
void U8LoginResult::Reset(const std::string& cKey, int32_t platId, const std::string& devId) {
    *this = {};
    timestamp = "0";
    channelKey = cKey;
    platformId = platId;
    deviceId = devId;
}

std::string U8LoginResult::ToText() const {
    auto flag = [](bool isSet) { return isSet ? "True" : "False"; };
    return Format("{0},{1},{2},{3},{4},{5},{6},{7},{8},{9}", flag(isSuc), flag(isSwitchAccount), flag(isShowCenter),
                  channelId, openId, channelKey, subChannelKey, timestamp, platformId, deviceId);
}

std::string U8PayParams::ToText() const {
    return Format("{0},{1},{2},{3},{4},{5},{6},{7}", userId, serverId, playerId, playerName, playerLevel, postAmount,
                  productId, timestamp);
}

}
