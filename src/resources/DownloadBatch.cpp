#include "resources/DownloadBatch.h"

#include "base/Text.h"

namespace Orvane {

void DownloadBatch::Add(const BundleRecord& record) {
    if (mGivenUp.contains(record->name())) return;
    if (!mMissing.emplace(record->name(), record).second) return;    // a bundle has a record for each of its assets
    mQueue.push_back(record);
    size += record->size();
    ++mCount;
    ++mUntold;
}

void DownloadBatch::Clear() {
    mQueue.clear();
    mMissing.clear();
    mUntold = 0;
}

bool DownloadBatch::IsMissing(const AssetBundleData& record) const {
    auto missing = mMissing.find(record.name());
    return missing != mMissing.end() && EqualsIgnoreCase(missing->second->md5(), record.md5());
}

void DownloadBatch::End(const BundleRecord& record, bool isAgain) {
    mInFlight.erase(record->name());
    if (!IsMissing(*record)) return;
    if (isAgain) mQueue.push_back(record);
    else mGivenUp.insert(record->name());
}

bool DownloadBatch::Arrive(const AssetBundleData& record) {
    if (!IsMissing(record)) return false;
    mMissing.erase(record.name());
    return true;
}

}
