/*
 * Hands out the names and memory of one message, and on Clear readies both for the next.
 */
#include "net/SpBlock.h"

namespace Orvane {

namespace {
    constexpr size_t MOST_NAMES = 64;    // longer lists are not kept for the next table
}

SpNames& SpBlock::MakeNames() {
    if (mNamesCount == mNames.size()) mNames.push_back(std::make_unique<SpNames>());
    return *mNames[mNamesCount++];
}

SpTable* SpBlock::MakeTable() {
    SpNames& names = MakeNames();
    SpTable* table = MakeTable(names, names.size());
    table->mHasOwnNames = true;
    return table;
}

// Earlier pieces stay where they are, because tables already point into them.
void SpBlock::AddMemory(size_t size) {
    mMemory.push_back(std::make_unique_for_overwrite<uint64_t[]>(size));
    mNext = mMemory.back().get();
    std::memset(mNext, SpObject::None, size * sizeof(uint64_t));
    mFree = size;
    mSize += size;
}

void SpBlock::Put(SpObject& place, SpObject&& value) {
    place.SetInner(value);
    // A value of this same block isn't kept, since it would count as a holder and the block could
    // never be freed.
    if (value.HasNode() && value.mNode->block != this) mOthers.push_back(std::move(value));
}

void SpBlock::Clear() {
    mOthers.clear();
    for (size_t i = 0; i < mNamesCount; ++i)
        if (mNames[i]->size() > MOST_NAMES) mNames[i]->Clear();
    mTextCount = mNamesCount = 0;
    if (mMemory.size() > 1) {    // from now on one piece of the same size
        mMemory.clear();
        // After pieces of 64 and 128 words this makes one of 192; mSize goes to 0 first because
        // AddMemory adds to it.
        AddMemory(std::exchange(mSize, 0));
    } else if (size_t used = mSize - mFree) {
        mNext -= used;
        mFree = mSize;
        std::memset(mNext, SpObject::None, used * sizeof(uint64_t));
    }
}

}
