#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Clock.h"
#include "base/Task.h"
#include "base/Value.h"

namespace Orvane {

class SceneObject;
class VersionInfo;
enum class Platform;

// The toolbox of the client. Paths are joined by "/"; one that contains "://" is a URL, as the package is on a phone.
class CommonHelper {
public:
    static constexpr char separatorChar = '/';
    static constexpr const char* RESHOUSE = "Assets/ResHouse";
    static const int32_t SIMPLE_KEY;                 // of the scramble below: a setting of the build
    static inline const DateTime START_DATETIME{};   // 1970

    // Paths, as texts.
    static std::string PathCombine(const std::vector<std::string>& strs);    // one "/" between the parts that aren't empty
    static std::string CombinePath(std::string_view path1, std::string_view path2) { return ContactStr(path1, "/", path2); }
    static std::string CombinePath(std::string_view path1, std::string_view path2, std::string_view path3);
    static std::string CombinePath(std::string_view path1, std::string_view path2, std::string_view path3, std::string_view path4);
    static std::string CombineTwoPath(std::string_view path1, std::string_view path2) { return CombinePath(path1, path2); }
    static std::string Contact(std::string_view str1, std::string_view str2) { return ContactStr(str1, str2); }
    static std::string ContactStr(std::string_view str1, std::string_view str2, std::string_view str3 = {}, std::string_view str4 = {});
    static std::string StandardizePath(std::string_view path);               // "/" for every "\"
    static std::string GetFileName(std::string_view filePath, bool includeExt);
    static std::string GetLocalFileWWWURL(const std::string& localFullURL);  // a file URL, unless it is a URL
    static bool IsAssetPath(std::string_view path) { return path.starts_with("Assets"); }
    static std::string AbsolutePathToAssetPath(const std::string& absolutePath);
    static std::string AssetPathToAbsolutePath(std::string_view assetPath);
    static bool IsImageExtension(std::string_view extension);

    // Folders of the package and of the device.
    static std::string GetPlatformFolderName(Platform platform);
    static std::string GetAppABPath(bool considerPlatform);
    static std::string GetExternalABPath(bool considerPlatform);
    static std::string GetExternalDataPath();
    static std::string ReadAssetTxtFile(const std::string& relativePath, bool considerPlatform);   // the device's copy first

    // Files. What can't be read is logged, and gives an empty text or nothing. A URL keeps the caller waiting.
    static std::string ReadTxtFile(const std::string& path);
    static std::optional<Bytes> ReadBytesFile(const std::string& path);      // below the data folder
    static std::optional<Bytes> ReadBinFile(const std::string& path);        // no URL
    static Task<> ReadBytes(std::string path, Delegate<void(Bytes)> callback);       // not called when it can't be read
    static void WriteTxtFile(const std::string& path, std::string_view text);
    static std::shared_ptr<VersionInfo> GetVersionFile(const Bytes& bytes);  // null when it is no such JSON
    static std::shared_ptr<VersionInfo> GetVersionFile(std::string_view text);
    static std::string GetMD5Code(const Bytes& buffer, size_t count);        // upper-case
    static std::optional<std::string> GetFileMD5(const std::string& filePath);
    static float GetMB(int64_t size) { return float(size) / 1048576; }
    static float GetKB(int64_t size) { return float(size) / 1024; }

    // Folders. Failures are logged.
    static std::vector<std::string> GetAllFiles(const std::string& sPath, std::string_view sMatch);    // as "/sub/b.lua"
    static std::vector<std::string> GetAllFileFullPaths(const std::string& sPath);
    static void CopyDir(const std::string& sourceDirPath, const std::string& destDirPath, bool clear = false);
    static bool DeleteDirectory(const std::string& dirPath, int32_t tryCount);
    static bool ClearDirectory(const std::string& dirPath, bool makeSureExists);
    static void DelectDir(const std::string& srcPath);                       // empties it

    // The scramble of the package's configuration files; either undoes the other.
    static void VxSimpleEncrypt(Bytes& data, size_t len);
    static void VxSimpleDecrypt(Bytes& data, size_t len) { VxSimpleEncrypt(data, len); }

    // Archives. One that would write outside of its folder fails.
    static int32_t VxExtract7z(const std::string& inPath, const std::string& outDir);            // 0: done
    static int32_t VxExtract7ZIP(const std::string& inputPath, const std::string& outputPath);   // 1: done
    static int32_t DecompressBuffer7z(const Bytes& bytes, Bytes& unCompressByte);                // 1: done
    static Bytes DecompressBuffer(const Bytes& bytes);                       // empty on failure
    static Bytes CompressBuffer(const Bytes& bytes);

    // The web.
    static std::string GetUrlWithTimestamp(std::string_view url);            // so that no cache answers
    static Task<> CheckInternetConnectionWithTimestamp(std::string url, int32_t timeoutSeconds, Delegate<void(bool)> callback);

    static std::string GetStackTraceInfo();          // a line for each caller, the nearest first; LogHelper.cpp has it

    // Dialogs.
    static SceneObject* ShowMsgPanel(std::string text, Delegate<void()> action, Delegate<void()> cancelAction = {},
                                     bool dontDestroy = false, std::string okStr = {}, std::string cancelStr = {});
    static Task<> WaitForConfirm(std::string tips, Delegate<void()> suerFunc = {});
};

}
