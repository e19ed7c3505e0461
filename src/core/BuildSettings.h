#pragma once
#include <string>

namespace Orvane {

// Settings that each publisher has values of his own for.
struct BuildSettings {
    // Channels without an SDK: how their logins are signed, and where they go when the stored setting "qrpn_sf" is 1.
    static inline std::string publishSign = "10000";
    static inline std::string alternateServerUrl = "https://alternate.example.com/";

    // 8 characters: the initialisation vector of the enciphered server records in the package.
    static inline std::string packagedRecordIv = "90904646";

    static inline std::string auditServerUrl = "https://audit.example.com/";
    static inline std::string appStoreUrl = "https://store.example.com";
    static inline std::string currencyName = "diamond";    // name of the paid currency, for the channel's SDK

    static inline std::string crashAppIdAndroid = "0a1b2c3d4e", crashAppIdIos = "4e3d2c1b0a";
    static inline std::string analyticsAppId = "00000000000000000000000000000000";
    static inline std::string voiceKey;    // of the voice service: 16 hexadecimal digits
    static inline std::string analyticsServerUrl = "https://analytics.example.com/";
};

}
