#include "flow/GetServerMD5Node.h"

#include "base/Json.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "core/WWWTask.h"
#include "engine/system/Http.h"
#include "engine/system/Waits.h"
#include "flow/PackagedRecord.h"
#include "flow/Reachable.h"
#include "platform/HttpHelper.h"
#include "platform/LogManager.h"
#include "platform/PlatformManager.h"
#include "resources/Notices.h"
#include "resources/VersionMgr.h"
#include "resources/WaitNotice.h"

namespace Orvane::inline Node {

const char* const GetServerMD5Node::NETWORK_ERROR = "E134 Đứt kết nối, kiểm tra mạng rồi thử lại";

void GetServerMD5Node::Enter() {
    auto& platform = GlobalContext::platformManager;
    platform->DoLoad();
    mCenterUrl = platform->serverKey();
    mChannelKey = platform->mChannelKey;
}

void GetServerMD5Node::Excute() {
    if (!Lock()) return;
    if (mFetch) mFetch->Stop();    // of a run that was reset
    mFetch = GetServerMD5().routine();
}

// A record that can't be used is fetched again when the player says so.
Task<> GetServerMD5Node::GetServerMD5() {
    for (;;) {
        while (IsCutOff(mCenterUrl))
            co_await CommonHelper::WaitForConfirm(
                Notices::Get(MessageCode::ERROR_COMMON_NETWORK_NOT_REACHABLE, NETWORK_ERROR));
        std::string text = co_await Fetch();
        Value record;
        MD5Info info;
        mMd5Info.reset();
        if (Json::TryParse(text, record) && ReadFields(info, record)) mMd5Info = info;
        if (!GlobalContext::isMD5AuditMode) ReadSwitches(record["other"]);
        if (Apply(text)) break;
        std::string error = Notices::Get(MessageCode::ERROR_START_DOWNLOAD_INFO);
        GlobalContext::progressInfo().SetError(error);
        LogHelper::Error(error);
        co_await CommonHelper::WaitForConfirm(error);
    }
    HttpHelper::PostSendPoint(GamePoint::Activation, "0", "0");
    Done();
}

Task<std::string> GetServerMD5Node::Fetch() {
    if (GlobalContext::isMD5AuditMode) co_return ReadPackaged();
    WWWTask request(Format("{0}static/md5/{1}.json", mCenterUrl, mChannelKey), 2, true, 10);
    request.retryText = Notices::Get(MessageCode::ERROR_COMMON_DOWNLOAD_RETRY, WWWTask::DOWNLOAD_TIPS);
    auto work = request.Execute();
    for (WaitNotice notice; !work.IsDone(); co_await NextFrame()) {
        if (co_await IsForNobody(nullptr)) co_return "";    // the next run asks again
        request.isRequesting() ? notice.Await("awaitStart") : notice.End();
    }
    co_await work;
    co_return request.www() && request.www()->isGood() ? request.www()->body() : "";
}

// The first value that can't be read ends it.
void GetServerMD5Node::ReadSwitches(const Value& other) const {
    if (other.Has("versionDownLoadTime")) {
        auto seconds = ParseNumber<int32_t>(other["versionDownLoadTime"].ToText());
        if (!seconds) return;
        GlobalContext::versionDownLoadTime = *seconds;
    }
    if (!other.Has("updatereload")) return;
    for (auto& entry : Split(other["updatereload"].ToText(), ",")) {    // "all=50,channel=200", in MiB
        auto parts = Split(entry, "=");
        if (parts.size() < 2) return;
        bool isMine = parts[0] == mChannelKey;
        if (!isMine && parts[0] != "all") continue;
        auto size = ParseNumber<int32_t>(parts[1]);
        if (!size) return;
        GlobalConstant::PATHCH_SIZE = int64_t(*size) << 20;
        if (isMine) return;
    }
}

bool GetServerMD5Node::Apply(const std::string& text) {
    if (!mMd5Info || !Http::IsWeb(mMd5Info->cdn)) return false;
    GlobalContext::verMgr->SetServerVersion(mMd5Info->version, mMd5Info->resource_version);
    auto& app = GlobalContext::appMgr;
    app->set_cdnUrl(mMd5Info->cdn);
    if (!GlobalContext::isMD5AuditMode) app->set_customUrl(mMd5Info->custom);
    app->set_serverListServer(mMd5Info->server);
    app->set_serverNotice(mMd5Info->notice);
    return app->ParseAppUpateInfo(text);
}

std::string GetServerMD5Node::ReadPackaged() const {
    try {
        return DecryptPackagedRecord(GlobalContext::logManager->GetGameMd5Json(), mChannelKey);
    } catch (const std::exception& error) {
        LogHelper::Info(Format("MD5Decrypt excetion:{0}", error.what()));
        return "";
    }
}

}
