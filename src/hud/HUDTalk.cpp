/*
 * Lays out the text of a talk bubble and keeps the bubble at its entity. ShowTalk waits until the
 * text is loaded, then pushes the background and the text as quads and hands them to m_MeshRender.
 * Measure and Emit work on the same records: Measure writes sizes and corners, which Emit reads,
 * so it has to run first. CheckPos then carries the entity's position from the main camera's
 * picture into that of the UI camera.
 */
#include "hud/HUDTalk.h"

#include "base/Numbers.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "data/EntityData.h"
#include "data/VectorData.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDPlacing.h"
#include "hud/HUDTalkRender.h"
#include "hud/HudSetting.h"
#include "hud/HudTitleAttribute.h"
#include "hud/UIFont.h"

namespace Orvane {

Task<> HUDTalk::ShowTalk(std::string szTalk, int32_t nColorIndex, int32_t nFontIndex) {
    auto& setting = *HudSetting::Instance();
    int32_t last = int32_t(setting.TalkTitle.size()) - 1;
    // An index outside the table takes the nearest style: of 5 styles, 9 gives the last and -1 the
    // first.
    HudTitleAttribute style = setting.TalkTitle[size_t(std::clamp(nColorIndex, 0, last))];
    Ref<UIFont> font = setting.font(nFontIndex);
    HUDText text = co_await HUDTextParse::Instance()->Load(std::move(szTalk));
    // The "o" is added because Measure takes the width of a blank from it, and the text itself may
    // not contain one.
    font->PrepareQueryText(text.visible + "o");
    Size size = Measure(text.records, *font, style);

    // The bubble is centred on x = 0. A text 100 wide with a border of 10 gets a background 120
    // wide that begins at -60, and the text begins at -50.
    int32_t halfWidth = size.width / 2;
    int32_t backWidth = size.width + 2 * setting.TalkBorderWidth,
            backHeight = size.height + 2 * setting.TalkBorderHeight;
    int32_t back = PushCells(setting.TalkBk, backWidth, backHeight, float(-(setting.TalkBorderWidth + halfWidth)),
                             float(setting.TalkBkOffsetY - setting.TalkBorderHeight));
    SlicedFill(setting.TalkBk, backWidth, backHeight, back, 1);
    // The background is already centred, so the shift below applies just to the quads from here
    // on.
    int32_t first = m_aSprite.size;
    Emit(text, *font, style);
    Offset(first, m_aSprite.size, float(-halfWidth), 0);
    ApplyScale();
    PushToMesh(m_MeshRender);
    HUDTalkRender::Instance()->SetMeshDirty();
}

HUDTalk::Size HUDTalk::Measure(std::vector<HUDCharInfo>& records, const UIFont& font, const HudTitleAttribute& style) {
    int32_t wrap = HudSetting::Instance()->TalkWidth, fontHeight = font.GetFontHeight();
    CharacterInfo glyph;
    font.GetCharacterInfo('o', glyph);
    int32_t blank = HUDVertex::GetCharWidth(glyph);

    Size size;
    std::vector<int32_t> lineHeights{fontHeight};
    int32_t x = 0;
    for (auto& record : records) {
        const bool isBlank = record.bChar && record.ch == ' ';
        if (record.bChar) {
            font.GetCharacterInfo(record.ch, glyph);
            record.SpriteWidth = int16_t(isBlank ? blank : HUDVertex::GetCharWidth(glyph));
            record.SpriteHeight = int16_t(isBlank ? fontHeight : glyph.height);
        } else if (record.CharType == UIFontUnitType::UnitType_Icon) {
            const Rect& outer = CAtlasMng::Instance()->GetSafeSpriteByID(record.SpriteID)->outer;
            // Adding 0.5 before truncating rounds to the nearest pixel: 23.6 becomes 24.
            record.SpriteWidth = Truncate<int16_t>(outer.width + 0.5f);
            record.SpriteHeight = Truncate<int16_t>(outer.height + 0.5f);
        }
        // With a wrap of 100 and x at 95, a character 10 wide begins a new line. A blank of that
        // width stays on the old line and sets x to 100, so that the next character wraps instead
        // of the new line beginning with a blank.
        const bool isFull = x + record.SpriteWidth > wrap, isLastBlank = isFull && isBlank && x > 0;
        if ((isFull && !isLastBlank) || record.CharType == UIFontUnitType::UnitType_Enter) {
            size.height += lineHeights.back() + style.LineGap;
            // A new line starts at the height of the font, so an empty line still takes up space;
            // a higher icon raises it later.
            lineHeights.push_back(fontHeight);
            x = 0;
        }
        record.nX = x;
        record.nY = size.height;    // measured from the top here; from the bottom after the loop
        record.nLine = int32_t(lineHeights.size()) - 1;
        if (isLastBlank) {    // the blank doesn't make the full line wider; the next character begins a new line
            x = wrap;
            continue;
        }
        x += style.CharGap + record.SpriteWidth;
        lineHeights.back() = std::max(lineHeights.back(), int32_t(record.SpriteHeight));
        size.width = std::max(size.width, x);
    }
    size.height += lineHeights.back();
    // Turns the distance from the top into the lower edge measured from the bottom, which needs
    // the final line heights. Two lines of 20 with a gap of 4 make 44: the first has nY 0 and gets
    // 24, the second has 24 and gets 0.
    for (auto& record : records) record.nY = size.height - record.nY - lineHeights[size_t(record.nLine)];
    return size;
}

void HUDTalk::Emit(const HUDText& text, const UIFont& font, const HudTitleAttribute& style) {
    CharacterInfo glyph;
    size_t emote = 0;
    for (auto& record : text.records) {
        auto x = float(record.nX), y = float(record.nY);
        if (record.bChar) {
            font.GetCharacterInfo(record.ch, glyph);
            PushGlyph(glyph, record, x, y, style, font.dynamicFontSize());
        } else if (record.CharType == UIFontUnitType::UnitType_Icon) {
            PushSprite(record.SpriteID, record.SpriteWidth, record.SpriteHeight, x, y);
        } else if (record.CharType == UIFontUnitType::UnitType_Gif) {
            // The index moves on even if the gif is null, which keeps text.gifs in step with the
            // records.
            auto& gif = text.gifs[emote++];
            if (!gif) continue;
            HUDVertex* vertex = PushSprite(record.SpriteID, 0, 0, x, y);
            vertex->hudGif = gif;
            AddGif(vertex);
        }
    }
}

void HUDTalk::CheckPos(const Vector3& uiCameraPos) {
    EntityData* data = SceneHelper::GetEntityData(EntityId);
    Camera *main = GlobalContext::mainCamera(), *ui = GlobalContext::mUiCamera.get();
    // Without the entity or a camera the bubble stays where it was.
    if (!data || !main || !ui) return;
    Vector3 position = data->GetPosData()->GetPos() + Vector3(0, m_fOffsetY, 0);
    // The point at 55% of the picture's height comes to the middle, so the bubble sits lower than
    // with the default: by 0.5 units if orthographicSize is 5.
    m_vPos = PlaceBeforeUiCamera(main->WorldToViewportPoint(position), *ui, uiCameraPos, 0.55f);
    ApplyScale();
}

void HUDTalk::RebuildCharUV(UIFont* font) {
    RebuildChars(*font);
    m_MeshRender.OnChangeFont(font);
}

void HUDTalk::Erase() {
    ClearSprite();
    m_fEndTime = -1;
    EndLife();    // a text that is still loading is dropped
}

}
