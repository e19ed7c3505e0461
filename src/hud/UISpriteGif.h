#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"

namespace Orvane {

class CSerialize;
struct UISpriteInfo;

// The list of emotes in the file "sprite_gif.xml".
struct UIGifXMLFrame {
    std::string SpriteName;
    std::string SpritePath;    // path of its texture, used if the list's Clip is empty
    void Serialize(CSerialize& ar);
};
struct UIGifXMLList {
    std::string Clip;    // path of the texture of all frames
    int32_t ID = 0, Width = 0, Height = 0;
    std::vector<UIGifXMLFrame> frame;
    void Serialize(CSerialize& ar);
};
struct UISpriteGifConfig {
    std::vector<UIGifXMLList> gifList;
    static UISpriteGifConfig Parse(std::string_view xml);    // throws with a message if the file has an error
    void Serialize(CSerialize& ar);
};

// One picture of an emote.
struct UISpriteGifFrame : Living {
    std::string m_sClip;    // path of the texture; "": m_SpritePath is used
    int32_t m_nChangeSpriteID = 0;
    std::string m_SpriteName, m_SpritePath;

    void Set(const std::string& clip, const UIGifXMLFrame& frame);
    int32_t KnownSpriteId() const;                     // 0 if it isn't loaded yet; never starts a load
    Task<int32_t> GetSpriteId();                       // loads it if necessary; 0 if it can't be loaded
    static int32_t IntParse(std::string_view text);    // 0 if it is no whole number

private:
    static Task<int32_t> LookUp(Ref<UISpriteGifFrame> frame, std::string texture, std::string name);
    Ref<UISpriteInfo> mSprite;    // the sprite that was loaded last
};

// An emote: an animated sprite.
struct UISpriteGif {
    std::string m_sClip;
    int32_t m_nID = 0;
    int32_t m_nWidth = 0, m_nHeight = 0;
    int32_t frameTime = 0;    // updates of the HUD for which each picture is shown; 0 counts as 1
    // The pictures. Their number never changes. Shared with the HUDGifs that play the emote.
    std::shared_ptr<std::vector<UISpriteGifFrame>> m_FrameInfo = std::make_shared<std::vector<UISpriteGifFrame>>();
    // For an emote that a script has added: path of the texture, and the common part of the sprites' names.
    std::string m_path, fileName;
    int32_t fristSpriteId = 0;    // sprite that is shown before a picture is loaded

    void Set(const UIGifXMLList& gif);
};

}
