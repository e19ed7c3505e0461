#include "resources/HttpDownloadMgr.h"

#include <algorithm>

#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/system/Background.h"
#include "engine/system/Http.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleManager.h"
#include "resources/FileRecords.h"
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
    StopBackground();
    StopPatch();
}

bool HttpDownloadMgr::TakeProgress() {
    const int64_t received = mAwaitedSize + (mBatch ? mBatch->received : 0);
    const bool hasReceived = received > std::exchange(mMostReceived, std::max(mMostReceived, received));
    return hasReceived || mSaving > 0;
}

void HttpDownloadMgr::Loop() {
    if (mDownloadCompleteQueue.empty()) return;
    const Arrived arrived = std::move(mDownloadCompleteQueue.front());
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
    StopBackground();
    if (mBatch) mBatch->Clear();
    StopPatch();
    mDownloadCompleteQueue.clear();
}

// A batch that a flow step waits for.

Task<> HttpDownloadMgr::DownloadFiles(int64_t, std::vector<BundleRecord> files, bool isDownLoadScene) {
    if (files.empty()) co_return;
    StopBackground();
    struct Running {
        Batch batch = std::make_shared<DownloadBatch>();
        ~Running() {
            if (!batch->isComplete()) batch->Clear();    // the flow step has ended without these files
            batch->isRunning = false;
        }
    } running;
    const Batch batch = mBatch = running.batch;
    mMostReceived = 0;
    batch->isRunning = true;
    for (auto& record : files) batch->Add(record);
    WithdrawOld(std::move(files));
    ShowProgress(0, batch->size, mMainDownloadSpeed);

    for (; batch == mBatch; co_await NextFrame()) {
        while (batch->inFlight() < MAX_DOWNLOAD_COUNT) {
            auto record = batch->TakeNext([this](auto& next) { return !IsPausing(next.name()); });
            if (!record) break;
            DownloadFor(batch, record);
        }
        if (batch->isComplete()) break;
    }
    if (batch == mBatch && isDownLoadScene)
        GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneDownloadComplete, int64_t(0));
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
    StopBackground();
    mBackground = std::make_shared<DownloadBatch>();
    mDownloadloadMissABCoroutine = StartDownload(mBackground).routine();
}

void HttpDownloadMgr::StopBackground() {
    if (mDownloadloadMissABCoroutine) mDownloadloadMissABCoroutine->Stop();
    mBackground = nullptr;
}

Task<> HttpDownloadMgr::StartDownload(Batch batch) {
    while (mBatch && mBatch->isRunning) co_await NextFrame();
    PushDownLoadDatas(*batch);
    for (;; co_await NextFrame()) {
        if (batch->inFlight() > 0) continue;
        // Files that a loader waits for are fetched by that loader.
        auto record = batch->TakeNext([this](auto& next) {
            return !IsPausing(next.name()) && !GlobalContext::assetBundleManager->IsInServerLoadSet(next.name());
        });
        if (record) DownloadFor(batch, record);
        if (!batch->isIdle()) continue;
        PushDownLoadDatas(*batch);    // the next set
        if (batch->isIdle()) co_return;
    }
}

// The set whose turn it is, or the next one when nothing but files that were given up is left of it.
void HttpDownloadMgr::PushDownLoadDatas(DownloadBatch& batch) {
    auto& versions = GlobalContext::verMgr;
    const int32_t before = batch.count();
    using Sets = std::initializer_list<const VersionMgr::BundleSet*>;
    for (auto* set :
         Sets{&versions->GetAfterUpdateList(), &versions->mAfterEssGameUpdateDic, &versions->mAfterAllUpdateDic})
        if (batch.count() == before) PushSet(batch, *set);
}

void HttpDownloadMgr::PushSet(DownloadBatch& batch, const RecordMap<std::string_view>& set) {
    std::vector<BundleRecord> files;
    mTotalNeedDownSize = mTotalDownSize;
    for (auto& [name, record] : set) {
        record->downSort = RankFor(ConnectParams::current().prof, record->downSortArr());
        mTotalNeedDownSize += record->size();
        files.push_back(record);
    }
    std::sort(files.begin(), files.end(), [](auto& a, auto& b) { return CompareVersionFileInfo(a, b) < 0; });
    for (auto& record : files) batch.Add(record);
    WithdrawOld(std::move(files));
}

// One write for all of them, in the background. Each file looks again before it takes its place.
void HttpDownloadMgr::WithdrawOld(std::vector<BundleRecord> files) {
    RunInBackground([files = std::move(files), records = GlobalContext::verMgr->fileRecords()] {
        FileList coming;
        for (auto& record : files) coming.try_emplace(std::string(record->name()), record->md5());
        records->Withdraw(coming);
    });
}

int32_t HttpDownloadMgr::CompareVersionFileInfo(const BundleRecord& a, const BundleRecord& b) {
    if (!a || !b) return 0;
    return a->downSort == 0 || (b->downSort != 0 && b->downSort <= a->downSort) ? 1 : -1;
}

void HttpDownloadMgr::UpdateDownLoadDatas() {
    if (!mDownloadloadMissABCoroutine || GlobalContext::verMgr->GetMissingABsCount() == 0) return;
    mBackground->Clear();
    PushDownLoadDatas(*mBackground);
}

void HttpDownloadMgr::ChangeLimitSpeed() {
    GlobalDownloadLimiter::globalSpeedLimit = maxPing <= 60    ? 0
                                              : maxPing <= 100 ? 307200
                                              : maxPing <= 150 ? 102400
                                              : maxPing <= 200 ? 51200
                                                               : 10240;
}

}
