#include <archive.h>
#include <archive_entry.h>
#include <fcntl.h>
#include <locale.h>
#include <lzma.h>
#include <unistd.h>

#include <stdexcept>

#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"

namespace Orvane {

namespace {
    constexpr size_t MAX_BUFFER = 256 << 20;    // of unpacked data in memory

    struct Failure : std::runtime_error {
        using runtime_error::runtime_error;
    };

    // The archive's names become UTF-8 whatever the process speaks.
    struct Utf8 {
        locale_t own = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr), before = uselocale(own);
        ~Utf8() {
            uselocale(before);
            freelocale(own);
        }
    };

    const char* ErrorOf(archive* from) {
        const char* text = archive_error_string(from);
        return text ? text : "damaged";
    }

    void Check(bool isGood, const std::string& what) {
        if (!isGood) throw Failure(what + ": " + FileError());
    }

    // Refuses names and links that contain "..", so that nothing is written outside of the folder.
    std::string Inside(const std::string& folder, const char* name) {
        auto path = name ? SafeJoin(folder, name) : std::nullopt;
        if (!path) throw Failure(std::string("an unsafe name: ") + (name ? name : "?"));
        return *path;
    }

    void Extract(archive* from, archive_entry* entry, const std::string& folder) {
        std::string path = Inside(folder, archive_entry_pathname_utf8(entry));
        if (archive_entry_filetype(entry) == AE_IFDIR) return Check(MakeFolders(path), path);
        Check(MakeFolders(FolderOf(path)), path);
        unlink(path.c_str());
        if (const char* link = archive_entry_symlink_utf8(entry)) {
            Inside(FolderOf(path), link);
            return Check(symlink(link, path.c_str()) == 0, path);
        }
        if (archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink_utf8(entry))
            throw Failure("neither file nor folder: " + path);

        int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0644);
        Check(file >= 0, path);
        int result = archive_read_data_into_fd(from, file);
        Check(close(file) == 0, path);
        if (result != ARCHIVE_OK) throw Failure(path + ": " + ErrorOf(from));
    }

    bool Extract(const std::string& archivePath, const std::string& folder) {
        Utf8 utf8;
        std::unique_ptr<archive, int (*)(archive*)> from(archive_read_new(), archive_read_free);
        archive_read_support_format_7zip(from.get());
        archive_read_support_filter_all(from.get());
        try {
            Check(MakeFolders(folder), folder);
            if (archive_read_open_filename(from.get(), archivePath.c_str(), 1 << 20) != ARCHIVE_OK)
                throw Failure(ErrorOf(from.get()));
            for (archive_entry* entry;;) {
                int result = archive_read_next_header(from.get(), &entry);
                if (result == ARCHIVE_EOF) return true;
                if (result != ARCHIVE_OK) throw Failure(ErrorOf(from.get()));
                Extract(from.get(), entry, folder);
            }
        } catch (const Failure& failure) {
            LogHelper::Error(Format("Can not extract {0}. {1}", archivePath, failure.what()));
            return false;
        }
    }

    // Runs a coder over all of the input.
    bool Run(lzma_stream& stream, const Bytes& from, Bytes& to) {
        to.clear();
        stream.next_in = from.data();
        stream.avail_in = from.size();
        lzma_ret result = LZMA_OK;
        while (result == LZMA_OK && to.size() < MAX_BUFFER) {
            size_t at = to.size();
            to.resize(std::min(std::max(at * 2, size_t(64 << 10)), MAX_BUFFER));
            stream.next_out = to.data() + at;
            stream.avail_out = to.size() - at;
            result = lzma_code(&stream, LZMA_FINISH);
            to.resize(to.size() - stream.avail_out);
        }
        lzma_end(&stream);
        if (result != LZMA_STREAM_END) to.clear();
        return result == LZMA_STREAM_END;
    }
}

int32_t CommonHelper::VxExtract7z(const std::string& inPath, const std::string& outDir) {
    return Extract(inPath, outDir) ? 0 : 1;
}
int32_t CommonHelper::VxExtract7ZIP(const std::string& inputPath, const std::string& outputPath) {
    return Extract(inputPath, outputPath) ? 1 : 0;
}

int32_t CommonHelper::DecompressBuffer7z(const Bytes& bytes, Bytes& unCompressByte) {
    lzma_stream stream = LZMA_STREAM_INIT;
    return lzma_alone_decoder(&stream, MAX_BUFFER) == LZMA_OK && Run(stream, bytes, unCompressByte);
}

Bytes CommonHelper::DecompressBuffer(const Bytes& bytes) {
    Bytes result;
    DecompressBuffer7z(bytes, result);
    return result;
}

Bytes CommonHelper::CompressBuffer(const Bytes& bytes) {
    lzma_options_lzma options;
    lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
    lzma_stream stream = LZMA_STREAM_INIT;
    Bytes result;
    if (lzma_alone_encoder(&stream, &options) != LZMA_OK || !Run(stream, bytes, result))
        throw std::runtime_error("the data can't be compressed");
    uint64_t size = bytes.size();    // the encoder leaves it open in its header
    for (size_t i = 0; i < 8; ++i) result[5 + i] = uint8_t(size >> 8 * i);
    return result;
}

}
