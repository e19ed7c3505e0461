#include "resources/HttpDownloadMgr.h"

#include <algorithm>

#include "base/File.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/Http.h"
#include "engine/Waits.h"
#include "flow/AppMgr.h"
#include "net/ConnectHelper.h"
#include "resources/AssetBundleManager.h"
#include "resources/GlobalDownloadLimiter.h"
#include "resources/ParamConfigHelper.h"
#include "resources/VersionMgr.h"

namespace Orvane {

namespace {
    int32_t RankFor(int32_t profession, std::string_view order) {
        auto number = [](const std::vector<std::string>& parts, size_t i) {
            return i < parts.size() ? ParseNumber<int32_t>(parts[i]).value_or(0) : 0;
        };
        if (order.empty()) return 0;
        for (auto& item : Split(order, "-"))
            if (auto parts = Split(item, "_"); number(parts, 1) == profession) return number(parts, 0);
        return 0;
    }
}

void HttpDownloadMgr::Init() {
    Http::LimitConnections(200);
    mTempFolder = JoinPath(GlobalContext::appMgr->updatePath, "Temp");
    RemoveFolder(mTempFolder);    // what the last run left behind
    MakeFolders(mTempFolder);
}

void HttpDownloadMgr::Uninit() {
    ClearLastDownloadInfo(false);
    StopPatch();
}

void HttpDownloadMgr::Loop() {
    if (mDownloadCompleteQueue.empty()) return;
    Arrived arrived = std::move(mDownloadCompleteQueue.front());
    mDownloadCompleteQueue.pop_front();
    HandleFileDownloadSuccess(arrived);
}

void HttpDownloadMgr::InitDownloadParam() {
    auto take = [](const char* name, int32_t& limit) {
        if (int32_t value = ParamConfigHelper::GetInt(name, 0); value > 0) limit = value;
    };
    take("maxDownFileCountNew", MAX_DOWNLOAD_COUNT);
    take("maxRetryDownloadCount", MAX_RETRY_DOWNLOAD_COUNT);
    take("overSpeedTimes", mMaxOverSpeedTimes);
    int32_t connections = 0;
    take("connectionLimitCount", connections);
    if (connections > 0) Http::LimitConnections(connections);
}

void HttpDownloadMgr::StopAllDownload() {
    if (mDownloadloadMissABCoroutine) mDownloadloadMissABCoroutine->Stop();
    ClearLastDownloadInfo(true);
    StopPatch();
    mDownloadCompleteQueue.clear();
    mIsBackgroundDue = false;
}

void HttpDownloadMgr::ClearLastDownloadInfo(bool isClean) {
    ++mOwner;
    mIsCleanLastDownloads = isClean;
    mDowningFileSet.clear();
    mNeedDownloadQueue.clear();
    mCurDownloadingDic.clear();
}

BundleRecord HttpDownloadMgr::TakeNext() {
    auto next = std::ranges::find_if(mNeedDownloadQueue, [&](auto& record) { return PauseOf(record->name()) <= 0; });
    if (next == mNeedDownloadQueue.end()) return nullptr;
    BundleRecord record = std::move(*next);
    mNeedDownloadQueue.erase(next);
    return record;
}

void HttpDownloadMgr::PushMissingAgain() {
    for (auto& [name, record] : mCurDownloadingDic) mNeedDownloadQueue.push_back(record);
}

// A batch.

Task<> HttpDownloadMgr::DownloadFiles(int64_t, std::vector<BundleRecord> files, bool isDownLoadScene) {
    if (files.empty()) co_return;
    ClearLastDownloadInfo(true);
    const int32_t batch = ++mBatch;
    mMainTotalDownSize = mMainTotalNeedDownSize = 0;
    for (auto& record : files) {
        mNeedDownloadQueue.push_back(record);
        mCurDownloadingDic[record->name()] = record;
        mMainTotalNeedDownSize += record->size();
    }
    mDownCount = mCurDownloadFileCount = int32_t(mCurDownloadingDic.size());
    ShowProgress(0, mMainTotalNeedDownSize, mMainDownloadSpeed);

    struct Running {
        Ref<HttpDownloadMgr> manager;
        ~Running() {
            if (manager) --manager->mRunningBatches;
        }
    } running{this};
    ++mRunningBatches;
    for (; batch == mBatch; co_await NextFrame()) {
        while (int32_t(mDowningFileSet.size()) < MAX_DOWNLOAD_COUNT) {
            auto record = TakeNext();
            if (!record) break;
            if (mDowningFileSet.insert(record->name()).second)
                DownloadQueued(record, &HttpDownloadMgr::HotUpdateDownloadedSizeChange, false);
        }
        if (!mNeedDownloadQueue.empty() || !mDowningFileSet.empty()) continue;
        if (mCurDownloadingDic.empty()) break;
        PushMissingAgain();
    }
    if (batch == mBatch && isDownLoadScene)
        GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneDownloadComplete, int64_t(0));
    if (mRunningBatches > 1 || !std::exchange(mIsBackgroundDue, false)) co_return;
    running.manager = {};
    --mRunningBatches;
    DownloadAfterABs();
}

// The background.

void HttpDownloadMgr::DownloadAfterABs() {
    if (GlobalContext::verMgr->GetMissingABsCount() == 0) {
        bool isUpdating = GlobalConstant::isMobilePlatform || GlobalConstant::isTestUpdate;
        if (isUpdating && GlobalContext::appMgr->mIsLoadFullVersionSuccess)
            GlobalContext::verMgr->CheckIsFinishDownloadAllAB();    // the last file may have come while all was stopped
        GlobalContext::verMgr->CloseDatabase(false);
        return;
    }
    if (mRunningBatches > 0) {
        mIsBackgroundDue = true;
        return;
    }
    if (mDownloadloadMissABCoroutine) mDownloadloadMissABCoroutine->Stop();
    ClearLastDownloadInfo(false);
    mDownloadloadMissABCoroutine = StartDownload().routine();
}

Task<> HttpDownloadMgr::StartDownload() {
    PushDownLoadDatas();
    for (;;) {
        if (!mDowningFileSet.empty()) {
            co_await NextFrame();
        } else if (auto record = TakeNext()) {
            if (GlobalContext::assetBundleManager->IsInServerLoadSet(record->name()))
                continue;    // it comes for a loader
            mDowningFileSet.insert(record->name());
            DownloadQueued(record, &HttpDownloadMgr::DownloadedSizeUpdate, true);
        } else if (!mNeedDownloadQueue.empty()) {
            co_await NextFrame();    // all of them have failed a moment ago
        } else {
            if (!mCurDownloadingDic.empty()) PushMissingAgain();
            else if (std::exchange(mIsCleanLastDownloads, false) || GlobalContext::verMgr->GetMissingABsCount() == 0)
                co_return;
            else PushDownLoadDatas();
            co_await NextFrame();
        }
    }
}

void HttpDownloadMgr::PushDownLoadDatas() {
    std::vector<BundleRecord> files;
    mTotalNeedDownSize = mTotalDownSize;
    for (auto& [name, record] : GlobalContext::verMgr->GetAfterUpdateList()) {
        record->downSort = RankFor(ConnectHelper::connectParams.prof, record->downSortArr());
        mTotalNeedDownSize += record->size();
        mCurDownloadingDic[name] = record;
        files.push_back(record);
    }
    std::sort(files.begin(), files.end(), [](auto& a, auto& b) { return CompareVersionFileInfo(a, b) < 0; });
    mNeedDownloadQueue.insert(mNeedDownloadQueue.end(), files.begin(), files.end());
}

int32_t HttpDownloadMgr::CompareVersionFileInfo(const BundleRecord& a, const BundleRecord& b) {
    if (!a || !b) return 0;
    return a->downSort == 0 || (b->downSort != 0 && b->downSort <= a->downSort) ? 1 : -1;
}

void HttpDownloadMgr::UpdateDownLoadDatas() {
    if (!mDownloadloadMissABCoroutine || GlobalContext::verMgr->GetMissingABsCount() == 0)
        return;    // a batch stays as it is
    mNeedDownloadQueue.clear();
    mCurDownloadingDic.clear();
    PushDownLoadDatas();
}

void HttpDownloadMgr::ChangeLimitSpeed() {
    GlobalDownloadLimiter::globalSpeedLimit = maxPing <= 60    ? 0
                                              : maxPing <= 100 ? 307200
                                              : maxPing <= 150 ? 102400
                                              : maxPing <= 200 ? 51200
                                                               : 10240;
}

}
