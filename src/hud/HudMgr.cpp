#include "hud/HudMgr.h"

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane {

namespace {
    SceneObject* CreateContainer(const std::string& name, Transform& parent) {
        SceneObject* container = SceneObject::Create(name);
        container->transform.SetParent(&parent, false);
        return container;
    }
}

// Called by the scene.

void HudMgr::OnLoop() {
    const auto view = View();
    // Building a text may enlarge the font's texture, and a listener of Font::textureRebuilt may destroy any mesh.
    for (auto next = mHudMeshes.begin(); next != mHudMeshes.end();) {
        auto [id, mesh] = *next;
        Guard([&] { mesh->Loop(view); });
        next = mHudMeshes.upper_bound(id);
    }
}

void HudMgr::Clear() {
    if (mHudCamera) DestroyNow(&mHudCamera->object());
    mHudCamera = {};
    for (auto* materials : {&mFontMats, &mOutlineFontMats}) materials->clear();
    for (auto* materials : {&mAtlasMats, &mOutlineAtlasMats}) materials->clear();
    for (auto& [id, mesh] : mHudMeshes) mesh->Destroy();
    mHudMeshes.clear();
    mTextMeshPool.clear();
    mSpriteMeshPool.clear();
    mHudTagContainers.clear();
    mCurInstanceId = 0;
}

// The HUD's camera.

void HudMgr::CreateHudCamera() {
    if (mHudCamera) return;
    const uint32_t layer = LayerMask({hudLayerName});
    SceneObject* object = SceneObject::Create("HudCamera");
    object->transform.set_position({-100, 0, 0});
    Camera* camera = object->AddComponent<Camera>();
    camera->clearFlags = ClearFlags::Nothing;
    camera->cullingMask = layer;
    camera->orthographic = true;
    camera->orthographicSize = hudCameraSize;
    if (Camera* main = GlobalContext::mainCamera()) {
        camera->depth = main->depth + 1;
        camera->near = main->near;    // texts and sprites have the same distance as the things below them
        camera->far = main->far;
        main->cullingMask &= ~layer;
    } else {
        LogHelper::Error("GlobalContext.mainCamera is null.");
        camera->depth = 0;
    }
    mHudCamera = camera;
    mUnitPerPixel = CalcUnitPerPixel();
}

float HudMgr::CalcUnitPerPixel() const {
    const float width = float(Screen::width()), height = float(Screen::height());
    const bool isWide = width / height >= float(uiDesignWith) / float(uiDesignHeight);
    return 2 * hudCameraSize / (isWide ? float(uiDesignHeight) : height * float(uiDesignWith) / width);
}

std::optional<HudView> HudMgr::View() const {
    Camera* main = GlobalContext::mainCamera();
    return mHudCamera && main ? std::optional(HudView(*main, *mHudCamera)) : std::nullopt;
}

Vector3 HudMgr::CalcHudPosition(const Vector3& mainCameraHudPos) const {
    const auto view = View();
    return view ? view->Place(mainCameraHudPos) : mainCameraHudPos;
}

Transform* HudMgr::GetTagContainer(int64_t tagId) {
    if (!mHudCamera) return nullptr;
    auto& container = mHudTagContainers[tagId];
    if (!container) container = CreateContainer(std::to_string(tagId), mHudCamera->transform());
    return &container->transform;
}

Transform* HudMgr::GetPoolContainer() {
    if (!mHudCamera) return nullptr;
    if (!mPoolContainer) mPoolContainer = CreateContainer("HudPool", mHudCamera->transform());
    return &mPoolContainer->transform;
}

// Materials. Meshes with the same texture share one. Materials that were made first are drawn first.

namespace {
    template <class K, class Key> Asset<Material> FindOrMake(OrderedMap<K, Asset<Material>>& materials, const Key& key,
                                                             const char* shaderPath, int firstQueue,
                                                             float unitPerPixel) {
        if (auto* known = materials.Find(key)) return *known;
        auto shader = GlobalContext::resMgr->GetShaderByPath(shaderPath);
        if (!shader) {
            LogHelper::Error(Format("load shader failed.({0})", shaderPath));
            return {};
        }
        Asset<Material> material = Make<Material>(shader);
        material->set_renderQueue(firstQueue + int(materials.size()));
        material->SetFloat("_UnitPerPixel", unitPerPixel);
        return materials[key] = material;
    }
}

Asset<Material> HudMgr::GetOrCreateFontMaterial(const Asset<Font>& font, VxHudMesh::HudEffectType effectType) {
    const bool hasOutline = effectType == VxHudMesh::HudEffectType::Outline;
    if (!font) {
        LogHelper::Error("font is null.");
        return {};
    }
    if (!hasOutline && !font->dynamic()) return font->material();
    return FindOrMake(hasOutline ? mOutlineFontMats : mFontMats, font->name,
                      hasOutline ? outlineTextMeshShader : textMeshShader, font->dynamic() ? 3000 : 3200,
                      mUnitPerPixel);
}

Asset<Material> HudMgr::GetOrCreatSpriteMaterial(const Asset<Sprite>& sprite, VxHudMesh::HudEffectType effectType) {
    const bool hasOutline = effectType == VxHudMesh::HudEffectType::Outline;
    if (!sprite || !sprite->texture) {    // the texture may have been unloaded without the sprite
        LogHelper::Error("sprite is null.");
        return {};
    }
    return FindOrMake(hasOutline ? mOutlineAtlasMats : mAtlasMats, sprite->texture->id(),
                      hasOutline ? outlineSpriteMeshShader : spriteMeshShader, 3100, mUnitPerPixel);
}

}
