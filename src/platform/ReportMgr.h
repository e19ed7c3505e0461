#pragma once
#include <string>

#include "base/Value.h"
#include "engine/Log.h"

namespace Orvane {

// Tells the analytics service how far a new device gets, who logs in, and what errors there are. Nothing goes out from
// desktops, in audits and on channels without an SDK, as far as these are known by then.
class ReportMgr {
public:
    static void OnInit(bool enableLog);    // once
    static void InitBugReport();           // errors of the engine are reported from now on
    static void OnLoop();                  // sends them, two a frame

    // The way of a device up to its first login; an old device doesn't report it again.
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
