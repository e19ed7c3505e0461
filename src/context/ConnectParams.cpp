#include "context/ConnectParams.h"

#include "base/Text.h"
#include "core/LogHelper.h"

namespace Orvane {

ConnectParams& ConnectParams::current() {
    static auto& current = *new ConnectParams;
    return current;
}

std::string ConnectParams::GetDoor() const {
    return "server" + (ParseNumber<int32_t>(masterId).value_or(0) >= 1 ? masterId : serverId);
}

void ConnectParams::Log() const {
    std::string text;
    ForFields(*this, [&](std::string_view name, auto& value) {
        text += Format("{0}{1} = {2}", text.empty() ? "" : "\t", name, value);
    });
    LogHelper::Warning(text);
}

}
