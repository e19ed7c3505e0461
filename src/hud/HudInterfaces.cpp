// Until the bodies land: what others link to already.
#include "engine/Shader.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudSetting.h"

namespace Orvane {

struct HudAnimAttibute {};
struct HudTitleAttribute {};
class UIFont : public Living {};

HudSetting::HudSetting() = default;
HudSetting::~HudSetting() = default;
void HudSetting::RegShader(const Asset<Shader>& shader) {
    if (shader) hudShaders[shader->name] = shader;
}
Asset<Shader> HudSetting::GetHudShader(std::string_view name) const {
    auto found = hudShaders.find(name);
    return found == hudShaders.end() ? Asset<Shader>() : found->second;
}
void HUDTitleRender::Clear() {}
void HUDTitleRender::OnAtlasSizeChange(UITexAtlas*) {}
void HUDNumberRender::Clear() {}

}
