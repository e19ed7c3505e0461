#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Task.h"
#include "base/Vector.h"
#include "core/Singleton.h"

namespace Orvane {

class HUDGif;

enum class UIFontUnitType : int32_t {
    UnitType_Char,
    UnitType_Icon,
    UnitType_Gif,
    UnitType_Link,    // a character of a link
    UnitType_Space,
    UnitType_Enter
};
enum class UIHyperlinkType : int32_t { None, Underline, Underline_Flash };

// One character, sprite, emote or line break of a text. Sizes and positions are in pixels.
struct HUDCharInfo {
    UIFontUnitType CharType = UIFontUnitType::UnitType_Char;
    bool bChar = false;           // drawn as a character of the font
    bool bCustomColor = false;    // drawn in CustomColor instead of the style's colour
    char32_t ch = 0;
    int32_t SpriteID = 0;    // id of the sprite or emote
    int16_t SpriteWidth = 0, SpriteHeight = 0;
    Color32 CustomColor;
    int32_t nX = 0, nY = 0, nLine = 0;    // position and line; set when the text is laid out
};

struct UIFontCustomObject {
    UIFontUnitType m_type = UIFontUnitType::UnitType_Link;
    int32_t m_nIconID = 0;
    std::string m_szLink, m_szCustomDesc;
    UIHyperlinkType m_HyperlinkType = UIHyperlinkType::None;
};

// A text whose sprites are loaded, ready to be laid out.
struct HUDText {
    std::vector<HUDCharInfo> records;             // for emotes with the sprite of their first picture
    std::vector<std::shared_ptr<HUDGif>> gifs;    // one for each emote, in order; null: unknown emote
    std::string visible;                          // the text without markup
};

// Reads the markup of titles and talk bubbles:
//     [1#AAARRRGGGBBB] [2#RRRGGGBBB] [RRGGBB]  a colour, until [0#] or [-] takes it back
//     [4#id;width;height] [5#name]             a sprite
//     [6#id;width;height]                      an emote
//     [7#text;description]                     a link; with a description "U:..." underlined, with "F:..." flashing
//     [8#width-height]                         a blank
// and \n as a line break. A tag that doesn't fit stays in the text.
class HUDTextParse : public Living, public Singleton<HUDTextParse> {
public:
    // Stores the result in the fields below, until the next call. Sprites that are given by name have no id yet.
    void ParseText(std::string_view szText);
    std::vector<HUDCharInfo> m_Sprites;    // only the first m_SpriteCount elements are valid
    int32_t m_SpriteCount = 0;
    std::string m_szText;                           // the text without markup
    std::vector<UIFontCustomObject> m_CustomObj;    // the links

    Task<HUDText> Load(std::string szText);    // the same, but returns the result, once all sprites are loaded

private:
    struct NamedSprite {
        int32_t record;
        std::string name;
    };
    HUDCharInfo& Push(UIFontUnitType type, char32_t ch = 0);
    void PushGlyph(UIFontUnitType type, char32_t ch);
    void PushSized(UIFontUnitType type, uint32_t id, uint32_t width, uint32_t height);

    // Each reads a tag that begins at `i` and returns the index after it; 0 if the tag isn't correct.
    size_t ParseObject(std::string_view text, size_t i);
    size_t ParseColor(std::string_view text, size_t i);
    size_t ParseLink(std::string_view text, size_t start);

    std::vector<Color32> m_colors;    // colours that are set now; the last one is used
    std::vector<NamedSprite> m_NamedSprites;
};

}
