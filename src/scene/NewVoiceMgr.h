#pragma once
#include <map>
#include <string>
#include <vector>

#include "context/BaseMgr.h"

namespace Orvane {

// Voice messages: records and sends them, has them turned into text, and downloads and plays those of other players.
// Music pauses meanwhile. Scripts hear of a recorded message by OnVoiceMessage.
class NewVoiceMgr : public BaseMgr {
public:
    static constexpr int MAX_DATA_LENGTH = 58000;    // longest message in milliseconds

    explicit NewVoiceMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "NewVoiceMgr") {}
    void OnInit() override;
    void OnUninit() override;
    void OnLoop() override;

    static bool IsOpenByCfg();
    bool IsOpen() const;
    bool StarRecording();    // false: it is recording already
    void StopRecording();
    bool CancelRecording();
    void DownLoadRecordedFile(const std::string& fileId);    // downloads a message and plays it then
    void PlayRecordedFile(const std::string& filePath);
    void StopPlayFile();
    void SpeechToText(const std::string& fileId);

private:
    void OnHeroCreate(int64_t id);
    void Open();    // creates the folder and registers the callbacks
    void OnRecordFileComplete(int code, std::string file);
    void OnUploadFileComplete(int code, std::string file, std::string fileId);
    void OnDownloadFileComplete(int code, std::string file, std::string fileId);
    void OnPlayFileComplete(int code, std::string file);
    void OnSpeechToTextComplete(int code, std::string fileId, std::string text);
    void Clear();                 // deletes recorded files that were sent, except the last few
    static void EmptyFolder();    // deletes all recorded and downloaded files
    std::string NextFile();
    static std::string Folder();

    int32_t mRecordId = 0;    // number of the next file, recorded or downloaded
    bool mIsRecording = false, mIsPlaying = false;
    bool mIsInit = false;         // the service's Init was called
    bool mIsListening = false;    // the callbacks are registered
    bool mAuthOK = false;
    int mOldMicLevel = 0;
    std::string mPlayingFile;
    std::map<std::string, std::string> mLoadVoiceFiles;    // downloaded or recorded files, by message id
    std::map<std::string, float> mSpeechToTextDic;         // durations of recorded messages, by message id
    // Files of the messages that are being downloaded, by message id.
    std::map<std::string, std::string> downLoadFileIdList;
    std::vector<std::string> mDeleteRecords;    // recorded files, oldest first
};

}
