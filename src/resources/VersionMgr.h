#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Task.h"
#include "core/VxSingleton.h"
#include "engine/objects/JavaBridge.h"
#include "resources/FileList.h"
#include "resources/PublishFile.h"
#include "resources/RecordMap.h"

namespace Orvane {

class FileRecords;

// Knows the versions of the package, the device and the server, where each bundle lies, and what the device still
// lacks.
class VersionMgr : public VxSingleton<VersionMgr> {
public:
    static constexpr const char* VERSION_FILE_NAME = "version.txt";
    static constexpr const char* PUBLISH_FILE_NAME = "publish.txt";
    static constexpr const char* SD_RESVERSION = "sd_version";    // the stored setting of the device's version
    using BundleSet = RecordMap<std::string_view>;                // by file name

    void Init() override;
    void Uninit() override;

    // Versions.
    int32_t GetResVersion() const { return std::max(mResVersionInPack, mResVersionInSD); }       // what is here
    int32_t GetUseResVersion() const { return std::max(GetResVersion(), mServerResVersion); }    // what is in use
    int32_t GetAppVersionInPack() const { return mAppVersionInPack; }
    int32_t GetCodeVersion() const { return mAppVersionInPack; }
    int32_t GetResVersionInPack() const { return mResVersionInPack; }
    int32_t GetServerAppVersion() const { return mServerAppVersion; }
    int32_t GetServerResVersion() const { return mServerResVersion; }
    void SetServerVersion(int32_t app, int32_t res);
    int32_t currentResVersion = 0;    // reached by the last core update
    void LoadPublishInSD();           // the device's version, from the settings
    void UpdateResVersionInSd();      // a newer package replaces what the device had
    std::string GetPublishDate() const { return mSdPublishFile.date; }
    bool isNeedRestartApp() const { return false; }
    const std::vector<std::string>& GetInitPreloadList() const { return mInitPreloadList; }

    // The package's own files.
    void WaitInit(Delegate<void()> callback);    // reads its versions and the list of its files
    static PublishFile ParsePublishFiles(const std::string& path);
    bool IsFileInApp(std::string_view name, std::string_view md5) const;
    static std::string GetFullABName(const std::string& name);
    std::string GetCurVersionFilePath() const;
    std::optional<std::string> LoadAbfixJson(bool isEncrypted) const;
    void DeleteEssByLusTest();

    // The device's files. Recording one also takes it out of the update sets.
    static bool CheckMD5(std::string_view a, std::string_view b) { return IsSameMd5(a, b); }
    static std::string GetSdFilePath(std::string_view name);    // throws when the name leads out of the device's folder
    // A finished file takes its place, over what was there, and is on the disk then. "", or the system's reason why
    // not. Any thread.
    static std::string Put(const std::string& path, const std::string& target);
    bool IsFileInSd(std::string_view name, std::string_view md5) const;
    void UpdateFileRecordInSd(const BundleRecord& record);
    void UpdateFileRecordInSdAsync(const BundleRecord& record);    // written by the next UpdateFileRecord
    void UpdateFileRecord();
    const std::shared_ptr<FileRecords>& fileRecords() const { return mRecordFileInSd; }    // for other threads
    void GenarateFileUpdatedDict(bool isFullVersion);    // takes in the list of updated files
    void CloseDatabase(bool force);

    // Where a bundle lies. State 0: the manifest doesn't know it; 1: on the device; 2: in the package; 3: on the
    // server.
    std::string GetBundleFilePath(std::string_view addressKey, int32_t& state);
    // On Android: copies a video out of the package, where players can't read it. Its path, or "" for any other bundle.
    std::string HandleVideoRes(const BundleRecord& record);
    const JavaObject& GetAndroidJavaObject();

    // What an update has to fetch. The core set comes before the scripts start: single files, or the one patch that
    // leads from this version to the server's. The others come in the background.
    bool InitCoreUpdateResourceFiles();    // true: a patch
    void AddCoreFile(const BundleRecord& record);
    std::vector<BundleRecord> GetCoreUpdateList() const;    // by name
    int32_t GetCoreABsCount() const { return int32_t(mCoreUpdateDic.size()); }
    void InitAfterUpdateResourcesFiles();
    const BundleSet& GetAfterUpdateList() const;    // the set that is being downloaded
    int32_t GetMissingABsCount() const { return int32_t(GetAfterUpdateList().size()); }
    int64_t GetAfterUpdateSize() const { return mAfterUpdateSize; }
    bool IsMissingBundleFile(std::string_view name) const;
    bool IsMissingResourceFile(const std::string& assetPath) const;
    void UpdateMissingResourceFile(const BundleRecord& record);    // it has come
    void UpdateMainThreadDownInfo(const BundleRecord& record);
    void DeleteFileRecordInSd(const BundleRecord& record);    // if it is damaged
    // A bundle that lies here is lost or damaged: from now on the next place counts.
    void GiveUpPlace(const BundleRecord& record, const std::string& path);
    void AddMissingResourceFile(const BundleRecord& record);
    void RecordPatchFileDict();           // takes in the list of files that a patch has brought
    void CheckIsFinishDownloadAllAB();    // all is here: the device has the version in use

    BundleSet mCoreUpdateDic, mAfterCreatePlayerUpdateDic, mAfterEssGameUpdateDic, mAfterAllUpdateDic;
    int64_t mCoreUpdateSize = 0, mAfterUpdateSize = 0;    // bytes

private:
    Task<> ReadPackage();
    void SetResVersionInSD(int32_t version);
    bool RemoveMissing(const BundleRecord& record);
    bool IsMissing(const AssetBundleData& record) const;

    int32_t mAppVersionInPack = 0, mResVersionInPack = 0, mResVersionInSD = 0, mServerAppVersion = 0,
            mServerResVersion = 0;
    PublishFile mAppPublishFile, mSdPublishFile;
    std::vector<std::string> mInitPreloadList;
    bool mIsAfterUpdateKnown = false;    // the after-update sets were built
    FileList mRecordFileInApp;
    std::set<std::string, std::less<>> mLostInApp;    // files that the package should have
    std::shared_ptr<FileRecords> mRecordFileInSd;
    Ref<Routine> mReading;
    Delegate<void()> OnFinish;
    JavaObject mAndroidJavaObject;
};

}
