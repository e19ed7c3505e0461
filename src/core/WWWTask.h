#pragma once
#include <memory>
#include <string>

#include "base/Task.h"
#include "engine/system/Http.h"

namespace Orvane {

// Downloads one small file, in several attempts. After the last it can ask the player whether to try again.
class WWWTask : public Living {
public:
    static const char* const DOWNLOAD_TIPS;

    // timeOut: seconds for each attempt.
    WWWTask(std::string url, int32_t tryCount, bool askForRetryAfterFailed, int32_t timeOut);
    ~WWWTask() { Dispose(); }

    Task<> Execute();
    // The last attempt, once all have ended; null if there was none.
    const std::shared_ptr<Http>& www() const { return mWWW; }
    bool isRequesting() const { return mCurWWW && !mCurWWW->isDone(); }    // else it may wait for the player
    bool isCancelled() const { return mIsCancelled; }

    std::string retryText = DOWNLOAD_TIPS;    // the question to the player; {0} is the file's name
    void Cancell();
    void Dispose();

private:
    Task<bool> Try();    // one series of attempts

    std::shared_ptr<Http> mWWW;
    std::shared_ptr<Http> mCurWWW;    // the running request
    bool mIsCancelled = false;
    const std::string mUrl;
    const int32_t mTryCount;
    const bool mAskForRetry;
    const int32_t mTimeOut;
};

}
