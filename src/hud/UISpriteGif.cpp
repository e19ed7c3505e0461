/*
 * Turns the XML list of animated sprites into records, and those into frames that find their
 * sprite ids on demand. Parse builds the config, which can also pass through CSerialize;
 * UISpriteGif::Set then copies one entry into frames. A frame asks the atlas manager for its id
 * when GetSpriteId is called and remembers the sprite, so later calls can answer without a search.
 */
#include "hud/UISpriteGif.h"

#include <pugixml.hpp>
#include <stdexcept>

#include "base/Text.h"
#include "hud/CAtlasMng.h"
#include "hud/CSerialize.h"

namespace Orvane {

// Reading the file.

namespace {
    // A missing or empty attribute counts as 0, but text such as "abc" throws, so a typing error
    // isn't taken for 0.
    int32_t ReadNumber(const pugi::xml_node& node, const char* name) {
        const std::string_view text = node.attribute(name).value();
        auto number = ParseNumber<int32_t>(text);
        if (!number && !text.empty())
            throw std::runtime_error(Format("sprite_gif.xml has a {0} that is no number: {1}", name, text));
        return number.value_or(0);
    }
}

UISpriteGifConfig UISpriteGifConfig::Parse(std::string_view xml) {
    pugi::xml_document file;
    if (auto result = file.load_buffer(xml.data(), xml.size()); !result)
        throw std::runtime_error(
            Format("sprite_gif.xml can't be read: {0} at {1}", result.description(), int64_t(result.offset)));
    pugi::xml_node root = file.child("Root");
    if (!root) throw std::runtime_error("sprite_gif.xml has no element Root");
    UISpriteGifConfig config;
    for (const pugi::xml_node& node : root.children("GifList")) {
        UIGifXMLList& gif = config.gifList.emplace_back();
        gif.Clip = node.attribute("Clip").value();
        gif.ID = ReadNumber(node, "ID");
        gif.Width = ReadNumber(node, "Width");
        gif.Height = ReadNumber(node, "Height");
        for (const pugi::xml_node& frame : node.children("Frame"))
            gif.frame.push_back({frame.attribute("SpriteName").value(), frame.attribute("SpritePath").value()});
    }
    return config;
}

// The order of these calls is the order of the stored data; changing it makes data written earlier
// unreadable. The same holds for the list below.
void UIGifXMLFrame::Serialize(CSerialize& ar) {
    ar.ReadWriteValue(SpriteName);
    ar.ReadWriteValue(SpritePath);
}

void UIGifXMLList::Serialize(CSerialize& ar) {
    ar.ReadWriteValue(Clip);
    ar.ReadWriteValue(ID);
    ar.ReadWriteValue(Width);
    ar.ReadWriteValue(Height);
    ar.SerializeStructArray(frame);
}

void UISpriteGifConfig::Serialize(CSerialize& ar) { ar.SerializeStructArray(gifList); }

// Loading the pictures.

void UISpriteGifFrame::Set(const std::string& clip, const UIGifXMLFrame& frame) {
    m_sClip = clip;
    m_SpriteName = frame.SpriteName;
    m_SpritePath = frame.SpritePath;
    // Both sources of a known id are cleared, or KnownSpriteId would still answer for the previous
    // frame.
    m_nChangeSpriteID = 0;
    mSprite = {};
}

// A nonzero m_nChangeSpriteID goes before the sprite found by name; 0 means that no id is known
// yet.
int32_t UISpriteGifFrame::KnownSpriteId() const {
    if (m_nChangeSpriteID != 0) return m_nChangeSpriteID;
    const UISpriteInfo* sprite = mSprite.get();
    return sprite ? sprite->m_nNameID : 0;
}

Task<int32_t> UISpriteGifFrame::GetSpriteId() {
    return LookUp(this, m_sClip.empty() ? m_SpritePath : m_sClip, m_SpriteName);
}

// Takes a Ref and its own strings, because the frame may be destroyed or set anew while the atlas
// is searched.
Task<int32_t> UISpriteGifFrame::LookUp(Ref<UISpriteGifFrame> frame, std::string texture, std::string name) {
    int32_t id = frame->KnownSpriteId();
    if (id != 0) co_return id;
    id = co_await CAtlasMng::SpriteNameToGif(std::move(texture), name);
    // A name the atlas doesn't know may be an id itself: "120" gives 120, and other text gives 0.
    if (id == 0) id = IntParse(name);
    // Checked again after the wait; the id is returned even if the frame is gone.
    if (frame) frame->mSprite = CAtlasMng::Instance()->GetSpriteByID(id);
    co_return id;
}

int32_t UISpriteGifFrame::IntParse(std::string_view text) { return ParseNumber<int32_t>(text).value_or(0); }

void UISpriteGif::Set(const UIGifXMLList& gif) {
    m_sClip = gif.Clip;
    m_nID = gif.ID;
    m_nWidth = gif.Width;
    m_nHeight = gif.Height;
    // A new vector, so whoever still shares the previous one keeps its frames unchanged. It has
    // its final size at once, so filling it doesn't move frames.
    m_FrameInfo = std::make_shared<std::vector<UISpriteGifFrame>>(gif.frame.size());
    for (size_t i = 0; i < gif.frame.size(); ++i) (*m_FrameInfo)[i].Set(gif.Clip, gif.frame[i]);
}

}
