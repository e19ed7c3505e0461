#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Task.h"
#include "core/Singleton.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "hud/CMyArray.h"
#include "hud/UISpriteInfo.h"
#include "hud/UITexAtlas.h"

namespace Orvane {

// All sprites that the HUD can draw, and the atlases (textures with many sprites) that hold them. Ids begin with 1; 0
// is none. A sprite is known from the archive of atlases, or from the first time it is asked for by name.
class CAtlasMng : public Living, public Singleton<CAtlasMng> {
public:
    static constexpr double ReleaseDelay = 30;    // seconds after the last use until an atlas or sprite is released

    // Loads a sprite by name and returns its id; 0 if it can't be loaded. An empty path stands for the texture of the
    // damage numbers.
    static Task<int32_t> SpriteNameToID(std::string name, std::string texturePath);
    // The same for a frame of an emote.
    static Task<int32_t> SpriteNameToGif(std::string textureName, std::string spriteName);
    // isDYNAMIC: false takes the sprite from "UI/Hud/hud.png", whatever the path.
    Task<int32_t> NameToID(std::string name, std::string texturePath, bool isDYNAMIC);
    Task<int32_t> NameToGifID(std::string name, std::string texturePath);
    Task<int32_t> NameToIdByOne(std::string name, std::string texturePath);    // the same for a whole texture
    int32_t AddSpriteByPath(const Asset<Sprite>& sprite, const std::string& texturePath);
    std::shared_ptr<UITexAtlas> CopyAtlas(const Asset<Texture>& texture, const std::string& textureName);

    // By id. Null or 0: no such sprite or atlas.
    UISpriteInfo* GetSpriteByID(int32_t id) const {
        return m_SpritePtr.IsValid(id - 1) ? m_SpritePtr[id - 1] : nullptr;
    }
    UISpriteInfo* GetSafeSpriteByID(int32_t id) {    // the same with an empty sprite in place of null
        UISpriteInfo* sprite = GetSpriteByID(id);
        return sprite ? sprite : &m_defSprite;
    }
    std::shared_ptr<UITexAtlas> GetAtlasByID(int32_t id) const {
        return m_AtlasPtr.IsValid(id - 1) ? m_AtlasPtr[id - 1] : nullptr;
    }
    int32_t GetAtlasIDBySpriteID(int32_t id) const;
    bool IsLoadAtlasBySpriteID(int32_t id) const;
    int32_t GetSpriteWidth(int32_t id) const;
    int32_t GetSpriteHeight(int32_t id) const;

    // By name. Null, 0 or "": no such sprite or atlas.
    UISpriteInfo* GetSprite(std::string_view name) const;
    bool FindSpriteByName(std::string_view name) const { return m_AllSprite.contains(name); }
    int32_t GetSpriteAtlasID(std::string_view name) const;
    std::string GetAtlasNameBySpriteName(std::string_view name) const;
    std::shared_ptr<UITexAtlas> GetAltas(std::string_view atlasName) const;
    int32_t AtlasNameToID(std::string_view atlasName) const;
    // Also loads the atlas's picture.
    std::shared_ptr<UITexAtlas> GetAltasBySpriteName(std::string_view name, UISpriteInfo*& sprite);
    std::vector<UISpriteInfo*> GetAllSprite() const;    // in the order of their ids
    int32_t GetAllSpriteNumb() const { return int32_t(m_AllSprite.size()); }
    int32_t GetAllAtlasNumb() const { return int32_t(m_TexAtlas.size()); }

    // Records of sprites.
    UISpriteInfo* AllocateSpriteData();    // a record with default values
    void ReleaseSpriteData(UISpriteInfo* sprite);
    IntegerRectangle AllocateRectangle(int32_t x, int32_t y, int32_t width, int32_t height);
    void ReleaseRectangle(IntegerRectangle) {}    // has no effect: rectangles are plain values
    void RegSprite(UISpriteInfo* sprite);         // its name must not be registered yet
    void UnRegSprite(UISpriteInfo* sprite);

    // Query and Release count who uses an atlas; an atlas in use keeps its picture. The callback is called once the
    // picture is loaded, and never if it is loaded already.
    void QueryAtlasByID(int32_t id, Delegate<void()> callback = {}) { QueryByAtlas(GetAtlasByID(id), callback); }
    void QueryByAtlas(const std::shared_ptr<UITexAtlas>& atlas, Delegate<void()> callback = {});
    void ReleaseAtlasByID(int32_t id) { ReleaseByAtlas(GetAtlasByID(id)); }
    void ReleaseByAtlas(const std::shared_ptr<UITexAtlas>& atlas);
    void PushReleaseAtlasID(int32_t id);
    // Only loads the picture; the caller isn't counted as a user.
    bool QueryAltasTex(const std::shared_ptr<UITexAtlas>& atlas, Delegate<void()> callback);
    Task<> LoadAtlasMaterial(int32_t id);
    void OnQueryAtlasTex(const Asset<Texture>& texture, const std::shared_ptr<UITexAtlas>& atlas, bool releaseTexture);
    void ReleaseLogic();    // releases pictures that haven't been used for ReleaseDelay
    void RealReleaseMaterial(const std::shared_ptr<UITexAtlas>& atlas);
    void Update();           // called by scripts in each frame
    void OnSwitchScene();    // releases nothing for the next minute

    // Sprites that are added while the game runs.
    UISpriteInfo* AddSprite(const Asset<Sprite>& sprite, const std::string& url, const Asset<Texture>& texture);
    void ReleaseSprite(std::string_view path);    // counts one user less
    std::shared_ptr<UITexAtlas> CreateAtlas();
    void InitRenderTexture();    // makes the materials that draw sprites into atlases
    void ReleaseMaterial();
    bool DeleteSprite(const std::vector<std::string>&) { return true; }
    Color GetAtlasPixelBilinear(int32_t, float, float) { return {}; }

    void Clear();    // removes the atlases of type 1
    void RemoveAtlas(const std::shared_ptr<UITexAtlas>& atlas);
    int32_t InsertSpriteGift(int32_t firstSpriteId, const std::string& spritePath, const std::string& dynamicArt,
                             int32_t frameTime, int32_t dynamicCount);    // returns the new emote's id

    // The archive of atlases, "ui/hud/assets_all.bytes". It is only read while there are no other atlases.
    Task<bool> LoadAltasData();    // true once it is loaded; a second call waits for the first
    void ReadData(std::span<const uint8_t> bytes);
    void Serialize(CSerialize& ar);
    void SerializeToTxt(SerializeText& ar);
    bool MakeSpriteAtlasID();
    void AdjustAtlasRect();

    CMyArray<UISpriteInfo*> m_SpritePtr;                 // by id - 1
    CMyArray<std::shared_ptr<UITexAtlas>> m_AtlasPtr;    // by id - 1
    // Draw a whole texture into the rectangle "_DrawRect", or only the part inside it.
    Asset<Material> BlitSprite, BlitRect;
    int32_t BlitParamId = 0;                   // property id of "_DrawRect"
    static inline bool CopyTexture = false;    // true: sprites are copied from texture to texture instead of drawn
    static inline std::vector<IntegerRectangle>& rectPools = *new std::vector<IntegerRectangle>;    // only for scripts
    // Records without a sprite, for AllocateSpriteData.
    static inline std::vector<UISpriteInfo*>& spritePools = *new std::vector<UISpriteInfo*>;

private:
    template <class Archive> void Exchange(Archive& ar);
    void RefreshSheet(std::string_view texturePath, const Asset<Sprite>& sprite);
    int32_t AddByName(const Asset<Sprite>& sprite, const std::string& name, const Asset<Texture>& texture);

    std::unordered_map<std::string, UISpriteInfo*, TextHash, std::equal_to<>> m_AllSprite;
    OrderedMap<std::string, std::shared_ptr<UITexAtlas>> m_TexAtlas;
    OrderedMap<int32_t, std::shared_ptr<UITexAtlas>> m_QueryAtlas;    // atlases in use, by id
    CMyArray<int32_t> m_NeedReleaseAtlas;    // ids of atlases that wait for their release, the newest first
    UISpriteInfo m_defSprite;
    bool Inited = false;             // the archive has been read
    bool loading = false;            // the archive is loading
    double m_fNextUpdateTime = 0;    // game time in seconds until which ReleaseLogic does nothing
};

}
