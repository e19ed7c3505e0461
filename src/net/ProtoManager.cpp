/*
 * Frames, masks and sends requests, and routes the packets that come back by their session number.
 * The session of the open event request leads to the event parser, one noted in mSessionLuaList
 * leads to the scripts, and the others go through mRpc to the callback registered under the
 * protocol's name. Events and script replies pass through mCacheResults, which DispatchMsg empties
 * in order unless a pause holds it, while ordinary replies are handed on at once. Requests by name
 * need the schema that InitData loads in the background.
 */
#include "net/ProtoManager.h"

#include <algorithm>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CryptHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ResourceDefine.h"
#include "net/CommonProtoParser.h"
#include "net/ConnectHelper.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/SkynetCrypt.h"
#include "resources/ResourceHelper.h"
#include "script/LuaManager.h"

namespace Orvane::inline Game {

namespace {
    // With a body of 4086 bytes, the 10 bytes around it just fill mSendBuff.
    constexpr int32_t MAX_BODY = ProtoManager::MAX_PACK_LENGTH - ProtoManager::PACK_HEAD_LENGTH;
    constexpr const char* HOST_SCHEMA = ".package {\n\t\t        type 0 : integer\n\t\t        session 1 : integer }";

    // Writes the low size bytes, highest first. The condition has lowered size before the shift
    // uses it, so 258 in 4 bytes gives shifts of 24, 16, 8 and 0 and the bytes 0, 0, 1, 2.
    uint8_t* Put(uint8_t* at, uint32_t value, int32_t size) {
        while (size-- > 0) *at++ = uint8_t(value >> size * 8);
        return at;
    }
    int32_t Refuse(const std::string& reason) {
        LogHelper::Error(reason);
        return 0;
    }
}

void ProtoManager::Init() {
    // Without this callback an answer from the server would not end the request for the time, and
    // it would go on counting as unanswered.
    RegProtoByName("adjustClock", Bind<&ProtoManager::OnServerTime>(this));
    InitData();
}

void ProtoManager::Loop() {
    DispatchMsg();
    OnAdjustClock();
}

void ProtoManager::DoClean() {
    if (mSchemaLoad) mSchemaLoad->Stop();    // InitData begins it again
    mSchemaLoad = {};
    // Sessions start from 1 again, so the lists below must be emptied too: the reply to a new
    // session 1 could otherwise be taken for one to an old script request.
    mAtomIndex = mSessionId = mSpecialSession = 0;
    // Written directly, since set_specialPaused would send a request for events.
    mSpecialPaused = mIsFetching = false;
    mSessionLuaList.clear();
    mCacheResults.clear();
    ServerClock::Set(0);
    mPing = 0;
}

void ProtoManager::InitData() {
    if (!GlobalConstant::IS_NETWORK || !ResourceHelper::resLoader || mHasSchema || mSchemaLoad) return;
    mSchemaLoad = LoadSchema().routine();
}

Task<> ProtoManager::LoadSchema() {
    auto assets = co_await ResourceHelper::resLoader->LoadTextAssetsAsync("cs_proto");
    std::string schema;
    for (auto& name : ResourceDefine::protoDefines) {    // of two types with the same name the first counts
        auto asset = std::ranges::find_if(assets, [&](auto& asset) { return asset && asset->name == name; });
        // A missing asset is passed over; the load fails only when no text at all was found.
        if (asset != assets.end()) schema += (*asset)->text();
    }
    if (schema.empty()) throw std::runtime_error("the protocol's schema can't be loaded");
    Attach(schema);
    mHasSchema = true;
}

void ProtoManager::Attach(std::string_view schema) {
    if (!mRpc) mRpc = SpRpc::Create(HOST_SCHEMA, "package");
    mRpc->Attach(schema);
}

int32_t ProtoManager::SendProto(std::string_view proto, const SpObject& args) {
    mSendStream.ClearBuffer();
    int32_t session = ++mSessionId;
    bool isGood = mRpc && mRpc->Request(proto, args, session, mSendStream, false);
    if (!isGood) return Refuse(Format("request proto failure: {0}", proto));
    if (mSendStream.Length() > MAX_BODY)
        return Refuse(Format("data length too large:{0},{1}", session, mSendStream.Length()));
    // The tag has 2 bytes in the packet, so 65535 is the highest.
    if (mSendStream.tag >= 65536) return Refuse(Format("tag id is overflow:{0}", mSendStream.tag));
    SendProtoData(session, mSendStream.tag, mSendStream);
    return session;
}

int32_t ProtoManager::SendProto(int32_t tag, const Bytes& buff) {
    if (buff.size() > MAX_BODY) return Refuse(Format("data length too large:{0} by tag {1}", buff.size(), tag));
    if (tag < 0 || tag >= 65536) return Refuse(Format("tag id is overflow:{0}", tag));
    SendProtoData(++mSessionId, tag, buff);
    mSessionLuaList.insert(mSessionId);
    return mSessionId;
}

void ProtoManager::SendProtoData(int32_t sessionId, int32_t tagId, std::span<const uint8_t> body) {
    auto& login = GlobalContext::loginManager;
    if (!login->IsLogined() || !login->isLogicConnected()) return;    // the server hears nothing before the handshake
    uint8_t* end = Put(mSendBuff, uint32_t(sessionId), 4);
    end = Put(end, uint32_t(tagId), 2);
    end = std::copy(body.begin(), body.end(), end);
    // Counted here and not in SendProto, so requests that are dropped above leave no gap in the
    // numbers.
    end = Put(end, uint32_t(++mAtomIndex), 4);
    size_t length = size_t(end - mSendBuff);
    const std::string& key = GlobalContext::loginManager->cryptKey();
    // The key is repeated over the first 32 bytes: with a body of up to 22 bytes the whole packet
    // is masked, running number included.
    for (size_t i = 0; i < std::min(length, CRYPT_SIZE); ++i) mSendBuff[i] ^= uint8_t(key[i % key.size()]);
    GlobalContext::networkManager->Send({mSendBuff, length});
}

void ProtoManager::SendHandshake(const std::string& user, const std::string& server) {
    if (!GlobalConstant::IS_NETWORK) return;
    const std::string& secret = GlobalContext::loginManager->secret();
    if (secret.empty()) return LogHelper::Error("secret key is error");
    auto encode = CryptHelper::Base64Encode;
    std::string subid = std::to_string(GlobalContext::loginManager->subid());
    // Base64 has no '@', '#' or ':', so the separators stay unambiguous. The signature is made
    // over this text, running number included.
    std::string text = Format("{0}@{1}#{2}:{3}", encode(user), encode(server), encode(subid), ++mAtomIndex);
    text += ":" + SkynetCrypt::base64encode(SkynetCrypt::hmac64(SkynetCrypt::hashkey(text), secret));
    GlobalContext::networkManager->Send({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

void ProtoManager::RegProtoByName(const std::string& name, CallbackFunc func, std::shared_ptr<VxProtoParser> parser) {
    if (!parser) parser = std::make_shared<CommonProtoParser>();
    mCallbacksByName[name] = std::make_shared<Reply>(Reply{std::move(func), std::move(parser)});
}

void ProtoManager::RecvProto(const Bytes& buff) {
    if (buff.size() < 7) {
        std::string text;
        for (uint8_t byte : buff) text += ToHex(&byte, 1) + " ";
        LogHelper::Error("recv pack data error: " + text);
        return ConnectHelper::ShowNetworkError();
    }
    try {
        int32_t session = buff[0] << 24 | buff[1] << 16 | buff[2] << 8 | buff[3];
        // 0 in mSpecialSession means that no request is open, so a packet with session 0 must not
        // match it. A script's session is erased as it is found, which lets it match one reply
        // only.
        bool isSpecial = session != 0 && session == mSpecialSession,
             isScript = !isSpecial && mSessionLuaList.erase(session) > 0;
        if (isSpecial) {
            mSpecialSession = 0;
            // mRpc exists here, because a special session comes from a SendProto that succeeded.
            mRpc->Forget(session);
            StartSpecialProto();    // the next one is on its way before this one is read
        }
        if (buff.size() < SESSION_LENGTH + RECV_REVISE_LENGTH) throw std::runtime_error("the packet is too short");
        // Of a packet of 20 bytes this leaves the 11 at offsets 4 to 14.
        std::span body(buff.begin() + SESSION_LENGTH, buff.end() - RECV_REVISE_LENGTH);
        if (isSpecial) return RecvSpecialProto(body);
        if (isScript) {
            auto buffer = ByteBuf::Alloc(int32_t(body.size()));
            buffer->WriteBytes(buff, SESSION_LENGTH, int32_t(body.size()));
            // Goes through the queue, so it can't overtake events that wait in a pause.
            mCacheResults.Add({.sessionId = session, .buffer = std::move(buffer)});
            return DispatchMsg();
        }
        if (!mRpc) throw std::runtime_error("there is no schema yet");
        if (auto result = mRpc->Dispatch(body, session, false)) Dispatch(*result);
        else LogHelper::Error("sproto parse error: ");
    } catch (const std::exception& error) {
        LogHelper::Exception(error);
        LogHelper::Error(Format("uppack response error: {0}", error.what()));
    }
}

void ProtoManager::DispatchMsg() {
    while (!mCacheResults.empty() && !mSpecialPaused) {    // one of them may begin a pause
        // Taken out first, so an entry whose handler throws isn't run again.
        CacheResult next = mCacheResults.Take();
        try {
            if (next.buffer) GlobalContext::luaManager->DoProto(next.sessionId, next.buffer);
            else Dispatch(next.result);
        } catch (const std::exception& error) { LogHelper::Exception(error); }
    }
}

void ProtoManager::Dispatch(const SpRpcResult& result) {
    if (!result.arg) return;
    auto found = mCallbacksByName.find(result.protocol->name);
    if (found == mCallbacksByName.end()) return;
    auto reply = found->second;    // the callback may register another
    auto& parser = reply->parser;
    // Cleans the parser on a throw too. Being declared after reply, it is destroyed before it,
    // while the parser still exists, and after the last use of proto.
    struct Cleaner {
        VxProtoParser& parser;
        ~Cleaner() { parser.Clean(); }
    } cleaner{*parser};
    parser->Reset();
    parser->Parse(result.arg);
    VxProto& proto = *parser->protoObj;
    reply->func(proto);
    if (!proto.IsSuccess()) GlobalContext::eventDispatcher->Execute(VxEventType::OnErrorCode, int64_t(proto.retCode));
}

SpObject ProtoManager::Decode(std::string_view sData, std::string_view name) {
    try {
        if (mRpc) return mRpc->Decode(sData, name);
    } catch (const std::exception& error) {
        LogHelper::Exception(error);
        LogHelper::Error(Format("decode data error:{0},{1} ", name, CountChars(sData)));
    }
    return {};
}

}
