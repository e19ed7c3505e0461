#pragma once
#include <string>
#include <vector>

#include "base/Life.h"
#include "base/Value.h"
#include "engine/system/App.h"

namespace Orvane {

// Starts the client's services for a package with this platform file.
void StartClient(const std::string& platformFile = "{}", Platform platform = Platform::WindowsPlayer);

// Collects events of GlobalContext::eventDispatcher as a text like "OnSdkLoginCallback(1,0,1) ".
class EventEar : public Living {
public:
    explicit EventEar(std::vector<int32_t> events);
    std::string TakeHeard() { return std::exchange(mHeard, {}); }

private:
    template <class... Args> void Listen(int32_t event);
    std::string mHeard;
};

}
