#include "net/SpObject.h"

#include <algorithm>
#include <stdexcept>

#include "base/Numbers.h"
#include "base/Text.h"
#include "net/SpCache.h"

namespace Orvane {

SpObject::SpObject(std::string_view text) : mText(SpCache::Instance()->TakeText(text)), mType(String) { Share(); }

void SpObject::Release() {
    if (--mNode->holders == 0) mType == Table ? SpCache::Return(mTable) : SpCache::Return(mText);
}

int32_t SpObject::GetCacheType() const { return mType == Table ? mTable->cacheType : SIMPLE; }

const std::string& SpObject::AsString() const {
    static const std::string none;
    if (mType == None) throw Wrong("a text");
    return mType == String ? mText->text : none;
}

const SpObject SpObject::NOTHING{};

std::runtime_error SpObject::IsNull(SpKey key) {
    return std::runtime_error(std::string(key) + " is read from an object that is null");
}

void SpObject::MakeTable() { *this = SpCache::Instance()->GetCacheSpObj(mType == None ? SEND : SIMPLE); }

SpObject* SpTable::Search(SpKey key) {
    for (size_t i = 0; i < mCount; ++i)
        if (mPlaces[i].key == key) return &mPlaces[i].value;
    return nullptr;
}

void SpTable::Grow() {
    if (mCount > UINT16_MAX) throw std::length_error("a table of the protocol has too many entries");
    mPlaces.resize(std::min<size_t>(mCount * 2 + 8, UINT16_MAX + 1));
}

void SpTable::Append(SpObject&& value) {
    SpKey key = SpKey::At(mCount);
    if (!mIsArray && mCount > 0) return Insert(key, std::move(value));
    mIsArray = true;
    Add(key, std::move(value));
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
