#include "flow/DownloadServerListNode.h"

#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "core/WWWTask.h"
#include "flow/PackagedRecord.h"
#include "platform/LogManager.h"
#include "platform/PlatformManager.h"
#include "resources/FileList.h"
#include "resources/Notices.h"

namespace Orvane::inline Node {

void DownloadServerListNode::Enter() {
    mCenterUrl = GlobalContext::platformManager->serverKey();
    mChannelKey = GlobalContext::platformManager->mChannelKey;
    std::string folder = CommonHelper::StandardizePath(JoinPath(CommonHelper::GetExternalDataPath(), "Downloaded"));
    if (!GlobalContext::isMD5AuditMode) MakeFolders(folder);
    mServerFilePath = JoinPath(folder, "server.json");
    mNoticeFilePath = JoinPath(folder, "notice.json");
}

void DownloadServerListNode::Excute() {
    if (!Lock()) return;
    for (auto& work : {mRefresh, mNoticeRefresh})
        if (work) work->Stop();
    mRefresh = Refresh().routine();
    Done();
}

// The start waits for the server list alone, and for the notice only once that has failed. What can't be had is fetched
// again when the player says so.
Task<> DownloadServerListNode::Refresh() {
    auto& app = GlobalContext::appMgr;
    app->set_isGetServerListSuccess(false);
    auto notice = RefreshNotice();
    while (!co_await CheckAndDownloadFile(app->serverListServer(), mServerFilePath,
                                          Format("{0}static/server/{1}.json", mCenterUrl, mChannelKey))) {
        co_await WaitForRetry(mServerFilePath);
        if (mIsNoticeMissing) notice = RefreshNotice();
    }
    app->set_isGetServerListSuccess(!mIsNoticeMissing);
    for (co_await notice; mIsNoticeMissing; co_await RefreshNotice()) co_await WaitForRetry(mNoticeFilePath);
    app->set_isGetServerListSuccess(true);
}

Task<> DownloadServerListNode::RefreshNotice() {
    mIsNoticeMissing = false;
    if (GlobalContext::isMD5AuditMode) co_return;
    auto& app = GlobalContext::appMgr;
    auto fetch = CheckAndDownloadFile(app->serverNotice(), mNoticeFilePath,
                                      Format("{0}static/notice/login/{1}.json", mCenterUrl, mChannelKey));
    mNoticeRefresh = fetch.routine();
    if (co_await fetch) co_return;
    mIsNoticeMissing = true;
    app->set_isGetServerListSuccess(false);
}

Task<> DownloadServerListNode::WaitForRetry(const std::string& path) {
    auto why = mWriteErrors.find(path);
    return CommonHelper::WaitForConfirm(
        why != mWriteErrors.end() ? why->second
                                  : Format(Notices::Get(MessageCode::ERROR_START_DOWNLOAD_FILES), FileNameOf(path)));
}

bool DownloadServerListNode::ReadPackaged() const {
    auto& packaged = GlobalContext::logManager;
    try {
        packaged->checkSerJson = DecryptPackagedRecord(packaged->GetGameServerJson(), mChannelKey);
        return true;
    } catch (const std::exception& error) {
        LogHelper::Error(Format("the package's server list can't be read: {0}", error.what()));
        return false;
    }
}

Task<bool> DownloadServerListNode::CheckAndDownloadFile(std::string remoteMd5, std::string localFilePath,
                                                        std::string url) {
    auto localMd5 = [&] {
        return FileExists(localFilePath) ? CommonHelper::GetFileMD5(localFilePath).value_or("") : "";
    };
    const std::string oldMd5 = localMd5(), fileName = FileNameOf(localFilePath);
    if (IsSameMd5(oldMd5, remoteMd5)) co_return true;
    Log(Format("Downloading new file {0}. Local md5:{1}, remote md5:{2}.", fileName, oldMd5, remoteMd5));

    bool isFetched = false;
    for (int32_t i = 0; i < 2; ++i) {
        RemoveFile(localFilePath);
        if (GlobalContext::isMD5AuditMode) co_return ReadPackaged();
        WWWTask request(url, 2, false, 30);
        co_await request.Execute();
        const bool isReceived = request.www() && request.www()->isGood();
        isFetched = isReceived && WriteFile(localFilePath, request.www()->body());
        const std::string reason = FileError();
        mWriteErrors.erase(localFilePath);
        if (!isFetched) {
            std::string error = Format(Notices::Get(MessageCode::ERROR_START_DOWNLOAD_FILES), FileNameOf(url));
            if (isReceived)
                error = mWriteErrors[localFilePath] = Format(Notices::Get("canNotWrite"), localFilePath, reason);
            GlobalContext::progressInfo().SetError(error);
            LogHelper::Error(error);
            continue;
        }
        std::string md5 = localMd5();
        if (IsSameMd5(md5, remoteMd5)) break;
        LogHelper::Error(
            Format("Checking the MD5 of file:{0} failed after downloaded! Prev local:{1} cur local:{2}, remote:{3}. "
                   "Retry count:{4}.",
                   fileName, oldMd5, md5, remoteMd5, i));
    }
    co_return isFetched;    // a file whose digest never matches is kept all the same
}

}
