#pragma once
#include <string_view>

namespace Orvane {

// True when the machine has no network to reach this host or URL. False for addresses of this machine itself.
bool IsCutOff(std::string_view address);

}
