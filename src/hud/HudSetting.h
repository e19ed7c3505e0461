#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "core/Singleton.h"
#include "engine/objects/Asset.h"

namespace Orvane {

class HudSettings;
class SceneObject;
class ScriptTable;
class Shader;
class UIFont;
struct HudAnimAttibute;
struct HudTitleAttribute;

// Sizes, times, styles, fonts and shaders of the HUD. Scripts fill it in this order: RegShader, InitSettings, Init.
class HudSetting : public Living, public Singleton<HudSetting> {
public:
    // Sets the nine numbers below from the fields of these names.
    void Init(const std::shared_ptr<ScriptTable>& table);
    // Only the first call sets the styles; later ones replace fonts that were destroyed.
    void InitSettings(const Asset<HudSettings>& asset);
    void RegShader(const Asset<Shader>& shader);
    Asset<Shader> GetHudShader(std::string_view name) const;    // null: not registered
    UIFont* font(int32_t index = 0) const;                      // null: no such font

    float DurationTime = 2;                                 // not used
    int32_t TalkBk = 0;                                     // sprite of the bubble, stretched between its borders
    int32_t TalkWidth = 300;                                // greatest width of a line, in pixels
    int32_t TalkBorderWidth = 15, TalkBorderHeight = 20;    // in pixels, on each side
    int32_t TalkBkOffsetY = -10;                            // moves the bubble's background upwards, in pixels
    float TalkShowTime = 5;                                 // seconds for bubbles without a time of their own
    float TalkOffsetY = 0.2f;                               // world units, added to the height that the caller gives
    int32_t MaxLine = 10;                                   // not used

    std::vector<HudAnimAttibute> NumberAttibute;    // by DamageType
    std::vector<HudTitleAttribute> TitleSets;       // by HUDTitleType
    std::vector<HudTitleAttribute> TalkTitle;       // by the colour index of ShowTalk
    std::vector<Ref<UIFont>> HudFonts;              // all characters are drawn with the texture of the first one

private:
    friend class Singleton<HudSetting>;
    HudSetting();
    ~HudSetting();

    std::unordered_map<std::string, Asset<Shader>, TextHash, std::equal_to<>> hudShaders;
    Ref<SceneObject> fontObject;    // the object "AllFont", which has the fonts and is kept when the scene changes
};

}
