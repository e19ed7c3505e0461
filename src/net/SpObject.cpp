#include "net/SpObject.h"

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

const SpObject& SpObject::operator[](const SpKey& key) const {
    static const SpObject none{};
    if (mType == None) throw std::runtime_error(std::string(key) + " is read from an object that is null");
    const SpObject* found = mType == Table ? mTable->Find(key) : nullptr;
    return found ? *found : none;
}

SpTable& SpObject::MakeTable() {
    if (mType != Table) *this = SpCache::Instance()->GetCacheSpObj(mType == None ? SEND : SIMPLE);
    return *mTable;
}

void SpObject::Insert(const SpKey& key, SpObject value) {
    if (!value) return;
    SpTable& table = MakeTable();
    if (auto* known = const_cast<SpObject*>(table.Find(key))) {
        *known = std::move(value);
        return;
    }
    size_t count = table.entries.size();
    table.isArray = (table.isArray || count == 0) && key == SpKey::At(count);
    table.entries.push_back({key.Kept(), std::move(value)});
}

void SpObject::Append(SpObject value) {
    if (!value) return;
    SpTable& table = MakeTable();
    SpKey key = SpKey::At(table.entries.size());
    table.isArray ? void(table.entries.push_back({key, std::move(value)})) : Insert(key, std::move(value));
}

std::runtime_error SpObject::Wrong(const char* wanted) const {
    static const char* const NAMES[] = {"an Array", "a Table", "a Boolean", "a String", "an Int", "a Long", "Null", "a Double"};
    if (mType == None) return std::runtime_error(std::string("the object is null, not ") + wanted);
    return std::runtime_error(std::string("the value is ") + NAMES[mType] + ", not " + wanted);
}

int64_t SpObject::ConvertToLong() const {
    if (mType == Null) return 0;
    if (mType == Boolean) return mNumber;
    if (mType == Double) return Round(mReal);
    if (mType == String) if (auto number = ParseNumber<int64_t>(mText->text)) return *number;
    throw Wrong("a Long");
}

double SpObject::ConvertToDouble() const {
    if (mType == String) if (auto number = ParseNumber<double>(mText->text)) return *number;
    if (mType == String) throw Wrong("a Double");
    return double(AsLong());
}

}
