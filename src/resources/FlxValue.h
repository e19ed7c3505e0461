#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Value.h"
#include "base/Vector.h"

namespace Orvane {

class FlxMap;
class FlxVector;

// A text inside a table, seen in place; it becomes a std::string where one is asked for.
struct FlxText : std::string_view {
    FlxText(const char* text, size_t size) : std::string_view(text, size) {}
    operator std::string() const { return std::string(*this); }
};

// A value of a FlexBuffers table, read in place. It keeps the table's bytes, so rows outlive a reload. What is missing
// is null and reads as 0, false or empty; reading a value as something that it isn't throws. Main thread only.
class FlxValue {
public:
    FlxValue() = default;
    static FlxValue Parse(std::string bytes);        // verifies them once; throws when they are damaged
    static std::string Write(const Value& value);    // the bytes of a table

    bool IsNull() const { return mType == 0; }
    bool IsMap() const;
    bool IsVector() const;
    bool IsText() const;
    int32_t AsInt() const;    // the low 32 bits
    int64_t AsLong() const;
    float AsFloat() const { return float(AsDouble()); }
    double AsDouble() const;
    bool AsBool() const;
    FlxText AsString() const;
    FlxMap AsMap() &&;    // of a temporary: takes over its reference to the table
    FlxMap AsMap() const&;
    FlxVector AsVector() const;

    Value ToValue() const;    // a copy, with all that is in it
    std::string ToJson() const;

private:
    friend class FlxMap;
    friend class FlxVector;
    using Data = std::shared_ptr<const uint8_t>;    // into the table, which it keeps

    FlxValue(Data data, uint8_t parentWidth, uint8_t byteWidth, uint8_t type)
        : mData(std::move(data)), mParentWidth(parentWidth), mByteWidth(byteWidth), mType(type) {}
    std::string_view Blob() const;
    void AppendJson(std::string& json) const;
    [[noreturn]] void Refuse(const char* wanted) const;

    Data mData;
    uint8_t mParentWidth = 0;
    uint8_t mByteWidth = 0;
    uint8_t mType = 0;
};

// A row, or a table of rows. Its keys are in alphabetical order.
class FlxMap {
public:
    int32_t length() const { return mLength; }
    int32_t KeyIndex(std::string_view key, int32_t guess = -1) const;    // looks at `guess` first; -1: missing
    FlxValue operator[](std::string_view key) const { return ValueAt(KeyIndex(key)); }
    FlxText KeyAt(int32_t index) const;
    FlxValue ValueAt(int32_t index) const;
    FlxValue Peek(int32_t index) const;    // to be read at once: unlike others it doesn't keep the table's bytes

private:
    friend class FlxValue;
    FlxValue ValueAt(int32_t index, FlxValue::Data owner) const;

    FlxValue::Data mData;
    int32_t mLength = 0;
    uint8_t mByteWidth = 0;
};

// The values of one key in many rows. Rows of a table are alike, so it looks first where the last one had the key.
class FlxColumn {
public:
    explicit FlxColumn(std::string_view key) : mKey(key) {}
    FlxValue Peek(const FlxMap& row) { return row.Peek(mIndex = row.KeyIndex(mKey, mIndex)); }

private:
    std::string_view mKey;
    int32_t mIndex = -1;
};

class FlxVector {
public:
    int32_t length() const { return mLength; }
    FlxValue operator[](int32_t index) const { return ValueAt(index, mData); }    // null outside
    FlxValue Peek(int32_t index) const { return ValueAt(index, nullptr); }        // doesn't keep the table's bytes
    Vector3 ToVector3() const;                                                    // exactly three numbers, else zero

private:
    friend class FlxValue;
    FlxValue ValueAt(int32_t index, FlxValue::Data owner) const;

    FlxValue::Data mData;
    int32_t mLength = 0;
    uint8_t mByteWidth = 0;
    uint8_t mElementType = 0;    // 0: each element has a type of its own
};

}
