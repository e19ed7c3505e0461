#pragma once
#include <string_view>

namespace Orvane {

// Whether there is no network that could lead to this host or URL. An address of this machine needs none.
bool IsCutOff(std::string_view address);

}
