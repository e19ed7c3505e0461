#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "resources/FileType.h"
#include "resources/FlxValue.h"

namespace Orvane {

// One bundle of the manifest, read in place. The manifest's bytes live as long as any of its BundleRecords. A record
// over nothing is empty.
class AssetBundleData {
public:
    explicit AssetBundleData(FlxMap fileInfo)
        : fileInfo(std::move(fileInfo)), mName(this->fileInfo["name"].AsString()) {}
    AssetBundleData(FlxMap fileInfo, FlxText name) : fileInfo(std::move(fileInfo)), mName(name) {}    // its own name

    const FlxMap fileInfo;
    int32_t downSort = 0;    // rank in the background download; 0: after all others

    FlxText name() const { return mName; }                        // of its file, relative to a resource root
    FlxText key() const { return fileInfo["key"].AsString(); }    // by which assets ask for it
    int32_t id() const { return fileInfo["id"].AsInt(); }
    std::vector<int32_t> dependencies() const;    // ids
    FlxText md5() const { return fileInfo["md5"].AsString(); }
    int32_t fileType() const { return fileInfo["type"].AsInt(); }
    int32_t ver() const { return fileInfo["ver"].AsInt(); }    // its folder on the server
    int64_t size() const { return fileInfo["size"].AsLong(); }
    // "5_1-2_3": rank 5 for profession 1, rank 2 for profession 3.
    FlxText downSortArr() const { return fileInfo["downSortArr"].AsString(); }

    bool isCore() const { return FileType::Has(fileType(), FileType::CORE); }
    bool isEss() const { return FileType::Has(fileType(), FileType::ESS); }
    bool isCreatePlayer() const { return FileType::Has(fileType(), FileType::CREATEPLAYER); }
    bool isEssGame() const { return FileType::Has(fileType(), FileType::ESSGAME); }

private:
    FlxText mName;
};
using BundleRecord = std::shared_ptr<AssetBundleData>;

}
