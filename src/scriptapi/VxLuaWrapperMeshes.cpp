// VxLuaWrapper: texts and sprites above entities.
#include <stdexcept>

#include "context/GlobalContext.h"
#include "entities/BaseEntity.h"
#include "hud/HudMgr.h"
#include "scene/SceneManager.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

namespace {
    // Fetches the manager anew for each call, so no pointer outlives a change of it. A missing
    // manager becomes an exception instead of a null access, but the scene manager itself must
    // exist.
    HudMgr& Hud() {
        if (HudMgr* manager = GlobalContext::sceneManager->hudMgr()) return *manager;
        throw std::runtime_error("hudMgr is null");
    }
}

int32_t VxLuaWrapper::CreateEntityHudMesh(const std::string& name, int64_t entityId, HudMeshType hudType,
                                          HudAnchorType anchorType) {
    // The entity's id is stored as the mesh's tag, by which the functions for a whole entity find
    // its meshes later.
    const int32_t id = Hud().CreateHudMesh(hudType, anchorType, name, entityId, true, 0)->instanceId();
    // The entity also notes the id of the mesh. If there is no such entity, the mesh is still made
    // and can be reached by its id or tag.
    if (BaseEntity* entity = GlobalContext::sceneManager->GetEntity(entityId)) entity->AddHudRelation(id);
    return id;
}
void VxLuaWrapper::DestroyHudMesh(int32_t instanceId) { Hud().DestroyHudMesh(instanceId); }
void VxLuaWrapper::DestroyEntityHudMeshes(int64_t entityId) {
    // The meshes are found by tag, so this works even if the entity is already gone. If it still
    // exists, its notes are cleared too, so that it keeps no ids of destroyed meshes.
    Hud().DestroyHudMeshByTagId(entityId);
    if (BaseEntity* entity = GlobalContext::sceneManager->GetEntity(entityId)) entity->ClearHudRelations();
}
void VxLuaWrapper::SetActiveEntityHudMeshes(int64_t entityId, bool active) {
    // Acts on all meshes with this tag, while ShowHudMesh acts on a single one.
    Hud().SetActiveHudMeshByTagId(entityId, active);
}

void VxLuaWrapper::ShowHudMesh(int32_t instanceId, bool show) { Hud().ShowHudMesh(instanceId, show); }
Vector2 VxLuaWrapper::GetHudMeshSize(int32_t instanceId) { return Hud().GetHudMeshSize(instanceId); }
void VxLuaWrapper::SetHudMeshAnchorOffset(int32_t instanceId, float offsetX, float offsetY) {
    Hud().SetHudMeshAnchorOffset(instanceId, offsetX, offsetY);
}
void VxLuaWrapper::SetHudMeshPixelOffset(int32_t instanceId, float offsetX, float offsetY) {
    Hud().SetHudMeshPixelOffset(instanceId, offsetX, offsetY);
}

void VxLuaWrapper::SetTextMeshProperties(int32_t instanceId, const std::string& text, const Color& col,
                                         const Asset<Font>& font, int32_t fontSize, FontStyle fontStyle,
                                         VxHudMesh::HudEffectType effectType, const Color& outlineCol,
                                         float outlineSize) {
    // All properties go in one call, so a script must give each of them again even to change only
    // the text.
    Hud().SetTextMeshProperties(instanceId, text, col, font, fontSize, fontStyle, effectType, outlineCol, outlineSize);
}

void VxLuaWrapper::SetSpriteMeshProperties(int32_t instanceId, const Asset<Sprite>& sprite) {
    Hud().SetSpriteMeshProperties(instanceId, sprite);
}
void VxLuaWrapper::AddSpriteMeshSprite(int32_t instanceId, const Asset<Sprite>& sprite,
                                       VxSpriteMesh::SliceType sliceType, float spriteSizeX, float spriteSizeY,
                                       float spriteOffsetX, float spriteOffsetY, float fillAmount) {
    // The single floats are joined into pairs here: sizes 32 and 16 become {32, 16}, and the
    // offsets likewise.
    Hud().AddSpriteMeshSprite(instanceId, sprite, sliceType, {spriteSizeX, spriteSizeY}, {spriteOffsetX, spriteOffsetY},
                              fillAmount);
}
void VxLuaWrapper::SetSpriteImage(int32_t instanceId, int32_t spriteIndex, const Asset<Sprite>& sprite) {
    // Two numbers are needed: instanceId chooses the mesh and spriteIndex a sprite within it. The
    // two functions below work the same way.
    Hud().SetSpriteImage(instanceId, spriteIndex, sprite);
}
void VxLuaWrapper::SetSpriteFillAmount(int32_t instanceId, int32_t spriteIndex, float fillAmount) {
    Hud().SetSpriteFillAmount(instanceId, spriteIndex, fillAmount);
}
void VxLuaWrapper::SetSpritePixelOffset(int32_t instanceId, int32_t spriteIndex, float offsetX, float offsetY) {
    Hud().SetSpritePixelOffset(instanceId, spriteIndex, {offsetX, offsetY});
}

}
