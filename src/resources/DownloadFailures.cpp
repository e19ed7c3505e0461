#include "resources/DownloadFailures.h"

#include <algorithm>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "engine/system/Time.h"
#include "resources/AssetBundleManager.h"
#include "resources/Notices.h"

namespace Orvane {

bool DownloadFailures::Add(const std::string& name, const std::string& error, bool isAwaited, int32_t most) {
    int32_t& times = mTimes[name];
    const bool isLast = times >= most, isDisk = error.starts_with(CAN_NOT_WRITE);
    if (!isLast) ++times;
    // In seconds: from the third failure on one more each time, up to 5; after an error of the disk from the first on.
    const int32_t pause = std::clamp(isDisk ? times : times - 2, 0, 5);
    // Then no other file can be written, either.
    if (isDisk) mDiskPauseEnd = Time::realtime() + std::min(++mDiskFailures, 5);
    if (pause > 0) mNextTry[name] = Time::realtime() + pause;
    if (isLast || (isAwaited && pause > 0)) Show(name, error, isLast);
    // The server hasn't got the file, or has another one: the manifest's name or digest may be damaged.
    if (times >= 3 && (error == OTHER_FILE || error.starts_with("status 4")))
        GlobalContext::assetBundleManager->DistrustManifest();
    if (times >= 4) LogHelper::Error(Format("download failed fileName:{0};error:{1}", name, error));
    return !isLast;
}

void DownloadFailures::Remove(const std::string& name) {
    mTimes.erase(name);
    mNextTry.erase(name);
    mDiskFailures = 0;
    if (mShown == name) Hide();
}

// The network is there again. Whether the disk can be written shows only when the file is there, and a file that was
// given up isn't asked for any more.
void DownloadFailures::OnReceived(int64_t size) {
    if (size > 0 && !mShown.empty() && !mIsShownUntilThere) Hide();
}

double DownloadFailures::PauseOf(const std::string& name) const {
    auto next = mNextTry.find(name);
    return std::max(next == mNextTry.end() ? 0 : next->second, mDiskPauseEnd) - Time::realtime();
}

void DownloadFailures::Show(const std::string& name, const std::string& error, bool isLast) {
    auto& progress = GlobalContext::progressInfo();
    // One more try that has failed doesn't hide a file that was given up, or a disk that can't be written.
    if (mIsShownUntilThere && !isLast && mShown != name && progress.error) return;
    const bool isDisk = error.starts_with(CAN_NOT_WRITE);
    std::string text = Format(
        Notices::Get(isDisk ? MessageCode::ERROR_RESOURCES_SAVE_AB : MessageCode::ERROR_RESOURCES_DOWNLOAD_AB), name);
    if (isDisk) text += "\n" + error.substr(CAN_NOT_WRITE.size());    // the path and the system's reason
    progress.SetError(text);
    mShown = name;
    mIsShownUntilThere = isDisk || isLast;
}

void DownloadFailures::Hide() {
    mShown.clear();
    mIsShownUntilThere = false;
    GlobalContext::progressInfo().SetError({});
}

}
