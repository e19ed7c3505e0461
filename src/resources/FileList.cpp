#include "resources/FileList.h"

#include "base/Text.h"

namespace Orvane {

FileList ParseFileList(std::string_view text) {
    FileList files;
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        size_t comma = line.find(',');
        if (comma == line.npos || comma != line.rfind(',')) continue;
        files.insert_or_assign(std::string(Trim(line.substr(0, comma))), std::string(Trim(line.substr(comma + 1))));
    }
    return files;
}

bool IsSameMd5(std::string_view a, std::string_view b) { return !a.empty() && EqualsIgnoreCase(a, b); }

}
