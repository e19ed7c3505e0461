#pragma once
#include <concepts>
#include <cstdint>
#include <new>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "net/SpNames.h"

namespace Orvane {

class SpBlock;
class SpEntries;
struct SpNode;
class SpTable;
struct SpText;

// A value of the protocol: the arguments of a request, a decoded reply or event, and everything inside them. Arrays are
// tables whose keys are positions. Copies share their table or text. All of a decoded message shares one block of
// memory, which goes back to its pool with the last copy of any part.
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
        None    // no object at all
    };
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
    SpEntries AsTable() const&;
    SpEntries AsTable() && = delete;                // the table would be destroyed before the entries are read
    const SpObject& operator[](SpKey key) const;    // no object when there is none

    // Replacing a value keeps its place. No object is not inserted; what is no table becomes one.
    void Insert(SpKey key, SpObject value);
    void Insert(int32_t key, SpObject value) { Insert(SpKey(std::to_string(key)), std::move(value)); }
    void Append(SpObject value);    // under the number of entries

private:
    friend class SpBlock;
    friend class SpCache;
    friend class SpCodec;
    friend class SpTable;
    explicit SpObject(SpTable* table);
    bool HasNode() const { return mType == Table || mType == String; }
    void Take(SpObject& other) {    // while this holds no text or table
        mNumber = other.mNumber;
        mType = std::exchange(other.mType, None);
    }
    // Sets a value inside of a table without counting a holder: for tables and texts of the same block.
    template <class T>
    requires std::is_arithmetic_v<T>
    void SetInner(T value) { new (this) SpObject(value); }
    void SetInner(SpText* text) { mText = text, mType = String; }
    void SetInner(SpTable* table) { mTable = table, mType = Table; }
    void SetInner(const SpObject& other) { mNumber = other.mNumber, mType = other.mType; }
    void Share() const;
    void Release();
    void MakeTable();
    std::runtime_error Wrong(const char* wanted) const;
    static std::runtime_error IsNull(SpKey key);
    static const SpObject NOTHING;
    static const std::string NO_TEXT;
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

// Base of tables and texts. An object is used by one thread only.
struct SpNode {
    explicit SpNode(SpBlock* block) : block(block) {}
    SpBlock* const block;    // where it lives
};

struct SpText : SpNode {
    using SpNode::SpNode;
    std::string text;
};

// Has a value for each of its names, of the type None where nothing was inserted or decoded.
class SpTable : public SpNode {
public:
    using SpNode::SpNode;
    size_t size() const { return mCount; }
    SpKey KeyAt(size_t i) const { return mOrder ? (*mNames)[mOrder[i]] : SpKey::At(i); }
    const SpObject& ValueAt(size_t i) const { return mValues[mOrder ? mOrder[i] : i]; }

    [[gnu::always_inline]] const SpObject* Find(SpKey key) const {
        size_t place = mNames->Find(key);
        if (place == SpNames::NOWHERE && !mOrder) place = PositionOf(key);
        return place != SpNames::NOWHERE ? &mValues[place] : nullptr;
    }
    void Insert(SpKey key, SpObject&& value);
    void Append(SpObject&& value);

private:
    friend class SpBlock;
    friend class SpCodec;
    size_t PositionOf(SpKey key) const;
    bool IsEntry(size_t place) const;
    size_t AddName(SpKey key);
    void OwnNames();
    void Grow();
    template <class T> void Add(T value) {    // to an array; see SpObject::SetInner
        if (mCount == mRoom) Grow();
        mValues[mCount++].SetInner(value);
    }

    static const SpNames NONE;
    const SpNames* mNames = &NONE;    // those of its type, or its own
    SpObject* mValues = nullptr;
    uint16_t* mOrder = nullptr;    // places of the entries in the order of insertion; null for an array
    uint32_t mCount = 0;
    uint32_t mRoom : 31 = 0;
    bool mHasOwnNames : 1 = false;
};

struct SpEntry {
    SpKey key;
    const SpObject& value;
};

// The entries of a table.
class SpEntries {
public:
    explicit SpEntries(const SpTable* table) : mTable(table) {}
    struct Iterator {
        const SpTable* table;
        size_t at;
        // `const SpEntry`, so that `auto&` can bind to it.
        const SpEntry operator*() const { return {table->KeyAt(at), table->ValueAt(at)}; }
        Iterator& operator++() {
            ++at;
            return *this;
        }
        bool operator==(const Iterator& other) const { return at == other.at; }
    };
    size_t size() const { return mTable ? mTable->size() : 0; }
    bool empty() const { return size() == 0; }
    SpEntry operator[](size_t i) const { return *Iterator{mTable, i}; }
    Iterator begin() const { return {mTable, 0}; }
    Iterator end() const { return {mTable, size()}; }

private:
    const SpTable* mTable;
};

[[gnu::always_inline]] inline const SpObject& SpObject::operator[](SpKey key) const {
    if (mType != Table) return mType == None ? throw IsNull(key) : NOTHING;
    const SpObject* found = mTable->Find(key);
    return found ? *found : NOTHING;
}
inline const std::string& SpObject::AsString() const {
    if (mType == String) return mText->text;
    return mType == None ? throw Wrong("a text") : NO_TEXT;
}
inline SpEntries SpObject::AsTable() const& { return SpEntries(mType == Table ? mTable : nullptr); }

}
