#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Task.h"
#include "core/Singleton.h"
#include "engine/Material.h"
#include "engine/Sprite.h"
#include "hud/CMyArray.h"
#include "hud/UISpriteInfo.h"
#include "hud/UITexAtlas.h"

namespace Orvane {

// All sprites that the HUD can draw, and the atlases that hold them. Ids begin with 1; 0 stands for none. Sprites become
// known by the archive of atlases, or when they are first asked for by name.
class CAtlasMng : public Living, public Singleton<CAtlasMng> {
public:
    static constexpr double ReleaseDelay = 30;    // seconds without use

    // The id of a sprite by name, once it is loaded; 0 when it can't be had. An empty path: a damage number's sprite.
    static Task<int32_t> SpriteNameToID(std::string name, std::string texturePath);
    static Task<int32_t> SpriteNameToGif(std::string textureName, std::string spriteName);    // a frame of an emote
    Task<int32_t> NameToID(std::string name, std::string texturePath, bool isDYNAMIC);
    Task<int32_t> NameToGifID(std::string name, std::string texturePath);
    Task<int32_t> NameToIdByOne(std::string name, std::string texturePath);    // a whole texture
    int32_t AddSpriteByPath(const Asset<Sprite>& sprite, const std::string& texturePath);
    std::shared_ptr<UITexAtlas> CopyAtlas(const Asset<Texture>& texture, const std::string& textureName);

    // By id: null, or 0, when there is none.
    UISpriteInfo* GetSpriteByID(int32_t id) const {
        return m_SpritePtr.IsValid(id - 1) ? m_SpritePtr[id - 1] : nullptr;
    }
    UISpriteInfo* GetSafeSpriteByID(int32_t id) {    // an empty sprite in place of null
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

    // By name: null, 0 or "" when there is none.
    UISpriteInfo* GetSprite(std::string_view name) const;
    bool FindSpriteByName(std::string_view name) const { return m_AllSprite.contains(name); }
    int32_t GetSpriteAtlasID(std::string_view name) const;
    std::string GetAtlasNameBySpriteName(std::string_view name) const;
    std::shared_ptr<UITexAtlas> GetAltas(std::string_view atlasName) const;
    int32_t AtlasNameToID(std::string_view atlasName) const;
    // Loads its picture, too.
    std::shared_ptr<UITexAtlas> GetAltasBySpriteName(std::string_view name, UISpriteInfo*& sprite);
    std::vector<UISpriteInfo*> GetAllSprite() const;    // in the order of their ids
    int32_t GetAllSpriteNumb() const { return int32_t(m_AllSprite.size()); }
    int32_t GetAllAtlasNumb() const { return int32_t(m_TexAtlas.size()); }

    // Records.
    UISpriteInfo* AllocateSpriteData();    // as new
    void ReleaseSpriteData(UISpriteInfo* sprite);
    IntegerRectangle AllocateRectangle(int32_t x, int32_t y, int32_t width, int32_t height);
    void ReleaseRectangle(IntegerRectangle) {}    // a plain value: nothing to keep
    void RegSprite(UISpriteInfo* sprite);         // its name must be new
    void UnRegSprite(UISpriteInfo* sprite);

    // An atlas in use keeps its picture; who uses it is called once the picture is there, or never if it is already.
    void QueryAtlasByID(int32_t id, Delegate<void()> callback = {}) { QueryByAtlas(GetAtlasByID(id), callback); }
    void QueryByAtlas(const std::shared_ptr<UITexAtlas>& atlas, Delegate<void()> callback = {});
    void ReleaseAtlasByID(int32_t id) { ReleaseByAtlas(GetAtlasByID(id)); }
    void ReleaseByAtlas(const std::shared_ptr<UITexAtlas>& atlas);
    void PushReleaseAtlasID(int32_t id);
    bool QueryAltasTex(const std::shared_ptr<UITexAtlas>& atlas,
                       Delegate<void()> callback);    // only loads the picture
    Task<> LoadAtlasMaterial(int32_t id);
    void OnQueryAtlasTex(const Asset<Texture>& texture, const std::shared_ptr<UITexAtlas>& atlas, bool releaseTexture);
    void ReleaseLogic();    // lets go of the pictures that nobody has used for long
    void RealReleaseMaterial(const std::shared_ptr<UITexAtlas>& atlas);
    void Update();           // called by scripts, again and again
    void OnSwitchScene();    // nothing is released for the next minute

    // Sprites that are added while the game runs.
    UISpriteInfo* AddSprite(const Asset<Sprite>& sprite, const std::string& url, const Asset<Texture>& texture);
    void ReleaseSprite(std::string_view path);    // one user less
    std::shared_ptr<UITexAtlas> CreateAtlas();
    void InitRenderTexture();    // the materials that draw sprites into atlases
    void ReleaseMaterial();
    bool DeleteSprite(const std::vector<std::string>&) { return true; }
    Color GetAtlasPixelBilinear(int32_t, float, float) { return {}; }

    void Clear();    // the atlases of type 1 go
    void RemoveAtlas(const std::shared_ptr<UITexAtlas>& atlas);
    int32_t InsertSpriteGift(int32_t firstSpriteId, const std::string& spritePath, const std::string& dynamicArt,
                             int32_t frameTime, int32_t dynamicCount);    // the new emote's id

    // The archive of atlases, "ui/hud/assets_all.bytes". It is only taken while there is no other atlas.
    Task<bool> LoadAltasData();    // whether it is there; a call during a load waits for it
    void ReadData(std::span<const uint8_t> bytes);
    void Serialize(CSerialize& ar);
    void SerializeToTxt(SerializeText& ar);
    bool MakeSpriteAtlasID();
    void AdjustAtlasRect();

    CMyArray<UISpriteInfo*> m_SpritePtr;                 // by id - 1
    CMyArray<std::shared_ptr<UITexAtlas>> m_AtlasPtr;    // by id - 1
    Asset<Material> BlitSprite, BlitRect;      // draw a whole texture into "_DrawRect", or only what lies in it
    int32_t BlitParamId = 0;                   // of "_DrawRect"
    static inline bool CopyTexture = false;    // copies sprites from texture to texture, in place of drawing them
    static inline std::vector<IntegerRectangle>& rectPools = *new std::vector<IntegerRectangle>;    // always empty
    static inline std::vector<UISpriteInfo*>& spritePools = *new std::vector<UISpriteInfo*>;

private:
    template <class Archive> void Exchange(Archive& ar);
    void RefreshSheet(std::string_view texturePath, const Asset<Sprite>& sprite);
    int32_t AddByName(const Asset<Sprite>& sprite, const std::string& name, const Asset<Texture>& texture);

    std::unordered_map<std::string, UISpriteInfo*, TextHash, std::equal_to<>> m_AllSprite;
    OrderedMap<std::string, std::shared_ptr<UITexAtlas>> m_TexAtlas;
    OrderedMap<int32_t, std::shared_ptr<UITexAtlas>> m_QueryAtlas;    // those in use
    CMyArray<int32_t> m_NeedReleaseAtlas;                             // ids, the newest first
    UISpriteInfo m_defSprite;
    bool Inited = false;     // the archive was taken
    bool loading = false;    // the archive is on its way
    double m_fNextUpdateTime = 0;
};

}
