#pragma once
#include "core/LogHelper.h"
#include "engine/objects/JavaBridge.h"
#include "platform/PlatformInterface.h"

namespace Orvane {

// Asks the Java side of the application by the names of its methods. A failed call is logged, and answers false or "".
class PlatformAndroid : public PlatformInterface {
public:
    void Init(U8InitData initData) override;
    void Login() override;
    bool Logout() override;
    bool ShowAccountCenter() override { return IsSupportAccountCenter() && Ask("showAccountCenter"); }
    void SubmitGameData(U8ExtraGameData data) override;
    bool SDKExit() override { return IsSupportExit() && Ask("exit"); }
    void Pay(U8PayParams data) override;
    bool IsSupportExit() override { return SDKCall<bool>("isSupportExit"); }
    bool IsSupportAccountCenter() override { return SDKCall<bool>("isSupportAccountCenter"); }
    bool IsSupportLogout() override { return SDKCall<bool>("isSupportLogout"); }
    bool IsHairScreen() override { return SDKCall<bool>("isHairScreen"); }
    std::string GetDeviceInfo() override { return SDKCall<std::string>("getDeviceInfo"); }
    void CopyTextToClipboard(const std::string& text) override;
    void ExitGame() override { SDKCall("exitGame"); }
    void InitFailTips() override { SDKCall("initFailTips"); }
    void FaceBookShare(const std::string& content) override;

private:
    template <class T = std::string> T SDKCall(std::string_view method, const ValueList& args = {}) {
        try {
            return jo.Call<T>(method, args);
        } catch (...) { LogHelper::Exception(std::current_exception()); }
        return T();
    }
    bool Ask(std::string_view method) {    // true: the call was made
        SDKCall(method);
        return true;
    }
    JavaObject jo = JavaObject::CurrentActivity();
};

}
