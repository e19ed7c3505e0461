#pragma once
#include <map>
#include <string>

#include "base/Task.h"
#include "engine/SceneObject.h"
#include "resources/FlxValue.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class AudioSource;

// The music of the scene, and sounds on numbered channels, one at a time on each. All is asked for by events of the scene;
// sounds are rows of the table "sound".
class AudioMgr : public BaseMgr {
public:
    explicit AudioMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "AudioMgr") {}
    void OnInit() override;
    void OnUninit() override;
    void OnLoop() override;
    void OnBefore() override { Clear(); }
    void OnAfter() override { PlayMusic(); }

    bool GetAudioOpenState() const { return mIsAudioOpen; }    // sounds are switched on
    void PlayMusic();                                          // that of the scene
    void StopMusic();
    void OnPlaySource(int32_t audioType, int32_t soundId, bool isSync);    // always loads in the background

private:
    // A source with the clip that it holds. A load that is no longer wanted ends with it.
    struct Player {
        Ref<AudioSource> source;
        std::string path;    // of the clip, to be released; "": it has none
        Ref<Routine> load;
        int32_t waiting = 0;    // the sound whose clip wasn't there; 0: none
    };
    void OnMusicPause(int64_t enable);
    void OnMusicChange(int64_t enable);
    void OnAudioChange(int64_t enable) { mIsAudioOpen = enable == 1; }
    void OnPlaySourceSync(int32_t audioType, int32_t soundId) { OnPlaySource(audioType, soundId, true); }
    void OnPlaySourceAsync(int32_t audioType, int32_t soundId) { OnPlaySource(audioType, soundId, false); }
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
    static void End(Player& player);                              // silent, and without a clip
    static void Take(Player& player, const std::string& path);    // it holds this clip now

    Player mMusic;
    std::map<int32_t, Player> mSourceList;    // by channel
    bool mPause = false;                      // the music waits
    bool mIsMusicOpen = true, mIsAudioOpen = true;
};

}
