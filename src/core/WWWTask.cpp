#include "core/WWWTask.h"

#include <algorithm>

#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "engine/system/Waits.h"

namespace Orvane {

const char* const WWWTask::DOWNLOAD_TIPS =
    "E133 Tải file: {0} thất bại, vui lòng kiểm tra thiết bị mạng/đường truyền của bạn và mở lại game";

WWWTask::WWWTask(std::string url, int32_t tryCount, bool askForRetryAfterFailed, int32_t timeOut)
    : mUrl(std::move(url)), mTryCount(std::max(tryCount, 1)), mAskForRetry(askForRetryAfterFailed), mTimeOut(timeOut) {}

Task<> WWWTask::Execute() {
    mCurWWW = mWWW = nullptr;
    mIsCancelled = false;
    while (!co_await Try() && !mIsCancelled && mAskForRetry)
        co_await CommonHelper::WaitForConfirm(Format(retryText, FileNameOf(mUrl)));
    mWWW = std::exchange(mCurWWW, nullptr);
}

Task<bool> WWWTask::Try() {
    for (int32_t i = 0; i < mTryCount && Http::IsUrl(mUrl); ++i) {
        mCurWWW = Http::Get(CommonHelper::GetUrlWithTimestamp(mUrl), mTimeOut);
        while (mCurWWW && !mCurWWW->isDone()) co_await NextFrame();
        if (mIsCancelled || (mCurWWW && mCurWWW->isGood())) co_return true;    // none: disposed meanwhile
        if (mCurWWW) LogHelper::Warning(mUrl + ": " + mCurWWW->failure());
    }
    co_return false;
}

void WWWTask::Cancell() {
    if (mCurWWW && mCurWWW->isDone()) return;
    mIsCancelled = true;
    if (mCurWWW) mCurWWW->Abort();
    mCurWWW = nullptr;
}

void WWWTask::Dispose() {
    if (mCurWWW) mCurWWW->Abort();
    mCurWWW = mWWW = nullptr;
}

}
