#include "net/SpRpc.h"

#include <stdexcept>

#include "base/Text.h"
#include "net/SpCache.h"
#include "net/SpPacker.h"

namespace Orvane {

std::unique_ptr<SpRpc> SpRpc::Create(std::string_view proto, std::string_view package) {
    return Create(SpTypeManager::Import(proto), package);
}

std::unique_ptr<SpRpc> SpRpc::Create(std::shared_ptr<SpTypeManager> host, std::string_view package) {
    const SpType* header = host ? host->GetType(package) : nullptr;
    if (!header) return nullptr;
    std::unique_ptr<SpRpc> rpc(new SpRpc);
    rpc->mHostTypeManager = std::move(host);
    rpc->mHeaderType = header;
    return rpc;
}

void SpRpc::Attach(std::shared_ptr<SpTypeManager> types) {
    mSessions.clear();    // they refer to the old schema
    mAttachTypeManager = std::move(types);
}

bool SpRpc::Request(std::string_view proto, const SpObject& args, int32_t session, SpStream& stream, bool bHeader) {
    const SpProtocol* protocol = mAttachTypeManager ? mAttachTypeManager->GetProtocolByName(proto) : nullptr;
    if (!protocol) return false;
    SpObject header;
    if (bHeader) {
        header = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
        header.Insert("type", protocol->tag);
        if (session != 0) header.Insert("session", session);
    }
    auto encode = [&] {
        mRequestStream.ClearBuffer();
        mRequestStream.tag = protocol->tag;
        if (header && !mHostTypeManager->codec().Encode(mHeaderType, header, mRequestStream)) return false;
        return !args || mAttachTypeManager->codec().Encode(protocol->request, args, mRequestStream);
    };
    if (!encode()) {
        int32_t needed = mRequestStream.Position();
        if (!mRequestStream.IsOverflow() || needed >= 65536) return false;
        mRequestStream = SpStream((needed + 7) / 8 * 8);
        if (!encode()) return false;
    }
    if (session != 0) mSessions[session] = protocol;
    stream.tag = mRequestStream.tag;
    return SpPacker::Pack(mRequestStream, stream);
}

std::optional<SpRpcResult> SpRpc::Dispatch(std::span<const uint8_t> packed, int32_t session, bool bHeader) {
    mDispatchStream.ClearBuffer();
    if (!SpPacker::Unpack(packed, mDispatchStream)) return std::nullopt;
    mDispatchStream.set_Position(0);
    if (bHeader) {
        SpObject header = mHostTypeManager->codec().Decode(mHeaderType, mDispatchStream);
        SpObject sender = header["session"];
        session = sender ? sender.AsInt() : 0;
        if (header["type"]) {
            const SpProtocol* protocol = mHostTypeManager->GetProtocolByTag(header["type"].AsInt());
            if (!protocol) throw std::runtime_error("a request of an unknown protocol");
            if (session != 0) mSessions[session] = protocol;
            return SpRpcResult{session, protocol, SpRpcOp::Request,
                               mHostTypeManager->codec().Decode(protocol->request, mDispatchStream)};
        }
    }
    auto asked = mSessions.find(session);
    if (asked == mSessions.end()) return SpRpcResult();
    const SpProtocol* protocol = asked->second;
    mSessions.erase(asked);
    return SpRpcResult{session, protocol, SpRpcOp::Response,
                       mAttachTypeManager->codec().Decode(protocol->response, mDispatchStream)};
}

std::optional<SpRpcResult> SpRpc::Decode(SpStream& stream, int32_t tagId) {
    for (SpTypeManager* types : {mHostTypeManager.get(), mAttachTypeManager.get()}) {
        const SpProtocol* protocol = types ? types->GetProtocolByTag(tagId) : nullptr;
        if (protocol)
            return SpRpcResult{0, protocol, SpRpcOp::Request, types->codec().Decode(protocol->request, stream)};
    }
    return std::nullopt;
}

SpObject SpRpc::Decode(std::string_view sData, std::string_view name) {
    if (Trim(sData).size() < 4 || !mAttachTypeManager) return {};
    if (!FromBase64(sData, mDecoded)) throw std::runtime_error("the message is no base64");
    mDecodeStream.FillBuffer({reinterpret_cast<const uint8_t*>(mDecoded.data()), mDecoded.size()});
    return mAttachTypeManager->codec().Decode(mAttachTypeManager->GetType(name), mDecodeStream);
}

}
