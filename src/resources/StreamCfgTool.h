#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "base/Json.h"

namespace Orvane {

// Fills config records from the rows of config streams, and from JSON, by the names of their fields. In a row an array
// is a text like "[1,2]", in JSON it is one. Numbers convert, a real one to the nearest whole (halves to the even);
// what doesn't fit its field throws. A field that isn't named keeps its value.
class StreamCfgTool {
public:
    enum class StreamCfgType { IntArray = 1, FloatArray = 2, StringArray = 3, BoolArray = 4 };

    // Does nothing unless data is a map.
    template <class T> static void ParseConfig(T& t, const Value& data) { ForFields(t, RowReader{data}); }
    template <class T> static T ParseStream(const Value& data) {
        T t;
        ParseConfig(t, data);
        return t;
    }
    template <class T> static T ParseStream(const std::string& json) { return ParseStream<T>(Json::Parse(json)); }
    template <class T> static std::vector<T> ParseStruct(const std::string& json) {
        std::vector<T> all;
        Read(json, all);
        return all;
    }

    // Texts like "[1,2]" and "["a","b"]", whose elements hold no comma; shorter ones than three characters are empty.
    static Value GetArrayValue(std::string_view str, StreamCfgType type);
    static std::vector<int32_t> GetIntArray(std::string_view str);
    static std::vector<float> GetFloatArray(std::string_view str);
    static std::vector<int32_t> GetBoolArray(std::string_view str) { return GetIntArray(str); }
    static std::vector<std::string> GetStringArray(std::string_view str);
    static std::vector<std::vector<float>> GetFloatArrays(const std::string& str);

    static int64_t ToWhole(const Value& cell, int64_t min = INT64_MIN, int64_t max = INT64_MAX);
    static double ToReal(const Value& cell);
    static bool ToBool(const Value& cell);
    static std::string ToText(const Value& cell);

    template <class T> static void Read(const Value& cell, T& field) {
        if constexpr (std::is_same_v<T, bool>) field = ToBool(cell);
        else if constexpr (std::is_integral_v<T>)
            field = T(ToWhole(cell, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
        else if constexpr (std::is_floating_point_v<T>) field = T(ToReal(cell));
        else if constexpr (std::is_same_v<T, std::string>) field = ToText(cell);
        else if constexpr (std::is_enum_v<T>) {
            auto named = ParseEnum<T>(cell.text());
            field = named ? *named : T(ToWhole(cell, INT32_MIN, INT32_MAX));
        } else if constexpr (std::is_same_v<T, Vector3>) {
            std::vector<float> parts;
            Read(cell, parts);
            for (int i = 0; i < 3; ++i) field[i] = size_t(i) < parts.size() ? parts[size_t(i)] : 0;
        } else if constexpr (HasFields<T>) ParseConfig(field, cell);
        else ReadInner(cell, field);
    }

private:
    struct RowReader {    // all records share its code
        const Value& row;
        template <class F> bool operator()(std::string_view name, F& field) const {
            const Value* cell = row.map().Find(name);
            if (cell) Read(*cell, field);
            return cell != nullptr;
        }
    };
    template <class T> static void ReadInner(const Value& cell, std::vector<T>& field) {
        if constexpr (std::is_same_v<T, int32_t>) {
            if (cell.IsText()) return void(field = GetIntArray(cell.text()));
        }
        if constexpr (std::is_same_v<T, float>) {
            if (cell.IsText()) return void(field = GetFloatArray(cell.text()));
        }
        if constexpr (std::is_same_v<T, std::string>) {
            if (cell.IsText()) return void(field = GetStringArray(cell.text()));
        }
        field.clear();
        for (auto& item : ToList(cell)) Read(item, field.emplace_back());
    }
    template <class T> static void ReadInner(const Value& cell, std::optional<T>& field) {
        if (cell.IsNone()) return field.reset();
        Read(cell, field.emplace());
    }
    static ValueList ToList(const Value& cell);    // a list, or the JSON text of one
};

}
