/*
 * Fills the texture of an atlas and manages the sprites that are added while the game runs.
 * AddSprite reserves a free area, puts the picture there and registers a record with CAtlasMng;
 * RemoveSprite takes away a user, and ReleaseSprites later gives back the area of a sprite whose
 * delay has passed. Sprites can arrive before the atlas's own picture: when they are drawn, not
 * copied, they wait in subRenderTexture, with their rectangles in subBlitParam, until Blit has
 * drawn the picture and puts them on top.
 */
#include "hud/UITexAtlas.h"

#include <algorithm>

#include "base/Numbers.h"
#include "engine/drawing/Graphics.h"
#include "engine/system/Time.h"
#include "hud/CAtlasMng.h"
#include "hud/SerializeText.h"

namespace Orvane {

namespace {
    CAtlasMng& Manager() { return *CAtlasMng::Instance(); }

    // drawRect is the part of the target that is filled: left, bottom, right, top in texture
    // coordinates. `part` selects the piece of the source. The material is given as a pointer to
    // member because InitRenderTexture may have to create it first.
    void Draw(const Asset<Texture>& source, const Asset<RenderTexture>& target, Asset<Material> CAtlasMng::*material,
              const Vector4& drawRect, const Rect& part = {0, 0, 1, 1}) {
        if (!(Manager().*material)) Manager().InitRenderTexture();    // the material is released at each login
        if (!(Manager().*material)) return;                           // its shader is missing
        Material& blit = *(Manager().*material);
        blit.SetVector(Manager().BlitParamId, drawRect);
        blit.set_mainTextureOffset({part.x, part.y});
        blit.set_mainTextureScale({part.width, part.height});
        Graphics::Blit(source, target, Manager().*material);
        Graphics::SetTarget({});
    }
    const Vector4 WHOLE(0, 0, 1, 1), UPPER_LEFT_QUARTER(0, 0.5f, 0.5f, 1);
}

// Size.

void UITexAtlas::SetSize(int32_t width, int32_t height) {
    // A side of at least 1 keeps UpdateUVRatio from dividing by 0.
    m_nTexWidth = std::clamp(width, 1, Texture2D::MAX_SIDE);
    m_nTexHeight = std::clamp(height, 1, Texture2D::MAX_SIDE);
    UpdateUVRatio();
}

void UITexAtlas::SetSize(float width, float height) { SetSize(Truncate<int32_t>(width), Truncate<int32_t>(height)); }

void UITexAtlas::UpdateUVRatio() {
    m_fUVXDiv = 1 / float(m_nTexWidth);
    m_fUVYDiv = 1 / float(m_nTexHeight);
}

void UITexAtlas::SetTextureSizeByTexture(const Asset<Texture>& texture) {
    // A missing texture counts as 1 x 1, so that the size stays usable as a divisor.
    m_nTexWidth = texture ? texture->width() : 1;
    m_nTexHeight = texture ? texture->height() : 1;
}

void UITexAtlas::SetTextureSizeByMaterial(const Asset<Material>& material) {
    SetTextureSizeByTexture(material ? material->mainTexture() : Asset<Texture>());
}

void UITexAtlas::AdjustAtlas(const UITexAtlas* other) {
    // The pixel ratios, the textures, the sprites and the free areas stay those of this atlas.
    if (!other) return;
    m_szAtlasName = other->m_szAtlasName;
    m_szTexName = other->m_szTexName;
    m_PixelSize = other->m_PixelSize;
    m_nAtlasID = other->m_nAtlasID;
    m_Coordinates = other->m_Coordinates;
    m_nTexWidth = other->m_nTexWidth;
    m_nTexHeight = other->m_nTexHeight;
}

// Texture.

void UITexAtlas::RecreateRenderTexture() {
    // Saves the old content before the texture is replaced. Before the picture is loaded there is
    // nothing to save here: drawn sprites are already in subRenderTexture.
    if (mainRenderTexture && m_bLoaded) {
        if (!subRenderTexture) subRenderTexture = RenderTexture::Like(*mainRenderTexture);
        Draw(mainRenderTexture, subRenderTexture, &CAtlasMng::BlitSprite, WHOLE);
    }
    mainRenderTexture = Make<RenderTexture>(m_nTexWidth, m_nTexHeight);
    mainRenderTexture->wrap = Wrap::Clamp;
    mainRenderTexture->name = m_szAtlasName;
    mainTexture = mainRenderTexture;
    Graphics::SetTarget(mainRenderTexture);
    // A new render texture has undefined content, so it is made transparent first.
    Graphics::Clear(false, true, {0, 0, 0, 0});
    Graphics::SetTarget({});
    // The saved content fills the upper left quarter. If both sides have doubled, say from 512 to
    // 1024, it covers 512 x 512 pixels again and keeps its scale and its distance from the upper
    // left corner.
    if (subRenderTexture) Draw(subRenderTexture, mainRenderTexture, &CAtlasMng::BlitSprite, UPPER_LEFT_QUARTER);
}

void UITexAtlas::Blit(const Asset<Texture>& picture) {
    if (!mainRenderTexture) RecreateRenderTexture();
    if (picture) {
        // Has to come before the picture is drawn, which would cover sprites that so far are in
        // mainRenderTexture alone.
        KeepAddedSprites();
        // The picture goes to the upper left corner in its own size: 512 x 256 in an atlas of 1024
        // x 1024 gives left 0, bottom 0.75, right 0.5, top 1.
        const float width = m_fUVXDiv * float(picture->width()), height = m_fUVYDiv * float(picture->height());
        Draw(picture, mainRenderTexture, &CAtlasMng::BlitSprite, {0, 1 - height, width, 1});
    }
    DrawPending();    // also if the picture is missing
}

void UITexAtlas::DrawPending() {
    if (!subRenderTexture) return;
    // Both textures use the same rectangle, so each sprite lands where AddSprite has reserved its
    // area. Clearing the list afterwards keeps a later call from drawing old content again.
    for (const Vector4& rect : subBlitParam) Draw(subRenderTexture, mainRenderTexture, &CAtlasMng::BlitRect, rect);
    subBlitParam.clear();
}

// The picture will be drawn over the added sprites: they are kept in subRenderTexture and drawn again after it.
void UITexAtlas::KeepAddedSprites() {
    for (UISpriteInfo* sprite : UsingRects) {
        const Vector4 rect = DrawRectOf(sprite->useArea);
        // Static sprites are part of the picture itself. A rectangle that is already listed has
        // its sprite in subRenderTexture; copying it from mainRenderTexture, which doesn't have it
        // yet, would wipe it out. Comparing the floats exactly works because both sides come from
        // DrawRectOf.
        if (sprite->m_bStatic || std::ranges::find(subBlitParam, rect) != subBlitParam.end()) continue;
        if (!subRenderTexture) subRenderTexture = RenderTexture::Like(*mainRenderTexture);
        Draw(mainRenderTexture, subRenderTexture, &CAtlasMng::BlitRect, rect);
        subBlitParam.push_back(rect);
    }
}

Vector4 UITexAtlas::DrawRectOf(const IntegerRectangle& area) const {
    // Needs ratios that fit the current size. In an atlas 1024 wide, an area at x 256 with width
    // 128 reaches from 0.25 to 0.375.
    return {m_fUVXDiv * float(area.x), m_fUVYDiv * float(area.y), m_fUVXDiv * float(area.right()),
            m_fUVYDiv * float(area.top())};
}

// Sprites that are added while the game runs.

UISpriteInfo* UITexAtlas::AddSprite(const Asset<Sprite>& sprite, const std::string& url,
                                    const Asset<Texture>& texture) {
    const Asset<Texture> source = texture ? texture : sprite ? Asset<Texture>(sprite->texture) : Asset<Texture>();
    if (!source) return nullptr;
    const Rect whole{0, 0, float(source->width()), float(source->height())};
    const Rect from = texture ? whole : sprite->rect;
    // The sprite decides the size of the area even if the texture is what gets drawn; the texture
    // is then scaled to fit.
    const Vector2 size = sprite ? Vector2(sprite->rect.width, sprite->rect.height) : Vector2(whole.width, whole.height);
    // The area is reserved before anything is drawn or allocated, so a full atlas returns null
    // without any change.
    const auto area = InsertArea(size.x, size.y);
    if (!area) return nullptr;

    if (!mainTexture) RecreateRenderTexture();
    if (CAtlasMng::CopyTexture) {
        // Copies pixel for pixel without scaling, hence the area's size and not that of `from`.
        // This goes to mainTexture even before the picture is loaded; KeepAddedSprites rescues it
        // when the picture comes.
        Graphics::CopyTexture(source, {from.x, from.y, float(area->width), float(area->height)}, mainTexture, area->x,
                              area->y);
    } else {
        if (!mainRenderTexture) RecreateRenderTexture();
        if (!m_bLoaded && !subRenderTexture) subRenderTexture = RenderTexture::Like(*mainRenderTexture);
        const Vector4 rect = DrawRectOf(*area);
        // Until the picture is loaded, the sprite is drawn into subRenderTexture and noted here
        // for DrawPending.
        if (!m_bLoaded) subBlitParam.push_back(rect);
        Draw(source, m_bLoaded ? mainRenderTexture : subRenderTexture, &CAtlasMng::BlitSprite, rect,
             {from.x / whole.width, from.y / whole.height, from.width / whole.width, from.height / whole.height});
    }

    UISpriteInfo* info = Manager().AllocateSpriteData();
    info->m_nAtlasID = m_nAtlasID;
    info->m_szAtlasName = m_szAtlasName;
    info->useArea = *area;
    // Half a pixel less on each side, so that no neighbouring sprite is visible.
    info->outer = {float(area->x) + 0.5f, float(m_nTexHeight - area->top()) + 0.5f, float(area->width - 1),
                   float(area->height - 1)};
    // The minimum of 0.5 keeps inner within outer. For an area at x 10, y 20 of 32 x 32 pixels in
    // an atlas 256 high, outer is {10.5, 204.5, 31, 31}, and without a border inner is the same.
    const Vector4 border = glm::max(sprite ? sprite->border : Vector4(0), 0.5f);    // left, bottom, right, top
    info->inner = {float(area->x) + border.x, float(m_nTexHeight - area->top()) + border.y,
                   float(area->width) - border.x - border.z, float(area->height) - border.y - border.w};
    info->name = url;
    info->m_nNameID = Manager().m_SpritePtr.FindNextNull(0) + 1;
    // Makes the sprite subject to IsExpired and KeepAddedSprites, which pass over static ones.
    info->m_bStatic = false;
    info->m_fReleaseTime = Time::now();    // as if it was used now: the caller hasn't counted itself as a user yet
    Manager().RegSprite(info);
    UsingRects.push_back(info);
    return info;
}

void UITexAtlas::RemoveSprite(UISpriteInfo* sprite) {
    // With two users the first call just counts down; the second one sets the time from which
    // ReleaseDelay runs. The sprite stays drawn and registered until then, so it can be used again
    // without a new AddSprite.
    if (!sprite || --sprite->m_nRef > 0) return;
    sprite->m_fReleaseTime = Time::now();
}

void UITexAtlas::RemoveSprite(const std::vector<UISpriteInfo*>& sprites) {
    for (UISpriteInfo* sprite : sprites) {
        if (!sprite || sprite->m_nAtlasID != m_nAtlasID) continue;
        // Users and delay don't matter here. The pointer leaves UsingRects before the record is
        // given back, so that the list doesn't hold a dead record.
        std::erase(UsingRects, sprite);
        Manager().UnRegSprite(sprite);
        Manager().ReleaseSpriteData(sprite);
    }
}

bool UITexAtlas::IsExpired(const UISpriteInfo& sprite) const {
    return m_bNeedDestroy && !sprite.m_bStatic && sprite.m_nRef <= 0 && sprite.m_nAtlasID == m_nAtlasID &&
           sprite.m_fReleaseTime + CAtlasMng::ReleaseDelay <= Time::now();
}

void UITexAtlas::Recycle(UISpriteInfo* sprite) {
    // The area is read first because the record's life ends with ReleaseSpriteData. Callers have
    // to take the pointer out of UsingRects themselves.
    MergeArea(sprite->useArea);
    Manager().UnRegSprite(sprite);
    Manager().ReleaseSpriteData(sprite);
}

void UITexAtlas::ReleaseSprite(const std::vector<UISpriteInfo*>& sprites) {
    for (UISpriteInfo* sprite : sprites)
        if (sprite && IsExpired(*sprite) && std::erase(UsingRects, sprite)) Recycle(sprite);
}

void UITexAtlas::ReleaseSprites() {
    // Makes frequent calls cheap: the list isn't searched before the earliest time at which a
    // sprite can expire.
    if (!m_bNeedDestroy || Time::now() < mNextExpiry) return;
    // A sprite that loses its last user from now on expires at this time at the earliest.
    mNextExpiry = Time::now() + CAtlasMng::ReleaseDelay;
    // With a ReleaseDelay of 60 at time 100, the next search is at 160 at the latest; an unused
    // sprite last used at 70 moves it forward to 130.
    std::erase_if(UsingRects, [&](UISpriteInfo* sprite) {
        // Kept in a variable because the record can't be asked again after Recycle.
        const bool isExpired = IsExpired(*sprite);
        if (isExpired) Recycle(sprite);
        else if (sprite->m_nRef <= 0)
            mNextExpiry = std::min(mNextExpiry, sprite->m_fReleaseTime + CAtlasMng::ReleaseDelay);
        return isExpired;
    });
}

// Reading and writing the archive of atlases.

namespace {
    template <class Archive> void Exchange(Archive& ar, UITexAtlas& atlas) {
        int32_t coordinates = atlas.m_Coordinates;
        // The atlas has no field for these two values: what is read into them is dropped.
        std::string shaderName;
        bool canScale = false;
        ar.ReadWriteValue("AtlasName", atlas.m_szAtlasName);
        ar.ReadWriteValue("TexName", atlas.m_szTexName);
        ar.ReadWriteValue("Coordinates", coordinates);
        ar.ReadWriteValue("PixelSize", atlas.m_PixelSize);
        ar.ReadWriteValue("texWidth", atlas.m_nTexWidth);
        ar.ReadWriteValue("texHeight", atlas.m_nTexHeight);
        if (ar.GetVersion() >= 1) ar.ReadWriteValue("AtlasID", atlas.m_nAtlasID);
        if (ar.GetVersion() >= 2) ar.ReadWriteValue("ShaderName", shaderName);
        if (ar.GetVersion() >= 4) ar.ReadWriteValue("CanScale", canScale);
        if (!ar.IsLoading()) return;
        // Any number other than 0 counts as TexCoords, so the enum can't get an unknown value.
        // SetSize then limits the sides that were read and computes the pixel ratios, which aren't
        // in the archive.
        atlas.m_Coordinates = coordinates == 0 ? UITexAtlas::Pixels : UITexAtlas::TexCoords;
        atlas.SetSize(atlas.m_nTexWidth, atlas.m_nTexHeight);
    }
}

void UITexAtlas::Serailize(CSerialize& ar) { Exchange(ar, *this); }
void UITexAtlas::SerializeToTxt(SerializeText& ar) { Exchange(ar, *this); }

}
