#include "components/VxAnimation.h"

namespace Orvane {

Task<> VxAnimation::UpdateMotionData(std::string, bool) { co_return; }
Task<> VxAnimation::AddMixMotionFile(std::string) { co_return; }
void VxAnimation::PlayExtraMotion(std::string, std::string, bool, int32_t) {}
void VxAnimation::PlayMotion(std::string motionName, bool, int32_t) { mMotionName = std::move(motionName); }
bool VxAnimation::IsHaveMotion(const std::string&) { return false; }
void VxAnimation::ClearAnimation() {}
void VxAnimation::AddKeyFrame(KeyFrameType type, float time, int32_t index) {
    mKeyDatas.push_back({type, time, false, index});
}
void VxAnimation::SetKeyData(const std::vector<KeyData>& list) { mKeyDatas = list; }
void VxAnimation::AppendMixMotion(std::string) {}
void VxAnimation::StopMixMotion() {}
void VxAnimation::SetWaitAndReplaceAnim(std::string, std::string) {}
float VxAnimation::GetMotionLength(const std::string&) { return 0; }
bool VxAnimation::OnUpdateOtherComponent(SceneObject*, bool) { return true; }
bool VxAnimation::LoadComplete(std::string) { return false; }

}
