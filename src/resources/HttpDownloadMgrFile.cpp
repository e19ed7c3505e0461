#include <fcntl.h>
#include <unistd.h>

#include <filesystem>

#include "base/File.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/LangManager.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "engine/Background.h"
#include "engine/Http.h"
#include "engine/Time.h"
#include "engine/Waits.h"
#include "flow/AppMgr.h"
#include "flow/FlowManager.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleManager.h"
#include "resources/FileRecords.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/VersionMgr.h"

namespace Orvane {

namespace {
    // What is undone however a task ends, unless the manager has gone before it.
    template <class F> struct AtEnd {
        Ref<HttpDownloadMgr> manager;
        F undo;
        void Undo() {
            if (manager) undo();
            manager = {};
        }
        ~AtEnd() { Undo(); }
    };
    template <class F> AtEnd(HttpDownloadMgr*, F) -> AtEnd<F>;

    constexpr std::string_view CAN_NOT_WRITE = "can not write ";    // so errors of the disk begin

    // The file's bytes are on the disk, before anything says that they are.
    bool Sync(const std::string& path) {
        int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
        if (file < 0) return false;
        bool isGood = fsync(file) == 0;
        close(file);
        return isGood;
    }
}

Task<> HttpDownloadMgr::DownloadQueued(BundleRecord record, Progress onProgress, bool isLimitSpeed) {
    const int32_t owner = mOwner;
    std::string error = co_await DownloadMissABS(record, onProgress, isLimitSpeed);
    if (error.empty()) co_return;
    auto& bundles = GlobalContext::assetBundleManager;
    if (!CountFailure(record, error, !isLimitSpeed))
        co_return bundles->RemovePathInServerLoadSet(record->name());    // its batch stays unfinished
    if (owner == mOwner) mDowningFileSet.erase(record->name());
    if (bundles->IsInServerLoadSet(record->name())) DownloadServerAB(record);
    else if (owner == mOwner) mNeedDownloadQueue.push_back(record);
}

Task<> HttpDownloadMgr::DownloadServerAB(BundleRecord record) {
    for (;;) {
        while (PauseOf(record->name()) > 0) co_await NextFrame();
        ++coCount;
        AtEnd counted{this, [this] { --coCount; }};
        std::string error = co_await DownloadMissABS(record, &HttpDownloadMgr::DownloadedSizeUpdate, false);
        if (error.empty()) co_return;
        if (!CountFailure(record, error, true)) break;
        counted.Undo();    // between two tries others may load
        co_await NextFrame();
    }
    GlobalContext::assetBundleManager->RemovePathInServerLoadSet(
        record->name());    // the loader finds no file, and gives up
}

Task<std::string> HttpDownloadMgr::DownloadMissABS(BundleRecord record, Progress onProgress, bool isLimitSpeed) {
    const std::string& name = record->name();
    while (GetFileIsDowning(name)) co_await NextFrame();    // somebody else fetches it
    if (!GlobalContext::verMgr->IsFileInSd(name, record->md5())) {
        curDownUrlSet.insert(name);
        AtEnd downing{this, [this, &name] { curDownUrlSet.erase(name); }};
        if (!co_await IsWhole(record,
                              VersionMgr::GetSdFilePath(name))) {    // it may have come before its record was written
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
    std::string file = JoinPath(mTempFolder, std::to_string(++mLastTemp));
    MakeFolders(mTempFolder);    // somebody may have cleaned up
    auto request = Http::Send({.url = url, .file = file});
    int64_t told = 0;
    for (;;) {
        bool isDone = request->isDone();
        int64_t received = request->receivedBytes();
        (this->*onProgress)(received - std::exchange(told, received));
        if (isDone) break;
        if (isLimitSpeed && (GlobalContext::performManager->mLowState || !GlobalContext::flowManager->mIsRunning)) {
            mCountOverSpeedTimes =
                mCountOverSpeedTimes > mMaxOverSpeedTimes ? mMaxOverSpeedTimes : mCountOverSpeedTimes + 1;
            co_await RealSeconds(mCountOverSpeedTimes * 0.01);
        } else {
            mCountOverSpeedTimes = 0;
            co_await NextFrame();
        }
    }
    std::string error = request->failure();
    if (error.empty() && !co_await IsWhole(record, file, true)) error = "not the file of the manifest";
    if (error.empty() && !VersionMgr::MoveToSd(file, record->name())) error = "can not write " + record->name();
    if (error.empty()) co_return error;
    RemoveFile(file);
    (this->*onProgress)(-told);    // it has to come again
    error = Replace(error, file, record->name());
    LogHelper::Error("下载失败:" + error + " down url " + url);
    co_return error;
}

// From the third failure on it takes longer each time; a full disk doesn't empty itself at once.
double HttpDownloadMgr::PauseAfter(int32_t failures, const std::string& error) {
    if (error.starts_with(CAN_NOT_WRITE)) failures += 2;
    return failures < 3 ? 0 : std::min(double(failures - 2), 5.0);
}

double HttpDownloadMgr::PauseOf(const std::string& name) const {
    auto next = mNextTryDic.find(name);
    return next == mNextTryDic.end() ? 0 : next->second - Time::realtime();
}

void HttpDownloadMgr::TellTrouble(const std::string& name, const std::string& error) {
    bool isDisk = error.starts_with(CAN_NOT_WRITE);
    mTroubled = name;
    GlobalContext::progressInfo().SetError(GlobalContext::langManager->GetTextFormat(
        isDisk ? MessageCode::ERROR_RESOURCES_SAVE_AB : MessageCode::ERROR_RESOURCES_DOWNLOAD_AB, {name}));
}

bool HttpDownloadMgr::CountFailure(const BundleRecord& record, const std::string& error, bool isAwaited) {
    const std::string& name = record->name();
    int32_t& times = mDownloadTimesDic[name];
    bool isLast = times >= MAX_RETRY_DOWNLOAD_COUNT;
    if (!isLast) ++times;
    double pause = PauseAfter(times, error);
    if (pause > 0) mNextTryDic[name] = Time::realtime() + pause;
    if (isLast || (isAwaited && pause > 0)) TellTrouble(name, error);
    GlobalContext::verMgr->DeleteFileRecordInSd(record);
    if (times >= 4) LogHelper::Error(Format("download failed fileName:{0};error:{1}", name, error));
    return !isLast;
}

// A file is there.

void HttpDownloadMgr::HandleDownloadOneFileFinish(const BundleRecord& record) {
    const std::string& name = record->name();
    GlobalContext::verMgr->UpdateFileRecordInSdAsync(record);
    if (++COUNT_DOWNLOAD > 15) {
        COUNT_DOWNLOAD = 0;
        RunInBackground([records = GlobalContext::verMgr->fileRecords()] { records->Flush(); });
    }
    auto awaited = mCurDownloadingDic.find(name);
    bool isAwaited = awaited != mCurDownloadingDic.end() && VersionMgr::CheckMD5(awaited->second->md5(), record->md5());
    if (isAwaited) mCurDownloadingDic.erase(awaited);
    mDownloadCompleteQueue.push_back({record, isAwaited});
    mDowningFileSet.erase(name);
    mDownloadTimesDic.erase(name);
    mNextTryDic.erase(name);
    if (mTroubled == name) {
        mTroubled.clear();
        GlobalContext::progressInfo().SetError({});
    }
    GlobalContext::assetBundleManager->RemovePathInServerLoadSet(name);
}

void HttpDownloadMgr::HandleFileDownloadSuccess(const Arrived& arrived) {
    if (arrived.isAwaited) {
        mCurDownloadFileCount = std::max(mCurDownloadFileCount - 1, 0);
        if (mCurDownloadFileCount == 0)
            GlobalContext::eventDispatcher->Execute(VxEventType::OnDownloadFileComplete, int64_t(0));
    }
    if (arrived.record == mPatchVersionInfo) return;
    auto& versions = GlobalContext::verMgr;
    if (versions->GetMissingABsCount() == 0 && versions->GetCoreABsCount() == 0 &&
        GlobalContext::appMgr->mIsLoadFullVersionSuccess) {
        ClearLastDownloadInfo(true);
        mDownloadCompleteQueue.clear();
        GlobalContext::eventDispatcher->Execute(VxEventType::OnAllResourcesDownloaded, ValueList());
    }
    versions->CheckIsFinishDownloadAllAB();
}

Task<bool> HttpDownloadMgr::IsWhole(BundleRecord record, std::string path, bool isNew) {
    if (!FileExists(path)) co_return false;
    co_return co_await Background([=] { return VertifyingFile(*record, path) && (!isNew || Sync(path)); });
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

void HttpDownloadMgr::DownloadedSizeUpdate(int64_t size) {
    mDownloadSpeed.Add(std::max<int64_t>(size, 0));
    mTotalDownSize += size;
    if (!GlobalContext::flowManager->mIsRunning) ShowProgress(mTotalDownSize, mTotalNeedDownSize, mDownloadSpeed);
}

void HttpDownloadMgr::HotUpdateDownloadedSizeChange(int64_t size) {
    mMainDownloadSpeed.Add(std::max<int64_t>(size, 0));
    mMainTotalDownSize += size;
    ShowProgress(mMainTotalDownSize, mMainTotalNeedDownSize, mMainDownloadSpeed);
}

void HttpDownloadMgr::ShowProgress(int64_t size, int64_t total, const Speed& speed) {
    GlobalContext::progressInfo().SetCount(mDownCount - mCurDownloadFileCount, mDownCount);
    GlobalContext::progressInfo().SetDownloadedInfo(size, total, Floor(speed.perSecond));
}

}
