#pragma once
#include <cmath>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Task.h"
#include "core/ByteArrayPool.h"
#include "core/VxSingleton.h"
#include "engine/system/Event.h"
#include "resources/DownloadBatch.h"
#include "resources/DownloadFailures.h"
#include "resources/RecordMap.h"

namespace Orvane {

class Http;

// Fetches files into the device's folder, and records each one that is whole. A flow step waits for a batch of files, a
// loader for the one that it needs; what is still missing comes in the background, one file at a time.
class HttpDownloadMgr : public VxSingleton<HttpDownloadMgr> {
public:
    int32_t MAX_DOWNLOAD_COUNT = 2;             // files of a batch that are in flight
    int32_t MAX_RETRY_DOWNLOAD_COUNT = 9999;    // for each file
    int32_t mMaxOverSpeedTimes = 60;            // how slow the background may become
    int64_t mdownloadId = 0;
    int32_t coCount = 0;    // files in flight that loaders wait for
    float maxPing = 0;      // milliseconds; nobody measures it: whoever calls ChangeLimitSpeed sets it before

    void Init() override;
    void Uninit() override;
    void Loop() override;
    void InitDownloadParam();    // takes the limits from the parameter table

    int64_t GetDownloadId(int64_t id) { return id != 0 ? id : ++mdownloadId; }
    Task<> DownloadFiles(int64_t downloadId, std::vector<BundleRecord> files, bool isDownLoadScene);
    void DownloadAfterABs();       // in the background, once no batch is waited for
    void UpdateDownLoadDatas();    // the order of the background download has changed
    void StopAllDownload();        // files in flight still come in
    void InitDownloadInfo() { mTotalDownSize = mTotalNeedDownSize = 0; }

    // One try for a loader. After a failure the next one waits until the file doesn't pause any more.
    enum class Fetched { Yes, NotYet, Never };    // Never: after MAX_RETRY_DOWNLOAD_COUNT failures
    Task<Fetched> DownloadServerAB(BundleRecord record);
    bool IsPausing(const std::string& name) const { return mFailures.PauseOf(name) > 0; }    // it has failed lately

    bool GetFileIsDowning(std::string_view name) const { return curDownUrlSet.contains(name); }
    bool isAwaited() const { return (mBatch && mBatch->isRunning) || mPatchDownload; }    // a flow step waits for files
    // Bytes of files that somebody waits for have come since the last call; those of failed tries don't count twice. Also
    // true while such a file is verified and saved, which can take long.
    bool TakeProgress();
    double GetDownloadSpeed() const { return std::floor(mDownloadSpeed.perSecond); }    // bytes
    static bool VertifyingFile(const AssetBundleData& record, const std::string& path);
    static int64_t GetFileSize(const std::string& path);
    static int32_t CompareVersionFileInfo(const BundleRecord& a, const BundleRecord& b);    // lower ranks first, 0 last
    void ReturnByteArray(Bytes bytes) { mByteArrayPool.Return(std::move(bytes)); }    // no download takes it from there
    void ChangeLimitSpeed();    // of GlobalDownloadLimiter, by maxPing; no download asks that one

    // The patch: one large archive, continued where it broke off.
    static constexpr const char* PATCH_TEMP_NAME = "patch_package.7z";
    Task<> StartDownloadPatchPackage(BundleRecord record);
    bool isFetchingPatch() const { return bool(mPatchDownload); }
    Task<bool> UnpackPatch(BundleRecord record);    // false: it failed, and the player wants another try
    void RecordDownloadPatchFileInfo();             // records the archive as applied; UnpackPatch has done so already
    Event<std::string> mChildThreadException;       // why an attempt has failed

private:
    using Batch = std::shared_ptr<DownloadBatch>;
    struct Speed {    // measured anew each second
        double perSecond = 0, start = -1;
        int64_t bytes = 0;
        void Add(int64_t size);
    };
    struct Arrived {
        BundleRecord record;
        Batch batch;    // that waited for it, or null
    };
    // Called with the bytes that are here since the last call, and with how many of them have just been received: a try
    // begins with what an earlier one has left. After a failed one all are taken back, as a negative size.
    using Progress = std::function<void(int64_t size, int64_t received)>;

    Task<> StartDownload(Batch batch);
    void PushDownLoadDatas(DownloadBatch& batch);
    void PushSet(DownloadBatch& batch, const RecordMap<std::string_view>& set);
    void StopBackground();
    static void WithdrawOld(std::vector<BundleRecord> files);

    Task<> DownloadFor(Batch batch, BundleRecord record);
    // "", or why it failed.
    Task<std::string> DownloadMissABS(BundleRecord record, Progress onProgress, bool isLimitSpeed);
    Task<std::string> Fetch(BundleRecord record, Progress onProgress, bool isLimitSpeed);
    bool CountFailure(const BundleRecord& record, const std::string& error, bool isAwaited);    // false: the last try
    static int64_t MostBytes(const AssetBundleData& record);                                    // of a download
    void HandleDownloadOneFileFinish(const BundleRecord& record);
    void HandleFileDownloadSuccess(const Arrived& arrived);
    void DownloadedSizeUpdate(int64_t size, int64_t received, bool isAwaited);
    void HotUpdateDownloadedSizeChange(DownloadBatch& batch, int64_t size, int64_t received);
    void ShowProgress(int64_t size, int64_t total, const Speed& speed);
    static Task<bool> IsWhole(BundleRecord record, std::string path);    // verified by another thread
    // Has another thread verify or save a file that is here. Gives "", or what is wrong.
    Task<std::string> Save(bool isAwaited, std::function<std::string()> work);

    Task<> DownloadPatchPackage(BundleRecord record);
    void StopPatch();
    static void KeepPartOf(const AssetBundleData& record, const std::string& temp);
    Task<bool> IsPatchWhole(BundleRecord record, std::string path);

    Batch mBatch;                                        // the latest that a flow step waits for, or has waited for
    Batch mBackground;                                   // null while nothing comes in the background
    std::set<std::string, std::less<>> curDownUrlSet;    // all that is in flight, whoever asked for it
    DownloadFailures mFailures;
    std::deque<Arrived> mDownloadCompleteQueue;    // for each an event is raised, one in a frame
    int32_t COUNT_DOWNLOAD = 0;                    // files since the records were written
    int32_t mCountOverSpeedTimes = 0;
    int64_t mTotalDownSize = 0, mTotalNeedDownSize = 0;    // of the background, the loaders and the patch
    int64_t mAwaitedSize = 0;                              // what TakeProgress counts beside the batch
    Speed mDownloadSpeed, mMainDownloadSpeed;
    int64_t mMostReceived = 0;    // the highest count that TakeProgress has seen since the batch or patch began
    std::string mTempFolder;
    int32_t mLastTemp = 0;
    int32_t mSaving = 0;                          // files that somebody waits for and that Save works on
    std::map<std::string, std::string> mParts;    // by name and digest: the file that a broken connection has left
    Ref<Routine> mDownloadloadMissABCoroutine, mPatchDownload;
    std::shared_ptr<Http> mPatchRequest;
    BundleRecord mPatchVersionInfo;
    ByteArrayPool mByteArrayPool{1048576, 4};
};

}
