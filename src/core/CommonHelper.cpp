#include "core/CommonHelper.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <memory>
#include <stdexcept>

#include "base/File.h"
#include "base/Text.h"
#include "core/LogHelper.h"
#include "engine/system/App.h"
#include "engine/system/Http.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace fs = std::filesystem;

namespace {
    constexpr double WAIT = 10;    // seconds for an address that is read at once, since the whole client stands still

    bool IsUrl(std::string_view path) { return Contains(path, "://"); }

    // In alphabetical order.
    struct Listing {
        std::vector<std::string> files, folders;
    };
    Listing List(const std::string& folder) {
        Listing listing;
        for (auto& entry : fs::directory_iterator(folder, fs::directory_options::skip_permission_denied)) {
            std::error_code unread;
            (entry.is_directory(unread) ? listing.folders : listing.files).push_back(entry.path().filename().string());
        }
        std::sort(listing.files.begin(), listing.files.end());
        std::sort(listing.folders.begin(), listing.folders.end());
        return listing;
    }

    void AddFiles(const std::string& folder, const std::string& prefix, std::string_view ending,
                  std::vector<std::string>& found) {
        auto listing = List(folder);
        for (auto& name : listing.files)
            if (name.ends_with(ending)) found.push_back(prefix + "/" + name);
        for (auto& name : listing.folders) AddFiles(folder + "/" + name, prefix + "/" + name, ending, found);
    }

    void RemoveContent(const std::string& folder) {
        for (auto& entry : fs::directory_iterator(folder)) fs::remove_all(entry.path());
    }

    void LogUnread(const std::string& path, std::string_view why) {
        LogHelper::Error(Format("Can not read file {0}. {1}", path, why));
    }

    bool IsThere(const std::string& path) {
        if (FileExists(path)) return true;
        LogHelper::Warning(Format("The file {0} is not exists.", path));
        return false;
    }

    std::optional<std::string> Read(const std::string& path) {
        if (IsUrl(path)) {
            auto request = Http::Get(path, WAIT);
            request->Wait();
            if (request->isGood()) return request->body();
            LogUnread(path, request->failure());
        } else if (IsThere(path)) {
            if (auto content = ReadFile(path)) return content;
            LogUnread(path, FileError());
        }
        return std::nullopt;
    }

    bool IsLocal(const std::string& path) {
        if (!IsUrl(path)) return true;
        LogHelper::Warning(Format("The file {0} is web url. Can not load!.", path));
        return false;
    }
}

const int32_t CommonHelper::SIMPLE_KEY = SCRAMBLE_KEY;

std::string CommonHelper::PathCombine(const std::vector<std::string>& strs) {
    std::string path;
    for (size_t i = 0; i < strs.size(); ++i) {
        path += strs[i];
        if (!strs[i].empty() && i + 1 < strs.size() && path.back() != '/') path += '/';
    }
    return path;
}

std::string CommonHelper::CombinePath(std::string_view path1, std::string_view path2, std::string_view path3) {
    return CombinePath(CombinePath(path1, path2), path3);
}

std::string CommonHelper::CombinePath(std::string_view path1, std::string_view path2, std::string_view path3,
                                      std::string_view path4) {
    return CombinePath(CombinePath(path1, path2, path3), path4);
}

std::string CommonHelper::ContactStr(std::string_view str1, std::string_view str2, std::string_view str3,
                                     std::string_view str4) {
    std::string text;
    text.reserve(str1.size() + str2.size() + str3.size() + str4.size());
    return text.append(str1).append(str2).append(str3).append(str4);
}

std::string CommonHelper::StandardizePath(std::string_view path) { return Replace(path, "\\", "/"); }

std::string CommonHelper::GetFileName(std::string_view filePath, bool includeExt) {
    std::string name = FileNameOf(StandardizePath(filePath));
    size_t dot = name.rfind('.');
    if (includeExt || dot == name.npos) return name;
    return dot + 1 == name.size() ? "" : name.substr(0, dot);
}

std::string CommonHelper::GetLocalFileWWWURL(const std::string& localFullURL) {
    return IsUrl(localFullURL) ? localFullURL : Http::FileUrl(localFullURL);
}

std::string CommonHelper::AbsolutePathToAssetPath(const std::string& absolutePath) {
    if (IsAssetPath(absolutePath) || !absolutePath.starts_with(App::dataPath)) return absolutePath;
    return "Assets" + StandardizePath(std::string_view(absolutePath).substr(App::dataPath.size()));
}

std::string CommonHelper::AssetPathToAbsolutePath(std::string_view assetPath) {
    return App::dataPath + std::string(assetPath.substr(IsAssetPath(assetPath) ? strlen("Assets") : 0));
}

bool CommonHelper::IsImageExtension(std::string_view extension) {
    static constexpr std::string_view known[] = {".png", ".jpg", ".jpf", ".tga", ".bmp", ".psd", ".tiff"};
    return std::find(std::begin(known), std::end(known), ToLower(extension)) != std::end(known);
}

std::string CommonHelper::GetPlatformFolderName(Platform platform) {
    switch (platform) {
        case Platform::MacEditor:
        case Platform::MacPlayer: return "OSX";
        case Platform::WindowsEditor:
        case Platform::WindowsPlayer: return "Windows";
        case Platform::Ios: return "iOS";
        case Platform::Android: return "Android";
        case Platform::WebGL: return "WebGL";
        default: return "";
    }
}

std::string CommonHelper::GetAppABPath(bool considerPlatform) {
    std::string path = StandardizePath(App::packagePath);
    return considerPlatform ? PathCombine({path, GetPlatformFolderName(App::platform)}) : path;
}

std::string CommonHelper::GetExternalABPath(bool considerPlatform) {
    std::string path = CombinePath(App::persistentPath, "StreamingAssets");
    return considerPlatform ? CombinePath(path, GetPlatformFolderName(App::platform)) : path;
}

std::string CommonHelper::GetExternalDataPath() { return App::persistentPath; }

std::string CommonHelper::ReadAssetTxtFile(const std::string& relativePath, bool considerPlatform) {
    std::string external = PathCombine({GetExternalABPath(considerPlatform), relativePath});
    return ReadTxtFile(FileExists(external) ? external : PathCombine({GetAppABPath(considerPlatform), relativePath}));
}

std::string CommonHelper::ReadTxtFile(const std::string& path) {
    std::string text = Read(path).value_or("");
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);    // a byte-order mark
    return text;
}

std::optional<Bytes> CommonHelper::ReadBytesFile(const std::string& path) {
    auto content = Read(PathCombine({App::dataPath, path}));
    return content ? std::optional(ToBytes(*content)) : std::nullopt;
}

std::optional<Bytes> CommonHelper::ReadBinFile(const std::string& path) {
    auto content = IsLocal(path) ? Read(path) : std::nullopt;
    return content ? std::optional(ToBytes(*content)) : std::nullopt;
}

Task<> CommonHelper::ReadBytes(std::string path, Delegate<void(Bytes)> callback) {
    if (IsUrl(path)) {
        auto request = Http::Get(path);
        co_await request->Done();
        if (request->isGood()) callback(ToBytes(request->body()));
        else Log::Error("load error:" + path);
    } else if (auto content = ReadFile(path)) {
        callback(ToBytes(*content));
    } else {
        LogUnread(path, FileError());
    }
}

void CommonHelper::WriteTxtFile(const std::string& path, std::string_view text) {
    if (!WriteFile(path, text)) LogHelper::Error(Format("Can not write file {0}. {1}", path, FileError()));
}

std::string CommonHelper::GetMD5Code(const Bytes& buffer, size_t count) {
    if (count > buffer.size()) throw std::out_of_range("GetMD5Code: the buffer is shorter");
    uint8_t digest[16];
    EVP_Digest(buffer.data(), count, digest, nullptr, EVP_md5(), nullptr);
    return ToHex(digest, sizeof digest, true);
}

std::optional<std::string> CommonHelper::GetFileMD5(const std::string& filePath) {
    if (!IsLocal(filePath) || !IsThere(filePath)) return std::nullopt;
    int file = open(filePath.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return LogUnread(filePath, FileError()), std::nullopt;
    auto* context = EVP_MD_CTX_new();
    EVP_DigestInit_ex(context, EVP_md5(), nullptr);
    constexpr size_t BLOCK = 256 << 10;    // a bundle may be larger than the memory
    auto block = std::make_unique_for_overwrite<uint8_t[]>(BLOCK);
    ssize_t count;
    while ((count = read(file, block.get(), BLOCK)) > 0 || (count < 0 && errno == EINTR))
        if (count > 0) EVP_DigestUpdate(context, block.get(), size_t(count));
    if (count < 0) LogUnread(filePath, FileError());
    uint8_t digest[16];
    EVP_DigestFinal_ex(context, digest, nullptr);
    EVP_MD_CTX_free(context);
    close(file);
    return count < 0 ? std::nullopt : std::optional(ToHex(digest, sizeof digest, true));
}

std::vector<std::string> CommonHelper::GetAllFiles(const std::string& sPath, std::string_view sMatch) {
    std::vector<std::string> files;
    if (FolderExists(sPath)) AddFiles(sPath, "", sMatch, files);
    return files;
}

std::vector<std::string> CommonHelper::GetAllFileFullPaths(const std::string& sPath) {
    std::vector<std::string> files;
    if (FolderExists(sPath))
        AddFiles(sPath, sPath.ends_with('/') ? sPath.substr(0, sPath.size() - 1) : sPath, "", files);
    return files;
}

void CommonHelper::CopyDir(const std::string& sourceDirPath, const std::string& destDirPath, bool clear) {
    if (!FolderExists(sourceDirPath)) return;    // before anything is deleted for it
    try {
        auto isWithin = [](const fs::path& path, const fs::path& folder) {
            return std::mismatch(path.begin(), path.end(), folder.begin(), folder.end()).second == folder.end();
        };
        fs::path source = fs::canonical(sourceDirPath), target = fs::weakly_canonical(fs::absolute(destDirPath));
        if (!target.has_filename()) target = target.parent_path();    // "a/"
        if (isWithin(target, source) || (clear && isWithin(source, target)))
            throw std::runtime_error("one folder is within the other: " + sourceDirPath + ", " + destDirPath);
        if (clear) fs::remove_all(target);
        fs::create_directories(target);
        fs::copy(source, target, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    } catch (const std::exception& error) { LogHelper::Error(Format("CopyDir error: {0}", error.what())); }
}

bool CommonHelper::DeleteDirectory(const std::string& dirPath, int32_t tryCount) {
    std::error_code error;
    for (int32_t i = 0; i < tryCount; ++i) {
        error = FolderExists(dirPath) ? std::error_code() : std::make_error_code(std::errc::no_such_file_or_directory);
        if (!error) fs::remove_all(dirPath, error);
        if (!error) return true;
    }
    if (tryCount > 0) LogHelper::Error(Format("DeleteDirectory error: {0}: {1}", error.message(), dirPath));
    return tryCount <= 0;
}

bool CommonHelper::ClearDirectory(const std::string& dirPath, bool makeSureExists) {
    try {
        if (FolderExists(dirPath)) RemoveContent(dirPath);
        else if (makeSureExists) fs::create_directories(dirPath);
        return true;
    } catch (const std::exception& error) {
        LogHelper::Error(Format("ClearDirectory error: {0}", error.what()));
        return false;
    }
}

void CommonHelper::DelectDir(const std::string& srcPath) {
    try {
        if (FolderExists(srcPath)) RemoveContent(srcPath);
    } catch (const std::exception& error) { LogHelper::Error(error.what()); }
}

void CommonHelper::VxSimpleEncrypt(Bytes& data, size_t len) {
    if (len > data.size()) throw std::out_of_range("VxSimpleEncrypt: the data is shorter");
    for (size_t i = 0; i < len; ++i) data[i] ^= uint8_t(SIMPLE_KEY);
}

}
