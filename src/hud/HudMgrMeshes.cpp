// HudMgr: makes, finds, changes and destroys texts and sprites.
#include "base/Text.h"
#include "core/EffectHelper.h"
#include "core/LogHelper.h"
#include "hud/HudMgr.h"

namespace Orvane {

// Creating.

VxHudMesh* HudMgr::CreateHudMesh(HudMeshType type, HudAnchorType anchorType, const std::string& name, int64_t tagId,
                                 bool, float autoDestroyTime) {
    VxHudMesh* mesh = nullptr;
    if (type == HudMeshType::Text) mesh = CreateTextMesh(name, tagId, autoDestroyTime);
    else mesh = CreateSpriteMesh(name, tagId, autoDestroyTime);
    mesh->SetAnchorType(anchorType);
    return mesh;
}

VxTextMesh* HudMgr::CreateTextMesh(const std::string& name, int64_t tagId, float autoDestroyTime) {
    return Create(mTextMeshPool, name, tagId, autoDestroyTime);
}
VxSpriteMesh* HudMgr::CreateSpriteMesh(const std::string& name, int64_t tagId, float autoDestroyTime) {
    return Create(mSpriteMeshPool, name, tagId, autoDestroyTime);
}

template <class T> T* HudMgr::Create(std::vector<std::shared_ptr<T>>& pool, const std::string& name, int64_t tagId,
                                     float autoDestroyTime) {
    std::shared_ptr<T> mesh;
    if (pool.empty()) {
        mesh = Make<T>(*this, name, tagId);
    } else {
        mesh = std::move(pool.front());
        pool.erase(pool.begin());
        mesh->Reactive(name, tagId);
    }
    mHudMeshes[mesh->instanceId()] = mesh;
    if (autoDestroyTime > 0) {
        auto tween = EffectHelper::CreateTween<SequenceTween>();
        tween->AppendInterval(autoDestroyTime);
        tween->AppendOneParamCallback(Bind<&HudMgr::DelegateDestroyHudMesh>(this), mesh.get());
        EffectHelper::ExecuteTween(tween);
    }
    return mesh.get();
}

// Destroying.

void HudMgr::DelegateDestroyHudMesh(const ValueList& args) {
    DestroyHudMesh(args.at(0).As<VxHudMesh>());    // null if it has been returned to the pool meanwhile
}

void HudMgr::DestroyHudMesh(VxHudMesh* hudMesh) {
    if (!hudMesh || TryGetHudMesh(hudMesh->instanceId()) != hudMesh) return;
    std::shared_ptr<VxHudMesh> mesh = mHudMeshes.extract(hudMesh->instanceId()).mapped();
    auto pool = [&](auto& meshes, size_t limit, auto kind) {
        if (!kind || meshes.size() >= limit) return false;
        mesh->Inactive();
        mesh->EndLife();
        meshes.push_back(std::move(kind));
        return true;
    };
    if (!pool(mTextMeshPool, textMeshPoolSize, std::dynamic_pointer_cast<VxTextMesh>(mesh)) &&
        !pool(mSpriteMeshPool, spriteMeshPoolSize, std::dynamic_pointer_cast<VxSpriteMesh>(mesh)))
        mesh->Destroy();
}

void HudMgr::DestroyHudMeshByTagId(int64_t tagId) {
    for (auto next = mHudMeshes.begin(); next != mHudMeshes.end();) {
        VxHudMesh* mesh = (next++)->second.get();
        if (mesh->tagId() == tagId) DestroyHudMesh(mesh);
    }
    auto container = mHudTagContainers.find(tagId);
    // It still has meshes whose tag was changed.
    if (container == mHudTagContainers.end() || (container->second && container->second->transform.childCount() > 0))
        return;
    DestroyNow(container->second);
    mHudTagContainers.erase(container);
}

void HudMgr::SetActiveHudMeshByTagId(int64_t tagId, bool active) {
    for (auto& [id, mesh] : mHudMeshes)
        if (mesh->tagId() == tagId) mesh->SetActive(active);
}

// Finding.

VxHudMesh* HudMgr::TryGetHudMesh(int32_t instanceId) const {
    auto found = mHudMeshes.find(instanceId);
    return found == mHudMeshes.end() ? nullptr : found->second.get();
}

VxHudMesh* HudMgr::GetHudMesh(int32_t instanceId) const {
    VxHudMesh* mesh = TryGetHudMesh(instanceId);
    if (!mesh) LogHelper::Error(Format("GetHudMesh failed. instaceId doesn't exist.(instanceId = {0})", instanceId));
    return mesh;
}

VxTextMesh* HudMgr::GetTextMesh(int32_t instanceId) const {
    VxHudMesh* mesh = GetHudMesh(instanceId);
    auto* text = dynamic_cast<VxTextMesh*>(mesh);
    if (mesh && !text)
        LogHelper::Error(Format("GetTextMesh failed. Hud is not TextMesh.(instanceId = {0})", instanceId));
    return text;
}

VxSpriteMesh* HudMgr::GetSpriteMesh(int32_t instanceId) const {
    VxHudMesh* mesh = GetHudMesh(instanceId);
    auto* sprite = dynamic_cast<VxSpriteMesh*>(mesh);
    if (mesh && !sprite)
        LogHelper::Error(Format("GetSpriteMesh failed. Hud is not SpriteMesh.(instanceId = {0})", instanceId));
    return sprite;
}

Vector2 HudMgr::GetHudMeshSize(int32_t instanceId) const {
    VxHudMesh* mesh = GetHudMesh(instanceId);
    return mesh ? mesh->hudSize() : Vector2(0, 0);
}

// Changing.

void HudMgr::SetHudMeshActive(int32_t instanceId, bool active) {
    if (auto* mesh = GetHudMesh(instanceId)) mesh->SetActive(active);
}
void HudMgr::ShowHudMesh(int32_t instanceId, bool show) {
    if (auto* mesh = GetHudMesh(instanceId)) mesh->Show(show);
}
void HudMgr::SetHudMeshAnchorPos(int32_t instanceId, const Vector3& anchorPos) {
    if (auto* mesh = GetHudMesh(instanceId)) mesh->SetAnchorPos(anchorPos);
}
void HudMgr::SetHudMeshAnchorOffset(int32_t instanceId, float offsetX, float offsetY) {
    if (auto* mesh = GetHudMesh(instanceId)) mesh->SetAnchorOffset({offsetX, offsetY, 0});
}
void HudMgr::SetHudMeshPixelOffset(int32_t instanceId, float offsetX, float offsetY) {
    if (auto* mesh = GetHudMesh(instanceId)) mesh->SetPixelOffset({offsetX, offsetY});
}

void HudMgr::SetTextMeshProperties(int32_t instanceId, const std::string& text, const Color& col,
                                   const Asset<Font>& font, int32_t fontSize, FontStyle fontStyle,
                                   VxHudMesh::HudEffectType effectType, const Color& outlineCol, float outlineSize) {
    VxTextMesh* mesh = GetTextMesh(instanceId);
    if (!mesh) return;
    mesh->SetFont(font, fontSize, fontStyle);
    mesh->SetText(text);
    mesh->SetColor(col);
    mesh->SetEffectType(effectType);
    mesh->SetOutline(outlineCol, outlineSize);
}

void HudMgr::SetSpriteMeshProperties(int32_t instanceId, const Asset<Sprite>& sprite) {
    if (auto* mesh = GetSpriteMesh(instanceId)) mesh->SetSprite(sprite);
}
void HudMgr::AddSpriteMeshSprite(int32_t instanceId, const Asset<Sprite>& sprite, VxSpriteMesh::SliceType sliceType,
                                 const Vector2& spriteSize, const Vector2& spriteOffset, float fillAmount) {
    if (auto* mesh = GetSpriteMesh(instanceId))
        mesh->AddSprite(sprite, sliceType, spriteSize, spriteOffset, fillAmount);
}
void HudMgr::SetSpriteImage(int32_t instanceId, int32_t spriteIndex, const Asset<Sprite>& sprite) {
    if (auto* mesh = GetSpriteMesh(instanceId)) mesh->SetSpriteImage(spriteIndex, sprite);
}
void HudMgr::SetSpriteFillAmount(int32_t instanceId, int32_t spriteIndex, float fillAmount) {
    if (auto* mesh = GetSpriteMesh(instanceId)) mesh->SetSpriteFillAmount(spriteIndex, fillAmount);
}
void HudMgr::SetSpritePixelOffset(int32_t instanceId, int32_t spriteIndex, const Vector2& offset) {
    if (auto* mesh = GetSpriteMesh(instanceId)) mesh->SetSpritePixelOffset(spriteIndex, offset);
}

}
