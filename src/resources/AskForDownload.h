#pragma once
#include <string>

#include "base/Task.h"
#include "engine/App.h"

namespace Orvane {

// The question before a download, with a line on the network that follows its changes.
class AskForDownload {
public:
    static Task<> Show(std::string tips, std::string btnText = {});    // ends when the player agrees
    static std::string GetNetworkTips(Reach reachability);
};

}
