/*
 * Fills sprite records and passes them to or from an archive. The values come from another record
 * or from an engine sprite, whose rectangle is converted from a lower left to an upper left
 * origin. Both archive methods go through Exchange, so the two formats hold the same values under
 * the same names.
 */
#include "hud/UISpriteInfo.h"

#include "engine/drawing/Sprite.h"
#include "hud/CAtlasMng.h"
#include "hud/SerializeText.h"

namespace Orvane {

UISpriteInfo* UISpriteInfo::Clone() const {
    // The new record comes from CAtlasMng and has to go back there. It isn't registered here,
    // although it carries the same ids.
    UISpriteInfo* clone = CAtlasMng::Instance()->AllocateSpriteData();
    clone->Copy(*this);
    return clone;
}

void UISpriteInfo::Copy(const UISpriteInfo& src) {
    name = src.name;
    outer = src.outer;
    inner = src.inner;
    rotated = src.rotated;
    paddingLeft = src.paddingLeft;
    paddingRight = src.paddingRight;
    paddingTop = src.paddingTop;
    paddingBottom = src.paddingBottom;
    // Both ids are taken over. useArea, m_nRef, m_bStatic and m_fReleaseTime keep the target's
    // values, so a copy has neither the users nor the reserved area of its source.
    m_nNameID = src.m_nNameID;
    m_nAtlasID = src.m_nAtlasID;
    m_szAtlasName = src.m_szAtlasName;
    offset = src.offset;
}

void UISpriteInfo::Copy(const Sprite& sprite, const UITexAtlas& atlas, int32_t spriteId) {
    const Rect& r = sprite.rect;
    const float left = sprite.border.x, bottom = sprite.border.y, right = sprite.border.z, top = sprite.border.w;
    name = sprite.name;
    // Turns y around: in a texture 256 high, a sprite at y 200 with height 40 ends 16 pixels below
    // the upper edge, so outer.y is 16.
    outer = {r.x, float(sprite.texture->height()) - r.y - r.height, r.width, r.height};
    inner = {outer.x + left, outer.y + bottom, r.width - left - right, r.height - bottom - top};
    rotated = false;
    paddingLeft = paddingRight = paddingTop = paddingBottom = 0;
    m_nNameID = spriteId;
    m_nAtlasID = atlas.m_nAtlasID;
    m_szAtlasName = atlas.m_szAtlasName;
}

namespace {
    template <class Archive> void Exchange(Archive& ar, UISpriteInfo& sprite) {
        ar.ReadWriteValue("name", sprite.name);
        ar.ReadWriteValue("outer", sprite.outer);
        ar.ReadWriteValue("inner", sprite.inner);
        ar.ReadWriteValue("rotated", sprite.rotated);
        ar.ReadWriteValue("paddingLeft", sprite.paddingLeft);
        ar.ReadWriteValue("paddingRight", sprite.paddingRight);
        ar.ReadWriteValue("paddingTop", sprite.paddingTop);
        ar.ReadWriteValue("paddingBottom", sprite.paddingBottom);
        ar.ReadWriteValue("AtlasName", sprite.m_szAtlasName);
        // An archive of version 0 has no ids; when it is read, the record keeps those it had.
        if (ar.GetVersion() < 1) return;
        ar.ReadWriteValue("NameID", sprite.m_nNameID);
        ar.ReadWriteValue("AtlasID", sprite.m_nAtlasID);
    }
}

void UISpriteInfo::Serailize(CSerialize& ar) { Exchange(ar, *this); }
void UISpriteInfo::SerializeToTxt(SerializeText& ar) { Exchange(ar, *this); }

}
