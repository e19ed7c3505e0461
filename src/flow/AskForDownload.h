#pragma once
#include <string>

#include "base/Task.h"
#include "engine/system/App.h"

namespace Orvane {

// Asks the player before a download. A line of the dialog names the kind of network, and changes with it.
class AskForDownload {
public:
    static Task<> Show(std::string tips, std::string btnText = {});    // ends when the player agrees
    static std::string GetNetworkTips(Reach reachability);
};

}
