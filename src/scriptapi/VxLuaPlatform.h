#pragma once
#include <cstdint>
#include <string>

#include "base/Value.h"

namespace Orvane {

// Functions for scripts: the platform's SDK.
class VxLuaPlatform {
public:
    static std::string GetServerKey();
    static std::string GetDeviceId();
    static std::string GetOpenId();    // id of the account; without one, the id that the launcher has passed
    static std::string GetAppId();
    static void GetSDKLoginData(bool& isSuc, bool& isSwitchAccount, bool& isShowCenter);
    static void SubmitLuaData(int32_t type, const ValueMap& table);    // sends a report of this type with these fields
};

// Functions for scripts: the download of missing files.
class VxLuaResource {
public:
    // In bytes, and bytes a second.
    static void GetDownloadedInfo(int64_t& downloadedSize, int64_t& totalSize, double& speed);
};

// Functions for scripts: voice messages. They do nothing in a game without a server.
class VxLuaVoice {};

}
