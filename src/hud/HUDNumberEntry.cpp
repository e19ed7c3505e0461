/*
 * Builds one number as a row of HUDVertex quads. PushSprite places a sprite at the current
 * m_nWidth and then widens it, so MoveAll, which needs the final width and height, has to follow
 * the last push.
 */
#include "hud/HUDNumberEntry.h"

#include "hud/HUDRender.h"

namespace Orvane {

void HUDNumberEntry::reset() {
    ReleaseVertex();
    m_vPos = {0, 0, 0};
    m_vMove = {0, 0};
    m_fAniScale = m_fScale = m_fAlpha = 1;
    m_nWidth = m_nHeight = m_nSpriteGap = 0;
    m_bStop = false;
}

void HUDNumberEntry::ReleaseVertex() {
    for (int32_t i = m_aSprite.size; i-- > 0;) HUDVertex::ReleaseVertex(m_aSprite[i]);
    m_aSprite.Clear();
}

HUDVertex* HUDNumberEntry::Push(int32_t spriteId, float x, float y) {
    HUDVertex* vertex = HUDVertex::QueryVertex();
    vertex->WorldPos = m_vPos;
    vertex->SpriteID = spriteId;
    vertex->Offset = {x, y};
    vertex->Move = {0, 0};
    vertex->InitSprite(0, 0);
    m_aSprite.Add(vertex);
    m_nHeight = std::max(m_nHeight, int32_t(vertex->height));
    return vertex;
}

void HUDNumberEntry::PushSprite(float y, int32_t spriteId, float offsetX, float offsetY) {
    // The gap is counted after the last sprite too; AddHudNumber takes it off again.
    m_nWidth += Push(spriteId, float(m_nWidth) + offsetX, y + offsetY)->width + m_nSpriteGap;
}

void HUDNumberEntry::PushBackSprite(float y, int32_t spriteId, float offsetX) { Push(spriteId, offsetX, y); }

void HUDNumberEntry::MoveAll(float fMoveX) {
    // With m_nHeight 30, a quad 20 high gets its Offset.y raised by 5. A second call would shift
    // the quads again.
    for (HUDVertex* vertex : m_aSprite) vertex->Offset -= Vector2(fMoveX, float(vertex->height - m_nHeight) * 0.5f);
}

void HUDNumberEntry::OnPush(HUDRender& render) {
    for (HUDVertex* vertex : m_aSprite) render.Push(vertex);
}

}
