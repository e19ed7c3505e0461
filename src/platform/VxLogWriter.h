#pragma once
#include <condition_variable>
#include <mutex>
#include <string>
#include <string_view>

namespace Orvane {

// An open log file. On Android another thread does the writing.
class VxLogWriter {
public:
    // canClear: an existing file is emptied first.
    VxLogWriter(const std::string& folder, std::string_view user, bool canClear);
    ~VxLogWriter();    // waits until everything is written
    VxLogWriter(const VxLogWriter&) = delete;

    void WriteLog(std::string_view text);    // and a line break
    void ClearLog();

private:
    void Write(std::string_view text);
    void WriteWaiting();

    int mFile;
    bool mCanClear;
    bool mHasFailed = false;    // a write has failed; logged only once, since that line comes here, too

    std::mutex mLock;
    std::condition_variable mIdle;
    std::string mWaiting;
    bool mIsBusy = false;
};

}
