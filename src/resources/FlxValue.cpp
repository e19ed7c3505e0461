#include "resources/FlxValue.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <stdexcept>

#include <flatbuffers/flexbuffers.h>

#include "base/Numbers.h"
#include "base/Text.h"

namespace Orvane {

using namespace flexbuffers;

namespace {
    const uint8_t* Follow(const uint8_t* offset, uint8_t width) { return offset - ReadUInt64(offset, width); }

    // Key texts end with a NUL, the last one at the latest with the one that std::string puts behind its content.
    int Compare(std::string_view key, const char* other) {
        for (char c : key) {
            if (c != *other || !c) return uint8_t(c) > uint8_t(*other) || !c ? 1 : -1;
            ++other;
        }
        return *other ? -1 : 0;
    }

    template <class Offset> int32_t Search(std::string_view key, const uint8_t* keys, int32_t count, int32_t guess) {
        int32_t low = 0, high = count;
        int32_t middle = guess >= 0 && guess < count ? guess : count / 2;
        for (; low < high; middle = (low + high) / 2) {
            const uint8_t* offset = keys + size_t(middle) * sizeof(Offset);
            int order = Compare(key, reinterpret_cast<const char*>(offset - flatbuffers::ReadScalar<Offset>(offset)));
            if (order == 0) return middle;
            (order < 0 ? high : low) = order < 0 ? middle : middle + 1;
        }
        return -1;
    }

    // Whether JSON knows a backslash with these characters behind it.
    bool IsEscape(std::string_view behind) {
        if (behind.empty()) return false;
        if (behind[0] != 'u') return Contains("\\bfnrt", behind.substr(0, 1));
        const std::string_view digits = behind.substr(1, 4);
        return digits.size() == 4 && std::ranges::all_of(digits, [](uint8_t c) { return std::isxdigit(c); });
    }

    // Tables write a line break as \n, two characters. Scripts get it as one: a backslash that begins an escape of JSON
    // isn't doubled.
    void AppendText(std::string& json, std::string_view text) {
        json += '"';
        for (size_t i = 0; i < text.size(); ++i) {
            const char c = text[i];
            switch (c) {
                case '\\':
                    json += c;
                    json += IsEscape(text.substr(i + 1)) ? text[++i] : c;
                    break;
                case '"': json += "\\\""; break;
                case '/': json += "\\/"; break;
                case '\n': json += "\\n"; break;
                case '\r': json += "\\r"; break;
                case '\t': json += "\\t"; break;
                default:
                    if (uint8_t(c) < 0x20) json += "\\u00" + ToHex(&c, 1);
                    else json += c;
            }
        }
        json += '"';
    }

    void Add(Builder& builder, const Value& value) {
        size_t start = 0;
        switch (value.type()) {
            case Value::BOOL: return builder.Bool(value.ToBool());
            case Value::INT:
            case Value::LONG: return builder.Int(value.ToLong());
            case Value::FLOAT: return builder.Float(value.ToFloat());
            case Value::DOUBLE: return builder.Double(value.ToDouble());
            case Value::TEXT: return void(builder.String(value.text()));
            case Value::BYTES: return void(builder.Blob(*value.If<Bytes>()));
            case Value::LIST:
                start = builder.StartVector();
                for (auto& item : value.list()) Add(builder, item);
                return void(builder.EndVector(start, false, false));
            case Value::MAP:
                start = builder.StartMap();
                for (auto& [key, item] : value.map()) {
                    builder.Key(key);
                    Add(builder, item);
                }
                return void(builder.EndMap(start));
            default: return builder.Null();
        }
    }
}

std::string FlxValue::Write(const Value& value) {
    Builder builder;
    Add(builder, value);
    builder.Finish();
    return {builder.GetBuffer().begin(), builder.GetBuffer().end()};
}

FlxValue FlxValue::Parse(std::string bytes) {
    auto table = std::make_shared<const std::string>(std::move(bytes));
    auto* begin = reinterpret_cast<const uint8_t*>(table->data());
    size_t size = table->size();
    if (size < 3 || !Verifier(begin, size, nullptr, false).VerifyBuffer())    // not every writer aligns
        throw std::runtime_error(Format("Invalid buffer {0}", size));
    uint8_t width = begin[size - 1], type = begin[size - 2];
    return {Data(table, begin + size - 2 - width), width, uint8_t(1 << (type & 3)), uint8_t(type >> 2)};
}

bool FlxValue::IsMap() const { return mType == FBT_MAP; }
bool FlxValue::IsVector() const {
    return mType == FBT_VECTOR || IsTypedVector(Type(mType)) || IsFixedTypedVector(Type(mType));
}
bool FlxValue::IsText() const { return mType == FBT_STRING || mType == FBT_KEY; }

int32_t FlxValue::AsInt() const { return Low32(AsLong()); }

int64_t FlxValue::AsLong() const {
    switch (mType) {
        case FBT_NULL: return 0;
        case FBT_INT: return ReadInt64(mData.get(), mParentWidth);
        case FBT_UINT:
        case FBT_BOOL: return int64_t(ReadUInt64(mData.get(), mParentWidth));
        case FBT_INDIRECT_INT: return ReadInt64(Follow(mData.get(), mParentWidth), mByteWidth);
        case FBT_INDIRECT_UINT: return int64_t(ReadUInt64(Follow(mData.get(), mParentWidth), mByteWidth));
        case FBT_FLOAT:
        case FBT_INDIRECT_FLOAT: return Truncate(AsDouble());
        default: Refuse("convertible to long");
    }
}

double FlxValue::AsDouble() const {
    switch (mType) {
        case FBT_FLOAT: return ReadDouble(mData.get(), mParentWidth);
        case FBT_INDIRECT_FLOAT: return ReadDouble(Follow(mData.get(), mParentWidth), mByteWidth);
        case FBT_NULL:
        case FBT_INT:
        case FBT_UINT:
        case FBT_BOOL:
        case FBT_INDIRECT_INT:
        case FBT_INDIRECT_UINT: return double(AsLong());
        default: Refuse("convertible to double");
    }
}

bool FlxValue::AsBool() const {
    if (mType == FBT_FLOAT || mType == FBT_INDIRECT_FLOAT) return AsDouble() != 0;
    return AsLong() != 0;
}

FlxText FlxValue::AsString() const {
    if (IsNull()) return {"", 0};
    if (!IsText()) Refuse("convertible to string");
    const uint8_t* text = Follow(mData.get(), mParentWidth);
    auto* chars = reinterpret_cast<const char*>(text);
    return {chars, mType == FBT_KEY ? strlen(chars) : size_t(ReadUInt64(text - mByteWidth, mByteWidth))};
}

FlxMap FlxValue::AsMap() const& { return FlxValue(*this).AsMap(); }

FlxMap FlxValue::AsMap() && {
    FlxMap map;
    if (IsNull()) return map;
    if (!IsMap()) Refuse("a map.");
    const uint8_t* data = Follow(mData.get(), mParentWidth);
    map.mData = Data(std::move(mData), data);
    map.mByteWidth = mByteWidth;
    map.mLength = int32_t(ReadUInt64(data - mByteWidth, mByteWidth));
    return map;
}

FlxVector FlxValue::AsVector() const {
    FlxVector vector;
    if (IsNull()) return vector;
    if (!IsVector()) Refuse("a vector.");
    vector.mData = Data(mData, Follow(mData.get(), mParentWidth));
    vector.mByteWidth = mByteWidth;
    if (IsFixedTypedVector(Type(mType))) {
        uint8_t length = 0;
        vector.mElementType = ToFixedTypedVectorElementType(Type(mType), &length);
        vector.mLength = length;
        return vector;
    }
    vector.mLength = int32_t(ReadUInt64(vector.mData.get() - mByteWidth, mByteWidth));
    if (mType != FBT_VECTOR) vector.mElementType = ToTypedVectorElementType(Type(mType));
    if (vector.mElementType == FBT_STRING) vector.mElementType = FBT_KEY;    // nothing tells the width of their sizes
    return vector;
}

void FlxValue::Refuse(const char* wanted) const {
    throw std::runtime_error(Format("Type {0} is not {1}", int32_t(mType), wanted));
}

Value FlxValue::ToValue() const {
    switch (mType) {
        case FBT_NULL: return {};
        case FBT_BOOL: return AsBool();
        case FBT_FLOAT:
        case FBT_INDIRECT_FLOAT: return AsDouble();
        case FBT_KEY:
        case FBT_STRING: return AsString();
        case FBT_BLOB: return Bytes(Blob().begin(), Blob().end());
        default: break;
    }
    if (IsMap()) {
        ValueMap values;
        FlxMap map = AsMap();
        values.reserve(size_t(map.length()));
        for (int32_t i = 0; i < map.length(); ++i) values.Set(map.KeyAt(i), map.ValueAt(i).ToValue());
        return values;
    }
    if (IsVector()) {
        ValueList values;
        FlxVector vector = AsVector();
        values.reserve(size_t(vector.length()));
        for (int32_t i = 0; i < vector.length(); ++i) values.push_back(vector[i].ToValue());
        return values;
    }
    return AsLong();
}

std::string FlxValue::ToJson() const {
    std::string json;
    AppendJson(json);
    return json;
}

void FlxValue::AppendJson(std::string& json) const {
    if (IsMap()) {
        FlxMap map = AsMap();
        json += '{';
        for (int32_t i = 0; i < map.length(); ++i) {
            if (i) json += ',';
            AppendText(json, map.KeyAt(i));
            json += ':';
            map.ValueAt(i).AppendJson(json);
        }
        json += '}';
    } else if (IsVector()) {
        FlxVector vector = AsVector();
        json += '[';
        for (int32_t i = 0; i < vector.length(); ++i) {
            if (i) json += ',';
            vector[i].AppendJson(json);
        }
        json += ']';
    } else if (IsText()) {
        AppendText(json, AsString());
    } else if (mType == FBT_BLOB) {
        (json += '"').append(ToBase64(Blob())) += '"';
    } else if (mType == FBT_BOOL) {
        json += AsBool() ? "true" : "false";
    } else if (mType == FBT_FLOAT || mType == FBT_INDIRECT_FLOAT) {
        json += std::isfinite(AsDouble()) ? NumberText(AsDouble()) : "null";
    } else if (mType == FBT_UINT || mType == FBT_INDIRECT_UINT) {
        json += std::to_string(uint64_t(AsLong()));
    } else {
        json += IsNull() ? "null" : std::to_string(AsLong());
    }
}

std::string_view FlxValue::Blob() const {
    const uint8_t* bytes = Follow(mData.get(), mParentWidth);
    return {reinterpret_cast<const char*>(bytes), size_t(ReadUInt64(bytes - mByteWidth, mByteWidth))};
}

int32_t FlxMap::KeyIndex(std::string_view key, int32_t guess) const {
    if (!mLength) return -1;
    const uint8_t* header = mData.get() - 3 * mByteWidth;
    const uint8_t* keys = Follow(header, mByteWidth);
    uint8_t width = uint8_t(ReadUInt64(header + mByteWidth, mByteWidth));
    int32_t count = std::min(mLength, int32_t(ReadUInt64(keys - width, width)));
    switch (width) {
        case 1: return Search<uint8_t>(key, keys, count, guess);
        case 2: return Search<uint16_t>(key, keys, count, guess);
        case 4: return Search<uint32_t>(key, keys, count, guess);
        default: return Search<uint64_t>(key, keys, count, guess);
    }
}

FlxText FlxMap::KeyAt(int32_t index) const {
    const uint8_t* header = mData.get() - 3 * mByteWidth;
    const uint8_t* keys = Follow(header, mByteWidth);
    uint8_t width = uint8_t(ReadUInt64(header + mByteWidth, mByteWidth));
    if (index < 0 || uint64_t(index) >= ReadUInt64(keys - width, width)) return {"", 0};
    auto* key = reinterpret_cast<const char*>(Follow(keys + index * width, width));
    return {key, strlen(key)};
}

FlxValue FlxMap::ValueAt(int32_t index) const { return ValueAt(index, mData); }
FlxValue FlxMap::Peek(int32_t index) const { return ValueAt(index, nullptr); }

FlxValue FlxMap::ValueAt(int32_t index, FlxValue::Data owner) const {
    if (index < 0 || index >= mLength) return {};
    const uint8_t* data = mData.get();
    uint8_t type = data[mLength * mByteWidth + index];
    return {FlxValue::Data(std::move(owner), data + index * mByteWidth), mByteWidth, uint8_t(1 << (type & 3)),
            uint8_t(type >> 2)};
}

FlxValue FlxVector::ValueAt(int32_t index, FlxValue::Data owner) const {
    if (index < 0 || index >= mLength) return {};
    const uint8_t* data = mData.get();
    FlxValue::Data element(std::move(owner), data + index * mByteWidth);
    if (mElementType) return {std::move(element), mByteWidth, 1, mElementType};
    uint8_t type = data[mLength * mByteWidth + index];
    return {std::move(element), mByteWidth, uint8_t(1 << (type & 3)), uint8_t(type >> 2)};
}

Vector3 FlxVector::ToVector3() const {
    if (mLength != 3) return {};
    return {(*this)[0].AsFloat(), (*this)[1].AsFloat(), (*this)[2].AsFloat()};
}

}
