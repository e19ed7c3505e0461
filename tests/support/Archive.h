#pragma once
#include <string>
#include <vector>

namespace Orvane {

struct ArchiveEntry {
    std::string name, text;
    std::string link = {};    // target of a symbolic link, else empty
};
void MakeArchive(const std::string& path,
                 const std::vector<ArchiveEntry>& entries);    // 7z; any names, also unsafe ones

}
