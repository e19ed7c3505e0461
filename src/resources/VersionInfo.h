#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "base/Value.h"
#include "resources/FileType.h"

namespace Orvane {

// One entry of a resource list. The paths of a name that leads out of its folder are empty.
class VersionInfo {
public:
    VersionInfo() = default;
    explicit VersionInfo(Value fileInfo) : fileInfo(std::move(fileInfo)) {}

    static std::shared_ptr<VersionInfo> Read(std::string_view text);    // null when it is no JSON object

    Value fileInfo;    // its map
    bool confidential = false;

    std::string name() const { return fileInfo["name"].ToText(); }    // relative to a resource root
    std::string md5() const { return fileInfo["md5"].ToText(); }
    int32_t fileType() const { return fileInfo["fileType"].ToInt(); }
    int32_t grade() const { return fileInfo["grade"].ToInt(); }
    int32_t resVersion() const { return fileInfo["resVersion"].ToInt(); }
    std::string bundleName() const { return fileInfo["bundleName"].ToText(); }
    std::string hash() const { return fileInfo["hash"].ToText(); }
    int64_t size() const { return fileInfo["size"].ToLong(); }    // bytes

    bool isCore() const { return FileType::Has(fileType(), FileType::CORE); }
    bool isEss() const { return FileType::Has(fileType(), FileType::ESS); }
    bool isScene() const { return FileType::Has(fileType(), FileType::SCENE); }

    std::string updateFileDir() const;
    std::string updateFilePath() const;
    std::string interFilePath() const;    // in the package
    std::string sdFileDir() const;        // on the device
    std::string sdFilePath() const;
    std::string serverFilePath() const;    // its URL
};

}
