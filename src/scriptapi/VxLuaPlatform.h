#pragma once
#include <cstdint>
#include <string>

#include "base/Value.h"

namespace Orvane {

// What the scripts call: the channel's SDK.
class VxLuaPlatform {
public:
    static std::string GetServerKey();
    static std::string GetDeviceId();
    static std::string GetOpenId();    // of the account; else the launcher's
    static std::string GetAppId();
    static void GetSDKLoginData(bool& isSuc, bool& isSwitchAccount, bool& isShowCenter);
    static void SubmitLuaData(int32_t type, const ValueMap& table);    // a report of that type, with these fields
};

// ... the download of what is still missing.
class VxLuaResource {
public:
    static void GetDownloadedInfo(int64_t& downloadedSize, int64_t& totalSize, double& speed);    // bytes, per second
};

// ... and voice messages. Without a network nothing happens.
class VxLuaVoice {};

}
