#pragma once
#include <string>
#include <string_view>

#include "base/Value.h"

namespace Orvane {

// JSON as Values. Whole numbers are read as int64 (beyond its range as their text, so that no digit is lost), others as
// double; members keep their order, and of two with the same name the last one counts.
class Json {
public:
    static Value Parse(std::string_view text);    // throws a runtime_error that says where it is faulty
    // The members of an object in their order, also those whose name comes again; throws when it is no object.
    static std::vector<std::pair<std::string, Value>> Members(std::string_view text);
    static bool TryParse(std::string_view text, Value& value);    // false, and the value untouched, when it is no JSON
    static std::string Write(const Value& value, int indent = -1);    // -1: all on one line, without blanks
};

}
