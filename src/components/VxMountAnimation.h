#pragma once
#include <vector>

#include "base/OrderedMap.h"
#include "components/VxComponent.h"

namespace Orvane {

class MotionPlayer;

// Plays the motions of the mount that a player rides. Only players have it.
class VxMountAnimation : public VxComponent {
public:
    VxMountAnimation() : VxComponent("mountanimation") {}

    virtual Task<> AddMixMotionFile(std::string path);
    virtual void ClearMixMotionFile();    // also releases the motion files
    virtual void ClearAnimation();
    virtual void AppendMixMotion(std::string motionName);    // played once its file is loaded
    virtual void StopMixMotion();
    virtual void PlayMotion(std::string motionName, bool isCrossFade, int32_t loopCount);

    void Init() override;
    void UnInit() override;
    Task<Asset<Template>> LoadGo(std::string path, int32_t priority,
                                 Delegate<void(Asset<Template>)> callback = {}) override;

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override {}    // that object is the rider, not the mount
    void OnInViewChange() override { ShowAnimation(inView()); }
    void OnInHideChange() override { ShowAnimation(!inHide()); }

private:
    bool LoadComplete(std::string path);
    void OnRideUnload(int64_t);
    void ShowAnimation(bool isShown);
    void UnloadAni();

    Ref<MotionPlayer> mMotionPlayer;
    std::string mMotionName;
    std::string mMixMotionName;    // the motion to blend in once its file is loaded
    std::vector<std::string> mMixMotionPaths;
    OrderedMap<std::string, int32_t> mAniRefCountDic;    // how often each file was loaded; it is released as often
};

}
