#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Value.h"

namespace Orvane {

// False when a name that came from outside could lead out of the folder that it is joined to: an absolute name, "..", a
// drive letter, a back-slash, a NUL; and for an empty one.
bool IsSafeName(std::string_view name);
// Joins a name that came from outside to a folder. Nothing when it isn't safe.
std::optional<std::string> SafeJoin(std::string_view folder, std::string_view name);

std::string JoinPath(std::string_view folder, std::string_view name);    // one "/" between them
std::string FolderOf(std::string_view path);                             // "a/b" of "a/b/c"; "" when there is no "/"
std::string FileNameOf(std::string_view path);
std::string WithoutExtension(std::string_view path);

std::optional<std::string> ReadFile(const std::string& path);
// Replaces the file whole or not at all: writes beside it, syncs, and renames that over it. Makes missing folders.
// False on failure, see FileError().
bool WriteFile(const std::string& path, std::string_view content);
std::string FileError();    // why the last call of the system has failed (errno), as "Permission denied"
bool FileExists(const std::string& path);    // a file, not a folder
bool FolderExists(const std::string& path);
bool MakeFolders(const std::string& path);
bool RemoveFile(const std::string& path);
bool RemoveFolder(const std::string& path);                                  // with all that is in it
std::vector<std::string> ListFiles(const std::string& folder, bool deep);    // full paths in alphabetical order

inline std::string_view AsText(const Bytes& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline Bytes ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

}
