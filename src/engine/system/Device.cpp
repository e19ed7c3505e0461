#include "engine/system/Device.h"

#include <unistd.h>

#include <random>

#include "base/Text.h"
#include "engine/system/Settings.h"

namespace Orvane {

std::string Device::uniqueId() {
    std::string id = Settings::GetText("device.id");
    if (!id.empty()) return id;
    std::random_device random;
    uint32_t words[] = {random(), random(), random(), random()};
    id = ToHex(words, sizeof words);
    Settings::SetText("device.id", id);
    Settings::Save();
    return id;
}

int32_t Device::memory() { return int32_t(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20); }

}
