#pragma once
#include <vector>

#include "engine/bundles/Template.h"
#include "hud/HudAnimAttibute.h"

namespace Orvane {

// The asset from which HudSetting takes its styles.
class HudSettings : public Resource {
public:
    std::vector<HudAnimAttibute> HudAnims;       // by DamageType
    std::vector<HudTitleAttribute> HudTitles;    // by HUDTitleType
    std::vector<HudTitleAttribute> HudTalks;     // by the colour index of HUDTalkRender::ShowTalk
    std::vector<Asset<Template>> HudFonts;       // templates with a UIFont

    FIELDS(HudSettings, HudAnims, HudTitles, HudTalks, HudFonts)
};

class HudSsettingShare : public HudSettings {};

}
