#include "components/VxEffect.h"

#include "effects/BaseEffect.h"

namespace Orvane {

void VxEffect::MoveStateChange(bool) {}
bool VxEffect::CheckBehitEffect() { return false; }
BaseEffect* VxEffect::AddEffect(std::string, const FlxMap&, bool, bool, bool) { return nullptr; }
void VxEffect::RemoveByTagID(int32_t) {}
void VxEffect::RemoveAll() {}
void VxEffect::Remove(int64_t) {}
void VxEffect::AdjustPosRot() {}
void VxEffect::RemoveSceneEffect(int32_t, int32_t) {}
void VxEffect::RemoveById(int64_t) {}
void VxEffect::Remove(EffectType) {}
void VxEffect::Pause(bool, EffectType) {}

}
