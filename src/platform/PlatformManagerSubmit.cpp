/*
 * Sends payment orders and player milestones to the channel's SDK as records filled from the
 * current login and the player's data. Two of the SubmitGameData overloads build their record
 * through RecordOf, while the third fetches the values of the logged-in player and passes them to
 * the first. PostLogin uses that third one to report the entry into the game. Handler() throws
 * when there is no SDK, so the channel is checked before a record is built.
 */
#include "base/Clock.h"
#include "base/Json.h"
#include "base/Text.h"
#include "context/ConnectParams.h"
#include "context/PlayerInfo.h"
#include "context/SceneHelper.h"
#include "context/ServerClock.h"
#include "core/BuildSettings.h"
#include "core/LogHelper.h"
#include "engine/system/Settings.h"
#include "platform/PlatformManager.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    U8ExtraGameData RecordOf(int64_t playerId, int32_t prof, const std::string& name, int32_t level, int64_t registTime,
                             int32_t sex, int32_t vip, int64_t diamond) {
        auto& login = ConnectParams::current();
        U8ExtraGameData data;
        data.roleID = std::to_string(playerId);
        data.roleName = name;
        data.roleLevel = std::to_string(level);
        // An id that is not a number is sent as 0: "12" gives 12, "x" gives 0.
        data.serverID = ParseNumber<int32_t>(login.serverId).value_or(0);
        data.serverName = login.serverName;
        data.registTime = registTime;
        // Only 1 is sent as "1"; 0 and other values become "0".
        data.roleSex = sex == 1 ? "1" : "0";
        data.roleType = std::to_string(prof);
        data.vipLevel = vip;
        data.diamond = diamond;
        data.moneyType = BuildSettings::currencyName;
        return data;
    }
}

void PlatformManager::Pay(int32_t nKey, int32_t amount, int32_t chargeType, const std::string& productId,
                          const std::string& productName, const std::string& custom) {
    // The check looks for "publish" anywhere in the key, so "publish_fl" and "publish_windows" end
    // here too.
    if (IsDefaultChannel()) return;
    LogHelper::Info("call pay info...");
    U8PayParams data;
    data.userId = mSdkLoginData.openId;
    data.serverId = ConnectParams::current().serverId;
    data.playerId = std::to_string(PlayerInfo::player().playerId);
    data.playerName = SceneHelper::GetHeroName();
    data.playerLevel = std::to_string(SceneHelper::GetHeroLvl(1));
    data.productId = productId;
    data.productName = data.productDesc = productName;
    data.postAmount = std::to_string(amount);
    data.timestamp = std::to_string(ServerClock::Seconds());
    // Key 7, charge type 2 and custom "a" give "7#2#a". The free text goes last, so a # inside it
    // does not shift the two numbers.
    data.custom = Format("{0}#{1}#{2}", nKey, chargeType, custom);
    data.exchange = "10";
    data.serverName = ConnectParams::current().serverName;
    LogHelper::Info("call pay data: " + data.ToText());
    Handler().Pay(data);
}

void PlatformManager::SubmitGameData(int32_t dataType, int64_t playerId, int32_t prof, const std::string& playerName,
                                     int32_t level, int64_t regTime, int32_t sex, const std::string& partyName,
                                     int32_t vipLevel, int64_t diamond, const Extra& extra) {
    if (IsDefaultChannel()) return;
    LogHelper::Info("call submit data ...");
    auto data = RecordOf(playerId, prof, playerName, level, regTime, sex, vipLevel, diamond);
    data.dataType = dataType;
    // Here only a level-up carries a time; the other steps send 0.
    data.changeTime = dataType == U8ExtraGameData::TYPE_LEVEL_UP ? Clock::WallSeconds() : 0;
    data.partyName = partyName.empty() ? "无" : partyName;
    Value custom = Value::Map();
    for (auto& [key, value] : extra) custom.Set(key, value);
    custom.Set("sceneId", ConnectParams::current().sceneId);
    data.custom = Json::Write(custom);
    Handler().SubmitGameData(data);
}

void PlatformManager::SubmitGameData(int32_t dataType, const Extra& extra) {
    if (IsDefaultChannel()) return;
    PlayerInfo& player = PlayerInfo::player();
    SubmitGameData(dataType, player.playerId, player.prof, player.name, player.level, player.registTime,
                   ConfigHelper::GetProfSex(player.prof), player.gangName, player.vip, player.rechange, extra);
}

// The type passed in is ignored: the record goes out as TYPE_UI_OPERATE, with the scripts' JSON
// unchanged in custom.
void PlatformManager::SubmitGameData(const std::string& json, int32_t) {
    if (mChannelKey == DEFAULT_CHANNEL_KEY) return;
    PlayerInfo& player = PlayerInfo::player();
    auto data = RecordOf(player.playerId, player.prof, player.name, player.level, player.registTime,
                         ConfigHelper::GetProfSex(player.prof), player.vip, player.rechange);
    data.dataType = U8ExtraGameData::TYPE_UI_OPERATE;
    data.changeTime = Clock::WallSeconds();
    data.partyName = player.gangName;
    data.custom = json;
    Handler().SubmitGameData(data);
}

void PlatformManager::PostLogin() {
    // Returns before mFirstLogin is set, so a blocked call does not use up the report: a later one
    // can still send it.
    if (IsAuditServer() && Settings::GetInt("audit_prof_create") == 1) return LogHelper::Info("audit block");
    LogHelper::Info("first audit login");
    // Sets the flag and tests its old value in one step. The first call finds false and reports;
    // later ones return here for as long as the flag stays set.
    if (std::exchange(mFirstLogin, true)) return;
    SubmitGameData(U8ExtraGameData::TYPE_ENTER_GAME);
}

}
