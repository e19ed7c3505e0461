#include "net/SpObject.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "base/Numbers.h"
#include "base/Text.h"
#include "net/SpCache.h"

namespace Orvane {

SpObject::SpObject(std::string_view text) : mText(SpCache::Instance()->Take(SIMPLE)->MakeText(text)), mType(String) {
    Share();
}
SpObject::SpObject(SpTable* table) : mTable(table), mType(Table) { Share(); }

void SpObject::Share() const { ++mNode->block->holders; }
void SpObject::Release() {
    if (--mNode->block->holders == 0) SpCache::Return(mNode->block);
}

int32_t SpObject::GetCacheType() const { return mType == Table ? mTable->block->cacheType : SIMPLE; }

const SpObject SpObject::NOTHING{};
const std::string SpObject::NO_TEXT;
const SpNames SpTable::NONE;

std::runtime_error SpObject::IsNull(SpKey key) {
    return std::runtime_error(std::string(key) + " is read from an object that is null");
}

void SpObject::MakeTable() { *this = SpCache::Instance()->GetCacheSpObj(mType == None ? SEND : SIMPLE); }

void SpObject::Insert(SpKey key, SpObject value) {
    if (!value) return;
    if (!IsTable()) MakeTable();
    mTable->Insert(key, std::move(value));
}

void SpObject::Append(SpObject value) {
    if (!value) return;
    if (!IsTable()) MakeTable();
    mTable->Append(std::move(value));
}

size_t SpTable::PositionOf(SpKey key) const {
    auto position = ParseNumber<uint32_t>(key.text());
    return position && *position < mCount && SpKey::At(*position) == key ? *position : SpNames::NOWHERE;
}

// A decoded record can have entries without a value: nested records that don't fit their type.
bool SpTable::IsEntry(size_t place) const {
    return mValues[place] ||
           (block->cacheType == SpObject::RECV && std::find(mOrder, mOrder + mCount, place) < mOrder + mCount);
}

void SpTable::Grow() {
    uint32_t room = mRoom * 2 + 8;
    SpObject* values = block->Take<SpObject>(room);
    for (uint32_t i = 0; i < mRoom; ++i) values[i].SetInner(mValues[i]);
    mValues = values;
    if (mOrder) mOrder = std::copy_n(mOrder, mCount, block->Take<uint16_t>(room)) - mCount;
    mRoom = room;
}

// Copies the names, so that further ones can be added.
void SpTable::OwnNames() {
    SpNames& names = block->MakeNames();
    names.Clear();
    if (!mOrder) {
        if (mCount > UINT16_MAX) throw std::length_error("a table of the protocol has too many entries");
        mOrder = block->Take<uint16_t>(mRoom);
        std::iota(mOrder, mOrder + mCount, uint16_t(0));
        for (size_t i = 0; i < mCount; ++i) names.Add(SpKey::At(i));
    }
    for (size_t i = 0; i < mNames->size(); ++i) names.Add((*mNames)[i]);
    mNames = &names;
    mHasOwnNames = true;
}

size_t SpTable::AddName(SpKey key) {
    if (!mHasOwnNames) OwnNames();
    size_t place = mNames->size();
    if (place > UINT16_MAX) throw std::length_error("a table of the protocol has too many entries");
    if (place >= mRoom) Grow();
    const_cast<SpNames*>(mNames)->Add(key.Kept());
    return place;
}

void SpTable::Insert(SpKey key, SpObject&& value) {
    bool isOther = mCount == 0 && mHasOwnNames && (*mNames)[0] != key;
    if (isOther) const_cast<SpNames*>(mNames)->Clear();    // they come from the block's last table
    const SpObject* known = Find(key);
    size_t place = known ? size_t(known - mValues) : AddName(key);
    if (mOrder && !IsEntry(place)) mOrder[mCount++] = uint16_t(place);
    block->Put(mValues[place], std::move(value));
}

void SpTable::Append(SpObject&& value) {
    if (mOrder && mCount > 0) return Insert(SpKey::At(mCount), std::move(value));
    mNames = &NONE;
    mHasOwnNames = false;
    mOrder = nullptr;
    if (mCount == mRoom) Grow();
    block->Put(mValues[mCount++], std::move(value));
}

std::runtime_error SpObject::Wrong(const char* wanted) const {
    static const char* const NAMES[] = {"an Array", "a Table", "a Boolean", "a String",
                                        "an Int",   "a Long",  "Null",      "a Double"};
    if (mType == None) return std::runtime_error(std::string("the object is null, not ") + wanted);
    return std::runtime_error(std::string("the value is ") + NAMES[mType] + ", not " + wanted);
}

int64_t SpObject::ConvertToLong() const {
    if (mType == Null) return 0;
    if (mType == Boolean) return mNumber;
    if (mType == Double) return Round(mReal);
    if (mType == String)
        if (auto number = ParseNumber<int64_t>(mText->text)) return *number;
    throw Wrong("a Long");
}

double SpObject::ConvertToDouble() const {
    if (mType == String)
        if (auto number = ParseNumber<double>(mText->text)) return *number;
    if (mType == String) throw Wrong("a Double");
    return double(AsLong());
}

}
