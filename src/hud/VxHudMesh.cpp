#include "hud/VxHudMesh.h"

#include "base/Text.h"
#include "core/MathHelper.h"
#include "core/ProfileHelper.h"
#include "core/VxSingleton.h"
#include "hud/HudMgr.h"

namespace Orvane {

VxHudMesh::VxHudMesh(HudMgr& manager, const std::string& name, int64_t tagId)
    : mManager(manager), mTagId(tagId), mGO(SceneObject::Create(name)), mRenderer(mGO->AddComponent<MeshRenderer>()) {
    mGO->set_layer(Layer(HudMgr::hudLayerName));
}

// Creation, pool and updates.

void VxHudMesh::Reactive(const std::string& name, int64_t tagId) {
    mTagId = tagId;
    if (mGO) {
        mGO->name = name;
        mGO->SetActive(true);
    }
    Show(true);
    if (Transform* container = mManager.GetTagContainer(tagId)) SetParent(container);
    mInstanceId = mManager.GenerateInstanceId();
}

void VxHudMesh::Inactive() {
    if (mGO) {
        mGO->name = ToLower(FullNameOf(typeid(*this)));
        mGO->SetActive(false);
    }
    SetParent(mManager.GetPoolContainer());
    if (mRenderer) {
        mRenderer->set_mesh({});
        mRenderer->set_sharedMaterials({});
    }
    mInstanceId = -1;
}

void VxHudMesh::Destroy() { DestroyNow(mGO); }

void VxHudMesh::Loop(const std::optional<HudView>& view) {
    ProfileHelper::BeginSample("VxTextMesh:Loop", true);
    UpdatePosition(view);
    if (mIsMeshDirty || mIsMaterialDirty) ApplyModification();
    ProfileHelper::EndSample();
}

void VxHudMesh::UpdatePosition(const std::optional<HudView>& view) {
    const Vector3 anchor = mAnchorPos + mAnchorOffset;
    if (mGO) mGO->transform.set_position(view ? view->Place(anchor) : anchor);
}

void VxHudMesh::SetParent(Transform* parent) {
    if (!mGO) return;
    mGO->transform.SetParent(parent, false);
    mGO->transform.set_localPosition({0, 0, 0});
    mGO->transform.set_localRotation({});
    mGO->transform.set_localScale({1, 1, 1});
}

void VxHudMesh::SetActive(bool active) {
    if (mGO) mGO->SetActive(active);
}

void VxHudMesh::Show(bool show) {
    if (mRenderer) mRenderer->set_enabled(show);
}

// Appearance.

void VxHudMesh::SetPixelOffset(const Vector2& offset) {
    mPixelOffset = offset;
    MarkMeshDirty();
}

void VxHudMesh::SetAnchorType(HudAnchorType type) {
    if (std::exchange(mAnchorType, type) != type) MarkMeshDirty();
}

void VxHudMesh::SetEffectType(HudEffectType type) {
    if (std::exchange(mEffectType, type) == type) return;
    MarkMeshDirty();
    MarkMaterialDirty();
}

void VxHudMesh::SetColor(const Color& color) {
    const Vector4 difference = color.ToVector() - mColor.ToVector();
    if (glm::dot(difference, difference) < 1e-10f) return;
    mColor = color;
    MarkMeshDirty();
}

void VxHudMesh::SetOutline(const Color& color, float size) {
    mOutlineCol = color;
    mOutlineSize = size;
    if (mEffectType == HudEffectType::Outline) MarkMeshDirty();
}

void VxHudMesh::ApplyModification() {
    Life life = this->life();
    if (mIsMeshDirty) UpdateMesh();
    if (life.IsOver()) return;    // it went back to its pool meanwhile
    mIsMeshDirty = false;
    if (mIsMaterialDirty) UpdateMaterial();
    mIsMaterialDirty = false;
}

void VxHudMesh::ForceUpdate() {
    MarkMeshDirty();
    MarkMaterialDirty();
    ApplyModification();
}

Vector2 VxHudMesh::OriginOffset(const Vector2& size, float bottom) const {
    const int column = int(mAnchorType) % 3, row = int(mAnchorType) / 3;    // counted from the left, and from the top
    return {-size.x * float(column) / 2, -bottom - size.y * float(2 - row) / 2};
}

// Green and blue are at most 254 of 255: the packed number couldn't tell a full part from the next step of the part
// before it.
float VxHudMesh::PackOutline(float a) const {
    const Color32 steps(mOutlineCol);
    return MathHelper::PackColorToFloat(float(steps.r) / 255, float(std::min<int>(steps.g, 254)) / 255,
                                        float(steps.b) / 260, a);
}

Mesh& VxHudMesh::ClearMesh() {
    if (mMesh) {
        mMesh->Clear();
        return *mMesh;
    }
    mMesh = Make<Mesh>();
    mMesh->MarkDynamic();
    return *mMesh;
}

void VxHudMesh::ShowMesh() {
    if (mRenderer) mRenderer->set_mesh(mMesh);
}

void VxHudMesh::ShowMaterial(Asset<Material> material) {
    mMaterial = std::move(material);
    if (mRenderer) mRenderer->set_sharedMaterial(mMaterial);
}

}
