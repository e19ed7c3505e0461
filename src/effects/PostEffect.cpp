#include "effects/PostEffect.h"

#include "context/GlobalContext.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane::inline Effect {

void PostEffect::OnStart() {
    if (GlobalContext::resMgr) CurShader = GlobalContext::resMgr->GetShaderByPath(ShaderPath);
}

const Asset<Material>& PostEffect::material() {
    if (!CurMaterial) CurMaterial = Make<Material>(CurShader);
    return CurMaterial;
}

}
