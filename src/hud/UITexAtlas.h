#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Vector.h"
#include "engine/drawing/RenderTexture.h"
#include "resources/IntegerRectangle.h"

namespace Orvane {

class CSerialize;
class Material;
class SerializeText;
class Sprite;
class Texture2D;
struct UISpriteInfo;

// An atlas of the HUD: its texture, its users, and its free areas. There are three kinds: atlases of the archive draw
// their picture into a texture of their own when they are first used, atlases of a sheet show its texture, and dynamic
// ones are filled while the game runs.
class UITexAtlas : public Living, public std::enable_shared_from_this<UITexAtlas> {
public:
    enum Coordinates : int32_t { Pixels, TexCoords };

    std::string m_szAtlasName = "Input name";
    std::string m_szTexName;
    int32_t m_nAtlasID = 0;
    Coordinates m_Coordinates = Pixels;    // unit of the sprites' rectangles
    int32_t m_PixelSize = 1;
    int32_t m_nType = 0;    // set by scripts. 1: removed by CAtlasMng::Clear. Only an atlas with 0 loads a picture
    int32_t m_nTexWidth = 1, m_nTexHeight = 1;
    float m_fUVXDiv = 0, m_fUVYDiv = 0;    // size of a pixel in texture coordinates
    int32_t m_nRef = 0;
    int32_t m_nSpriteNum = 0;
    bool m_bNeedDestroy = false;    // a dynamic atlas
    bool m_bSheet = false;          // an atlas that shows the texture of a sheet
    double m_fReleaseTime = 0;      // game time in seconds of the last use, or of the release
    bool m_bLoading = false;
    bool m_bLoaded = false;       // the picture is loaded
    bool m_bSizeDirty = false;    // set by scripts: the titles have to be built again
    std::string m_szMainResName;
    double m_fLoadingTime = 0;     // game time in seconds when the picture began to load
    Asset<Texture> mainTexture;    // the texture that the HUD draws with
    Asset<Texture> debugTexture;
    Asset<RenderTexture> mainRenderTexture;
    Asset<RenderTexture> subRenderTexture;            // has the sprites that were added before the picture was loaded
    std::vector<Vector4> subBlitParam;                // their rectangles: left, bottom, right, top
    std::vector<Delegate<void()>> m_lpOnLoadAtlas;    // called once, when the picture is loaded
    std::vector<IntegerRectangle> FreeAreas;          // tried in this order for a new sprite
    std::vector<UISpriteInfo*> UsingRects;            // sprites that were added while the game runs

    int32_t texWidth() const { return m_nTexWidth; }
    int32_t texHeight() const { return m_nTexHeight; }
    Coordinates coordinates() const { return m_Coordinates; }
    void set_coordinates(Coordinates coordinates) { m_Coordinates = coordinates; }
    int32_t pixelSize() const { return m_PixelSize; }
    void set_pixelSize(int32_t size) { m_PixelSize = size; }
    void SetSize(int32_t width, int32_t height);
    void SetSize(float width, float height);
    void UpdateUVRatio();
    void SetTextureSizeByTexture(const Asset<Texture>& texture);    // m_fUVXDiv and m_fUVYDiv aren't changed
    void SetTextureSizeByMaterial(const Asset<Material>& material);
    void AdjustAtlas(const UITexAtlas* other);    // copies names, id and size

    // Drawing.
    void RecreateRenderTexture();
    void Blit(const Asset<Texture>& picture);
    // Null if there is no room. The name must be new. If both are given, the texture is drawn, not the sprite.
    UISpriteInfo* AddSprite(const Asset<Sprite>& sprite, const std::string& url, const Asset<Texture>& texture);
    void RemoveSprite(UISpriteInfo* sprite);                         // counts one user less
    void RemoveSprite(const std::vector<UISpriteInfo*>& sprites);    // removes those that are in this atlas, at once
    // Removes those in this atlas that haven't been used for ReleaseDelay.
    void ReleaseSprite(const std::vector<UISpriteInfo*>& sprites);
    void ReleaseSprites();    // the same for all its sprites

    void Serailize(CSerialize& ar);
    void SerializeToTxt(SerializeText& ar);

    // Free areas, in pixels from the lower left corner.
    void Clear();    // makes the whole atlas one free area
    std::optional<IntegerRectangle> InsertArea(int32_t width, int32_t height);
    std::optional<IntegerRectangle> InsertArea(float width, float height);
    // Removes the area of a sprite that is part of the picture from the free ones.
    void AddExistSprite(UISpriteInfo* sprite);
    void MergeFreeArea();
    bool MergeArea(IntegerRectangle area);    // adds a free area; true if it was joined to another one

private:
    void UpdateFreeArea(UISpriteInfo& sprite);
    void EraseArea(const IntegerRectangle& area, const IntegerRectangle& used);
    std::optional<IntegerRectangle> JoinWithNeighbour(const IntegerRectangle& area);

    Vector4 DrawRectOf(const IntegerRectangle& area) const;
    double mNextExpiry = 0;    // earliest game time in seconds at which a sprite can be removed
    bool IsExpired(const UISpriteInfo& sprite) const;
    void Recycle(UISpriteInfo* sprite);
    void KeepAddedSprites();
    void DrawPending();
};

}
