#include "flow/PackagedRecord.h"

#include <stdexcept>

#include "base/File.h"
#include "base/Text.h"
#include "core/BuildSettings.h"
#include "core/CryptHelper.h"

namespace Orvane {

std::string DecryptPackagedRecord(std::string_view text, const std::string& channelKey) {
    const std::string& iv = BuildSettings::packagedRecordIv;
    std::u32string key = ToChars(channelKey);
    if (key.size() < 8) key = (key + ToChars(iv)).substr(0, 8);
    auto data = FromBase64(text);
    if (!data) throw std::runtime_error("not Base64");
    return std::string(AsText(CryptHelper::DESDecryptCBC(ToBytes(*data), FromChars(key.substr(key.size() - 8)), iv)));
}

}
