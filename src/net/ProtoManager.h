#pragma once
#include <memory>
#include <string_view>

#include "base/Clock.h"
#include "core/VxSingleton.h"
#include "net/SpObject.h"

namespace Orvane { class SpRpc; }

namespace Orvane::inline Game {

// Sends requests, matches replies, hands server events on.
class ProtoManager : public VxSingleton<ProtoManager> {
public:
    void Attach(std::string_view schema);    // what the requests, replies and records look like
    int32_t SendProto(std::string_view proto, const SpObject& args);         // the session, or 0 when it can't be sent
    // A record of that type in base64. No object, and logged, when it doesn't decode.
    SpObject Decode(std::string_view sData, std::string_view name);

    int64_t serverTimeSeconds() const { return Clock::WallSeconds(); }       // the clocks aren't compared yet
    int32_t mDelay = 0;                      // milliseconds to the server

private:
    std::shared_ptr<SpRpc> mRpc;
};

}
