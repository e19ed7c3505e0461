#include "base/Enum.h"

#include <algorithm>

namespace Orvane {

std::vector<std::string_view> detail::EnumNames(std::string_view text) {
    text = text.substr(text.rfind("Values = <") + 10);
    std::vector<std::string_view> names;
    while (!text.empty()) {
        size_t end = text.find_first_of(",>");
        std::string_view value = text.substr(0, end);
        value = value.substr(value.rfind(':') + 1);
        names.push_back(value.find(')') != value.npos ? "" : value);
        text = end == text.npos || text[end] == '>' ? "" : text.substr(end + 2);
    }
    return names;
}

std::optional<size_t> FindEnumName(const std::vector<std::string_view>& names, std::string_view name) {
    auto found = name.empty() ? names.end() : std::find(names.begin(), names.end(), name);
    return found == names.end() ? std::nullopt : std::optional(size_t(found - names.begin()));
}

}
