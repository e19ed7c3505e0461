#include "engine/bundles/BundleFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

#include <cerrno>
#include <cstring>
#include <stdexcept>

#include "base/File.h"
#include "base/Json.h"

namespace Orvane {

namespace {
    struct Header {
        char magic[3] = {'O', 'V', 'B'};
        uint8_t version = 1;
        uint32_t packedTable = 0, table = 0;    // sizes
    };

    std::string Compress(std::string_view content) {
        std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(), ZSTD_freeCCtx);
        ZSTD_CCtx_setParameter(context.get(), ZSTD_c_checksumFlag, 1);
        std::string packed(ZSTD_compressBound(content.size()), 0);
        size_t size = ZSTD_compress2(context.get(), packed.data(), packed.size(), content.data(), content.size());
        if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
        packed.resize(size);
        return packed;
    }

    // No block of the format has more than 128 KiB in less than 4 bytes: a larger size is damaged, and would take all
    // memory.
    bool CanHold(size_t packed, uint64_t size) { return size / (128 << 10) <= packed / 4; }

    std::string Decompress(std::string_view packed, uint64_t size) {
        if (!CanHold(packed.size(), size) || ZSTD_getFrameContentSize(packed.data(), packed.size()) != size)
            throw std::runtime_error("damaged content");
        std::string content(size, 0);
        // One for each thread: to make it takes longer than to unpack a small asset.
        thread_local std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context(ZSTD_createDCtx(), ZSTD_freeDCtx);
        size_t count = ZSTD_decompressDCtx(context.get(), content.data(), content.size(), packed.data(), packed.size());
        if (ZSTD_isError(count)) throw std::runtime_error(std::string("damaged content: ") + ZSTD_getErrorName(count));
        if (count != size) throw std::runtime_error("damaged content");
        return content;
    }
}

BundleFile::~BundleFile() { close(mFile); }

std::shared_ptr<const BundleFile> BundleFile::Open(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) throw std::runtime_error(FileError());
    std::shared_ptr<BundleFile> bundle(new BundleFile(file));

    struct stat info {};
    Header header, expected;
    if (fstat(file, &info) != 0 || !S_ISREG(info.st_mode)) throw std::runtime_error("not a file");
    uint64_t fileSize = uint64_t(info.st_size);
    if (fileSize < sizeof header) throw std::runtime_error("not a bundle");
    memcpy(&header, bundle->ReadAt(0, sizeof header).data(), sizeof header);
    if (memcmp(header.magic, expected.magic, sizeof header.magic) != 0) throw std::runtime_error("not a bundle");
    if (header.version != expected.version) throw std::runtime_error("a bundle of another version");
    bundle->mBegin = sizeof header + header.packedTable;
    if (bundle->mBegin > fileSize) throw std::runtime_error("the file ends too early");

    Value table = Json::Parse(Decompress(bundle->ReadAt(sizeof header, header.packedTable), header.table));
    for (const Value& row : table.list()) {
        Entry entry{row["path"].text(),
                    row["part"].text(),
                    row["options"],
                    uint64_t(row["at"].ToLong()),
                    uint64_t(row["packed"].ToLong()),
                    uint64_t(row["size"].ToLong())};
        uint64_t room = fileSize - bundle->mBegin;
        if (entry.offset > room || entry.packedSize > room - entry.offset)
            throw std::runtime_error("the file ends too early");
        bundle->mEntries.push_back(std::move(entry));
    }
    return bundle;
}

std::string BundleFile::ReadAt(uint64_t offset, uint64_t size) const {
    std::string content(size, 0);
    for (size_t at = 0; at < size;) {
        ssize_t count = pread(mFile, content.data() + at, size - at, off_t(offset + at));
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) throw std::runtime_error(FileError());
        if (count == 0) throw std::runtime_error("the file ends too early");
        at += size_t(count);
    }
    return content;
}

std::string BundleFile::Read(const Entry& entry) const {
    return entry.packedSize ? Decompress(ReadAt(mBegin + entry.offset, entry.packedSize), entry.size) : std::string();
}

std::string BundleFile::Write(const std::vector<Source>& sources) {
    std::string content;
    Value table = Value::List();
    for (const Source& source : sources) {
        std::string packed = source.content.empty() ? "" : Compress(source.content);
        Value row = Value::Map({{"path", source.path},
                                {"at", int64_t(content.size())},
                                {"packed", int64_t(packed.size())},
                                {"size", int64_t(source.content.size())}});
        if (!source.part.empty()) row.Set("part", source.part);
        if (!source.options.IsNone()) row.Set("options", source.options);
        table.Add(std::move(row));
        content += packed;
    }
    std::string text = Json::Write(table), packedTable = Compress(text);
    Header header;
    header.packedTable = uint32_t(packedTable.size());
    header.table = uint32_t(text.size());
    return std::string(reinterpret_cast<char*>(&header), sizeof header) + packedTable + content;
}

}
