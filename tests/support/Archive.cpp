#include "support/Archive.h"

#include <archive.h>
#include <archive_entry.h>
#include <gtest/gtest.h>
#include <locale.h>

namespace Orvane {

void MakeArchive(const std::string& path, const std::vector<ArchiveEntry>& entries) {
    locale_t utf8 = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr), before = uselocale(utf8);
    auto* made = archive_write_new();
    archive_write_set_format_7zip(made);
    EXPECT_EQ(archive_write_open_filename(made, path.c_str()), ARCHIVE_OK) << path;
    for (auto& [name, text, link] : entries) {
        auto* entry = archive_entry_new();
        archive_entry_set_pathname_utf8(entry, name.c_str());
        archive_entry_set_perm(entry, 0644);
        archive_entry_set_filetype(entry, link.empty() ? AE_IFREG : AE_IFLNK);
        if (!link.empty()) archive_entry_set_symlink(entry, link.c_str());
        archive_entry_set_size(entry, int64_t(text.size()));
        archive_write_header(made, entry);
        archive_write_data(made, text.data(), text.size());
        archive_entry_free(entry);
    }
    archive_write_free(made);
    uselocale(before);
    freelocale(utf8);
}

}
