#pragma once
#include <string>

#include "base/Value.h"
#include "engine/system/Log.h"

namespace Orvane {

// Reports to the analytics service: the steps of a new device, logins and errors. Nothing is sent on desktops, during
// audits and for channels without an SDK.
class ReportMgr {
public:
    static void OnInit(bool enableLog);    // once
    static void InitBugReport();           // errors of the engine are reported from now on
    static void OnLoop();                  // sends them, two a frame

    // Steps of a new device up to its first login; reported once for each device.
    static void OnInitSDK();
    static void OnActiviteGame();
    static void OnAccLogin();
    static void OnEnterLogin();
    static bool isOldDevice();
    static void set_isOldDevice(bool isOld);

    static void OnLogin();    // a role
    static void OnLogout();

    static void OnTrackEvent(const std::string& eventName, const ValueMap& proper);
    static void OnSetTrackEnable(bool isOn);
    static std::string GetChannelKey();    // the SDK's own, if it has told one
    static bool IsForbidReport();

private:
    static void OnClientRoleLogin();
    static void OnToEventPresetProperties();
    static void OnReportErrorStack(const std::string& text);
    static void OnLogCallbackHandler(std::string condition, std::string stackTrace, LogKind kind);
};

}
