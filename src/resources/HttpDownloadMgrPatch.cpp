#include <fcntl.h>
#include <unistd.h>

#include "base/File.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "engine/system/Background.h"
#include "engine/system/Http.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "resources/FileRecords.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/LangManager.h"
#include "resources/VersionMgr.h"

namespace Orvane {

namespace {
    constexpr const char* OWNER = ".name";    // a file beside an unfinished archive, with the archive's name

    // Waits until all that was unpacked is on the disk; only then the records may name it.
    bool SyncAll(const std::string& folder) {
        int file = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
        if (file < 0) return false;
        bool isGood = syncfs(file) == 0;
        close(file);
        return isGood;
    }

    // Moves all files of a folder into another one, in place of those of the same names.
    bool PutAll(const std::string& from, const std::string& to, FileRecords& records) {
        FileList files;
        for (auto& path : ListFiles(from, true)) files.try_emplace(path.substr(from.size() + 1));
        if (!records.Withdraw(files).empty()) return false;
        for (auto& [name, md5] : files) {
            const std::string target = JoinPath(to, name);
            if (MakeFolders(FolderOf(target)) && rename(JoinPath(from, name).c_str(), target.c_str()) == 0) continue;
            LogHelper::Error(Format("can not write {0}: {1}", target, FileError()));
            return false;
        }
        return SyncAll(to);
    }
}

Task<> HttpDownloadMgr::StartDownloadPatchPackage(BundleRecord record) {
    StopPatch();
    mPatchVersionInfo = record;
    mBatch = std::make_shared<DownloadBatch>();    // no other files are waited for
    auto download = DownloadPatchPackage(record);
    mPatchDownload = download.routine();
    co_await download;
}

void HttpDownloadMgr::StopPatch() {
    if (mPatchDownload) mPatchDownload->Stop();
    if (mPatchRequest) mPatchRequest->Abort();    // nothing is written from here on
    mPatchRequest = nullptr;
}

// Deletes what is there of another archive, since only the same one can be continued. Without a name beside it, it is
// kept.
void HttpDownloadMgr::KeepPartOf(const AssetBundleData& record, const std::string& temp) {
    const std::string owner = std::string(record.name()) + " " + std::string(record.md5());
    auto known = ReadFile(temp + OWNER);
    if (known && *known != owner) RemoveFile(temp);
    WriteFile(temp + OWNER, owner);
}

Task<bool> HttpDownloadMgr::IsPatchWhole(BundleRecord record, std::string path) {
    if (!FileExists(path)) co_return false;
    auto verify = [=] { return std::string(VertifyingFile(*record, path) ? "" : DownloadFailures::OTHER_FILE); };
    co_return (co_await Save(true, verify)).empty();
}

Task<> HttpDownloadMgr::DownloadPatchPackage(BundleRecord record) {
    const std::string url = JoinPath(GlobalContext::appMgr->serverPatchFilesRootUrl(), record->name());
    const std::string temp = JoinPath(GlobalContext::appMgr->updatePath, PATCH_TEMP_NAME),
                      archive = VersionMgr::GetSdFilePath(record->name());
    mTotalNeedDownSize = record->size();
    mAwaitedSize = mMostReceived = 0;
    KeepPartOf(*record, temp);

    bool isFetched = co_await IsPatchWhole(record, temp);
    const bool isThere = !isFetched && co_await IsPatchWhole(record, archive);
    while (!isFetched && !isThere) {
        MakeFolders(FolderOf(temp));    // it may have been deleted while the client runs
        const int64_t offset = GetFileSize(temp);
        const double start = Time::realtime();
        auto request = mPatchRequest =
            Http::Send({.url = url, .file = temp, .offset = offset, .limit = MostBytes(*record)});
        for (bool isDone = false; !isDone; co_await NextFrame()) {
            isDone = request->isDone();
            mAwaitedSize = mTotalDownSize = offset + request->receivedBytes();
            mFailures.OnReceived(request->receivedBytes());
            if (Time::realtime() > start)
                mDownloadSpeed.perSecond = double(request->receivedBytes()) / (Time::realtime() - start);
            GlobalContext::progressInfo().SetDownloadedInfo(mTotalDownSize, mTotalNeedDownSize,
                                                            Floor(mDownloadSpeed.perSecond));
        }
        std::string error = request->failure();
        if (error.empty() && !(isFetched = co_await IsPatchWhole(record, temp))) error = DownloadFailures::OTHER_FILE;
        if (isFetched) break;
        if (request->isGood() || request->status() == 416 || error == Http::TOO_LONG) {    // it can't be continued
            RemoveFile(temp);
            mAwaitedSize = mMostReceived = 0;
        }
        LogHelper::Error(url + ": " + error);
        mChildThreadException(error);
        mFailures.Add(record->name(), error, true);
        co_await RealSeconds(mFailures.PauseOf(record->name()));
    }
    RemoveFile(temp + OWNER);
    while (isFetched) {
        std::string error = co_await Save(true, [=] { return VersionMgr::Put(temp, archive); });
        if (error.empty()) break;
        error = Format("{0}{1}: {2}", DownloadFailures::CAN_NOT_WRITE, archive, error);
        LogHelper::Error(error);
        mChildThreadException(error);
        mFailures.Add(record->name(), error, true);
        co_await RealSeconds(mFailures.PauseOf(record->name()));
    }
    mFailures.Remove(record->name());
    LogHelper::Info("下载完成：==============" + archive);
    mDownloadCompleteQueue.push_back({record, mBatch});
}

Task<bool> HttpDownloadMgr::UnpackPatch(BundleRecord record) {
    const std::string archive = VersionMgr::GetSdFilePath(record->name()), folder = GlobalContext::appMgr->sdAbPath;
    RemoveFile(VersionMgr::GetSdFilePath("diff.txt"));    // of an earlier patch
    int32_t result = co_await Background(
        [=, unpacked = JoinPath(mTempFolder, "patch"), records = GlobalContext::verMgr->fileRecords()] {
            RemoveFolder(unpacked);
            int32_t code = CommonHelper::VxExtract7ZIP(archive, unpacked);
            return code == 1 && !(SyncAll(unpacked) && PutAll(unpacked, folder, *records)) ? -1 : code;
        });
    if (co_await IsForNobody(nullptr)) co_return false;    // after a relogin the next update step needs the archive
    if (result != 1) {
        std::string text =
            GlobalContext::langManager->GetTextFormat(MessageCode::ERROR_RESOURCES_DECOMPRESS_AB, {record->name()});
        LogHelper::Error(Format("{0}, result:{1}", text, result));
        co_await CommonHelper::WaitForConfirm(text);
        co_return false;
    }
    GlobalContext::verMgr->RecordPatchFileDict();
    GlobalContext::verMgr->UpdateFileRecordInSd(record);
    RemoveFile(archive);
    co_return true;
}

void HttpDownloadMgr::RecordDownloadPatchFileInfo() {
    if (mPatchVersionInfo) GlobalContext::verMgr->UpdateFileRecordInSd(mPatchVersionInfo);
}

}
