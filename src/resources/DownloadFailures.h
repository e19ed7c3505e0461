#pragma once
#include <cstdint>
#include <limits>
#include <map>
#include <string>
#include <string_view>

namespace Orvane {

// Counts how often the download of each file has failed, and says when it may be asked for again. If somebody waits for
// the file, the failure is shown on the progress record.
class DownloadFailures {
public:
    static constexpr std::string_view OTHER_FILE = "not the file of the manifest";
    static constexpr std::string_view CAN_NOT_WRITE = "can not write ";    // the beginning of each error of the disk

    // False: it has failed more than `most` times, and isn't to be asked for again.
    bool Add(const std::string& name, const std::string& error, bool isAwaited,
             int32_t most = std::numeric_limits<int32_t>::max());
    void Remove(const std::string& name);             // called when the file is there
    void OnReceived(int64_t size);                    // called with the bytes that have come of an awaited file
    double PauseOf(const std::string& name) const;    // seconds until it may be asked for; not above 0: now

private:
    void Show(const std::string& name, const std::string& error, bool isLast);
    void Hide();

    std::map<std::string, int32_t> mTimes;
    std::map<std::string, double> mNextTry;    // by Time::realtime
    double mDiskPauseEnd = 0;                  // no file may be asked for before: the disk can't be written
    int32_t mDiskFailures = 0;                 // since the last file that could be written
    std::string mShown;                        // the file whose failure is shown; "": none
    bool mIsShownUntilThere = false;           // bytes that come, also of other files, don't hide it
};

}
