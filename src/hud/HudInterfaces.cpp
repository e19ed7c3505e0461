// Until the bodies land: what others link to already.
#include "hud/HUDNumberRender.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudSetting.h"

namespace Orvane {

struct HudAnimAttibute {};
struct HudTitleAttribute {};
class UIFont : public Living {};

HudSetting::HudSetting() = default;
HudSetting::~HudSetting() = default;
void HUDTitleRender::Clear() {}
void HUDNumberRender::Clear() {}

}
