#pragma once
#include <cmath>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Task.h"
#include "core/ByteArrayPool.h"
#include "core/VxSingleton.h"
#include "engine/Event.h"
#include "resources/AssetBundleData.h"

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
    float maxPing = 0;

    void Init() override;
    void Uninit() override;
    void Loop() override;
    void InitDownloadParam();    // takes the limits from the parameter table

    int64_t GetDownloadId(int64_t id) { return id != 0 ? id : ++mdownloadId; }
    Task<> DownloadFiles(int64_t downloadId, std::vector<BundleRecord> files, bool isDownLoadScene);
    void DownloadAfterABs();                         // in the background
    void UpdateDownLoadDatas();                      // the order of the background download has changed
    Task<> DownloadServerAB(BundleRecord record);    // for a loader: the name leaves its set when this ends
    void StopAllDownload();                          // files in flight still come in
    void ClearLastDownloadInfo(bool isClean);
    void InitDownloadInfo() { mTotalDownSize = mTotalNeedDownSize = 0; }

    bool IsPausing(const std::string& name) const { return PauseOf(name) > 0; }    // it has failed a moment ago
    bool GetFileIsDowning(std::string_view name) const { return curDownUrlSet.contains(name); }
    double GetDownloadSpeed() const { return std::floor(mDownloadSpeed.perSecond); }    // bytes
    static bool VertifyingFile(const AssetBundleData& record, const std::string& path);
    static int64_t GetFileSize(const std::string& path);
    static int32_t CompareVersionFileInfo(const BundleRecord& a,
                                          const BundleRecord& b);    // the lower rank first, 0 last
    void ReturnByteArray(Bytes bytes) { mByteArrayPool.Return(std::move(bytes)); }
    void ChangeLimitSpeed();    // of the global limiter, by the ping

    // The patch: one large archive, continued where it broke off.
    static constexpr const char* PATCH_TEMP_NAME = "patch_package.7z";
    Task<> StartDownloadPatchPackage(BundleRecord record);
    Task<bool> UnpackPatch(BundleRecord record);    // false: it failed, and the player wants another try
    void RecordDownloadPatchFileInfo();
    Event<std::string> mChildThreadException;    // why an attempt has failed

private:
    struct Speed {    // measured anew each second
        double perSecond = 0, start = -1;
        int64_t bytes = 0;
        void Add(int64_t size);
    };
    struct Arrived {
        BundleRecord record;
        bool isAwaited;
    };
    using Progress = void (HttpDownloadMgr::*)(int64_t size);

    Task<> StartDownload();
    void PushDownLoadDatas();
    void PushMissingAgain();
    BundleRecord TakeNext();

    Task<> DownloadQueued(BundleRecord record, Progress onProgress, bool isLimitSpeed);
    Task<std::string> DownloadMissABS(BundleRecord record, Progress onProgress,
                                      bool isLimitSpeed);    // "", or why it failed
    Task<std::string> Fetch(BundleRecord record, Progress onProgress, bool isLimitSpeed);
    bool CountFailure(const BundleRecord& record, const std::string& error,
                      bool isAwaited);                                       // false: it was the last try
    static double PauseAfter(int32_t failures, const std::string& error);    // seconds until the next try
    double PauseOf(const std::string& name) const;                           // what is left of it
    void TellTrouble(const std::string& name, const std::string& error);
    void HandleDownloadOneFileFinish(const BundleRecord& record);
    void HandleFileDownloadSuccess(const Arrived& arrived);
    void DownloadedSizeUpdate(int64_t size);
    void HotUpdateDownloadedSizeChange(int64_t size);
    void ShowProgress(int64_t size, int64_t total, const Speed& speed);
    static Task<bool> IsWhole(BundleRecord record, std::string path,
                              bool isNew = false);    // verified by another thread; a new file is on the disk then

    Task<> DownloadPatchPackage(BundleRecord record);
    void StopPatch();
    static void KeepPartOf(const AssetBundleData& record, const std::string& temp);

    std::deque<BundleRecord> mNeedDownloadQueue;
    std::map<std::string, BundleRecord> mCurDownloadingDic;    // of the batch or set in hand: what has not arrived
    std::set<std::string> mDowningFileSet;                     // of these: what is in flight
    std::set<std::string, std::less<>> curDownUrlSet;          // all that is in flight, whoever asked for it
    std::map<std::string, int32_t> mDownloadTimesDic;          // failures
    std::map<std::string, double> mNextTryDic;                 // when a file that has failed may be asked for again
    std::string mTroubled;                                     // the file whose failure is on show
    std::deque<Arrived> mDownloadCompleteQueue;                // one a frame is told of
    int32_t mBatch = 0;                                        // only the latest goes on
    int32_t mRunningBatches = 0;
    bool mIsBackgroundDue = false;    // it was asked for during a batch, and begins after it
    int32_t mOwner = 0;    // grows with each batch or set; what has failed for an earlier one isn't its concern
    int32_t mDownCount = 0,
            mCurDownloadFileCount = 0;    // files of the last batch, and those that are still to be told of
    int32_t COUNT_DOWNLOAD = 0;           // files since the records were written
    int32_t mCountOverSpeedTimes = 0;
    bool mIsCleanLastDownloads = false;    // the background ends when its queue is empty
    int64_t mTotalDownSize = 0, mTotalNeedDownSize = 0, mMainTotalDownSize = 0, mMainTotalNeedDownSize = 0;
    Speed mDownloadSpeed, mMainDownloadSpeed;
    std::string mTempFolder;
    int32_t mLastTemp = 0;
    Ref<Routine> mDownloadloadMissABCoroutine, mPatchDownload;
    std::shared_ptr<Http> mPatchRequest;
    BundleRecord mPatchVersionInfo;
    ByteArrayPool mByteArrayPool{1048576, 4};
};

}
