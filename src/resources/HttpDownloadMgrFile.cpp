#include <filesystem>

#include "base/File.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "context/Whereabouts.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/ProgressInfo.h"
#include "engine/system/Background.h"
#include "engine/system/Http.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleManager.h"
#include "resources/FileRecords.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/VersionMgr.h"

namespace Orvane {

namespace {
    // Calls a function when a task ends, also by an exception or a stop; not once the manager is destroyed.
    template <class F> struct AtEnd {
        Ref<HttpDownloadMgr> manager;
        F undo;
        ~AtEnd() {
            if (manager) undo();
        }
    };
    template <class F> AtEnd(HttpDownloadMgr*, F) -> AtEnd<F>;
}

Task<> HttpDownloadMgr::DownloadFor(Batch batch, BundleRecord record) {
    const bool isBackground = batch == mBackground;
    Progress onProgress = [=, this](int64_t size, int64_t received) {
        if (isBackground)
            DownloadedSizeUpdate(size, received, GlobalContext::assetBundleManager->IsInServerLoadSet(record->name()));
        else HotUpdateDownloadedSizeChange(*batch, size, received);
    };
    std::string error = co_await DownloadMissABS(record, onProgress, isBackground);
    batch->End(record, !error.empty() && CountFailure(record, error, !isBackground));
}

Task<HttpDownloadMgr::Fetched> HttpDownloadMgr::DownloadServerAB(BundleRecord record) {
    while (GetFileIsDowning(record->name())) co_await NextFrame();    // a batch fetches it already
    ++coCount;
    AtEnd counted{this, [this] { --coCount; }};
    Progress onProgress = [this](int64_t size, int64_t received) { DownloadedSizeUpdate(size, received, true); };
    std::string error = co_await DownloadMissABS(record, onProgress, false);
    if (error.empty()) co_return Fetched::Yes;
    co_return CountFailure(record, error, true) ? Fetched::NotYet : Fetched::Never;
}

Task<std::string> HttpDownloadMgr::DownloadMissABS(BundleRecord record, Progress onProgress, bool isLimitSpeed) {
    const std::string& name = record->name();
    while (GetFileIsDowning(name)) co_await NextFrame();
    if (!GlobalContext::verMgr->IsFileInSd(name, record->md5())) {
        curDownUrlSet.insert(name);
        AtEnd downing{this, [this, &name] { curDownUrlSet.erase(name); }};
        // The file may be there without its record, which is written later.
        if (!co_await IsWhole(record, VersionMgr::GetSdFilePath(name))) {
            std::string error = co_await Fetch(record, onProgress, isLimitSpeed);
            if (!error.empty()) co_return error;
        }
    }
    HandleDownloadOneFileFinish(record);
    co_return "";
}

Task<std::string> HttpDownloadMgr::Fetch(BundleRecord record, Progress onProgress, bool isLimitSpeed) {
    std::string url =
        Format("{0}/{1}/{2}", GlobalContext::appMgr->serverResFilesRootUrl(), record->ver(), record->name());
    const std::string content = Format("{0} {1}", record->name(), record->md5());
    auto part = mParts.extract(content);
    std::string file = part ? part.mapped() : JoinPath(mTempFolder, std::to_string(++mLastTemp));
    MakeFolders(mTempFolder);    // it may have been deleted while the client runs
    const int64_t offset = GetFileSize(file);
    auto request = Http::Send({.url = url, .file = file, .offset = offset, .limit = MostBytes(*record)});
    onProgress(offset, 0);
    int64_t told = 0;
    for (;;) {
        bool isDone = request->isDone();
        int64_t received = request->receivedBytes(), fresh = received - std::exchange(told, received);
        onProgress(fresh, fresh);
        if (isDone) break;
        if (isLimitSpeed && (SceneHelper::IsLowState() || !Whereabouts::player().isChangingScene)) {
            mCountOverSpeedTimes =
                mCountOverSpeedTimes > mMaxOverSpeedTimes ? mMaxOverSpeedTimes : mCountOverSpeedTimes + 1;
            co_await RealSeconds(mCountOverSpeedTimes * 0.01);
        } else {
            mCountOverSpeedTimes = 0;
            co_await NextFrame();
        }
    }
    const std::string target = VersionMgr::GetSdFilePath(record->name());
    std::string error = Replace(request->failure(), file, target);    // the same for each try: it is reported once
    if (error.empty()) {
        const bool isAwaited = !isLimitSpeed || GlobalContext::assetBundleManager->IsInServerLoadSet(record->name());
        error = co_await Save(isAwaited, [=, records = GlobalContext::verMgr->fileRecords()]() -> std::string {
            if (!VertifyingFile(*record, file)) return std::string(DownloadFailures::OTHER_FILE);
            std::string reason = records->Withdraw({{record->name(), std::string(record->md5())}});
            if (!reason.empty()) return std::string(DownloadFailures::CAN_NOT_WRITE) + reason;
            reason = VersionMgr::Put(file, target);
            return reason.empty() ? "" : Format("{0}{1}: {2}", DownloadFailures::CAN_NOT_WRITE, target, reason);
        });
    }
    if (error.empty()) co_return error;
    onProgress(-offset - told, 0);    // the next try counts them again
    // A broken connection leaves a part that can be continued; after a whole answer it isn't the right file.
    const bool isWrong = request->isGood() || request->status() == 416 || error == Http::TOO_LONG;
    if (isWrong || error.starts_with(DownloadFailures::CAN_NOT_WRITE)) RemoveFile(file);
    else mParts[content] = file;
    LogHelper::Error("下载失败:" + error + " down url " + url);
    co_return error;
}

// A file that is far longer than the manifest says is an answer without an end. Whether a shorter one is right is for
// its digest to say. 0: the manifest doesn't know.
int64_t HttpDownloadMgr::MostBytes(const AssetBundleData& record) {
    return record.size() > 0 ? 2 * record.size() + (1 << 20) : 0;
}

bool HttpDownloadMgr::CountFailure(const BundleRecord& record, const std::string& error, bool isAwaited) {
    const bool mayTryAgain = mFailures.Add(record->name(), error, isAwaited, MAX_RETRY_DOWNLOAD_COUNT);
    GlobalContext::verMgr->DeleteFileRecordInSd(record);
    return mayTryAgain;
}

// A file is there.

void HttpDownloadMgr::HandleDownloadOneFileFinish(const BundleRecord& record) {
    const std::string& name = record->name();
    GlobalContext::verMgr->UpdateFileRecordInSdAsync(record);
    if (++COUNT_DOWNLOAD > 15) {
        COUNT_DOWNLOAD = 0;
        RunInBackground([records = GlobalContext::verMgr->fileRecords()] { records->Flush(); });
    }
    Batch waited;
    for (auto& batch : {mBackground, mBatch})
        if (batch && batch->Arrive(*record)) waited = batch;
    mDownloadCompleteQueue.push_back({record, waited});
    mFailures.Remove(name);
    GlobalContext::assetBundleManager->RemovePathInServerLoadSet(name);
}

void HttpDownloadMgr::HandleFileDownloadSuccess(const Arrived& arrived) {
    if (arrived.batch) {
        arrived.batch->Tell();
        if (!mBatch || mBatch->untold() == 0)
            GlobalContext::eventDispatcher->Execute(VxEventType::OnDownloadFileComplete, int64_t(0));
    }
    if (arrived.record == mPatchVersionInfo || !mDownloadCompleteQueue.empty()) return;
    auto& versions = GlobalContext::verMgr;
    if (versions->GetMissingABsCount() == 0 && versions->GetCoreABsCount() == 0 &&
        GlobalContext::appMgr->mIsLoadFullVersionSuccess) {
        StopBackground();
        GlobalContext::eventDispatcher->Execute(VxEventType::OnAllResourcesDownloaded, ValueList());
    }
    versions->CheckIsFinishDownloadAllAB();
}

Task<bool> HttpDownloadMgr::IsWhole(BundleRecord record, std::string path) {
    if (!FileExists(path)) co_return false;
    co_return co_await Background([=] { return VertifyingFile(*record, path); });
}

Task<std::string> HttpDownloadMgr::Save(bool isAwaited, std::function<std::string()> work) {
    mSaving += isAwaited;
    AtEnd saved{this, [=, this] { mSaving -= isAwaited; }};
    co_return co_await Background(std::move(work));
}

bool HttpDownloadMgr::VertifyingFile(const AssetBundleData& record, const std::string& path) {
    return FileExists(path) && VersionMgr::CheckMD5(CommonHelper::GetFileMD5(path).value_or(""), record.md5());
}

int64_t HttpDownloadMgr::GetFileSize(const std::string& path) {
    std::error_code none;
    auto size = std::filesystem::file_size(path, none);
    return none ? 0 : int64_t(size);
}

// Progress.

void HttpDownloadMgr::Speed::Add(int64_t size) {
    if (start < 0) start = Time::realtime();
    bytes += size;
    double elapsed = Time::realtime() - start;
    if (elapsed <= 1) return;
    *this = {double(bytes) / elapsed, Time::realtime(), 0};
}

void HttpDownloadMgr::DownloadedSizeUpdate(int64_t size, int64_t received, bool isAwaited) {
    mDownloadSpeed.Add(received);
    if (isAwaited) {
        mAwaitedSize += size;
        mFailures.OnReceived(received);
    }
    mTotalDownSize += size;
    if (!Whereabouts::player().isChangingScene) ShowProgress(mTotalDownSize, mTotalNeedDownSize, mDownloadSpeed);
}

void HttpDownloadMgr::HotUpdateDownloadedSizeChange(DownloadBatch& batch, int64_t size, int64_t received) {
    batch.received += size;
    if (&batch != mBatch.get()) return;
    mMainDownloadSpeed.Add(received);
    mFailures.OnReceived(received);
    ShowProgress(batch.received, batch.size, mMainDownloadSpeed);
}

void HttpDownloadMgr::ShowProgress(int64_t size, int64_t total, const Speed& speed) {
    if (mBatch) GlobalContext::progressInfo().SetCount(mBatch->count() - mBatch->untold(), mBatch->count());
    GlobalContext::progressInfo().SetDownloadedInfo(size, total, Floor(speed.perSecond));
}

}
