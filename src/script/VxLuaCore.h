#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "base/Value.h"

namespace Orvane {

struct VxKeyValue;

// Through this class scripts set the hooks of their host, and send requests and data of their own.
class VxLuaCore {
public:
    // A request that they have encoded themselves, by its tag. The session, which onProto hears again with the reply; 0 when
    // nothing was sent.
    static int32_t SendProto(int32_t sid, const std::optional<std::string>& sData);    // in base64
    static int32_t SendSproto(int32_t sid, const std::optional<Bytes>& sData);
    static void SendData(int32_t dataId, const std::shared_ptr<VxKeyValue>& keyValue);
};

}
