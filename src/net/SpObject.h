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
struct SpTable;
struct SpText;

// The one value of the protocol: a request's arguments, a decoded reply or event, and everything inside them. Arrays are
// tables whose keys are positions. Copies of a table or text are the same one; it goes back to its pool when the last of
// them is gone, so nobody has to return anything.
//
//     SpObject args = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
//     args.Insert("playerId", int64_t(7));
//     if (SpObject role = reply["player"]) name = role["name"].AsString();
class SpObject {
public:
    enum ArgType : uint8_t { Array, Table, Boolean, String, Int, Long, Null, Double, None };     // None: no object at all
    enum CacheType : uint8_t { SIMPLE, SEND, RECV };

    SpObject() = default;
    template <std::same_as<bool> T> SpObject(T value) : mNumber(value), mType(Boolean) {}
    SpObject(int32_t value) : mNumber(value), mType(Int) {}
    SpObject(int64_t value) : mNumber(value), mType(Long) {}
    SpObject(double value) : mReal(value), mType(Double) {}
    SpObject(float) : mType(Null) {}         // the protocol has none: positions and speeds travel as whole hundredths
    SpObject(std::string_view text);
    SpObject(const std::string& text) : SpObject(std::string_view(text)) {}
    SpObject(const char* text) : SpObject(std::string_view(text)) {}

    SpObject(const SpObject& other) : mNumber(other.mNumber), mType(other.mType) { if (HasNode()) Share(); }
    SpObject(SpObject&& other) noexcept : mNumber(other.mNumber), mType(std::exchange(other.mType, None)) {}
    SpObject& operator=(SpObject other) noexcept {
        std::swap(mNumber, other.mNumber);
        std::swap(mType, other.mType);
        return *this;
    }
    ~SpObject() { if (HasNode()) Release(); }
    void DestroyObj() { *this = {}; }

    explicit operator bool() const { return mType != None; }      // whether there is an object, whatever its value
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
    const std::string& AsString() const;     // empty when it is no text

    // The entries in the order of insertion, as {key, value}; none when it is no table.
    std::span<const SpEntry> AsTable() const&;
    std::span<const SpEntry> AsTable() && = delete;               // the table would be gone at once
    const SpObject& operator[](const SpKey& key) const;           // no object when there is none

    // Replacing a value keeps its place. No object is not inserted; what is no table becomes one.
    void Insert(const SpKey& key, SpObject value);
    void Insert(int32_t key, SpObject value) { Insert(SpKey(std::to_string(key)), std::move(value)); }
    void Append(SpObject value);             // under the number of entries

private:
    friend class SpCache;
    friend class SpCodec;
    explicit SpObject(SpTable* table);
    bool HasNode() const { return mType == Table || mType == String; }
    void Share() const;
    void Release();
    SpTable& MakeTable();
    std::runtime_error Wrong(const char* wanted) const;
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

// What tables and texts have in common. Main thread only, or one thread of their own.
struct SpNode {
    uint32_t holders = 0;
    uint8_t cacheType = SpObject::SIMPLE;
    SpNode* next = nullptr;                  // in the pool
    std::string traceStr;                    // where it was taken, while SpCache::SHOW_STAT is on
};

struct SpText : SpNode {
    std::string text;
};

struct SpTable : SpNode {
    std::vector<SpEntry> entries;
    mutable uint32_t hint = 0;               // entries are mostly asked for in their order: the search goes on from here
    bool isArray = false;                    // the keys are "0", "1" and so on

    const SpObject* Find(const SpKey& key) const {
        for (size_t i = hint; i < entries.size(); ++i) if (entries[i].key == key) return hint = uint32_t(i + 1), &entries[i].value;
        size_t end = hint < entries.size() ? hint : entries.size();
        for (size_t i = 0; i < end; ++i) if (entries[i].key == key) return hint = uint32_t(i + 1), &entries[i].value;
        return nullptr;
    }
};

inline void SpObject::Share() const { ++mNode->holders; }
inline SpObject::SpObject(SpTable* table) : mTable(table), mType(Table) { ++table->holders; }
inline std::span<const SpEntry> SpObject::AsTable() const& {
    return mType == Table ? std::span<const SpEntry>(mTable->entries) : std::span<const SpEntry>();
}

}
