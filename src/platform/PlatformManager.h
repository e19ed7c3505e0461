#pragma once
#include <memory>
#include <string>

#include "core/VxSingleton.h"
#include "platform/PlatformInterface.h"
#include "resources/KeyValueConfig.h"

namespace Orvane {

// The parts of a channel key like "abc_ios_store".
struct ChannelData {
    std::string platformKey, systemKey, platformName;
};

// The channel of this build, the channel's SDK, and its login. A channel whose key contains "publish" has no SDK:
// logins, payments and reports to it do nothing.
class PlatformManager : public VxSingleton<PlatformManager> {
public:
    static constexpr const char* DEFAULT_CHANNEL_KEY = "publish";
    static constexpr const char* DEFAULT_FL_CHANNEL_KEY = "publish_fl";
    static constexpr const char* DEFAULT_WINDOWS_KEY = "publish_windows";
    static constexpr const char* DEFAULT_DEFF_WINDOWS = "windows";    // Windows with an SDK
    static constexpr const char* CHANNEL_KEY_QQ = "windows";
    static constexpr const char* CHANNEL_KEY_QMT = "windows_ptvr";

    void Init() override;
    void Loop() override;
    void Uninit() override { mPlatformHandler = nullptr; }
    void DoClean() override;

    // Called at the start, in this order.
    void PreLoad();    // reads the platform file
    void InitSdk();    // answers OnInitSuc or OnInitFail
    void DoLoad();     // sets the channel from the parameter table

    std::string serverKey();    // the root of the central web server
    std::string GetPlatformInfo(const std::string& key) const {
        return mPlatformCfg ? mPlatformCfg->GetValue(key) : "";
    }
    std::string GetAppParam(const std::string& sKey) const { return GetPlatformInfo(sKey); }
    const std::string& GetChannelKey() const { return mChannelKey; }
    const std::string& GetAuditChannelKey() const { return mAuditChannelKey; }
    const std::string& GetAuditServerKey() const { return mAuditServerKey; }
    const std::string& GetChannelSubKey() const { return mSdkChannekKey; }
    int32_t GetPlatformId() const { return mPlatformId; }
    ChannelData GetChannelData() const { return mChannelData; }
    bool IsDefaultChannel() const { return IsChannel(DEFAULT_CHANNEL_KEY); }
    bool IsDefaultFLChannel() const { return IsChannel(DEFAULT_FL_CHANNEL_KEY); }
    bool IsWindowsChannel() const { return IsChannel(DEFAULT_DEFF_WINDOWS); }
    bool IsWindowsDefaultChannel() const { return IsChannel(DEFAULT_WINDOWS_KEY); }
    bool IsAuditServer() const;
    std::string GetAppStoreUrl(uint64_t appId) const;    // 0: the one in the platform file
    std::string GetApkDownloadUrl(uint64_t appVersion) const;

    // The account.
    bool IsInited() const { return mSDKInited; }
    bool IsInitFail() const { return mSDKInitFail; }
    bool IsLogined() const { return mSdkLoginData.isSuc; }
    bool IsSwitchAccount() const { return mSdkLoginData.isSwitchAccount; }
    bool IsShowCenter() const { return mSdkLoginData.isShowCenter; }
    U8LoginResult GetLoginResult();
    std::string GenUserId() const;
    void CheckUserId();    // before a log-in: the connection's user may be older than the SDK's
    void SetAuditSpecialData(const Value& data);
    void SetPlatformData() {}
    std::string passOpenId() const { return mPassOpenId; }
    void set_passOpenId(std::string id) { mPassOpenId = std::move(id); }
    void Login();
    void Logout();
    void SwitchAccount();
    void ShowAccountCenter();
    bool Exit();    // true: the SDK asks the player

    // Called by the SDK.
    void OnInitSuc(const std::string& json);
    void OnInitFail(const std::string& json);
    void OnLoginSuc(const std::string& json);
    void OnSwitchLogin();
    void OnLogout();
    void OnForceRelogin();
    void OnPayFinish();

    // Payments and milestones, see PlatformManagerSubmit.cpp.
    using Extra = OrderedMap<std::string, std::string>;
    void Pay(int32_t nKey, int32_t amount, int32_t chargeType, const std::string& productId,
             const std::string& productName, const std::string& custom);
    void SubmitGameData(int32_t dataType, int64_t playerId, int32_t prof, const std::string& playerName, int32_t level,
                        int64_t regTime, int32_t sex, const std::string& partyName, int32_t vipLevel, int64_t diamond,
                        const Extra& extra);
    void SubmitGameData(int32_t dataType, const Extra& extra = {});    // of the player who is logged in
    void SubmitGameData(const std::string& json, int32_t dataType);    // an operation of the scripts
    void PostLogin();    // called after each scene change; reports the first one after a login

    // Calls of the SDK. A failure is logged, and gives "null" unless another value is noted here.
    bool IsHairScreen();    // false on failure
    std::string GetDeviceInfo();
    void CopyTextToClipboard(const std::string& text);
    void LoadUrlView(const std::string& text);
    void ExitGame() { Handler().ExitGame(); }
    void InitFailTips();
    std::string GetUserInfo();
    std::string GetVipInfo();
    std::string RealNameQuery();
    std::string RealNameRegister(const std::string& idnumber, const std::string& name);
    void ShowOpenVip(int32_t vipType, int32_t time);
    std::string FilterString(const std::string& text, int32_t sceneCode);    // "{}" on failure
    void FaceBookShare(const std::string& content);

    std::string mChannelKey;
    std::string mSdkChannekKey;    // the SDK's own key, known after its start
    int32_t mPlatformId = 1;

    // Static, since the SDK keeps its state when the service is made anew.
    static inline bool mSDKInited = false, mSDKInitFail = false;
    static inline U8LoginResult& mSdkLoginData = *new U8LoginResult;
    static inline std::string& mPassOpenId = *new std::string;

private:
    PlatformInterface& Handler() const;    // throws when there is none
    bool IsChannel(std::string_view part) const { return mChannelKey.find(part) != mChannelKey.npos; }
    void SettleChannel();
    void ResetSDKLoginData() { mSdkLoginData.Reset(mChannelKey, mPlatformId, mDeviceId); }
    bool ParseLoginResult(const std::string& str);
    void TakeSdkChannel(const std::string& json);
    bool RequestLogout();

    std::unique_ptr<PlatformInterface> mPlatformHandler;
    std::string mAuditChannelKey = "audit";
    std::string mDeviceId;
    ChannelData mChannelData;
    bool mFirstLogin = false;    // the entry into the game was reported to the SDK
    bool mIsCleaning = false;    // the next logout callback belongs to DoClean, unless there is a login before it
    std::string mServerKey;
    std::string mAuditServerKey;
    std::shared_ptr<KeyValueConfig> mPlatformCfg;
    ValueMap mForceUserIdDict;    // user of each channel during an audit
};

}
