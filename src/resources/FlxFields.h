#pragma once
#include <optional>

#include "base/Fields.h"
#include "resources/FlxValue.h"

namespace Orvane {

// Fills a record from a row of a table, in place. What the row lacks becomes 0, false or empty, whatever it was.
template <class T> void ReadRow(const FlxMap& row, T& record);

namespace detail {
    template <class T> void ReadCell(const FlxValue& cell, std::vector<T>& field);
    template <class T> void ReadCell(const FlxValue& cell, std::optional<T>& field);

    template <class T> void ReadCell(const FlxValue& cell, T& field) {
        if constexpr (std::is_same_v<T, bool>) field = cell.AsBool();
        else if constexpr (std::is_same_v<T, int64_t>) field = cell.AsLong();
        else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) field = T(cell.AsInt());
        else if constexpr (std::is_floating_point_v<T>) field = T(cell.AsDouble());
        else if constexpr (std::is_same_v<T, std::string>) field = cell.AsString();
        else if constexpr (std::is_same_v<T, Vector3>) {
            FlxVector parts = cell.AsVector();
            field = {parts[0].AsFloat(), parts[1].AsFloat(), parts[2].AsFloat()};
        } else ReadRow(cell.AsMap(), field);
    }
    template <class T> void ReadCell(const FlxValue& cell, std::vector<T>& field) {
        FlxVector items = cell.AsVector();
        field.resize(size_t(items.length()));
        for (int32_t i = 0; i < items.length(); ++i) ReadCell(items[i], field[size_t(i)]);
    }
    template <class T> void ReadCell(const FlxValue& cell, std::optional<T>& field) {
        if (cell.IsNull()) field.reset();
        else ReadCell(cell, field.emplace());
    }
}

template <class T> void ReadRow(const FlxMap& row, T& record) {
    ForFields(record, [&](std::string_view name, auto& field) { return detail::ReadCell(row[name], field), true; });
}

}
