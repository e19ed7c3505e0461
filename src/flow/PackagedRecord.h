#pragma once
#include <string>
#include <string_view>

namespace Orvane {

// The plain text of an enciphered server record or server list in the package; the channel's key opens it. Throws when
// it doesn't.
std::string DecryptPackagedRecord(std::string_view text, const std::string& channelKey);

}
