#pragma once
#include <map>
#include <string>

#include "base/Task.h"
#include "context/BaseMgr.h"
#include "engine/objects/SceneObject.h"
#include "resources/FlxValue.h"

namespace Orvane {

class AudioSource;

// Plays the music of the scene, and sounds on numbered channels, one at a time on each. Events of the scene ask for
// them. Sounds are rows of the table "sound".
class AudioMgr : public BaseMgr {
public:
    explicit AudioMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "AudioMgr") {}
    void OnInit() override;
    void OnUninit() override;
    void OnLoop() override;
    void OnBefore() override { Clear(); }
    void OnAfter() override { PlayMusic(); }

    bool GetAudioOpenState() const { return mIsAudioOpen; }    // the player's setting: sounds are on
    void PlayMusic();                                          // plays the music of the scene
    void StopMusic();
    void OnPlaySource(int32_t audioType, int32_t soundId);    // loads the clip in the background

private:
    // A source with its clip. Replacing `load` ends a load that is no longer wanted.
    struct Player {
        Ref<AudioSource> source;
        std::string path;    // path of the clip, which has to be released; "": no clip
        Ref<Routine> load;
        int32_t waiting = 0;    // the sound whose clip is being downloaded; 0: none
    };
    void OnMusicPause(int64_t enable);
    void OnMusicChange(int64_t enable);
    void OnAudioChange(int64_t enable) { mIsAudioOpen = enable == 1; }
    void OnStopSource(int64_t audioType);
    void OnPlayLoginBgm(int64_t soundId) { BeginMusic(int32_t(soundId), true); }
    void OnSetBgSourceVolume(int64_t volume);
    void OnSetSourceVolume(int32_t audioType, int32_t volume);
    void OnResourceLoaded(int64_t loadKey, std::string resourcePath);
    template <class F> void ForEvents(F&& each);

    void BeginMusic(int32_t soundId, bool isLogin);
    Task<> LoadMusic(std::string path, bool isLogin);
    Task<> LoadSound(int32_t audioType, int32_t soundId, FlxMap row);
    void Clear();
    static void End(Player& player);                              // stops it and releases the clip
    static void Take(Player& player, const std::string& path);    // releases the last clip and remembers this one

    Player mMusic;
    Player mNextMusic;                        // without a source: its clip is being loaded, and its samples are made
    std::map<int32_t, Player> mSourceList;    // by channel
    bool mPause = false;                      // the music is paused
    bool mIsMusicOpen = true, mIsAudioOpen = true;
};

}
