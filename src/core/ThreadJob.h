#pragma once
#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/Value.h"

namespace Orvane {

// Long work on a thread of its own. The main thread starts it, once, and asks for its progress. Made by
// std::make_shared, since the thread shares it.
class ThreadJob : public std::enable_shared_from_this<ThreadJob> {
public:
    virtual ~ThreadJob() = default;

    void Start();
    Task<> Execute();    // starts it, and ends when it has finished
    bool Finished() const { return mFinished.load(std::memory_order_acquire); }    // also before the start
    std::string Error() const { return Finished() ? mError : std::string(); }      // "": none
    virtual float Progress() { return mProgress; }                                 // 0 to 1
    virtual int32_t TotalCount() const { return 0; }
    virtual int32_t ProcessedCount() const { return 0; }

protected:
    // Called on the thread:
    virtual void Run() {}
    // The last call. Finished() is true from then on.
    virtual void OnJobEnd() { mFinished.store(true, std::memory_order_release); }

    std::atomic<float> mProgress = 0;
    std::string mError;

private:
    void DoJob();
    std::atomic<bool> mFinished = true;
    bool mIsStarted = false;
};

// Unpacks archives into a folder, in order, up to the first that fails.
class DecompressJob : public ThreadJob {
public:
    static constexpr float MBPS = 2097152;    // bytes a second: a guess, for the progress

    DecompressJob(std::string destDirPath, std::vector<std::string> srcFilePaths, bool deleteSrcFile);
    float Progress() override;                                     // never goes back
    int32_t TotalCount() const override { return mTotalCount; }    // 0 once it has ended
    int32_t ProcessedCount() const override { return mFileCountDecompressed; }

private:
    void Run() override;
    void OnJobEnd() override;

    const std::string mDestDirPath;
    const bool mDeleteSrcFile;
    std::vector<std::string> mSrcFilePaths;    // used by the thread only
    std::atomic<int32_t> mTotalCount, mFileCountDecompressed = 0;
    std::atomic<double> mDecompressionStartTime = -1;    // of the current archive; -1: between two
    std::atomic<float> mDecompressionTotalSecs = 0;      // estimated duration of the current archive
    float mLastProgress = 0;                             // used by the main thread only
};

class WriteFileJob : public ThreadJob {
public:
    static constexpr size_t WRITE_SIZE_PER_TIME = 10485760;

    WriteFileJob(std::string destFilePath, Bytes data)
        : mDestFilePath(std::move(destFilePath)), mData(std::move(data)) {}

private:
    void Run() override;
    void OnJobEnd() override;

    const std::string mDestFilePath;
    Bytes mData;
};

}
