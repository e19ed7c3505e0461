#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/OrderedMap.h"

namespace Orvane {

// File names, relative to a resource root, with the MD5 of each. As a text: "name,md5" lines.
using FileList = std::unordered_map<std::string, std::string, TextHash, std::equal_to<>>;

FileList ParseFileList(std::string_view text);             // lines that are none are passed over
bool IsSameMd5(std::string_view a, std::string_view b);    // whatever the case; an empty one is like no other

}
