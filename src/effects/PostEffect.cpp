#include "effects/PostEffect.h"

#include "context/GlobalContext.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane::inline Effect {

Asset<Shader> LoadShader(const std::string& path) {
    return GlobalContext::resMgr ? GlobalContext::resMgr->GetShaderByPath(path) : Asset<Shader>();
}

void PostEffect::OnStart() {
    if (GlobalContext::resMgr) CurShader = GlobalContext::resMgr->GetShaderByPath(ShaderPath);
}

const Asset<Material>& PostEffect::material() {
    if (!CurMaterial) CurMaterial = Make<Material>(CurShader);
    return CurMaterial;
}

}
