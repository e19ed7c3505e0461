#pragma once
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "base/Fifo.h"
#include "base/Task.h"
#include "context/ServerClock.h"
#include "core/VxSingleton.h"
#include "net/ByteBuf.h"
#include "net/SpRpc.h"
#include "net/VxProtoParser.h"

namespace Orvane {

using CallbackFunc = Delegate<void(VxProto&)>;

inline namespace Game {

    // Sends requests, matches replies, hands server events on, and sets the ServerClock. A packet of ours: session
    // (4 bytes), tag (2), packed request, running number (4), all big-endian, its beginning masked. One of the
    // server's: session, packed reply, 5 unused bytes.
    class ProtoManager : public VxSingleton<ProtoManager> {
    public:
        static constexpr size_t SESSION_LENGTH = 4;
        static constexpr size_t PACK_HEAD_LENGTH = 10;    // of everything except the request
        static constexpr size_t RECV_REVISE_LENGTH = 5;
        static constexpr size_t MAX_PACK_LENGTH = 4096;
        static constexpr size_t CRYPT_SIZE = 32;    // bytes at the beginning that are masked with the login's key
        // Frames without an answer after which the connection counts as lost.
        static constexpr int32_t CONNECTE_OVER_FRAME = 300;

        void Init() override;
        void Loop() override;
        void DoClean() override;
        void InitData();                         // loads the schemas, unless they are there
        void Attach(std::string_view schema);    // what the requests, replies and records look like

        // The session, or 0 when the request can't be sent; the reason is logged. The second form is for the scripts,
        // who have schemas of their own and get the bare reply.
        int32_t SendProto(std::string_view proto, const SpObject& args = {});
        int32_t SendProto(int32_t tag, const Bytes& buff);
        void SendHandshake(const std::string& user, const std::string& server);

        // A second callback for the same name replaces the first. Without a parser it reads the decoded reply itself.
        void RegProtoByName(const std::string& name, CallbackFunc func, std::shared_ptr<VxProtoParser> parser = {});
        void RecvProto(const Bytes& buff);    // any packet after the handshake
        void DispatchMsg();                   // events and replies to scripts that wait, unless there is a pause
        // A record in base64. A damaged one is logged, and gives no object.
        SpObject Decode(std::string_view sData, std::string_view name);

        // Set during a scene change: no events are requested, and those that have come wait.
        bool specialPaused() const { return mSpecialPaused; }
        void set_specialPaused(bool isPaused);

        // The server's time (see ServerClock), and how long its answers take.
        int64_t serverTimeSeconds() const { return ServerClock::Seconds(); }
        int64_t serverTimeMilliSeconds() const { return ServerClock::Milliseconds(); }
        int32_t delay() const { return mDelay; }
        float ping() const { return mPing; }
        int32_t GetDownSpeed() const;    // bytes per second that would suit this ping; no download asks
        bool isFetching() const { return mIsFetching; }
        bool IsDisConnected() const;    // logged in, and the link is lost or the server silent

        int32_t mDelay = 0;          // half a round trip, in milliseconds
        bool mIsFetching = false;    // a request for the server's time is unanswered

    private:
        struct Reply {
            CallbackFunc func;
            std::shared_ptr<VxProtoParser> parser;
        };
        struct CacheResult {
            SpRpcResult result = {};    // an event
            int32_t sessionId = 0;      // or a reply to the scripts
            ByteBuf::Ptr buffer = {};
        };

        Task<> LoadSchema();
        void SendProtoData(int32_t sessionId, int32_t tagId, std::span<const uint8_t> body);
        void Dispatch(const SpRpcResult& result);
        void StartSpecialProto();
        void RecvSpecialProto(std::span<const uint8_t> body);
        void ParseSpecialProto(std::span<const uint8_t> events);
        void OnAdjustClock();
        void FetchServerTime();
        void OnServerTime(VxProto& proto);

        int32_t mAtomIndex = 0;    // running number of the last packet; the handshake has number 1
        int32_t mSessionId = 0;    // the last session
        uint8_t mSendBuff[MAX_PACK_LENGTH];
        SpStream mSendStream{MAX_PACK_LENGTH};
        SpStream mRecvUnpackStream{65536}, mRecvDecodeStream{65536};
        std::unique_ptr<SpRpc> mRpc;
        Ref<Routine> mSchemaLoad;
        bool mHasSchema = false;
        std::unordered_map<std::string, std::shared_ptr<const Reply>, TextHash, std::equal_to<>> mCallbacksByName;
        std::unordered_set<int32_t> mSessionLuaList;
        Fifo<CacheResult> mCacheResults;

        bool mSpecialPaused = false;
        int32_t mSpecialSession = 0;    // the server holds this request until there are events; 0: none

        double mCountRecSeconds = -1e9;    // when the last request for the time was due
        int64_t mReqDelayTime = 0;         // when it was sent, in ticks, ten million a second
        float mReqDelayFrame = 0;          // frames since then, without those of a scene change
        // Milliseconds of the last round trip; while a request is unanswered, those since it was sent.
        float mPing = 0;
    };

}

}
