#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>

#include "resources/AssetBundleData.h"

namespace Orvane {

// Files that are fetched for one purpose: those that a flow step waits for, or those that come in the background. The
// tasks that fetch them hold it, so that what has failed is queued again where it belongs, even when others have begun.
class DownloadBatch {
public:
    void Add(const BundleRecord& record);
    void Clear();    // drops the files that wait; those in flight are still finished

    // The next file that may be asked for, in flight from here on until End. Null: none at the moment.
    template <class F> BundleRecord TakeNext(F mayBeAsked) {
        for (size_t i = 0; i < mQueue.size(); ++i) {
            BundleRecord record = mQueue[i];
            const bool isMissing = IsMissing(*record);
            if (isMissing && !mayBeAsked(*record)) continue;
            mQueue.erase(mQueue.begin() + long(i--));    // another batch may have fetched it
            if (!isMissing) continue;
            mInFlight.insert(record->name());
            return record;
        }
        return nullptr;
    }
    void End(const BundleRecord& record, bool isAgain);    // again: it has failed, and goes to the end of the queue
    bool Arrive(const AssetBundleData& record);    // called for each file that is there; false: not one of this batch
    void Tell() { mUntold -= mUntold > 0; }        // called when the event for a file that has arrived was raised

    bool isComplete() const { return mMissing.empty(); }
    bool isIdle() const { return mQueue.empty() && mInFlight.empty(); }    // what is still missing has been given up
    int32_t inFlight() const { return int32_t(mInFlight.size()); }
    int32_t count() const { return mCount; }
    int32_t untold() const { return mUntold; }    // files that are missing, or whose arrival wasn't reported yet

    int64_t size = 0, received = 0;    // bytes
    bool isRunning = false;            // a task waits for all of them

private:
    bool IsMissing(const AssetBundleData& record) const;

    std::deque<BundleRecord> mQueue;
    std::map<std::string, BundleRecord, std::less<>> mMissing;
    std::set<std::string> mInFlight, mGivenUp;
    int32_t mCount = 0, mUntold = 0;
};

}
