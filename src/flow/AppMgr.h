#pragma once
#include <optional>
#include <string>

#include "base/OrderedMap.h"
#include "core/VxSingleton.h"

namespace Orvane {

class Camera;

// Paths, pause, relogin, reconnect and quitting.
class AppMgr : public VxSingleton<AppMgr> {
public:
    std::string appAbPath;                   // the package's bundles; may be a URL
    std::string sdAbPath;                    // the device's bundles
    std::string updatePath;                  // what an update has in hand
    std::string fileUpdatePath;              // the list of updated files
    std::string recordPath;                  // the list of the package's files

    // What the server's record says, see GetServerMD5Node.
    const std::string& serverListServer() const { return mServerListServer; }        // digests of the server list and the notice
    void set_serverListServer(const std::string& md5) { mServerListServer = md5; }
    const std::string& serverNotice() const { return mServerNotice; }
    void set_serverNotice(const std::string& md5) { mServerNotice = md5; }
    bool isGetServerListSuccess() const { return mIsGetServerListSuccess; }          // both files are here
    void set_isGetServerListSuccess(bool is) { mIsGetServerListSuccess = is; }

    // Its switches for this build, and where a newer application is to be had: AppMgrUpdateInfo.cpp.
    struct AppUpdatedInfo {
        uint64_t appId = 0;                  // in the store
        int32_t appVersion = 0;              // that the URLs lead to
        OrderedMap<std::string, std::string> urls;       // by channel
    };
    bool ParseAppUpateInfo(const std::string& listContent);          // false: it is no such record
    uint64_t GetAppUpdatedId() const { return mAppUpdatedInfo ? mAppUpdatedInfo->appId : 0; }
    std::string GetAppUpdatedUrl(const std::string& key) const;      // "" when there is none
    void OpenAppUpdatedUrl();
    bool downloadAllUpdateRes() const { return mDownloadAllUpdateRes; }

    bool mIsLoadFullVersionSuccess = false;  // the full manifest is there, and what is missing by it is known

    // The roots of the content servers; the parameter "cdn" replaces the one that is set here.
    const std::string& cdnUrl() const { return mCdnUrl; }
    void set_cdnUrl(const std::string& url);
    std::string serverResFilesRootUrl() const { return RootUrl("Res"); }
    std::string serverPatchFilesRootUrl() const { return RootUrl("Patch"); }
    std::string serverVersionFilesRootUrl() const { return RootUrl("Version"); }

    const std::string& customUrl() const { return mCustomUrl; }          // the application's own web server
    void set_customUrl(const std::string& url) { mCustomUrl = url; }

    void Relogin(bool bReset);               // back to the login
    void Restart() { Relogin(true); }
    void RestartApp();                       // the whole program
    void OnNetworkError();                   // the link to the game server is lost; told once until it is back

    Camera* mainCamera();                    // kept until it is gone, so that nobody searches for it each frame

    void Init() override;

    int32_t mErrorType = -100;               // why the link was lost, for the scripts; -100: no reason known
    bool mIsLoadComplete = false;            // the player is in a scene
    bool mIsPauseLoop = false;               // the world stands still
    bool mIsTrying = false;                  // the loss has been told

private:
    std::string RootUrl(std::string_view kind) const;
    std::string mCdnUrl;                     // ends with "/"
    std::string mCustomUrl;
    std::string mServerListServer, mServerNotice;
    bool mIsGetServerListSuccess = false;
    std::optional<AppUpdatedInfo> mAppUpdatedInfo;
    bool mDownloadAllUpdateRes = false;
    Ref<Camera> mMainCamera;
};

}
