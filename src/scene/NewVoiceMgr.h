#pragma once
#include <map>
#include <string>
#include <vector>

#include "scene/BaseMgr.h"

namespace Orvane {

// Voice messages: records and sends them, has them written down, fetches and plays those of others. The music waits
// meanwhile. Scripts hear of a recorded message by OnVoiceMessage (message id, duration, text).
class NewVoiceMgr : public BaseMgr {
public:
    static constexpr int MAX_DATA_LENGTH = 58000;    // of a message, milliseconds

    explicit NewVoiceMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "NewVoiceMgr") {}
    void OnInit() override;
    void OnUninit() override;
    void OnLoop() override;

    static bool IsOpenByCfg();
    bool IsOpen() const;
    bool StarRecording();    // false: it records already
    void StopRecording();
    bool CancelRecording();
    void DownLoadRecordedFile(const std::string& fileId);    // plays it, once it is here
    void PlayRecordedFile(const std::string& filePath);
    void StopPlayFile();
    void SpeechToText(const std::string& fileId);

private:
    void OnHeroCreate(int64_t id);
    void Open();    // the folder and the callbacks
    void OnRecordFileComplete(int code, std::string file);
    void OnUploadFileComplete(int code, std::string file, std::string fileId);
    void OnDownloadFileComplete(int code, std::string file, std::string fileId);
    void OnPlayFileComplete(int code, std::string file);
    void OnSpeechToTextComplete(int code, std::string fileId, std::string text);
    void Clear();                 // deletes what was recorded here and sent, but for the last few
    static void EmptyFolder();    // deletes what was recorded and fetched
    std::string NextFile();
    static std::string Folder();

    int32_t mRecordId = 0;    // of the next file, recorded or fetched
    bool mIsRecording = false, mIsPlaying = false;
    bool mIsInit = false;         // the service was asked for
    bool mIsListening = false;    // the callbacks are registered
    bool mAuthOK = false;
    int mOldMicLevel = 0;
    std::string mPlayingFile;
    std::map<std::string, std::string> mLoadVoiceFiles;       // by message
    std::map<std::string, float> mSpeechToTextDic;            // durations of messages that wait for their text
    std::map<std::string, std::string> downLoadFileIdList;    // messages on their way, with their files
    std::vector<std::string> mDeleteRecords;                  // recorded files, oldest first
};

}
