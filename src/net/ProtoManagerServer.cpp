// Server events and requests for the server's time.
#include "base/Clock.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/Whereabouts.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/system/App.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "net/SpPacker.h"

namespace Orvane::inline Game {

namespace {
    constexpr double CLOCK_INTERVAL = 5;    // seconds
    constexpr int64_t TICKS_PER_SECOND = 10000000, TICKS_PER_MILLISECOND = 10000;
    int64_t Now() { return int64_t(Clock::Stopwatch() * double(TICKS_PER_SECOND)); }
}

void ProtoManager::set_specialPaused(bool isPaused) {
    if (mSpecialPaused == isPaused) return;
    mSpecialPaused = isPaused;
    // On entering a pause this does nothing, as the pause blocks it; on leaving one it asks for
    // events unless a request from before is still open. What waits in the queue is left to the
    // next Loop.
    StartSpecialProto();
}

void ProtoManager::StartSpecialProto() {
    // One request at a time. After a failure mSpecialSession stays 0, so the next call tries
    // again.
    if (mSpecialPaused || mSpecialSession != 0) return;
    mSpecialSession = SendProto("requestEvent");
    if (mSpecialSession == 0) LogHelper::Error("send requestEvent failure. ");
}

void ProtoManager::RecvSpecialProto(std::span<const uint8_t> body) {
    mRecvUnpackStream.ClearBuffer();
    if (!SpPacker::Unpack(body, mRecvUnpackStream)) {
        LogHelper::Error(Format("parse special data failure, from {0} to {1}-{2}", body.size(),
                                mRecvUnpackStream.Position(), mRecvUnpackStream.Length()));
        return;
    }
    // Should this throw halfway, the events before that point are already queued and go out with
    // the next Loop.
    ParseSpecialProto(mRecvUnpackStream);
    DispatchMsg();
}

// The number of events, then for each its tag, its length (2 bytes both, big-endian) and its record.
void ProtoManager::ParseSpecialProto(std::span<const uint8_t> events) {
    size_t at = 0;
    auto read = [&](size_t size) {
        if (size > events.size() - at) throw std::runtime_error("the events end too early");
        return events.subspan(std::exchange(at, at + size), size);
    };
    auto readShort = [&] {
        auto bytes = read(2);
        return bytes[0] << 8 | bytes[1];
    };
    // The bytes 1, 0, 7, 0, 3 and three more are one event with tag 7 and a record of 3 bytes. One
    // byte for the number allows up to 255 events.
    for (int32_t count = read(1)[0]; count > 0; --count) {
        int32_t tag = readShort();
        auto record = read(size_t(readShort()));
        // The record has been read by now, so skipping it leaves the position on the next event.
        if (tag == 0) {
            LogHelper::Error("parse single pack error.");
            continue;
        }
        mRecvDecodeStream.FillBuffer(record);
        std::optional<SpRpcResult> event;
        try {
            event = mRpc->Decode(mRecvDecodeStream, tag);
        } catch (const std::exception& error) { LogHelper::Exception(error); }
        if (event) mCacheResults.Add({.result = std::move(*event)});
        else LogHelper::Error(Format("special sproto parse error: {0}", tag));
    }
}

void ProtoManager::OnAdjustClock() {
    if (mIsFetching) {
        // A scene change starts the count anew, so slow loading isn't taken for a silent server.
        mReqDelayFrame = Whereabouts::player().isChangingScene ? 0 : mReqDelayFrame + App::frameWeight();
        mPing = float(Now() - mReqDelayTime) / TICKS_PER_MILLISECOND;
    } else if (Clock::Stopwatch() - mCountRecSeconds >= CLOCK_INTERVAL) {
        // Set before the attempt, so one that FetchServerTime turns down is repeated after 5
        // seconds and not in the next frame.
        mCountRecSeconds = Clock::Stopwatch();
        FetchServerTime();
    }
}

void ProtoManager::FetchServerTime() {
    if (!GlobalConstant::IS_NETWORK || mIsFetching || !GlobalContext::networkManager) return;
    auto& login = GlobalContext::loginManager;
    if (!GlobalContext::networkManager->IsConnected() || !login->IsLogined() || !login->isLogicConnected()) return;
    mIsFetching = true;
    mReqDelayTime = Now();
    mReqDelayFrame = 0;
    SendProto("adjustClock");
}

void ProtoManager::OnServerTime(VxProto& proto) {
    mIsFetching = false;
    if (mReqDelayTime > 0) {
        int64_t ticks = Now() - mReqDelayTime;
        // The way back is taken as half the trip: 800000 ticks are 80 ms, so mPing becomes 80 and
        // 40 ms are added to the timestamp.
        mDelay = int32_t(ticks / 2 / TICKS_PER_MILLISECOND);
        mPing = float(ticks) / TICKS_PER_MILLISECOND;
    }
    ServerClock::Set(proto.originObj["timestamp"].AsLong() + mDelay);
}

int32_t ProtoManager::GetDownSpeed() const {
    // The bounds are exclusive: 60 gives 307200 and 200 gives 0. Since mPing also grows while a
    // request waits, the figure drops before a late answer is there.
    return mPing < 60 ? INT32_MAX : mPing < 100 ? 307200 : mPing < 150 ? 102400 : mPing < 200 ? 30720 : 0;
}

bool ProtoManager::IsDisConnected() const {
    if (GlobalContext::loginManager->IsLogined() && !GlobalContext::networkManager->IsConnected()) return true;
    return mIsFetching && mReqDelayFrame > CONNECTE_OVER_FRAME;
}

}
