#pragma once
#include <vector>

#include "components/VxComponent.h"

namespace Orvane {

class AudioSource;

// The sounds of one entity, which go where it goes.
class VxAudio : public VxComponent {
public:
    VxAudio() : VxComponent("audio") {}

    virtual void StopAudio(int32_t soundID);    // also one that is still loading
    virtual Task<> PlayAudio(std::string path, int32_t soundID, bool isLoop, float delayTime, float volume);
    AudioSource* GetAudio(int32_t soundID) const;    // null: it isn't playing
    void DestoryAll();

    void UnInit() override { DestoryAll(); }
    void Loop() override;

protected:
    void OnUpdateComponent() override { DestoryAll(); }    // their sources lived on the former object
    void OnReleaseObject() override { DestoryAll(); }

private:
    struct Audio {
        int32_t soundID;
        Ref<AudioSource> source;
        std::string path;    // of its clip, which is held as long; "": it has none
    };
    static void End(const Audio& audio);

    std::vector<Audio> mAudioSources;    // in the order in which they began
    std::vector<int32_t> mLoading;       // sounds whose clip is on its way; StopAudio takes them out
};

}
