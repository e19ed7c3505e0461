#pragma once
#include <string>

#include "engine/App.h"
#include "platform/U8Records.h"

namespace Orvane {

// The channel's SDK, as the client asks it. Who answers with a bool tells whether it does what was asked. What no SDK of
// today has does nothing, and answers "".
class PlatformInterface {
public:
    virtual ~PlatformInterface() = default;

    virtual void Init(U8InitData) {}
    virtual void Login() = 0;
    virtual bool Logout() = 0;
    virtual bool ShowAccountCenter() = 0;
    virtual void SubmitGameData(U8ExtraGameData data) = 0;
    virtual bool SDKExit() = 0;    // with a dialog of its own
    virtual void Pay(U8PayParams data) = 0;
    virtual bool IsSupportExit() = 0;
    virtual bool IsSupportAccountCenter() = 0;
    virtual bool IsSupportLogout() = 0;
    virtual bool IsHairScreen() = 0;    // the screen has a notch
    virtual std::string GetDeviceInfo() = 0;
    virtual void CopyTextToClipboard(const std::string& text) = 0;
    virtual void ExitGame() = 0;
    virtual void InitFailTips() = 0;
    virtual void InitParam(const std::string& /*openID*/, const std::string& /*openKey*/,
                           const std::string& /*pipeName*/, const std::string& /*pfKey*/) {}
    virtual std::string GetUserInfo() { return {}; }
    virtual std::string GetVipInfo() { return {}; }
    virtual std::string RealNameQuery() { return {}; }
    virtual std::string RealNameRegister(const std::string& /*idnumber*/, const std::string& /*name*/) { return {}; }
    virtual void UpdateMsg() {}
    virtual void ShowOpenVip() {}
    virtual std::string FilterString(const std::string& /*text*/, int32_t /*sceneCode*/) { return {}; }
    virtual void LoadUrlView(const std::string& text) { App::OpenUrl(text); }
    virtual void FaceBookShare(const std::string& content) = 0;
};

}
