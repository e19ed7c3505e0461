#pragma once
#include "components/VxComponent.h"

namespace Orvane {

// Plays the motions of the mount that a player rides; it is bound to mounts only.
class VxMountAnimation : public VxComponent {
public:
    VxMountAnimation() : VxComponent("mountanimation") {}

    virtual Task<> AddMixMotionFile(std::string path);
    virtual void ClearMixMotionFile();    // also releases the files
    virtual void ClearAnimation();
    virtual void AppendMixMotion(std::string motionName);    // waits until it can be played
    virtual void StopMixMotion();
    virtual void PlayMotion(std::string motionName, bool isCrossFade, int32_t loopCount);
};

}
