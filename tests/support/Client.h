#pragma once
#include <string>
#include <vector>

#include "base/Life.h"
#include "base/Value.h"
#include "engine/App.h"

namespace Orvane {

// The services of the start, on a package with this platform file.
void StartClient(const std::string& platformFile = "{}", Platform platform = Platform::WindowsPlayer);

// Writes down the events of the global bus that it was told to hear, as "OnSdkLoginCallback(1,0,1) ".
class EventEar : public Living {
public:
    explicit EventEar(std::vector<int32_t> events);
    std::string TakeHeard() { return std::exchange(mHeard, {}); }

private:
    template <class... Args> void Listen(int32_t event);
    std::string mHeard;
};

}
