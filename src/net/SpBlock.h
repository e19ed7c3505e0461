#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "net/SpObject.h"

namespace Orvane {

// The memory of one message: a table or text, and all that was decoded along with it. It is freed as a whole, when no
// SpObject outside refers to any part of it.
class SpBlock {
public:
    uint32_t holders = 0;    // SpObjects outside that refer to it
    uint8_t cacheType = SpObject::SIMPLE;
    SpBlock* next = nullptr;    // in the pool
    std::string traceStr;       // where it was taken, while SpCache::SHOW_STAT is on

    SpText* MakeText(std::string_view text) {
        if (mTextCount == mTexts.size()) mTexts.push_back(std::make_unique<SpText>(this));
        SpText* made = mTexts[mTextCount++].get();
        made->text.clear();
        made->text.append(text);    // an assignment takes twice as long
        return made;
    }
    SpTable* MakeTable(const SpNames& names, size_t count);    // with a place for each name; count: how many there are
    SpTable* MakeTable();                                      // empty, with names of its own
    SpTable* MakeArray() { return new (Take<SpTable>(1)) SpTable(this); }
    SpNames& MakeNames();

    void Put(SpObject& place, SpObject&& value);    // keeps the value's block if it is another one
    template <class T> T* Take(size_t count) {
        size_t size = (count * sizeof(T) + sizeof(uint64_t) - 1) / sizeof(uint64_t);
        if (size > mFree) AddMemory(std::max(size, std::max<size_t>(mSize * 2, 64)));
        mFree -= size;
        return reinterpret_cast<T*>(std::exchange(mNext, mNext + size));
    }
    bool IsText() const { return mSize == 0; }
    void Clear();

private:
    void AddMemory(size_t size);

    uint64_t* mNext = nullptr;      // free memory, filled so that it reads as SpObjects of the type None
    size_t mFree = 0, mSize = 0;    // in words of 8 bytes
    std::vector<std::unique_ptr<uint64_t[]>> mMemory;
    std::vector<SpObject> mOthers;    // values of its tables that are in other blocks

    // Entries behind the counts are unused and kept for the next message. Names stay filled in: the next table usually
    // gets the same ones.
    std::vector<std::unique_ptr<SpText>> mTexts;
    std::vector<std::unique_ptr<SpNames>> mNames;
    size_t mTextCount = 0, mNamesCount = 0;
};

inline SpTable* SpBlock::MakeTable(const SpNames& names, size_t count) {
    // The table is followed by its values, their order, and a list that SpCodec::DecodeRecord needs.
    size_t size = sizeof(SpTable) + count * sizeof(SpObject) + (count * 2 + 1) * sizeof(uint16_t);
    auto* table = new (Take<uint8_t>(size)) SpTable(this);
    table->mNames = &names;
    table->mRoom = uint32_t(count);
    table->mValues = reinterpret_cast<SpObject*>(table + 1);
    table->mOrder = reinterpret_cast<uint16_t*>(table->mValues + count);
    return table;
}

}
