#include "components/VxMaterial.h"

namespace Orvane {

void VxMaterial::SetMaterialEffect(int32_t, const ValueList&) {}
void VxMaterial::SetShaderTypeFilters(const ValueList&) {}
void VxMaterial::ClearShaderTypeFilters() {}
void VxMaterial::RestoreToInitial() {}
void VxMaterial::UpdateRendererMats() {}

}
