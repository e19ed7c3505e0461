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
    // Sends a request that the scripts have encoded themselves; `sid` is its tag. Returns the session, with which
    // onProto is called for the reply, or 0 when nothing was sent.
    static int32_t SendProto(int32_t sid, const std::optional<std::string>& sData);    // in base64
    static int32_t SendSproto(int32_t sid, const std::optional<Bytes>& sData);
    static void SendData(int32_t dataId, const std::shared_ptr<VxKeyValue>& keyValue);
};

}
