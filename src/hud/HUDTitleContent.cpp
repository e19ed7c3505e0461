// HUDTitleInfo: builds the content of a title.
#include "base/Text.h"
#include "hud/HUDGif.h"
#include "hud/HUDTextParse.h"
#include "hud/HUDTitleBatcher.h"
#include "hud/HudSetting.h"
#include "hud/HudTitleAttribute.h"
#include "hud/UIFont.h"
#include "hud/UISpriteGif.h"
#include "script/ScriptState.h"

namespace Orvane {

// A coroutine that can be suspended while the text loads, so the string and both tables are taken
// by value and live in its frame. Quads are added only after the last check of m_nContent. Nothing
// suspends from there on, so the quads of one call lie side by side in m_aSprite.
Task<> HUDTitleInfo::PushTitleCore(std::string szText, int32_t titleType, UIFont* font, int32_t fontSize,
                                   std::shared_ptr<ScriptTable> luaHud, std::shared_ptr<ScriptTable> titleLine,
                                   int32_t yOffset, int32_t xOffset, int32_t enterY) {
    auto& styles = HudSetting::Instance()->TitleSets;
    if (titleType < 0 || size_t(titleType) >= styles.size())
        throw std::runtime_error(Format("there is no title style {0}", titleType));
    // A copy, because a reference into TitleSets could dangle if the list changed during the load.
    HudTitleAttribute style = styles[size_t(titleType)];
    Ref<UIFont> writer = font;
    uint32_t content = m_nContent;
    HUDText text = co_await HUDTextParse::Instance()->Load(szText);
    if (content != m_nContent) co_return;    // the title has been cleared meanwhile

    CharacterInfo glyph;
    fontSize = std::clamp(fontSize, UIFont::MIN_SIZE, UIFont::MAX_SIZE);
    writer->PrepareQueryText(text.visible, fontSize);
    // PrepareQueryText may build the font's texture again. Scripts are told of that, and may have cleared the title.
    if (content != m_nContent) co_return;

    // `start` is read after the load, since other calls may have added quads in the meantime. A
    // yOffset of 0 selects the offset of the style.
    int32_t start = m_aSprite.size, lineHeight = writer->GetFontHeight(fontSize);
    int32_t base = yOffset != 0 ? yOffset : style.FontOffsetY, rise = 0;
    auto x = float(xOffset);
    size_t emote = 0;
    for (auto& record : text.records) {
        if (record.bChar) {
            // A character that the font can't supply is left out and takes no room.
            if (!writer->GetCharacterInfo(record.ch, glyph, fontSize)) continue;
            auto y = float(base + (glyph.height - style.Height) / 2 + rise);
            // A space may have no width of its own; its advance then moves x, or the words around
            // it would touch.
            int32_t width = PushGlyph(glyph, record, x, y, style, fontSize)->width;
            x += float((record.ch == ' ' && width == 0 ? glyph.advance : width) + style.CharGap);
        } else if (record.CharType == UIFontUnitType::UnitType_Enter) {
            rise += enterY;
            continue;
        } else if (record.CharType == UIFontUnitType::UnitType_Gif) {
            // The emotes are kept apart from the records but in the same order, so each emote
            // record takes the next one.
            auto gif = text.gifs[emote++];
            if (!gif) throw std::runtime_error("a title has an unknown emote: " + szText);
            HUDVertex* vertex = PushGifSprite(std::move(gif), record.SpriteID, 0, 0, x, float(yOffset));
            AddGif(vertex);
            x = vertex->width;
            lineHeight = vertex->height;
        } else if (record.CharType == UIFontUnitType::UnitType_Icon) {
            HUDVertex* vertex =
                PushSprite(record.SpriteID, record.SpriteWidth, record.SpriteHeight, x, float(style.SpriteOffsetY));
            x += float(vertex->width + style.CharGap);
            lineHeight = std::max(lineHeight, vertex->height - style.SpriteReduceHeight);
        } else continue;
        rise = 0;
    }

    // A glyph or icon leaves a gap behind it, and the last gap doesn't count: two glyphs 10 wide
    // with a gap of 2, starting at 0, bring x to 24 and give a width of 22.
    float width = x - float(style.CharGap);
    if (titleLine) {
        titleLine->Set("Type", titleType);
        titleLine->Set("Width", width);
        titleLine->Set("Height", lineHeight);
        titleLine->Set("Start", start);
        titleLine->Set("End", m_aSprite.size);
        titleLine->Set("Text", szText);
        titleLine->Set("ValidText", text.visible);
    }
    if (!luaHud) co_return;
    if (style.AlignType == HUDAlignType::align_center) luaHud->Set("CurLineWidth", width);
    int32_t least = style.LockMaxHeight >= 1 ? std::max(lineHeight, style.LockMaxHeight) : lineHeight;
    // The height is only ever raised here, so that the tallest piece of a row decides: a line of
    // 20 with a LockMaxHeight of 24 asks for 24, but a CurLineHeight of 30 stays.
    if (luaHud->Get<double>("CurLineHeight") < least) luaHud->Set("CurLineHeight", least);
}

void HUDTitleInfo::PushSliceSprite(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy,
                                   float fBloodPos) {
    SlicedFill(nSpriteID, nWidth, nHeight, PushCells(nSpriteID, nWidth, nHeight, fx, fy), fBloodPos);
}

void HUDTitleInfo::PushGifSpriteByNode(int32_t gifId, HUDVertex* node, float width, float height) {
    auto gif = Make<HUDGif>();
    int32_t first = gif->InitGif(gifId)->fristSpriteId;
    if (!node) throw std::runtime_error("the quad is null");
    PushGifSprite(std::move(gif), first, node, width, height);
    if (node->hudMesh && m_pBatcher) JoinMesh(node, &m_pBatcher->m_MeshRender);
    AddGif(node);
}

}
