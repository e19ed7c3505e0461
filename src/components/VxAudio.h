#pragma once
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
};

}
