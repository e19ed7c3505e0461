#pragma once
#include <string>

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
    void OnNetworkError();                   // the link to the game server is lost; told once until it is back
    void OpenAppUpdatedUrl() {}              // where a newer application is to be had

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
    Ref<Camera> mMainCamera;
};

}
