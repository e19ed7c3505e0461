#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"

namespace Orvane {

class CSerialize;
struct UISpriteInfo;

// The list of emotes, as its file has it.
struct UIGifXMLFrame {
    std::string SpriteName;
    std::string SpritePath;    // of its texture, where the list names none
    void Serialize(CSerialize& ar);
};
struct UIGifXMLList {
    std::string Clip;    // the texture of all frames
    int32_t ID = 0, Width = 0, Height = 0;
    std::vector<UIGifXMLFrame> frame;
    void Serialize(CSerialize& ar);
};
struct UISpriteGifConfig {
    std::vector<UIGifXMLList> gifList;
    static UISpriteGifConfig Parse(std::string_view xml);    // throws what is wrong
    void Serialize(CSerialize& ar);
};

// One picture of an emote.
struct UISpriteGifFrame : Living {
    std::string m_sClip;    // "": its own path counts
    int32_t m_nChangeSpriteID = 0;
    std::string m_SpriteName, m_SpritePath;

    void Set(const std::string& clip, const UIGifXMLFrame& frame);
    int32_t KnownSpriteId() const;                     // 0 while it has to be looked up; asks nobody
    Task<int32_t> GetSpriteId();                       // looks it up if need be; 0 when there is none
    static int32_t IntParse(std::string_view text);    // 0 when it is no whole number

private:
    static Task<int32_t> LookUp(Ref<UISpriteGifFrame> frame, std::string texture, std::string name);
    Ref<UISpriteInfo> mSprite;    // found by the last look-up
};

// A moving emote.
struct UISpriteGif {
    std::string m_sClip;
    int32_t m_nID = 0;
    int32_t m_nWidth = 0, m_nHeight = 0;
    int32_t frameTime = 0;    // how many steps of the HUD each frame stays; 0 as 1
    // Its number stays; whoever plays the emote keeps them.
    std::shared_ptr<std::vector<UISpriteGifFrame>> m_FrameInfo = std::make_shared<std::vector<UISpriteGifFrame>>();
    std::string m_path, fileName;    // of one that was added: its texture and its art
    int32_t fristSpriteId = 0;       // shown before any frame was looked up

    void Set(const UIGifXMLList& gif);
};

}
