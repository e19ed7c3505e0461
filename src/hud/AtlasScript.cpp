#include "hud/AtlasScript.h"

#include "base/Text.h"
#include "hud/CAtlasMng.h"
#include "hud/SerializeText.h"
#include "hud/UISpriteGifManager.h"
#include "resources/DynamicAtlasMgr.h"
#include "script/ScriptListener.h"

namespace Orvane {

namespace {
    using SpriteId = Delegate<void(int32_t)>;

    // Ids of sprites: the script's function is called with the id once the sprite is loaded.
    Task<> Tell(Task<int32_t> id, SpriteId function) { function(co_await id); }
    void SpriteNameToID(std::string name, std::string texturePath, SpriteId function) {
        Tell(CAtlasMng::SpriteNameToID(std::move(name), std::move(texturePath)), std::move(function));
    }
    void SpriteNameToID2(std::string textureName, std::string spriteName, SpriteId function) {
        Tell(CAtlasMng::SpriteNameToID(std::move(spriteName), std::move(textureName)), std::move(function));
    }
    void SpriteNameToID3(std::string spriteName, std::string texturePath, SpriteId function) {
        Tell(CAtlasMng::Instance()->NameToIdByOne(std::move(spriteName), std::move(texturePath)), std::move(function));
    }
    void SpriteNameToGif(std::string textureName, std::string spriteName, SpriteId function) {
        Tell(CAtlasMng::SpriteNameToGif(std::move(textureName), std::move(spriteName)), std::move(function));
    }

    using Table = std::shared_ptr<ScriptTable>;
    // Sets an entry by its path: "a.b" is the entry "b" of the table "a", which must exist.
    void SetInPath(Table table, std::string_view path, int32_t value) {
        const std::vector<std::string> keys = Split(path, ".");
        for (size_t i = 0; i + 1 < keys.size(); ++i) {
            table = table->Get<Table>(keys[i]);
            if (!table) throw std::runtime_error("there is no table for the sprite " + std::string(path));
        }
        table->Set(keys.back(), value);
    }
    Task<> FillIds(std::vector<std::string> names, Table table, Delegate<void(Table)> function) {
        for (const std::string& name : names)
            SetInPath(table, name, co_await CAtlasMng::Instance()->NameToID(name, "", false));
        function(table);
    }
    void SpriteNamesToID(std::vector<std::string> names, Table table, Delegate<void(Table)> function) {
        FillIds(std::move(names), std::move(table), std::move(function));
    }

    // CAtlasMng.
    Task<> TellLoaded(Delegate<void(bool)> function) { function(co_await CAtlasMng::Instance()->LoadAltasData()); }
    void LoadAltasData(CAtlasMng*, Delegate<void(bool)> function) { TellLoaded(std::move(function)); }
    void ReadData(CAtlasMng* atlases, Bytes bytes) { atlases->ReadData(bytes); }
    CMyArray<UISpriteInfo*>* Sprites(CAtlasMng* atlases) { return &atlases->m_SpritePtr; }
    void SetSprites(CAtlasMng* atlases, const CMyArray<UISpriteInfo*>& sprites) { atlases->m_SpritePtr = sprites; }
    std::vector<IntegerRectangle> RectPools() { return CAtlasMng::rectPools; }
    void SetRectPools(std::vector<IntegerRectangle> areas) { CAtlasMng::rectPools = std::move(areas); }
    std::vector<UISpriteInfo*> SpritePools() { return CAtlasMng::spritePools; }
    void SetSpritePools(std::vector<UISpriteInfo*> sprites) {
        std::erase(sprites, nullptr);
        CAtlasMng::spritePools = std::move(sprites);
    }

    void RegisterManager() {
        using Atlases = CAtlasMng;
        Class<Atlases>("Orvane.CAtlasMng")
            .Method<&SpriteNamesToID>("SpriteNamesToID(names, table, function)")
            .Method<&SpriteNameToID>("SpriteNameToID(name, texturePath, function)")
            .Method<&SpriteNameToID2>("SpriteNameToID2(textureName, spriteName, function)")
            .Method<&SpriteNameToID3>("SpriteNameToID3(spriteName, texturePath, function)")
            .Method<&SpriteNameToGif>("SpriteNameToGif(textureName, spriteName, function)")
            .Method<&SpriteNameToGif>("SpriteNameToGif2(textureName, spriteName, function)")
            .Property<&Atlases::Instance>("Instance")
            .Method<&LoadAltasData>("LoadAltasData")
            .Method<&ReadData>("ReadData")
            .Method<&Atlases::Update>("Update")
            .Method<&Atlases::OnSwitchScene>("OnSwitchScene")
            .Method<&Atlases::Clear>("Clear")
            .Method<&Atlases::FindSpriteByName>("FindSpriteByName")
            .Method<&Atlases::GetSprite>("GetSprite")
            .Method<&Atlases::GetSpriteByID>("GetSpriteByID")
            .Method<&Atlases::GetSafeSpriteByID>("GetSafeSpriteByID")
            .Method<&Atlases::GetSpriteWidth>("GetSpriteWidth")
            .Method<&Atlases::GetSpriteHeight>("GetSpriteHeight")
            .Method<&Atlases::GetSpriteAtlasID>("GetSpriteAtlasID")
            .Method<&Atlases::GetAllSprite>("GetAllSprite")
            .Method<&Atlases::GetAllSpriteNumb>("GetAllSpriteNumb")
            .Method<&Atlases::GetAllAtlasNumb>("GetAllAtlasNumb")
            .Method<&Atlases::GetAltas>("GetAltas")
            .Method<&Atlases::GetAltasBySpriteName>("GetAltasBySpriteName")
            .Method<&Atlases::GetAtlasNameBySpriteName>("GetAtlasNameBySpriteName")
            .Method<&Atlases::GetAtlasByID>("GetAtlasByID")
            .Method<&Atlases::GetAtlasIDBySpriteID>("GetAtlasIDBySpriteID")
            .Method<&Atlases::AtlasNameToID>("AtlasNameToID")
            .Method<&Atlases::IsLoadAtlasBySpriteID>("IsLoadAtlasBySpriteID")
            .Method<&Atlases::QueryAtlasByID>("QueryAtlasByID(id, callback)")
            .Method<&Atlases::ReleaseAtlasByID>("ReleaseAtlasByID")
            .Method<&Atlases::OnQueryAtlasTex>("OnQueryAtlasTex(texture, atlas, releaseTexture)")
            .Method<&Atlases::ReleaseLogic>("ReleaseLogic")
            .Method<&Atlases::AddSprite>("AddSprite(sprite, url, texture)")
            .Method<&Atlases::ReleaseSprite>("ReleaseSprite")
            .Method<&Atlases::DeleteSprite>("DeleteSprite")
            .Method<&Atlases::CreateAtlas>("CreateAtlas")
            .Method<&Atlases::CopyAtlas>("CopyAtlas(texture, textureName)")
            .Method<&Atlases::GetAtlasPixelBilinear>("GetAtlasPixelBilinear")
            .Method<&Atlases::InitRenderTexture>("InitRenderTexture")
            .Method<&Atlases::ReleaseMaterial>("ReleaseMaterial")
            .Method<&Atlases::InsertSpriteGift>(
                "InsertSpriteGift(firstSpriteId, spritePath, dynamicArt, frameTime, dynamicCount)")
            .Method<&Atlases::AllocateSpriteData>("AllocateSpriteData")
            .Method<&Atlases::ReleaseSpriteData>("ReleaseSpriteData")
            .Method<&Atlases::AllocateRectangle>("AllocateRectangle(x, y, width, height)")
            .Method<&Atlases::ReleaseRectangle>("ReleaseRectangle")
            .Method<&Atlases::RegSprite>("RegSprite")
            .Method<&Atlases::UnRegSprite>("UnRegSprite")
            .Property<&Sprites, &SetSprites>("m_SpritePtr")
            .Property<&RectPools, &SetRectPools>("rectPools")
            .Property<&SpritePools, &SetSpritePools>("spritePools")
            .Field<&Atlases::BlitSprite>("BlitSprite")
            .Field<&Atlases::BlitRect>("BlitRect")
            .Field<&Atlases::BlitParamId>("BlitParamId")
            .Field<&Atlases::CopyTexture>("CopyTexture");

        using Array = CMyArray<UISpriteInfo*>;
        Class<Array>("Orvane.CMyArray")
            .Method<&Array::Clear>("Clear")
            .Method<&Array::reserve>("reserve")
            .Method<&Array::size>("size")
            .Method<&Array::IsValid>("IsValid")
            .Method<&Array::Get>("Get")
            .Method<&Array::Set>("Set")
            .Method<&Array::push_back>("push_back")
            .Method<&Array::push_front>("push_front")
            .Method<&Array::pop_back>("pop_back")
            .Method<&Array::Remove>("Remove")
            .Method<&Array::GrowSet>("GrowSet")
            .Method<&Array::FindNextNull>("FindNextNull");
    }

    // UITexAtlas.
    std::optional<IntegerRectangle> InsertArea(UITexAtlas* atlas, float width, float height) {
        return atlas->InsertArea(width, height);
    }
    // An archive that a script reads from the given bytes, or writes if there are none.
    struct Archive {
        std::shared_ptr<Bytes> source;
        std::shared_ptr<CSerialize> stream;
        Archive() : stream(std::make_shared<CSerialize>(SerializeType::write, std::span<const uint8_t>(), 0)) {}
        explicit Archive(Bytes bytes)
            : source(std::make_shared<Bytes>(std::move(bytes))),
              stream(std::make_shared<CSerialize>(SerializeType::read, *source, int32_t(source->size()))) {}
        Bytes bytes() const {
            auto all =
                source ? std::span<const uint8_t>(*source) : stream->GetBuffer().first(size_t(stream->GetBufferSize()));
            return {all.begin(), all.end()};
        }
        int32_t version() const { return stream->GetVersion(); }
        void set_version(int32_t version) { stream->SetVersion(version); }
    };
    void Serailize(UITexAtlas* atlas, Archive* archive) { atlas->Serailize(*archive->stream); }
    void SerializeToTxt(UITexAtlas* atlas, SerializeText* archive) { atlas->SerializeToTxt(*archive); }
    std::vector<ScriptListener<>> OnLoad(UITexAtlas* atlas) {
        std::vector<ScriptListener<>> all;
        for (auto& listener : atlas->m_lpOnLoadAtlas) all.push_back({listener});
        return all;
    }
    void SetOnLoad(UITexAtlas* atlas, std::vector<Delegate<void()>> functions) {
        atlas->m_lpOnLoadAtlas = std::move(functions);
    }

    void RegisterAtlases() {
        using Atlas = UITexAtlas;
        Class<Atlas>("Orvane.UITexAtlas")
            .Method<&Atlas::Blit>("Blit")
            .Method<&Atlas::RecreateRenderTexture>("RecreateRenderTexture")
            .Method<&Atlas::AddSprite>("AddSprite(sprite, url, texture)")
            .Method<As<void(const std::vector<UISpriteInfo*>&)>(&Atlas::RemoveSprite)>("RemoveSprite")
            .Method<As<void(UISpriteInfo*)>(&Atlas::RemoveSprite)>("RemoveSprite")
            .Method<&Atlas::ReleaseSprite>("ReleaseSprite")
            .Method<As<void(float, float)>(&Atlas::SetSize)>("SetSize(width, height)")
            .Method<&Atlas::UpdateUVRatio>("UpdateUVRatio")
            .Method<&Atlas::SetTextureSizeByMaterial>("SetTextureSizeByMaterial")
            .Method<&Atlas::SetTextureSizeByTexture>("SetTextureSizeByTexture")
            .Method<&Atlas::AdjustAtlas>("AdjustAtlas")
            .Method<&Serailize>("Serailize")
            .Method<&SerializeToTxt>("SerializeToTxt")
            .Method<&Atlas::Clear>("Clear")
            .Method<&InsertArea>("InsertArea(width, height)")
            .Method<&Atlas::MergeFreeArea>("MergeFreeArea")
            .Method<&Atlas::AddExistSprite>("AddExistSprite")
            .Property<&Atlas::texWidth>("texWidth")
            .Property<&Atlas::texHeight>("texHeight")
            .Property<&Atlas::coordinates, &Atlas::set_coordinates>("coordinates")
            .Property<&Atlas::pixelSize, &Atlas::set_pixelSize>("pixelSize")
            .Field<&Atlas::m_szAtlasName>("m_szAtlasName")
            .Field<&Atlas::m_szTexName>("m_szTexName")
            .Field<&Atlas::m_nAtlasID>("m_nAtlasID")
            .Field<&Atlas::m_nType>("m_nType")
            .Field<&Atlas::m_nRef>("m_nRef")
            .Field<&Atlas::m_nSpriteNum>("m_nSpriteNum")
            .Field<&Atlas::m_bNeedDestroy>("m_bNeedDestroy")
            .Field<&Atlas::m_fReleaseTime>("m_fReleaseTime")
            .Field<&Atlas::m_bLoading>("m_bLoading")
            .Field<&Atlas::m_bLoaded>("m_bLoaded")
            .Field<&Atlas::m_bSizeDirty>("m_bSizeDirty")
            .Field<&Atlas::m_szMainResName>("m_szMainResName")
            .Field<&Atlas::m_fLoadingTime>("m_fLoadingTime")
            .Field<&Atlas::mainTexture>("mainTexture")
            .Field<&Atlas::debugTexture>("debugTexture")
            .Field<&Atlas::mainRenderTexture>("mainRenderTexture")
            .Field<&Atlas::subRenderTexture>("subRenderTexture")
            .Property<&OnLoad, &SetOnLoad>("m_lpOnLoadAtlas");

        using Sprite = UISpriteInfo;
        Class<Sprite>("Orvane.UISpriteInfo")
            .Field<&Sprite::name>("name")
            .Field<&Sprite::outer>("outer")
            .Field<&Sprite::inner>("inner")
            .Field<&Sprite::useArea>("useArea")
            .Field<&Sprite::rotated>("rotated")
            .Field<&Sprite::offset>("offset")
            .Field<&Sprite::paddingLeft>("paddingLeft")
            .Field<&Sprite::paddingRight>("paddingRight")
            .Field<&Sprite::paddingTop>("paddingTop")
            .Field<&Sprite::paddingBottom>("paddingBottom")
            .Field<&Sprite::m_nNameID>("m_nNameID")
            .Field<&Sprite::m_nAtlasID>("m_nAtlasID")
            .Field<&Sprite::m_szAtlasName>("m_szAtlasName")
            .Field<&Sprite::m_nRef>("m_nRef")
            .Field<&Sprite::m_bStatic>("m_bStatic")
            .Field<&Sprite::m_fReleaseTime>("m_fReleaseTime")
            .Property<&Sprite::hasPadding>("hasPadding")
            .Method<&Sprite::Clone>("Clone");

        Class<IntegerRectangle>("Orvane.IntegerRectangle")
            .Constructor<int32_t, int32_t, int32_t, int32_t>()
            .Field<&IntegerRectangle::x>("x")
            .Field<&IntegerRectangle::y>("y")
            .Field<&IntegerRectangle::width>("width")
            .Field<&IntegerRectangle::height>("height")
            .Property<&IntegerRectangle::right>("right")
            .Property<&IntegerRectangle::top>("top")
            .Property<&IntegerRectangle::size>("size")
            .Property<&IntegerRectangle::rect>("rect")
            .Method<&IntegerRectangle::ToString>("ToString");

        Class<Archive>("Orvane.CSerialize")
            .Constructor<>()
            .Constructor<Bytes>()
            .Property<&Archive::bytes>("bytes")
            .Property<&Archive::version, &Archive::set_version>("version");
        Class<SerializeText>("Orvane.SerializeText")
            .Constructor<>()
            .Constructor<std::string>()
            .Property<&SerializeText::text>("text");

        Class<DynamicAtlasMgr>("Orvane.DynamicAtlasMgr")
            .Method<&DynamicAtlasMgr::isExistsTexture>("isExistsTexture")
            .Method<&DynamicAtlasMgr::SetTexture>("SetTexture(texture, name)")
            .Method<&DynamicAtlasMgr::GetDynamicSprite>("GetDynamicSprite")
            .Method<&DynamicAtlasMgr::ReleaseTexture>("ReleaseTexture");
    }
}

void RegisterAtlasForScripts() {
    RegisterManager();
    RegisterAtlases();
}

}
