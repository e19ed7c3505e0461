/*
 * Knows which resource version and files the package and the device have, and decides from where a
 * file is read. WaitInit starts ReadPackage, which gets the package's versions and file list;
 * LoadPublishInSD gets the device's version from the settings. UpdateResVersionInSd compares the
 * two, so it needs both to be there. GetBundleFilePath then tries the device, the package and the
 * server, in this order.
 */
#include "resources/VersionMgr.h"

#include <fcntl.h>
#include <unistd.h>

#include "base/Fields.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/system/Http.h"
#include "engine/system/Settings.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/FileRecords.h"
#include "resources/HttpDownloadMgr.h"

namespace Orvane {

namespace {
    // Bad text is logged and doesn't throw; text that is no JSON gives a PublishFile with its
    // defaults.
    PublishFile ParsePublish(std::string_view text, const std::string& path) {
        PublishFile publish;
        Value value;
        if (!Json::TryParse(text, value) || !ReadFields(publish, value))
            LogHelper::Error("The file with the versions is missing or damaged: " + path);
        return publish;
    }

    bool Sync(const std::string& path) {    // a file's bytes, or a folder's names
        // Opened for reading because a folder can't be opened for writing; fsync takes either.
        int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
        if (file < 0) return false;
        bool isGood = fsync(file) == 0;
        close(file);
        return isGood;
    }
}

// Needs GlobalContext::appMgr, from which GetSdFilePath takes the folder.
void VersionMgr::Init() { mRecordFileInSd = std::make_shared<FileRecords>(GetSdFilePath("Vx.db")); }
void VersionMgr::Uninit() { CloseDatabase(true); }

void VersionMgr::SetServerVersion(int32_t app, int32_t res) {
    mServerAppVersion = app;
    mServerResVersion = res;
    LogHelper::Info(Format("appVer:{0} resVer: {1}", app, res));
}

void VersionMgr::LoadPublishInSD() {
    std::string version = Settings::GetText(SD_RESVERSION);
    // Without a saved version, as on a first start, the number stays what it was.
    if (!version.empty()) mResVersionInSD = Value(version).ToInt();
}

void VersionMgr::UpdateResVersionInSd() {
    if (mResVersionInPack <= mResVersionInSD) return;
    // With 12 in the package and 10 on the device, the device's version file is out of date. It
    // goes before 12 is saved: if the app ends in between, the next start still sees 10 and does
    // this again. The other way round, the old file would pass for one of version 12 in
    // GetCurVersionFilePath.
    RemoveFile(GetSdFilePath(VERSION_FILE_NAME));
    SetResVersionInSD(mResVersionInPack);
}

void VersionMgr::SetResVersionInSD(int32_t version) {
    mResVersionInSD = version;
    std::string text = std::to_string(version);
    // Spares a write to the settings when the text is the same.
    if (Settings::GetText(SD_RESVERSION) == text) return;
    Settings::SetText(SD_RESVERSION, text);
    Settings::Save();
}

void VersionMgr::WaitInit(Delegate<void()> callback) {
    // A second call stops the first reading and replaces its callback, so only the last caller
    // hears of the end.
    if (mReading) mReading->Stop();
    OnFinish = std::move(callback);
    mRecordFileInApp.clear();
    mReading = ReadPackage().routine();
    LogHelper::Info(
        Format("VersionMgr: LoadPublishPack appVer = {0} resVer = {1}", mAppVersionInPack, mResVersionInPack));
    LogHelper::Info(Format("VersionMgr: LoadPublishInSD resVer = {0}", GetResVersion()));
}

Task<> VersionMgr::ReadPackage() {
    std::string publishPath = JoinPath(GlobalContext::appMgr->appAbPath, PUBLISH_FILE_NAME);
    std::string recordPath = GlobalContext::appMgr->recordPath;
    if (!GlobalConstant::LOCAL_RES_PATH.empty()) recordPath = JoinPath(GlobalConstant::LOCAL_RES_PATH, "record.txt");
    LogHelper::Warning("appRecordPath======== " + recordPath);

    auto publish = Http::Get(publishPath), record = Http::Get(recordPath);    // both at once, and plain paths, too
    co_await publish->Done();
    // If the file can't be read, the versions keep their former values.
    if (publish->isGood()) {
        mAppPublishFile = ParsePublish(publish->body(), publishPath);
        mAppVersionInPack = mAppPublishFile.appVersion;
        mResVersionInPack = mAppPublishFile.resVersion;
    }
    co_await record->Done();
    // WaitInit has emptied the list, so after a failure it stays empty, and on a mobile platform
    // no file counts as being in the package.
    if (record->isGood()) mRecordFileInApp = ParseFileList(record->body());
    // Called whether or not the files could be read. OnFinish is emptied first, so that the
    // callback runs once and one that is set during the call isn't wiped out.
    if (auto finished = std::exchange(OnFinish, {})) finished();
}

PublishFile VersionMgr::ParsePublishFiles(const std::string& path) {
    return ParsePublish(CommonHelper::ReadTxtFile(path), path);
}

// A file in mLostInApp is never in the package, whatever the list says. Off mobile platforms every
// other file is, without a look at its MD5, unless updates are being tested. Otherwise the name
// has to be listed with a matching MD5.
bool VersionMgr::IsFileInApp(std::string_view name, std::string_view md5) const {
    if (mLostInApp.contains(name)) return false;
    if (!GlobalConstant::isMobilePlatform && !GlobalConstant::isTestUpdate) return true;
    auto known = mRecordFileInApp.find(name);
    return known != mRecordFileInApp.end() && CheckMD5(known->second, md5);
}

std::string VersionMgr::GetFullABName(const std::string& name) {
    // "ui/main" becomes "ui/main.assets"; "Resources" and names that contain ".assets" already
    // stay as they are.
    return name == "Resources" || Contains(name, ".assets") ? name : name + ".assets";
}

std::string VersionMgr::GetCurVersionFilePath() const {
    std::string path = GetSdFilePath(VERSION_FILE_NAME);
    // The device's file counts only if it is at least as new as the package; otherwise resources
    // of a newer package would be looked up in an older list.
    if (FileExists(path) && mResVersionInSD >= mResVersionInPack) return path;
    LogHelper::Info("use pack's version file...");
    return CommonHelper::PathCombine({CommonHelper::GetAppABPath(true), VERSION_FILE_NAME});
}

std::optional<std::string> VersionMgr::LoadAbfixJson(bool isEncrypted) const {
    // The name holds the package's app version, such as "ab_7.txt" for 7, so ReadPackage has to be
    // through. Wait blocks the caller until the file is there or has failed.
    auto file = Http::Get(JoinPath(CommonHelper::GetAppABPath(true), Format("ab_{0}.txt", mAppVersionInPack)));
    file->Wait();
    if (!file->isGood()) return std::nullopt;
    // A copy, since the decryption changes the bytes in place.
    Bytes text = ToBytes(file->body());
    if (isEncrypted) CommonHelper::VxSimpleDecrypt(text, text.size());
    return std::string(AsText(text));
}

void VersionMgr::DeleteEssByLusTest() { LogHelper::Info("can not find version file..."); }

std::string VersionMgr::GetSdFilePath(std::string_view name) {
    if (auto path = SafeJoin(GlobalContext::appMgr->sdAbPath, name)) return *path;
    // Throws where the paths of VersionInfo would be empty, so callers can use the result without
    // a check.
    throw std::runtime_error("a file outside of the device's folder: " + std::string(name));
}

// Moves a finished file to its place and returns the error, or "" when it went well. Both have to
// be on one file system, or rename fails.
std::string VersionMgr::Put(const std::string& path, const std::string& target) {
    const std::string folder = FolderOf(target);
    if (FolderExists(target)) RemoveFolder(target);    // of a damaged disk: no file could ever come in its place
    // The order matters: the bytes are on the disk before the name points to them, so a power cut
    // can't leave a target with missing content. The rename replaces an older file in one step.
    if (!Sync(path) || !MakeFolders(folder) || rename(path.c_str(), target.c_str()) != 0) return FileError();
    Sync(folder);    // not every file system can; the file is in its place all the same
    return "";
}

// Tells in state what the path is: 0 for no known bundle and an empty path, 1 for a file on the
// device, 2 for one in the package, 3 for a URL on the server.
std::string VersionMgr::GetBundleFilePath(std::string_view addressKey, int32_t& state) {
    state = 0;
    auto& reader = GlobalContext::assetBundleManager->depInfoReader();
    auto record = reader ? reader->GetAssetBundleData(addressKey) : nullptr;
    if (!record || record->name().empty()) return {};
    state = 1;
    if (IsFileInSd(record->name(), record->md5())) return GetSdFilePath(record->name());
    if (!IsFileInApp(record->name(), record->md5())) {
        state = 3;
        return Format("{0}/{1}/{2}", GlobalContext::appMgr->serverResFilesRootUrl(), record->ver(), record->name());
    }
    // State is still 1 here, which fits a video that has just been copied to the device. An empty
    // path means that there was no copy, and the package's own file is used.
    if (std::string video = HandleVideoRes(record); !video.empty()) return video;
    state = 2;
    return JoinPath(GlobalContext::appMgr->appAbPath, record->name());
}

// Copies a video from the package to the device and returns its path there. Other bundles, and
// platforms without a Java activity, get an empty path.
std::string VersionMgr::HandleVideoRes(const BundleRecord& record) {
    if (!record->key().starts_with("video/") || !GetAndroidJavaObject()) return {};
    std::string path = GetSdFilePath(record->name());
    MakeFolders(FolderOf(path));
    try {
        mAndroidJavaObject.Call("copyFile", {JoinPath("Android", record->name()), path});
    } catch (const std::exception& error) { LogHelper::Exception(error); }
    if (!HttpDownloadMgr::VertifyingFile(*record, path)) return {};
    // Recorded only after the check, so a broken copy is never listed as a file of the device.
    UpdateFileRecordInSdAsync(record);
    return path;
}

const JavaObject& VersionMgr::GetAndroidJavaObject() {
    // Fetched at the first use and kept; while there is none, each call asks again.
    if (!mAndroidJavaObject) mAndroidJavaObject = JavaObject::CurrentActivity();
    return mAndroidJavaObject;
}

}
