#include "scene/NewVoiceMgr.h"

#include <algorithm>
#include <filesystem>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/BuildSettings.h"
#include "core/LogHelper.h"
#include "engine/system/App.h"
#include "engine/system/VoiceSdk.h"
#include "resources/ParamConfigHelper.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    constexpr const char* LANGUAGE = "cmn-Hans-CN";
    VoiceSdk& Sdk() { return VoiceSdk::current(); }
    bool IsOk(int code, const char* what) {
        if (code != 0) LogHelper::Warning(Format("{0} Error Code : {1}", what, code));
        return code == 0;
    }
}

std::string NewVoiceMgr::Folder() {
    bool isWindows = App::platform == Platform::WindowsPlayer || App::platform == Platform::WindowsEditor;
    return isWindows ? App::dataPath + "/../Voice" : App::persistentPath + "/Voice";
}
std::string NewVoiceMgr::NextFile() { return Format("{0}/record_{1}.silk", Folder(), mRecordId++); }

void NewVoiceMgr::OnInit() { sceneMgr.AddEvent(MgrEvent::OnHeroCreate, Bind<&NewVoiceMgr::OnHeroCreate>(this)); }

void NewVoiceMgr::OnUninit() {
    sceneMgr.RemoveEvent(MgrEvent::OnHeroCreate, Bind<&NewVoiceMgr::OnHeroCreate>(this));
    if (mIsPlaying) StopPlayFile();
    if (mIsRecording) CancelRecording();
    if (std::exchange(mIsListening, false)) {
        Sdk().onRecord = Sdk().onPlay = {};
        Sdk().onUpload = Sdk().onDownload = {};
        Sdk().onText = {};
        EmptyFolder();
    }
    mSpeechToTextDic.clear();
    mDeleteRecords.clear();
    mLoadVoiceFiles.clear();
    downLoadFileIdList.clear();
}

// Deletes only recordings: the folder may have other files.
void NewVoiceMgr::EmptyFolder() {
    std::error_code error;
    for (auto& entry : std::filesystem::directory_iterator(Folder(), error)) {
        std::string name = entry.path().filename().string();
        if (name.starts_with("record_") && name.ends_with(".silk")) std::filesystem::remove(entry.path(), error);
    }
}

void NewVoiceMgr::Clear() {
    auto keep = size_t(std::max(ParamConfigHelper::GetInt("voiceFildCount", 0), 0));
    while (mDeleteRecords.size() > keep) {
        std::string file = mDeleteRecords.front();
        mDeleteRecords.erase(mDeleteRecords.begin());
        std::error_code error;
        std::filesystem::remove(file, error);
        std::erase_if(mLoadVoiceFiles, [&](auto& known) { return known.second == file; });
    }
}

bool NewVoiceMgr::IsOpenByCfg() { return ParamConfigHelper::GetBool("isOpenVoice"); }
bool NewVoiceMgr::IsOpen() const { return !GlobalContext::isAuditMode && !GlobalContext::isMD5AuditMode && mAuthOK; }

void NewVoiceMgr::Open() {
    std::error_code error;
    EmptyFolder();
    std::filesystem::create_directories(Folder(), error);
    Sdk().onRecord = Bind<&NewVoiceMgr::OnRecordFileComplete>(this);
    Sdk().onUpload = Bind<&NewVoiceMgr::OnUploadFileComplete>(this);
    Sdk().onDownload = Bind<&NewVoiceMgr::OnDownloadFileComplete>(this);
    Sdk().onPlay = Bind<&NewVoiceMgr::OnPlayFileComplete>(this);
    Sdk().onText = Bind<&NewVoiceMgr::OnSpeechToTextComplete>(this);
    mIsListening = true;
}

void NewVoiceMgr::OnHeroCreate(int64_t id) {
    if (!IsOpenByCfg()) return;
    if (mIsInit) {    // a new scene has begun, or a reconnect has removed the callbacks
        if (mAuthOK && !mIsListening) Open();
        return;
    }
    mIsInit = true;
    std::string appId = ParamConfigHelper::GetString("voiceAppId"), hero = std::to_string(id);
    if (!IsOk(Sdk().Init(appId, hero), "Voice Init")) return;
    Open();
    int64_t number = ParseNumber<int64_t>(appId).value_or(0);
    mAuthOK = IsOk(Sdk().Authorise(number, "", hero, BuildSettings::voiceKey), "Voice Authorise");
    Sdk().SetMaxMessageLength(MAX_DATA_LENGTH);
}

void NewVoiceMgr::OnLoop() {
    if (!mAuthOK) return;
    Life life = this->life();    // a listener may end the scene
    Sdk().Poll();
    if (life.IsOver() || !mIsRecording) return;
    int level = Sdk().MicLevel();
    if (std::exchange(mOldMicLevel, level) != level) sceneMgr.SendEvent(MgrEvent::OnMicLevelChange, int64_t(level));
}

bool NewVoiceMgr::StarRecording() {
    if (mIsRecording) return false;
    mIsRecording = true;
    Sdk().StartRecording(NextFile());
    return true;
}
void NewVoiceMgr::StopRecording() {
    mIsRecording = false;
    Sdk().StopRecording();
}
bool NewVoiceMgr::CancelRecording() {
    mIsRecording = false;
    Sdk().CancelRecording();
    return true;
}

void NewVoiceMgr::OnRecordFileComplete(int code, std::string file) {
    if (IsOk(code, "OnRecordFileComplete")) Sdk().Upload(file);
}

void NewVoiceMgr::OnUploadFileComplete(int code, std::string file, std::string fileId) {
    if (IsOk(code, "OnUploadFileComplete")) {
        mLoadVoiceFiles[fileId] = file;
        mSpeechToTextDic[fileId] = float(Sdk().Duration(file));
        Sdk().SpeechToText(fileId, LANGUAGE);
    }
    mDeleteRecords.push_back(file);    // only now, since the upload has read the file
    Clear();
}

void NewVoiceMgr::OnSpeechToTextComplete(int code, std::string fileId, std::string text) {
    if (!IsOk(code, "OnSpeechToTextComplete")) return;
    auto known = mSpeechToTextDic.find(fileId);
    if (known != mSpeechToTextDic.end())
        sceneMgr.SendEvent(MgrEvent::OnVoiceMessage, ValueList{fileId, known->second, text});
}

void NewVoiceMgr::DownLoadRecordedFile(const std::string& fileId) {
    auto known = mLoadVoiceFiles.find(fileId);
    if (known != mLoadVoiceFiles.end()) return PlayRecordedFile(std::string(known->second));
    auto [asked, isNew] = downLoadFileIdList.try_emplace(fileId);
    if (!isNew) return;
    std::string file = asked->second = NextFile();
    Sdk().Download(fileId, file);
}

void NewVoiceMgr::OnDownloadFileComplete(int code, std::string file, std::string fileId) {
    // A failure may have only the file's name, and no id. Files that were asked for before a reconnect are ignored.
    bool isWanted = std::erase_if(downLoadFileIdList,
                                  [&](auto& asked) { return asked.first == fileId || asked.second == file; }) > 0;
    if (!IsOk(code, "OnDownloadFileComplete") || !isWanted) return;
    mLoadVoiceFiles[fileId] = file;
    PlayRecordedFile(file);
}

void NewVoiceMgr::PlayRecordedFile(const std::string& filePath) {
    if (mIsPlaying) StopPlayFile();
    sceneMgr.SendEvent(MgrEvent::OnMusicPause, int64_t(1));
    mIsPlaying = true;
    mPlayingFile = filePath;
    Sdk().Play(filePath);
}

void NewVoiceMgr::StopPlayFile() {
    mIsPlaying = false;
    mPlayingFile.clear();
    Sdk().StopPlaying();
    sceneMgr.SendEvent(MgrEvent::OnMusicPause, int64_t(0));
}

void NewVoiceMgr::OnPlayFileComplete(int, std::string file) {
    if (mIsPlaying && file == mPlayingFile) StopPlayFile();    // otherwise a newer message is playing
}

void NewVoiceMgr::SpeechToText(const std::string& fileId) { Sdk().SpeechToText(fileId, LANGUAGE); }

}
