#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Value.h"

namespace Orvane {

// A bundle on the disk: "OVB" and a version, the size of the table, the table (JSON), then the assets. Table and assets
// are Zstandard frames, each with its checksum, so damage shows before anyone reads it as something else.
class BundleFile {
public:
    struct Entry {
        std::string path;    // "Assets/Res/UI/icons.png"
        std::string part;    // a sprite within that picture; else empty
        Value options;       // how to read it
        uint64_t offset = 0, packedSize = 0, size = 0;
    };

    // Both throw what is wrong with the file. Reading is safe from any thread.
    static std::shared_ptr<const BundleFile> Open(const std::string& path);
    std::string Read(const Entry& entry) const;

    const std::vector<Entry>& entries() const { return mEntries; }
    ~BundleFile();

    struct Source : Entry {
        std::string content;
    };
    static std::string Write(const std::vector<Source>& sources);    // a whole file

private:
    explicit BundleFile(int file) : mFile(file) {}
    std::string ReadAt(uint64_t offset, uint64_t size) const;

    int mFile;
    uint64_t mBegin = 0;    // the first byte behind the table, where the assets begin
    std::vector<Entry> mEntries;
};

}
