#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "core/Singleton.h"
#include "engine/Asset.h"

namespace Orvane {

class HudSettings;
class SceneObject;
class ScriptTable;
class Shader;
class UIFont;
struct HudAnimAttibute;
struct HudTitleAttribute;

// Sizes, times, styles, fonts and shaders of the HUD. The scripts fill it: shaders first, then the settings asset, then
// their own table.
class HudSetting : public Living, public Singleton<HudSetting> {
public:
    void Init(const std::shared_ptr<ScriptTable>& table);    // the nine numbers below, by their names
    void InitSettings(const Asset<HudSettings>& asset);      // counts once; later ones only replace fonts that are gone
    void RegShader(const Asset<Shader>& shader);
    Asset<Shader> GetHudShader(std::string_view name) const;    // null when it wasn't registered
    UIFont* font(int32_t index = 0) const;                      // or null

    float DurationTime = 2;
    int32_t TalkBk = 0;                                     // sprite of the bubble, in nine cells
    int32_t TalkWidth = 300;                                // where its text breaks, in pixels
    int32_t TalkBorderWidth = 15, TalkBorderHeight = 20;    // on each side
    int32_t TalkBkOffsetY = -10;
    float TalkShowTime = 5;      // seconds, for those that are shown without a time
    float TalkOffsetY = 0.2f;    // metres above what is asked for
    int32_t MaxLine = 10;

    std::vector<HudAnimAttibute> NumberAttibute;    // by damage type
    std::vector<HudTitleAttribute> TitleSets;       // by HUDTitleType
    std::vector<HudTitleAttribute> TalkTitle;       // by the colour of a talk
    std::vector<Ref<UIFont>> HudFonts;              // all glyphs are drawn with the first one's texture

private:
    friend class Singleton<HudSetting>;
    HudSetting();
    ~HudSetting();

    std::unordered_map<std::string, Asset<Shader>, TextHash, std::equal_to<>> hudShaders;
    Ref<SceneObject> fontObject;    // "AllFont", which carries the fonts across scenes
};

}
