/*
 * Runs long work on a thread of its own while the main thread polls for the result. Start launches
 * DoJob, which calls Run and then OnJobEnd. The base OnJobEnd stores mFinished with release order
 * and Finished reads it with acquire, so mError can be read once the job counts as finished. The
 * subclasses unpack archives and write a file, and publish their progress through atomics.
 */
#include "core/ThreadJob.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <system_error>
#include <thread>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/system/Log.h"
#include "engine/system/Waits.h"

namespace Orvane {

void ThreadJob::Start() {
    if (std::exchange(mIsStarted, true)) return;
    mFinished = false;
    // The thread's own pointer keeps the job alive even if its starter lets go of it.
    std::thread thread([self = shared_from_this()] { self->DoJob(); });
    if (Clock::IsSet()) thread.join();    // so that a run under a test's clock repeats exactly
    else thread.detach();
}

Task<> ThreadJob::Execute() {
    auto self = shared_from_this();
    Start();
    while (!Finished()) co_await NextFrame();
}

void ThreadJob::DoJob() {
    mProgress = 0;
    try {
        Run();
    } catch (...) { mError = TextOf(std::current_exception()); }
    // Reached after an exception too, else Execute would wait forever.
    OnJobEnd();
}

DecompressJob::DecompressJob(std::string destDirPath, std::vector<std::string> srcFilePaths, bool deleteSrcFile)
    : mDestDirPath(std::move(destDirPath)),
      mDeleteSrcFile(deleteSrcFile),
      mSrcFilePaths(std::move(srcFilePaths)),
      mTotalCount(int32_t(mSrcFilePaths.size())) {}

void DecompressJob::Run() {
    for (auto& path : mSrcFilePaths) {
        try {
            // Set before the start time, so that Progress() never pairs a new start with an old
            // estimate. 4194304 bytes give 2 seconds.
            mDecompressionTotalSecs = float(std::filesystem::file_size(path)) / MBPS;
            mDecompressionStartTime = Clock::Stopwatch();
            int32_t result = CommonHelper::VxExtract7z(path, mDestDirPath);
            if (result != 0 && GlobalConstant::isTestUpdate) result = 999;
            if (mDeleteSrcFile) RemoveFile(path);
            if (result != 0) {
                mError = Format("DecompressJob failed. Can not decompress {0}, result:{1}.", path, result);
                return;
            }
        } catch (const std::exception& error) {
            mError = Format("DecompressJob failed. src:{0} exception:{1}.", path, error.what());
            return;
        }
        // Before the count goes up, else Progress() counts this archive twice for a moment.
        mDecompressionStartTime = -1;
        ++mFileCountDecompressed;
    }
}

void DecompressJob::OnJobEnd() {
    mSrcFilePaths.clear();
    // With a total of 0, Progress() gives 1, also after a failure.
    mTotalCount = 0;
    ThreadJob::OnJobEnd();
}

float DecompressJob::Progress() {
    int32_t total = mTotalCount, done = mFileCountDecompressed;
    if (done >= total) return 1;
    double start = mDecompressionStartTime;
    double part =
        start < 0 ? 0 : std::min((Clock::Stopwatch() - start) / std::max(double(mDecompressionTotalSecs), 1e-6), 1.0);
    // With 1 of 4 archives done and the next halfway through its estimate, this is (1 + 0.5) / 4 =
    // 0.375. The maximum hides the dip between two archives, when the start time is cleared but
    // the count is still old.
    return mLastProgress = std::max(mLastProgress, float((done + part) / total));
}

void WriteFileJob::Run() {
    auto check = [](bool isGood) {
        if (!isGood) throw std::system_error(errno, std::generic_category());
    };
    try {
        int file = open(mDestFilePath.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
        check(file >= 0);
        // Closes the file when a check throws; the normal path sets it to -1 first.
        std::unique_ptr<int, void (*)(int*)> closes(&file, [](int* open) {
            if (*open >= 0) close(*open);
        });
        for (size_t at = 0; at < mData.size();) {
            ssize_t count = write(file, mData.data() + at, std::min(WRITE_SIZE_PER_TIME, mData.size() - at));
            if (count < 0 && errno == EINTR) continue;
            check(count > 0);
            at += size_t(count);
            mProgress = float(double(at) / double(mData.size()));
        }
        // Checked, since close can still report a failed write.
        check(close(std::exchange(file, -1)) == 0);
    } catch (const std::exception& error) {
        mError = Format("WriteFileJob failed. dst:{0} error:{1}.", mDestFilePath, error.what());
        LogHelper::Error(mError);
    }
}

void WriteFileJob::OnJobEnd() {
    mData = {};
    ThreadJob::OnJobEnd();
}

}
