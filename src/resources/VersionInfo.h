#pragma once
#include <string>

#include "base/Value.h"

namespace Orvane {

// One entry of a resource list.
class VersionInfo {
public:
    VersionInfo() = default;
    explicit VersionInfo(Value fileInfo) : fileInfo(std::move(fileInfo)) {}

    Value fileInfo;                          // its map

    std::string name() const { return fileInfo["name"].ToText(); }           // relative to a resource root
    std::string md5() const { return fileInfo["md5"].ToText(); }
    int32_t fileType() const { return fileInfo["fileType"].ToInt(); }
    int32_t grade() const { return fileInfo["grade"].ToInt(); }
    int32_t resVersion() const { return fileInfo["resVersion"].ToInt(); }
    std::string bundleName() const { return fileInfo["bundleName"].ToText(); }
    std::string hash() const { return fileInfo["hash"].ToText(); }
    int64_t size() const { return fileInfo["size"].ToLong(); }               // bytes
};

}
