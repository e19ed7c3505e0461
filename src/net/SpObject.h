#pragma once
#include <concepts>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "net/SpKey.h"

namespace Orvane {

struct SpEntry;
struct SpNode;
class SpTable;
struct SpText;

// A value of the protocol: the arguments of a request, a decoded reply or event, and everything inside them. Arrays are
// tables whose keys are positions. Copies share their table or text; it goes back to its pool with the last copy.
//
//     SpObject args = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
//     args.Insert("playerId", int64_t(7));
//     if (SpObject role = reply["player"]) name = role["name"].AsString();
class SpObject {
public:
    enum ArgType : uint8_t {
        Array,
        Table,
        Boolean,
        String,
        Int,
        Long,
        Null,
        Double,
        None
    };    // None: no object at all
    enum CacheType : uint8_t { SIMPLE, SEND, RECV };

    SpObject() = default;
    template <std::same_as<bool> T> SpObject(T value) : mNumber(value), mType(Boolean) {}
    SpObject(int32_t value) : mNumber(value), mType(Int) {}
    SpObject(int64_t value) : mNumber(value), mType(Long) {}
    SpObject(double value) : mReal(value), mType(Double) {}
    SpObject(float) : mType(Null) {}    // the protocol has none: positions and speeds travel as whole hundredths
    SpObject(std::string_view text);
    SpObject(const std::string& text) : SpObject(std::string_view(text)) {}
    SpObject(const char* text) : SpObject(std::string_view(text)) {}

    SpObject(const SpObject& other) : mNumber(other.mNumber), mType(other.mType) {
        if (HasNode()) Share();
    }
    SpObject(SpObject&& other) noexcept : mNumber(other.mNumber), mType(std::exchange(other.mType, None)) {}
    SpObject& operator=(const SpObject& other) { return *this = SpObject(other); }
    SpObject& operator=(SpObject&& other) noexcept {
        SpObject old(std::move(*this));    // may hold the other one
        Take(other);
        return *this;
    }
    ~SpObject() {
        if (HasNode()) Release();
    }
    void DestroyObj() {
        if (HasNode()) Release();
        mType = None;
    }

    explicit operator bool() const { return mType != None; }    // whether there is an object, whatever its value
    ArgType type() const { return mType; }
    int32_t GetCacheType() const;
    bool IsTable() const { return mType == Table; }
    bool IsLong() const { return mType == Long; }
    bool IsInt() const { return mType == Int; }
    bool IsBoolean() const { return mType == Boolean; }
    bool IsString() const { return mType == String; }
    bool IsDouble() const { return mType == Double; }

    // A missing object throws, and so does one that is no Boolean or Int. Long and Double convert.
    bool AsBoolean() const { return mType == Boolean ? mNumber != 0 : throw Wrong("a Boolean"); }
    int32_t AsInt() const { return mType == Int ? int32_t(mNumber) : throw Wrong("an Int"); }
    int64_t AsLong() const { return mType == Long || mType == Int ? mNumber : ConvertToLong(); }
    double AsDouble() const { return mType == Double ? mReal : ConvertToDouble(); }
    const std::string& AsString() const;    // empty when it is no text

    // The entries in the order of insertion, as {key, value}; none when it is no table.
    std::span<const SpEntry> AsTable() const&;
    std::span<const SpEntry> AsTable() && = delete;    // the table would be destroyed before the entries are read
    const SpObject& operator[](SpKey key) const;       // no object when there is none

    // Replacing a value keeps its place. No object is not inserted; what is no table becomes one.
    void Insert(SpKey key, SpObject value);
    void Insert(int32_t key, SpObject value) { Insert(SpKey(std::to_string(key)), std::move(value)); }
    void Append(SpObject value);    // under the number of entries

private:
    friend class SpCache;
    friend class SpCodec;
    friend class SpTable;
    explicit SpObject(SpTable* table);
    bool HasNode() const { return mType == Table || mType == String; }
    void Take(SpObject& other) {    // while this holds no text or table
        mNumber = other.mNumber;
        mType = std::exchange(other.mType, None);
    }
    void Share() const;
    void Release();
    void MakeTable();
    std::runtime_error Wrong(const char* wanted) const;
    static std::runtime_error IsNull(SpKey key);
    static const SpObject NOTHING;
    int64_t ConvertToLong() const;
    double ConvertToDouble() const;

    union {
        int64_t mNumber = 0;
        double mReal;
        SpText* mText;
        SpTable* mTable;
        SpNode* mNode;
    };
    ArgType mType = None;
};

struct SpEntry {
    SpKey key;
    SpObject value;
};

// Base of tables and texts. An object is used by one thread only.
struct SpNode {
    uint32_t holders = 0;
    uint8_t cacheType = SpObject::SIMPLE;
    SpNode* next = nullptr;    // the next one in the pool
    std::string traceStr;      // where it was taken, while SpCache::SHOW_STAT is on
};

struct SpText : SpNode {
    std::string text;
};

// The entries are found by a small index: for each of 64 hashes the last entry that has it.
class SpTable : public SpNode {
public:
    size_t size() const { return mCount; }
    const SpEntry* begin() const { return mPlaces.data(); }
    const SpEntry* end() const { return mPlaces.data() + mCount; }

    SpObject* Find(SpKey key) {
        size_t i = mLast[key.Hash()];
        if (i >= mCount) return nullptr;
        return mPlaces[i].key == key ? &mPlaces[i].value : mPlaces[i].key.Hash() == key.Hash() ? Search(key) : nullptr;
    }
    void Insert(SpKey key, SpObject&& value) {
        if (SpObject* known = Find(key)) *known = std::move(value);
        else {
            mIsArray = false;
            Add(key.Kept(), std::move(value));
        }
    }
    void Append(SpObject&& value);
    void Clear() {
        for (size_t i = 0; i < mCount; ++i)
            if (mPlaces[i].value.HasNode()) mPlaces[i].value.DestroyObj();
        mCount = 0;
        mIsArray = false;
    }

private:
    friend class SpCodec;
    SpObject* Search(SpKey key);
    void Grow();
    [[gnu::always_inline]] void Add(SpKey key, SpObject&& value) {    // one that isn't there yet
        if (mCount == mPlaces.size()) Grow();
        mLast[key.Hash()] = uint16_t(mCount);
        SpEntry& entry = mPlaces[mCount++];
        entry.key = key;
        entry.value.Take(value);
    }

    std::vector<SpEntry> mPlaces;    // those behind the count hold nothing, or a number left from before
    size_t mCount = 0;
    uint16_t mLast[64] = {};    // numbers left from before do no harm: the entry there has another hash
    bool mIsArray = false;      // only ever appended to
};

inline void SpObject::Share() const { ++mNode->holders; }
inline SpObject::SpObject(SpTable* table) : mTable(table), mType(Table) { ++table->holders; }
inline const SpObject& SpObject::operator[](SpKey key) const {
    const SpObject* found = mType == Table ? mTable->Find(key) : mType == None ? throw IsNull(key) : nullptr;
    return found ? *found : NOTHING;
}
inline void SpObject::Insert(SpKey key, SpObject value) {
    if (!value) return;
    if (!IsTable()) MakeTable();
    mTable->Insert(key, std::move(value));
}
inline void SpObject::Append(SpObject value) {
    if (!value) return;
    if (!IsTable()) MakeTable();
    mTable->Append(std::move(value));
}
inline std::span<const SpEntry> SpObject::AsTable() const& {
    return mType == Table ? std::span<const SpEntry>(*mTable) : std::span<const SpEntry>();
}

}
