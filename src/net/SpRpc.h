#pragma once
#include <cstdint>
#include <memory>
#include <memory_resource>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

#include "net/SpTypeManager.h"

namespace Orvane {

enum class SpRpcOp { Request, Response, Unknown };

struct SpRpcResult {
    int32_t session = 0;
    const SpProtocol* protocol = nullptr;
    SpRpcOp op = SpRpcOp::Unknown;
    SpObject arg;    // no object when the body didn't decode, or the protocol has no type for it
};

// Encodes requests by the name of their protocol, and decodes replies by the session that asked. Requests and replies
// can carry a header record, of a type of the host schema; the game's packets do without, they have their own.
class SpRpc {
public:
    static std::unique_ptr<SpRpc> Create(std::string_view proto, std::string_view package);
    // Null when the schema has no type of that name.
    static std::unique_ptr<SpRpc> Create(std::shared_ptr<SpTypeManager> host, std::string_view package);
    void Attach(std::string_view proto) { Attach(SpTypeManager::Import(proto)); }    // the schema of the requests
    void Attach(std::shared_ptr<SpTypeManager> types);

    bool Request(std::string_view proto, const SpObject& args, int32_t session, SpStream& stream, bool bHeader);
    std::optional<SpRpcResult> Dispatch(std::span<const uint8_t> packed, int32_t sessionId, bool bHeader);
    void Forget(int32_t session) { mSessions.erase(session); }    // its reply was handled elsewhere

    std::optional<SpRpcResult> Decode(SpStream& stream, int32_t tagId);    // an event of the server, not packed
    SpObject Decode(std::string_view sData, std::string_view name);    // a record of that type in base64, not packed

private:
    SpRpc() = default;

    std::shared_ptr<SpTypeManager> mHostTypeManager, mAttachTypeManager;
    const SpType* mHeaderType = nullptr;
    std::pmr::unsynchronized_pool_resource mMemory;
    // The protocol of each session that awaits a reply.
    std::pmr::unordered_map<int32_t, const SpProtocol*> mSessions{&mMemory};
    SpStream mRequestStream{4096};
    SpStream mDispatchStream{65535};
    SpStream mDecodeStream{65535};
    std::string mDecoded;
};

}
