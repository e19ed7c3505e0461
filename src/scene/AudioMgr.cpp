#include "scene/AudioMgr.h"

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "core/Setting.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioSource.h"
#include "engine/system/Settings.h"
#include "engine/system/Waits.h"
#include "resources/ConfigHelper.h"
#include "resources/ResourceHelper.h"
#include "scene/SceneManager.h"

namespace Orvane {

template <class F> void AudioMgr::ForEvents(F&& each) {
    each(MgrEvent::OnMusicPause, Bind<&AudioMgr::OnMusicPause>(this));
    each(MgrEvent::OnMusicChange, Bind<&AudioMgr::OnMusicChange>(this));
    each(MgrEvent::OnAudioChange, Bind<&AudioMgr::OnAudioChange>(this));
    each(MgrEvent::OnPlaySource, Bind<&AudioMgr::OnPlaySource>(this));
    each(MgrEvent::OnPlaySourceAsync, Bind<&AudioMgr::OnPlaySource>(this));
    each(MgrEvent::OnStopSource, Bind<&AudioMgr::OnStopSource>(this));
    each(MgrEvent::OnPlayLoginBgm, Bind<&AudioMgr::OnPlayLoginBgm>(this));
    each(MgrEvent::OnSetBgSourceVolume, Bind<&AudioMgr::OnSetBgSourceVolume>(this));
    each(MgrEvent::OnSetSourceVolume, Bind<&AudioMgr::OnSetSourceVolume>(this));
}

void AudioMgr::OnInit() {
    if (GlobalContext::audioBgm) mMusic.source = GlobalContext::audioBgm->GetOrAddComponent<AudioSource>();
    mIsMusicOpen = Settings::GetInt(Setting::IS_OPEN_VOICE, 1) == 1;
    mIsAudioOpen = Settings::GetInt(Setting::IS_OPEN_SOUND, 1) == 1;
    ForEvents([this](MgrEvent id, const auto& listener) { sceneMgr.AddEvent(id, listener); });
    GlobalContext::eventDispatcher->Register(VxEventType::OnResourceLoaded, Bind<&AudioMgr::OnResourceLoaded>(this));
}

void AudioMgr::OnUninit() {
    ForEvents([this](MgrEvent id, const auto& listener) { sceneMgr.RemoveEvent(id, listener); });
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnResourceLoaded, Bind<&AudioMgr::OnResourceLoaded>(this));
    Clear();
    mMusic = {};
    mPause = false;
}

void AudioMgr::Clear() {
    for (auto& [type, player] : mSourceList) {
        End(player);
        if (player.source) DestroyNow(&player.source->object());
    }
    mSourceList.clear();
    StopMusic();
}

void AudioMgr::End(Player& player) {
    if (player.load) player.load->Stop();
    player.load = {};
    player.waiting = 0;
    if (player.source) {
        player.source->Stop();
        player.source->set_enabled(false);
        player.source->set_clip({});
    }
    Take(player, "");
}

void AudioMgr::Take(Player& player, const std::string& path) {
    std::string before = std::exchange(player.path, path);
    if (!before.empty()) ResourceHelper::Release(before);
}

void AudioMgr::PlayMusic() { BeginMusic(sceneMgr.GetSceneData().soundId, false); }
void AudioMgr::StopMusic() {
    End(mNextMusic);
    End(mMusic);
}

void AudioMgr::BeginMusic(int32_t soundId, bool isLogin) {
    FlxMap row = ConfigHelper::GetFlxConfig("sound", soundId);
    if (!mIsMusicOpen || row.length() == 0 || !mMusic.source) return;
    End(mNextMusic);
    mNextMusic.load = LoadMusic(row["soundPath"].AsString(), isLogin).routine();
}

Task<> AudioMgr::LoadMusic(std::string path, bool isLogin) {
    Asset<AudioClip> clip = co_await ResourceHelper::LoadResourceAsync<AudioClip>(path);
    if (!clip && isLogin) LogHelper::Warning(Format("can't find audio {0}", path));
    if (!clip) co_return;
    Take(mNextMusic, path);
    // The samples of a tune take seconds to make. Until then the music before it plays on.
    while (clip && AudioDevice::IsOn() && !clip->Prepare()) co_await NextFrame();
    if (!clip || !mMusic.source) co_return;
    mMusic.source->Stop();
    mMusic.source->set_clip(clip);
    mMusic.source->loop = mMusic.source->playOnAwake = true;
    mMusic.source->set_time(0);
    mMusic.source->set_enabled(true);
    mMusic.source->Stop();
    Take(mMusic, std::exchange(mNextMusic.path, ""));
    OnLoop();    // plays it, unless the music is paused
}

void AudioMgr::OnLoop() {
    AudioSource* music = mMusic.source.get();
    if (music && !mPause && mIsMusicOpen && music->isActive() && !music->isPlaying() && music->clip()) music->Play();
}

void AudioMgr::OnMusicPause(int64_t enable) {
    bool isPaused = enable == 1;
    if (!mMusic.source || mPause == isPaused || (!mIsMusicOpen && isPaused)) return;
    mPause = isPaused;
    if (!mIsMusicOpen) return;
    isPaused ? mMusic.source->Pause() : mMusic.source->UnPause();
}

void AudioMgr::OnMusicChange(int64_t enable) {
    if (mIsMusicOpen == (enable == 1)) return;
    mIsMusicOpen = enable == 1;
    mIsMusicOpen ? PlayMusic() : StopMusic();
}

void AudioMgr::OnPlaySource(int32_t audioType, int32_t soundId) {
    if (!mIsAudioOpen || soundId == 0) return;
    FlxMap row = ConfigHelper::GetFlxConfig("sound", soundId);
    if (row.length() == 0) return;
    Player& player = mSourceList[audioType];
    if (player.load) player.load->Stop();
    player.load = LoadSound(audioType, soundId, row).routine();
}

Task<> AudioMgr::LoadSound(int32_t audioType, int32_t soundId, FlxMap row) {
    std::string path = row["soundPath"].AsString();
    Asset<AudioClip> clip = co_await ResourceHelper::LoadResourceAsync<AudioClip>(path);
    Player& player = mSourceList[audioType];
    if (!clip) {
        player.waiting = soundId;
        co_return;
    }
    if (!player.source) {
        if (!GlobalContext::audioBgm) co_return;
        SceneObject* object = SceneObject::Create(Format("Audio_{0}", audioType), &GlobalContext::audioBgm->transform);
        player.source = object->AddComponent<AudioSource>();
    }
    if (player.source->isPlaying() && player.source->clip() == clip) {
        ResourceHelper::Release(path);
        co_return;
    }
    player.source->playOnAwake = false;
    player.source->set_clip(clip);
    player.source->loop = row["isLoop"].AsBool();
    player.source->set_time(0);
    player.source->set_enabled(true);
    player.source->PlayDelayed(row["delayTime"].AsFloat());
    Take(player, path);
}

void AudioMgr::OnResourceLoaded(int64_t loadKey, std::string resourcePath) {
    auto found = mSourceList.find(int32_t(loadKey));
    if (found == mSourceList.end() || found->second.waiting == 0) return;
    int32_t soundId = std::exchange(found->second.waiting, 0);
    bool isBusy = found->second.source && found->second.source->isPlaying();
    FlxMap row = ConfigHelper::GetFlxConfig("sound", soundId);
    if (!isBusy && row["soundPath"].AsString() == resourcePath) OnPlaySource(int32_t(loadKey), soundId);
}

void AudioMgr::OnStopSource(int64_t audioType) {
    auto found = mSourceList.find(int32_t(audioType));
    if (found != mSourceList.end()) End(found->second);
}

void AudioMgr::OnSetSourceVolume(int32_t audioType, int32_t volume) {
    auto found = mSourceList.find(audioType);
    if (found != mSourceList.end() && found->second.source) found->second.source->volume = float(volume) * 0.01f;
}
void AudioMgr::OnSetBgSourceVolume(int64_t volume) {
    if (mMusic.source && mIsMusicOpen) mMusic.source->volume = float(volume) * 0.01f;
}

}
