// CAtlasMng: counts who uses the pictures of the atlases, loads and releases them, and adds sprites while the game
// runs.
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/drawing/Shader.h"
#include "engine/system/Time.h"
#include "hud/CAtlasMng.h"
#include "hud/HudSetting.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    // If more atlases than this wait for their release, the oldest are released at once.
    constexpr int32_t CROWDED = 6;
    constexpr IntegerRectangle PAGE{0, 0, 1024, 1024};    // the whole of a dynamic atlas
}

// Counting users, and releasing.

void CAtlasMng::QueryByAtlas(const std::shared_ptr<UITexAtlas>& atlas, Delegate<void()> callback) {
    if (!atlas) return;
    ++atlas->m_nRef;
    m_QueryAtlas[atlas->m_nAtlasID] = atlas;
    if (!atlas->m_bLoaded || atlas->m_bLoading) QueryAltasTex(atlas, std::move(callback));
}

void CAtlasMng::ReleaseByAtlas(const std::shared_ptr<UITexAtlas>& atlas) {
    if (!atlas || --atlas->m_nRef > 0) return;
    PushReleaseAtlasID(atlas->m_nAtlasID);
    atlas->m_fReleaseTime = Time::now();
    m_QueryAtlas.Remove(atlas->m_nAtlasID);
    if (m_NeedReleaseAtlas.size() >= CROWDED) m_fNextUpdateTime = 0;
}

void CAtlasMng::PushReleaseAtlasID(int32_t id) {
    for (int32_t i = 0; i < m_NeedReleaseAtlas.size(); ++i)
        if (m_NeedReleaseAtlas[i] == id) return;
    m_NeedReleaseAtlas.push_front(id);
}

void CAtlasMng::ReleaseLogic() {
    const double now = Time::now();
    if (now <= m_fNextUpdateTime) return;
    m_fNextUpdateTime = now + 10;
    for (int32_t i = m_NeedReleaseAtlas.size(); i-- > 0;) {
        auto atlas = GetAtlasByID(m_NeedReleaseAtlas[i]);
        if (atlas && atlas->m_nRef <= 0 && atlas->m_bLoading) continue;    // it is still loading: released later
        const bool isKept =
            !atlas || atlas->m_nRef > 0 || !atlas->mainTexture || (atlas->m_bNeedDestroy && !atlas->UsingRects.empty());
        if (!isKept) {
            if (atlas->m_nRef < 0) break;
            if (atlas->m_fReleaseTime + ReleaseDelay >= now && m_NeedReleaseAtlas.size() < CROWDED) break;
            atlas->m_fReleaseTime = now;
            RealReleaseMaterial(atlas);
        }
        m_NeedReleaseAtlas.Remove(i);
    }
    if (m_NeedReleaseAtlas.size() >= CROWDED) m_fNextUpdateTime = now + 0.1;
}

void CAtlasMng::RealReleaseMaterial(const std::shared_ptr<UITexAtlas>& atlas) {
    if (atlas->m_bNeedDestroy) {
        Destroy(atlas->mainRenderTexture);
        Destroy(atlas->subRenderTexture);
        atlas->mainRenderTexture = atlas->subRenderTexture = {};
        atlas->mainTexture = {};
    }
    atlas->m_bLoaded = false;
}

// Loading the pictures.

bool CAtlasMng::QueryAltasTex(const std::shared_ptr<UITexAtlas>& atlas, Delegate<void()> callback) {
    if (callback) atlas->m_lpOnLoadAtlas.push_back(std::move(callback));
    if (atlas->m_bLoading) return true;
    atlas->m_bLoading = true;
    atlas->m_fLoadingTime = Time::now();
    LoadAtlasMaterial(atlas->m_nAtlasID);
    return true;
}

Task<> CAtlasMng::LoadAtlasMaterial(int32_t id) {
    auto atlas = GetAtlasByID(id);
    if (!atlas) co_return;
    if (atlas->m_bNeedDestroy || atlas->m_bSheet) co_return OnQueryAtlasTex(atlas->mainTexture, atlas, false);
    if (atlas->m_nType != 0) co_return;
    try {
        const std::string path = "ui/hud/" + atlas->m_szAtlasName + ".png";
        auto picture = co_await ResourceHelper::LoadResourceAsync<Texture2D>(path);
        if (!picture) LogHelper::Error("AtlasMng can not load the picture " + path);
        OnQueryAtlasTex(picture, atlas, true);
        ResourceHelper::Release(path);
    } catch (...) {
        atlas->m_bLoading = false;    // the next request tries again
        throw;
    }
}

void CAtlasMng::OnQueryAtlasTex(const Asset<Texture>& texture, const std::shared_ptr<UITexAtlas>& atlas,
                                bool releaseTexture) {
    if (releaseTexture) RealReleaseMaterial(atlas);
    if (!atlas->m_bSheet) atlas->Blit(texture.As<Texture2D>());
    atlas->m_bLoading = false;
    atlas->m_bLoaded = true;
    for (auto& callback : std::exchange(atlas->m_lpOnLoadAtlas, {})) try {
            callback();
        } catch (...) { LogHelper::Exception(std::current_exception()); }
}

// Sprites that are added while the game runs.

void CAtlasMng::InitRenderTexture() {
    auto make = [](Asset<Material>& material, const char* name) {
        if (material) return;
        if (auto shader = GlobalContext::hudSetting->GetHudShader(name)) material = Make<Material>(shader);
        else LogHelper::Error(std::string("Can not find ") + name);
    };
    make(BlitSprite, "Orvane/Unlit/HUDBlit");
    make(BlitRect, "Orvane/Unlit/HUDBlitRect");
    if (BlitParamId == 0) BlitParamId = Shader::PropertyToId("_DrawRect");
}

void CAtlasMng::ReleaseMaterial() {
    for (auto material : {&BlitSprite, &BlitRect}) {
        Destroy(*material);
        *material = {};
    }
}

UISpriteInfo* CAtlasMng::AddSprite(const Asset<Sprite>& sprite, const std::string& url, const Asset<Texture>& texture) {
    if (UISpriteInfo* known = GetSprite(url)) return known;
    if (!BlitSprite) InitRenderTexture();
    if (!BlitSprite && !CopyTexture) return nullptr;    // without a material the sprite would stay blank
    bool hasEmptyPage = false;    // if true, a sprite that found no room is too large for a new page, too
    for (int32_t i = 0, count = m_AtlasPtr.size(); i < count; ++i) {
        auto& atlas = m_AtlasPtr[i];
        if (!atlas) continue;
        atlas->ReleaseSprites();
        if (UISpriteInfo* added = atlas->AddSprite(sprite, url, texture)) return added;
        hasEmptyPage |= atlas->m_bNeedDestroy && atlas->FreeAreas.size() == 1 && atlas->FreeAreas[0] == PAGE;
    }
    return hasEmptyPage ? nullptr : CreateAtlas()->AddSprite(sprite, url, texture);
}

void CAtlasMng::ReleaseSprite(std::string_view path) {
    UISpriteInfo* sprite = GetSprite(path);
    auto atlas = sprite ? GetAtlasByID(sprite->m_nAtlasID) : nullptr;
    if (atlas) atlas->RemoveSprite(sprite);
}

std::shared_ptr<UITexAtlas> CAtlasMng::CreateAtlas() {
    auto atlas = Make<UITexAtlas>();
    atlas->SetSize(PAGE.width, PAGE.height);
    m_AtlasPtr.push_back(atlas);
    atlas->m_nAtlasID = m_AtlasPtr.size();
    atlas->m_szAtlasName = "dynamicAtlas_" + std::to_string(atlas->m_nAtlasID);
    if (CopyTexture) atlas->mainTexture = Make<Texture2D>(PAGE.width, PAGE.height);
    else atlas->RecreateRenderTexture();
    m_TexAtlas.Set(atlas->m_szAtlasName, atlas);
    atlas->Clear();
    atlas->m_bNeedDestroy = atlas->m_bLoaded = true;
    return atlas;
}

}
