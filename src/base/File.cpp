#include "base/File.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <system_error>

#include "base/Text.h"

namespace Orvane {

namespace fs = std::filesystem;

bool IsSafeName(std::string_view name) {
    if (name.empty() || name[0] == '/') return false;
    for (char forbidden : {'\\', ':', '\0'})
        if (name.find(forbidden) != name.npos) return false;
    for (size_t at = name.find(".."); at != name.npos; at = name.find("..", at + 1))
        if ((at == 0 || name[at - 1] == '/') && (at + 2 == name.size() || name[at + 2] == '/')) return false;
    return true;
}

std::optional<std::string> SafeJoin(std::string_view folder, std::string_view name) {
    if (!IsSafeName(name)) return std::nullopt;
    return JoinPath(folder, name);
}

std::string JoinPath(std::string_view folder, std::string_view name) {
    std::string path(folder);
    if (!path.empty() && path.back() != '/') path += '/';
    return path.append(name);
}

std::string FolderOf(std::string_view path) {
    size_t slash = path.rfind('/');
    return std::string(path.substr(0, slash == path.npos ? 0 : slash));
}

std::string FileNameOf(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

std::string WithoutExtension(std::string_view path) {
    size_t dot = path.rfind('.'), slash = path.rfind('/');
    return std::string(path.substr(0, slash != path.npos && dot < slash ? path.npos : dot));
}

std::optional<std::string> ReadFile(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    struct stat info {};
    std::string content;
    bool isGood = fstat(file, &info) == 0 && !S_ISDIR(info.st_mode);
    if (isGood) content.resize(size_t(info.st_size));
    size_t at = 0;
    while (isGood) {
        if (at == content.size()) content.resize(at + 4096);    // it has grown, or told no size, as files below /proc
        ssize_t count = read(file, content.data() + at, content.size() - at);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) {
            isGood = count == 0;
            break;
        }
        at += size_t(count);
    }
    close(file);
    if (!isGood) return std::nullopt;
    content.resize(at);
    return content;
}

bool WriteFile(const std::string& path, std::string_view content) {
    static std::atomic<uint32_t> number;
    if (std::string folder = FolderOf(path); !folder.empty() && !MakeFolders(folder)) return false;
    std::string waiting = path + "." + std::to_string(getpid()) + "-" + std::to_string(++number) + ".tmp";
    int file = open(waiting.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return false;
    bool isGood = true;
    while (isGood && !content.empty()) {
        ssize_t count = write(file, content.data(), content.size());
        if (count < 0 && errno == EINTR) continue;
        isGood = count > 0;
        if (isGood) content.remove_prefix(size_t(count));
    }
    isGood = isGood && fsync(file) == 0;
    isGood = close(file) == 0 && isGood;
    isGood = isGood && rename(waiting.c_str(), path.c_str()) == 0;
    if (!isGood) {
        const int reason = errno;
        unlink(waiting.c_str());
        errno = reason;
    }
    return isGood;
}

std::string FileError() { return std::generic_category().message(errno); }

bool FileExists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error) && !fs::is_directory(path, error);
}
bool FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}
bool MakeFolders(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    if (FolderExists(path)) return true;
    errno = error ? error.value() : ENOTDIR;    // something else has the name
    return false;
}
bool RemoveFile(const std::string& path) { return unlink(path.c_str()) == 0; }
bool RemoveFolder(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return !error;
}

std::vector<std::string> ListFiles(const std::string& folder, bool deep) {
    std::vector<std::string> files;
    std::error_code error;
    fs::recursive_directory_iterator at(folder, fs::directory_options::skip_permission_denied, error);
    for (; !error && at != fs::recursive_directory_iterator(); at.increment(error)) {
        std::error_code unread;
        if (!deep && at->is_directory(unread)) at.disable_recursion_pending();
        if (at->is_regular_file(unread)) files.push_back(at->path().string());
    }
    std::sort(files.begin(), files.end());
    return files;
}

}
