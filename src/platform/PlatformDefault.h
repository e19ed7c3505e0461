#pragma once
#include <stdexcept>

#include "engine/system/Device.h"
#include "platform/PlatformInterface.h"

namespace Orvane {

// Used by builds without an SDK: answers questions about the device, and throws for everything that needs an account.
class PlatformDefault : public PlatformInterface {
public:
    void Login() override { Fail(); }
    bool Logout() override { Fail(); }
    bool ShowAccountCenter() override { Fail(); }
    void SubmitGameData(U8ExtraGameData) override { Fail(); }
    bool SDKExit() override { Fail(); }
    void Pay(U8PayParams) override { Fail(); }
    bool IsSupportExit() override { Fail(); }
    bool IsSupportAccountCenter() override { Fail(); }
    bool IsSupportLogout() override { Fail(); }
    bool IsHairScreen() override { return false; }
    std::string GetDeviceInfo() override { return "default"; }
    void CopyTextToClipboard(const std::string& text) override { Device::clipboard = text; }
    void ExitGame() override {}
    void InitFailTips() override {}
    void FaceBookShare(const std::string&) override { Fail(); }

private:
    [[noreturn]] static void Fail() { throw std::logic_error("this build has no SDK"); }
};

}
