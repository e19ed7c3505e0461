#pragma once
#include <string>

#include "engine/system/App.h"
#include "platform/U8Records.h"

namespace Orvane {

// Interface to the channel's SDK. A bool result tells whether the SDK supports the call. Operations with a body here
// are supported by no SDK yet: they do nothing, and return "".
class PlatformInterface {
public:
    virtual ~PlatformInterface() = default;

    virtual void Init(U8InitData) {}
    virtual void Login() = 0;
    virtual bool Logout() = 0;
    virtual bool ShowAccountCenter() = 0;
    virtual void SubmitGameData(U8ExtraGameData data) = 0;
    virtual bool SDKExit() = 0;    // the SDK may show a dialog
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
