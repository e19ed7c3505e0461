#include "components/VxAudio.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/sound/AudioSource.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    // Metres from the listener, which is usually the camera some way behind the hero: up to there nothing fades.
    constexpr float NEAR = 10;
}

AudioSource* VxAudio::GetAudio(int32_t soundID) const {
    for (auto& audio : mAudioSources)
        if (audio.soundID == soundID) return audio.source.get();
    return nullptr;
}

void VxAudio::StopAudio(int32_t soundID) {
    std::erase(mLoading, soundID);
    // A paused source counts as ended: the next Loop removes it.
    if (AudioSource* source = GetAudio(soundID)) source->Pause();
}

Task<> VxAudio::PlayAudio(std::string path, int32_t soundID, bool isLoop, float delayTime, float volume) {
    if (!mOriginGameObject || !mOriginGameObject->activeInHierarchy() || path.empty()) co_return;
    AudioSource* source = GetAudio(soundID);
    if (!source) {
        if (isLoop && std::ranges::count(mLoading, soundID)) co_return;
        Ref<SceneObject> object = mOriginGameObject;
        mLoading.push_back(soundID);
        Asset<AudioClip> clip = co_await LoadAudio(path);
        auto loading = std::ranges::find(mLoading, soundID);
        // It was stopped meanwhile, or the model has changed.
        if (loading == mLoading.end() || !object || object != mOriginGameObject) {
            if (clip) ResourceHelper::Release(path);
            co_return;
        }
        mLoading.erase(loading);
        source = mOriginGameObject->AddComponent<AudioSource>();
        source->set_clip(clip);
        source->loop = isLoop;
        source->volume = volume;
        source->spatialBlend = 1;
        source->minDistance = NEAR;
        mAudioSources.push_back({soundID, source, clip ? path : ""});
        Wake();
    }
    source->set_time(0);
    delayTime != 0 ? source->PlayDelayed(delayTime) : source->Play();
}

void VxAudio::End(const Audio& audio) {
    DestroyNow(audio.source);
    if (!audio.path.empty()) ResourceHelper::Release(audio.path);
}

void VxAudio::DestoryAll() {
    for (auto& audio : mAudioSources) End(audio);
    mAudioSources.clear();
    mLoading.clear();
}

void VxAudio::Loop() {
    if (mAudioSources.empty()) return Rest();
    std::erase_if(mAudioSources, [](const Audio& audio) {
        if (audio.source && audio.source->isPlaying()) return false;
        End(audio);
        return true;
    });
}

}
