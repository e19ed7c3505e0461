#include <algorithm>

#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/FileRecords.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/ResLoaderMgr.h"
#include "resources/VersionMgr.h"

namespace Orvane {

// The device's files.

bool VersionMgr::IsFileInSd(std::string_view name, std::string_view md5) const {
    return mRecordFileInSd->Has(name, md5);
}

void VersionMgr::UpdateFileRecordInSd(const BundleRecord& record) {
    UpdateFileRecordInSdAsync(record);
    UpdateFileRecord();
}

void VersionMgr::UpdateFileRecordInSdAsync(const BundleRecord& record) {
    mRecordFileInSd->Set(record->name(), record->md5());
    UpdateMissingResourceFile(record);
}

void VersionMgr::UpdateFileRecord() { mRecordFileInSd->Flush(); }

void VersionMgr::CloseDatabase(bool force) {
    bool isInUse = GlobalContext::resMgr && GlobalContext::resMgr->preDownLoadType != FileType::ESSGAME;
    if (force || !isInUse) mRecordFileInSd->Close(force);
}

void VersionMgr::GenarateFileUpdatedDict(bool isFullVersion) {
    auto& reader = GlobalContext::assetBundleManager->depInfoReader();
    for (auto& [name, md5] : ParseFileList(ReadFile(GlobalContext::appMgr->fileUpdatePath).value_or(""))) {
        auto path = SafeJoin(GlobalContext::appMgr->sdAbPath, name);
        if (!path) continue;
        bool isListed = !isFullVersion || !reader || reader->IsAssetBundleExist(name);
        if (name.ends_with("_patch.7z") || (isListed && FileExists(*path))) mRecordFileInSd->Remember(name, md5);
        else if (!isListed && RemoveFile(*path)) mRecordFileInSd->Set(name, "");    // a later version may have it again
    }
}

void VersionMgr::RecordPatchFileDict() {
    for (auto& [name, md5] : ParseFileList(ReadFile(GetSdFilePath("diff.txt")).value_or("")))
        mRecordFileInSd->Set(name, md5);
    UpdateFileRecord();
}

// The update sets.

bool VersionMgr::IsMissing(const AssetBundleData& record) const {
    auto md5 = record.md5();
    return !IsFileInApp(record.name(), md5) && !IsFileInSd(record.name(), md5);
}

bool VersionMgr::InitCoreUpdateResourceFiles() {
    auto reader = GlobalContext::assetBundleManager->depInfoReader();
    if (!reader) return false;
    LogHelper::Info("GetMissingResourceFiles generate miss files");
    for (auto* set : {&mCoreUpdateDic, &mAfterCreatePlayerUpdateDic, &mAfterEssGameUpdateDic, &mAfterAllUpdateDic})
        set->clear();
    mCoreUpdateSize = 0;
    mIsAfterUpdateKnown = false;

    if (auto* patch = reader->patchMap.Find(Format("{0}_{1}_patch.7z", GetResVersion(), mServerResVersion))) {
        if (!IsFileInSd((*patch)->name(), (*patch)->md5())) AddCoreFile(reader->Share(*patch));
        return true;
    }
    for (auto& record : {reader->lua, reader->luaConfig, reader->distributestream, reader->msgConfig, reader->proto,
                         reader->shader, reader->config, reader->buildInShader})
        if (record && !record->name().empty() && IsMissing(*record)) AddCoreFile(record);
    for (auto& [key, record] : reader->infoMap) {
        const int32_t type = record->fileType();
        if ((FileType::Has(type, FileType::ESS) || FileType::Has(type, FileType::CORE)) && IsMissing(*record))
            AddCoreFile(reader->Share(record));
    }
    return false;
}

void VersionMgr::AddCoreFile(const BundleRecord& record) {
    if (mCoreUpdateDic.Add(record->name(), record)) mCoreUpdateSize += record->size();
}

std::vector<BundleRecord> VersionMgr::GetCoreUpdateList() const {
    std::vector<BundleRecord> list;
    for (auto& [name, record] : mCoreUpdateDic) list.push_back(record);
    std::ranges::sort(list, {}, [](auto& record) { return std::string_view(record->name()); });
    return list;
}

void VersionMgr::InitAfterUpdateResourcesFiles() {
    auto reader = GlobalContext::assetBundleManager->depInfoReader();
    if (!reader) return;
    mAfterUpdateSize = 0;
    mIsAfterUpdateKnown = true;
    GlobalContext::downloadMgr->InitDownloadInfo();
    for (auto& [key, record] : reader->infoMap) {
        if (!IsMissing(*record)) continue;
        const int32_t type = record->fileType();
        auto& set = FileType::Has(type, FileType::CREATEPLAYER) ? mAfterCreatePlayerUpdateDic
                    : FileType::Has(type, FileType::ESSGAME)    ? mAfterEssGameUpdateDic
                                                                : mAfterAllUpdateDic;
        if (set.Add(record->name(), reader->Share(record))) mAfterUpdateSize += record->size();
    }
}

const VersionMgr::BundleSet& VersionMgr::GetAfterUpdateList() const {
    bool isCreating = GlobalContext::resMgr->preDownLoadType == FileType::CREATEPLAYER;
    if (isCreating && !mAfterCreatePlayerUpdateDic.empty()) return mAfterCreatePlayerUpdateDic;
    return mAfterEssGameUpdateDic.empty() ? mAfterAllUpdateDic : mAfterEssGameUpdateDic;
}

bool VersionMgr::IsMissingBundleFile(std::string_view name) const {
    return mAfterCreatePlayerUpdateDic.Has(name) || mAfterEssGameUpdateDic.Has(name) || mAfterAllUpdateDic.Has(name);
}

bool VersionMgr::IsMissingResourceFile(const std::string& assetPath) const {
    auto record = GlobalContext::assetBundleManager->FindRecord(assetPath);
    return record && IsMissingBundleFile(record->name());
}

// From the first after-update set that waits for this very file; an older one may arrive late.
bool VersionMgr::RemoveMissing(const BundleRecord& record) {
    for (auto* set : {&mAfterCreatePlayerUpdateDic, &mAfterEssGameUpdateDic, &mAfterAllUpdateDic}) {
        auto* missing = set->Find(record->name());
        if (!missing || !CheckMD5((*missing)->md5(), record->md5())) continue;
        set->Remove(record->name());
        return true;
    }
    return false;
}

void VersionMgr::UpdateMissingResourceFile(const BundleRecord& record) {
    RemoveMissing(record);
    auto* missing = mCoreUpdateDic.Find(record->name());
    if (!missing || !CheckMD5((*missing)->md5(), record->md5())) return;
    mCoreUpdateSize -= (*missing)->size();
    mCoreUpdateDic.Remove(record->name());
}

void VersionMgr::UpdateMainThreadDownInfo(const BundleRecord& record) {
    if (RemoveMissing(record)) mAfterUpdateSize -= record->size();
}

void VersionMgr::DeleteFileRecordInSd(const BundleRecord& record) {
    if (!record || !IsFileInSd(record->name(), record->md5())) return;
    const std::string path = GetSdFilePath(record->name());
    if (!HttpDownloadMgr::VertifyingFile(*record, path)) GiveUpPlace(record, path);
}

void VersionMgr::GiveUpPlace(const BundleRecord& record, const std::string& path) {
    if (path != GetSdFilePath(record->name())) {
        mLostInApp.insert(record->name());
        return;
    }
    AddMissingResourceFile(record);
    mRecordFileInSd->Set(record->name(), "");
    UpdateFileRecord();
}

void VersionMgr::AddMissingResourceFile(const BundleRecord& record) {
    if (record->isCore() || record->isEss()) return AddCoreFile(record);
    if (!mAfterAllUpdateDic.Add(record->name(), record)) return;
    mAfterUpdateSize += record->size();
    if (record->isCreatePlayer() && mAfterCreatePlayerUpdateDic.Add(record->name(), record)) return;
    if (record->isEssGame()) mAfterEssGameUpdateDic.Add(record->name(), record);
}

void VersionMgr::CheckIsFinishDownloadAllAB() {
    if (!mIsAfterUpdateKnown) return;
    for (auto* set : {&mCoreUpdateDic, &mAfterCreatePlayerUpdateDic, &mAfterEssGameUpdateDic, &mAfterAllUpdateDic})
        if (!set->empty()) return;
    std::string updated = JoinPath(GlobalContext::appMgr->updatePath, VERSION_FILE_NAME);
    if (FileExists(updated)) Put(updated, GetSdFilePath(VERSION_FILE_NAME));
    SetResVersionInSD(GetUseResVersion());
    UpdateFileRecord();
    CloseDatabase(false);
}

}
