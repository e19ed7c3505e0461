#pragma once
#include <memory>
#include <optional>
#include <string>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "context/Whereabouts.h"
#include "core/VxSingleton.h"

namespace Orvane {

class Camera;
class LogoutController;
class Routine;

// The application: its folders and content servers; what happens when it is paused, when the connection to the game
// server is lost, on a reconnect, on the way back to the login, and at the end. Its sources lie in flow/.
class AppMgr : public VxSingleton<AppMgr> {
public:
    std::string appAbPath;                   // the package's bundles; may be a URL
    std::string sdAbPath;                    // the device's bundles
    std::string updatePath;                  // files that an update has brought
    std::string appSteamPath;                // files of the package that are no bundles
    std::string fileUpdatePath;              // the list of updated files
    std::string recordPath, recordSdPath;    // the lists of the package's and the device's files
    bool isMobilePlatform = false;
    bool bHasMixABCfg = false;    // some bundles lie in another place than their kind does

    // The roots of the content servers; the parameter "cdn" replaces the one that is set here.
    const std::string& cdnUrl() const { return mCdnUrl; }
    void set_cdnUrl(const std::string& url);
    std::string serverResFilesRootUrl() const { return RootUrl("Res"); }
    std::string serverPatchFilesRootUrl() const { return RootUrl("Patch"); }
    std::string serverVersionFilesRootUrl() const { return RootUrl("Version"); }
    std::string curResFilesRootUrl() const;
    std::string GetServerResFilesRootUrl(int32_t cdnVersion) const;    // 0: of the version in use

    // From the record of the central web server, see GetServerMD5Node.
    const std::string& customUrl() const { return mCustomUrl; }    // the application's own web server
    void set_customUrl(const std::string& url) { mCustomUrl = url; }
    const std::string& serverListServer() const { return mServerListServer; }    // digest of the list of game servers
    void set_serverListServer(const std::string& md5) { mServerListServer = md5; }
    const std::string& serverNotice() const { return mServerNotice; }    // digest of the notice at the login
    void set_serverNotice(const std::string& md5) { mServerNotice = md5; }
    bool isGetServerListSuccess() const { return mIsGetServerListSuccess; }    // the list is here
    void set_isGetServerListSuccess(bool is) { mIsGetServerListSuccess = is; }
    bool isLoadFullVersionSuccess() const { return mIsLoadFullVersionSuccess; }
    void set_isLoadFullVersionSuccess(bool is) { mIsLoadFullVersionSuccess = is; }

    // Its switches for this build, and where a newer application is to be had: AppMgrUpdateInfo.cpp.
    struct AppUpdatedInfo {
        uint64_t appId = 0;                           // in the store
        int32_t appVersion = 0;                       // that the URLs lead to
        OrderedMap<std::string, std::string> urls;    // by channel
    };
    bool ParseAppUpateInfo(const std::string& listContent);    // false: it is no such record
    uint64_t GetAppUpdatedId() const { return mAppUpdatedInfo ? mAppUpdatedInfo->appId : 0; }
    std::string GetAppUpdatedUrl(const std::string& key) const;    // "" when there is none
    void OpenAppUpdatedUrl();
    bool downloadAllUpdateRes() const { return mDownloadAllUpdateRes; }

    Camera* mainCamera();                 // looked for only when the last one is gone
    void UpdateMainCamera(bool force);    // raises OnMainCameraUpdated when it is another one, or always

    // Relogin, reconnect, restart.
    void Relogin(bool bReset);    // back to the first scene; with `bReset` the role is logged out before
    // The same when the game server doesn't let the player in, or the link breaks on the way. The first time at once;
    // from the second time in a row on he is told before.
    void GiveUpEntry(bool bReset);
    void Restart() { Relogin(true); }
    void Reconnect();    // back into the current scene, if the web server can be reached
    void Logout(bool bSend);
    void Stop();          // stops logins and scene changes that are under way
    void RestartApp();    // the whole process

    void OnNetworkError();    // the connection to the game server is lost; further calls do nothing until it is back
    // Called when the connection was lost during a change of the scene, and the new scene is there: the scripts' question
    // whether to reconnect may have gone with the old one.
    void TellLossAgain();
    void OnKickOut(int32_t type);    // the server has ended the session
    void OnReconnectIsSuccess(int64_t unuse, bool isSuccess);
    void OnSceneActived(const ValueList&) { UpdateMainCamera(true); }
    void OnLowMemory();

    bool isLoadComplete() const { return Whereabouts::player().isInScene; }    // the player is in a scene
    void set_isLoadComplete(bool is) { Whereabouts::player().Assume(is); }
    bool isPauseLoop() const {    // the scene's managers stand still, since the connection is lost
        return Whereabouts::player().link() == Whereabouts::Link::Lost;
    }

    void Init() override;
    void Uninit() override;
    void OnPause(bool isPause) override;
    void OnQuit() override;

    std::shared_ptr<LogoutController> logoutController;
    int32_t mErrorType = -100;                 // why the link was lost, for the scripts; -100: no reason known
    bool mIsLoadFullVersionSuccess = false;    // the full manifest is there, and what is missing by it is known

private:
    std::string RootUrl(const Value& first, const Value& second) const;
    std::string RootUrl(std::string_view kind) const;
    void OnProbed(bool isReachable);
    void TellLoss();

    std::string mCdnUrl;    // ends with "/"
    std::string mCustomUrl, mServerListServer, mServerNotice;
    bool mIsGetServerListSuccess = false;
    std::optional<AppUpdatedInfo> mAppUpdatedInfo;
    bool mDownloadAllUpdateRes = false;
    std::shared_ptr<Living> mEntryNotice;    // while GiveUpEntry's message is shown; its button does nothing afterwards
    int32_t mLossReason = -100;              // of the last loss, as the scripts were told
    Ref<Routine> mProbe;                     // of Reconnect, while it looks for the web server
    Ref<Camera> mMainCamera;
};

}
