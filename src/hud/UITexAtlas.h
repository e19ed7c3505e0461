#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Vector.h"
#include "engine/RenderTexture.h"
#include "hud/IntegerRectangle.h"

namespace Orvane {

class CSerialize;
class Material;
class SerializeText;
class Sprite;
class Texture2D;
struct UISpriteInfo;

// An atlas of the HUD: its texture, who uses it, and which parts of it are free. There are three kinds: those of the
// archive draw their picture into a texture of their own when they are first used, those of a sheet show its texture, and
// dynamic ones are filled while the game runs.
class UITexAtlas : public Living, public std::enable_shared_from_this<UITexAtlas> {
public:
    enum Coordinates { Pixels, TexCoords };

    std::string m_szAtlasName = "Input name";
    std::string m_szTexName;
    int32_t m_nAtlasID = 0;
    Coordinates m_Coordinates = Pixels;    // of the sprites' rectangles
    int32_t m_PixelSize = 1;
    int32_t m_nType = 0;    // set by scripts; 1: goes when the client stops; any but 0 loads no picture
    int32_t m_nTexWidth = 1, m_nTexHeight = 1;
    float m_fUVXDiv = 0, m_fUVYDiv = 0;    // from pixels to texture coordinates
    int32_t m_nRef = 0;
    int32_t m_nSpriteNum = 0;
    bool m_bNeedDestroy = false;    // a dynamic one
    bool m_bSheet = false;          // shows the texture of a sheet
    double m_fReleaseTime = 0;      // when the last one let go of it, or when it was released
    bool m_bLoading = false;
    bool m_bLoaded = false;       // the picture is in place
    bool m_bSizeDirty = false;    // set by scripts: titles have to be built again
    std::string m_szMainResName;
    double m_fLoadingTime = 0;
    Asset<Texture> mainTexture;    // what the HUD draws with
    Asset<Texture> debugTexture;
    Asset<RenderTexture> mainRenderTexture;
    Asset<RenderTexture> subRenderTexture;            // holds the sprites that came before the picture
    std::vector<Vector4> subBlitParam;                // where: left, bottom, right, top
    std::vector<Delegate<void()>> m_lpOnLoadAtlas;    // called once, when the picture is in place
    std::vector<IntegerRectangle> FreeAreas;          // in this order they are tried
    std::vector<UISpriteInfo*> UsingRects;            // what was placed into the areas

    int32_t texWidth() const { return m_nTexWidth; }
    int32_t texHeight() const { return m_nTexHeight; }
    Coordinates coordinates() const { return m_Coordinates; }
    void set_coordinates(Coordinates coordinates) { m_Coordinates = coordinates; }
    int32_t pixelSize() const { return m_PixelSize; }
    void set_pixelSize(int32_t size) { m_PixelSize = size; }
    void SetSize(int32_t width, int32_t height);
    void SetSize(float width, float height);
    void UpdateUVRatio();
    void SetTextureSizeByTexture(const Asset<Texture>& texture);    // the divisors stay
    void SetTextureSizeByMaterial(const Asset<Material>& material);
    void AdjustAtlas(const UITexAtlas* other);    // takes its names, id and size

    // Drawing.
    void RecreateRenderTexture();
    void Blit(const Asset<Texture>& picture);
    // Null when it has no room. The name must be new; the texture counts before the sprite.
    UISpriteInfo* AddSprite(const Asset<Sprite>& sprite, const std::string& url, const Asset<Texture>& texture);
    void RemoveSprite(UISpriteInfo* sprite);                         // one user less
    void RemoveSprite(const std::vector<UISpriteInfo*>& sprites);    // those of this atlas go at once
    void ReleaseSprite(
        const std::vector<UISpriteInfo*>& sprites);    // those of this atlas that nobody has used for long
    void ReleaseSprites();                             // the same, among all of them

    void Serailize(CSerialize& ar);
    void SerializeToTxt(SerializeText& ar);

    // Free areas, in pixels from the lower left corner.
    void Clear();    // all of it is free
    std::optional<IntegerRectangle> InsertArea(int32_t width, int32_t height);
    std::optional<IntegerRectangle> InsertArea(float width, float height);
    void AddExistSprite(UISpriteInfo* sprite);    // that the picture has already
    void MergeFreeArea();
    bool MergeArea(IntegerRectangle area);    // is free again; true when it was joined to others

private:
    void UpdateFreeArea(UISpriteInfo& sprite);
    void EraseArea(const IntegerRectangle& area, const IntegerRectangle& used);
    std::optional<IntegerRectangle> JoinWithNeighbour(const IntegerRectangle& area);

    Vector4 DrawRectOf(const IntegerRectangle& area) const;
    double mNextExpiry = 0;    // no sprite has to go before that
    bool IsExpired(const UISpriteInfo& sprite) const;
    void Recycle(UISpriteInfo* sprite);
    void KeepAddedSprites();
    void DrawPending();
};

}
