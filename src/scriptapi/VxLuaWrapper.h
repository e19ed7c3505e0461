#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "base/Vector.h"
#include "hud/VxSpriteMesh.h"
#include "hud/VxTextMesh.h"

namespace Orvane {

class HUDTitleInfo;
class ScriptTable;
class Transform;

// What the scripts call: the world, and what is shown above it.
class VxLuaWrapper {
public:
    // Titles, talk bubbles and numbers above heads.
    static void InitHudSetting(const std::shared_ptr<ScriptTable>& properties);
    static void InitNumberSetting(int32_t types, const std::shared_ptr<ScriptTable>& luaTable);
    static void RegisterHudNumber(float posX, float posY, float posZ, int64_t damage, int32_t type, float offsetX);
    static HUDTitleInfo* RegisterHud(int64_t eid, float offsetY, bool isMain, Transform* transform);
    static void RemoveHud(int64_t entityId);
    static void ShowHudTitle(bool isShow);    // all of them
    static void EntityTalk(int64_t eid, const std::string& szTalk, float fOffsetY, float fShowTime, int32_t nColorIndex,
                           Transform* bind);
    static void UpdateEntityTalk(bool isShow);

    // Texts and sprites above entities, by the id that their creation gives: see HudMgr.
    static int32_t CreateEntityHudMesh(const std::string& name, int64_t entityId, HudMeshType hudType,
                                       HudAnchorType anchorType);
    static void DestroyHudMesh(int32_t instanceId);
    static void DestroyEntityHudMeshes(int64_t entityId);
    static void SetActiveEntityHudMeshes(int64_t entityId, bool active);
    static void ShowHudMesh(int32_t instanceId, bool show);
    static Vector2 GetHudMeshSize(int32_t instanceId);
    static void SetHudMeshAnchorOffset(int32_t instanceId, float offsetX, float offsetY);
    static void SetHudMeshPixelOffset(int32_t instanceId, float offsetX, float offsetY);
    static void SetTextMeshProperties(int32_t instanceId, const std::string& text, const Color& col,
                                      const Asset<Font>& font, int32_t fontSize, FontStyle fontStyle,
                                      VxHudMesh::HudEffectType effectType, const Color& outlineCol, float outlineSize);
    static void SetSpriteMeshProperties(int32_t instanceId, const Asset<Sprite>& sprite);
    static void AddSpriteMeshSprite(int32_t instanceId, const Asset<Sprite>& sprite, VxSpriteMesh::SliceType sliceType,
                                    float spriteSizeX, float spriteSizeY, float spriteOffsetX, float spriteOffsetY,
                                    float fillAmount);
    static void SetSpriteImage(int32_t instanceId, int32_t spriteIndex, const Asset<Sprite>& sprite);
    static void SetSpriteFillAmount(int32_t instanceId, int32_t spriteIndex, float fillAmount);
    static void SetSpritePixelOffset(int32_t instanceId, int32_t spriteIndex, float offsetX, float offsetY);

    // Single entities.
    static void RoleHideState(int64_t entityId, bool isHide);    // only its friends see it, and it is translucent
    // Whether there is a way. `lastPosition` is where it ends: without one at the nearest edge, looked for back along the
    // line in steps of `checkDis`.
    static bool CanReach(const Vector3& sourcePosition, const Vector3& targetPosition, float checkDis,
                         Vector3& lastPosition);
};

}
