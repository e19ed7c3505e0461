// VxLuaWrapper: volumes and settings.
#include "context/GlobalContext.h"
#include "platform/PerformManager.h"
#include "scene/SceneManager.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

void VxLuaWrapper::SetSourceVolume(int32_t audioType, int32_t volume) {
    GlobalContext::sceneManager->SendEvent(MgrEvent::OnSetSourceVolume, audioType, volume);
}
void VxLuaWrapper::SetBgSourceVolume(int64_t volume) {
    GlobalContext::sceneManager->SendEvent(MgrEvent::OnSetBgSourceVolume, volume);
}
void VxLuaWrapper::UpdateSetting(int32_t type, int32_t value) {
    GlobalContext::performManager->UpdateSetting(type, value);
}

}
