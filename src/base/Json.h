#pragma once
#include <string>
#include <string_view>

#include "base/Value.h"

namespace Orvane {

// JSON as Values. Whole numbers are read as int64 (above its range as double), others as double; members keep their
// order, and of two with the same name the last one counts.
class Json {
public:
    static Value Parse(std::string_view text);                        // throws a runtime_error that says where
    static bool TryParse(std::string_view text, Value& value);        // false, and the value untouched, when it is none
    static std::string Write(const Value& value, int indent = -1);    // -1: all on one line, without blanks
};

}
