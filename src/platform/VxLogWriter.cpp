/*
 * Writes log lines to one file per day and user. On Android the lines gather in mWaiting and a
 * single background task writes them; elsewhere the caller writes directly. mIsBusy, guarded by
 * mLock, tells whether that task is running, and the destructor and ClearLog wait for it to end.
 */
#include "platform/VxLogWriter.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "core/LogHelper.h"
#include "engine/system/App.h"
#include "engine/system/Background.h"

namespace Orvane {

VxLogWriter::VxLogWriter(const std::string& folder, std::string_view user, bool canClear) : mCanClear(canClear) {
    MakeFolders(folder);
    // The user's name comes from outside, and must not lead to another folder.
    std::string name = Replace(Replace(user, "/", "_"), "\\", "_");
    std::string path = Format("{0}/log_{1}_{2}.txt", folder, DateTime::Local().ToText("yyyyMMdd"), name);
    mFile = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | (canClear ? O_TRUNC : O_APPEND), 0600);
    // The mode given to open counts only for a new file; fchmod also narrows an existing one.
    if (mFile < 0 || fchmod(mFile, 0600) != 0)    // for this user of the system alone: the log may name the player
        LogHelper::Error(path + ": " + FileError());
}

VxLogWriter::~VxLogWriter() {
    std::unique_lock guard(mLock);
    mIdle.wait(guard, [this] { return !mIsBusy; });
    if (mFile >= 0) close(mFile);
}

void VxLogWriter::WriteLog(std::string_view text) {
    std::string lines(text);
    lines += '\n';
    if (App::platform != Platform::Android) return Write(lines);
    std::lock_guard guard(mLock);
    mWaiting += lines;
    if (!mIsBusy) RunInBackground([this] { WriteWaiting(); });
    // Still under the lock, so the task cannot clear the flag before it is set.
    mIsBusy = true;
}

void VxLogWriter::WriteWaiting() {
    std::unique_lock guard(mLock);
    while (!mWaiting.empty()) {
        std::string lines = std::exchange(mWaiting, {});
        // Unlocked while writing, so callers can add lines without waiting for the disk; the loop
        // picks those up.
        guard.unlock();
        Write(lines);
        guard.lock();
    }
    mIsBusy = false;
    mIdle.notify_all();
}

void VxLogWriter::Write(std::string_view text) {
    while (mFile >= 0 && !text.empty()) {
        ssize_t written = write(mFile, text.data(), text.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0 && !std::exchange(mHasFailed, true))
            LogHelper::Error(std::string("Can not write the log file: ") + FileError());
        // The rest of the text is dropped.
        if (written < 0) return;
        mHasFailed = false;
        text.remove_prefix(size_t(written));
    }
}

void VxLogWriter::ClearLog() {
    std::unique_lock guard(mLock);
    mIdle.wait(guard, [this] { return !mIsBusy; });
    if (!mCanClear || mFile < 0) return;
    // Truncating leaves the file position alone; without the seek the next write would leave a gap
    // of zero bytes.
    if (ftruncate(mFile, 0) == 0) lseek(mFile, 0, SEEK_SET);
}

}
