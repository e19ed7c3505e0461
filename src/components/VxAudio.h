#pragma once
#include <vector>

#include "components/VxComponent.h"

namespace Orvane {

class AudioSource;

// The sounds of one entity. They are heard from where the entity is.
class VxAudio : public VxComponent {
public:
    VxAudio() : VxComponent("audio") {}

    virtual void StopAudio(int32_t soundID);    // stops a sound, also one that is still loading
    virtual Task<> PlayAudio(std::string path, int32_t soundID, bool isLoop, float delayTime, float volume);
    AudioSource* GetAudio(int32_t soundID) const;    // null: it isn't playing
    void DestoryAll();

    void UnInit() override { DestoryAll(); }
    void Loop() override;

protected:
    void OnUpdateComponent() override { DestoryAll(); }    // the sources were components of the former object
    void OnReleaseObject() override { DestoryAll(); }

private:
    struct Audio {
        int32_t soundID;
        Ref<AudioSource> source;
        std::string path;    // path of the clip, which stays loaded while it plays; "": no clip
    };
    static void End(const Audio& audio);

    std::vector<Audio> mAudioSources;    // in the order in which they were started
    std::vector<int32_t> mLoading;       // sounds whose clip is loading; StopAudio removes them
};

}
