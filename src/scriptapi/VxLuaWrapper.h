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
struct ThumbData;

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

    // The main camera, the hero's joystick, and what is heard.
    static void UpdateCamera(float cx, float cy, float cz, bool updateRot, float qx, float qy, float qz, float qw);
    static void JoystickControl(float x, float y, float z);
    static void SetHeroLocked(bool isLocked);    // he neither walks nor strikes
    static void TouchScene(float x, float y, float z);
    static void TouchLock(bool isLocked);
    // A sound on its channel, or silence there; channel 0 has the music of the login.
    static void AudioPlayAndStop(int32_t audioType, int32_t soundId, bool bStop);

    static void SetSourceVolume(int32_t audioType, int32_t volume);    // of a channel, in percent
    static void SetBgSourceVolume(int64_t volume);                     // of the music, in percent
    static void UpdateSetting(int32_t type, int32_t value);            // applies a PerformManager::SettingType

    // Single entities: false, 0 or nothing without them. Positions are those of the world.
    static ThumbData GetThumbData(int64_t eid);
    static bool RoleMove(int64_t id, float x, float y, float z, float speed,
                         bool isIngroneObstruct);    // at its own speed
    static bool RoleSpeed(int64_t id, float speed);
    static void RoleStop(int64_t entityId);
    static void RolePosition(int64_t entityId, float x, float y, float z);    // there at once
    static void Transmit(int64_t entityId, int32_t type, float x, float y, float z);
    static void RoleJump(int64_t id, int32_t jumpID);
    static void RoleSlide(int64_t id, int32_t type);
    static void HeroRide();    // mounts or dismounts
    static bool RoleCanReach(int64_t id, float x, float y, float z);
    static void FaceToPoint(int64_t entityId, float x, float y, float z, bool isAnim, float rotateSpeed);
    static void RoleRotation(int64_t entityId, float x, float y, float z, bool isAnim, float rotateSpeed);    // degrees
    static Quaternion GetRoleRotation(int64_t entityId);
    static void PlayMotion(int64_t entityId, const std::string& motionName, const std::string& extraMotionPath);
    static void PlayAudio(int64_t entityId, int32_t soundId);
    static int64_t AddEffectToEntity(int64_t entityId, int32_t effectId, int32_t bindType, bool isLoadWait);
    static void RemoveEffectToEntity(int64_t entityId, int64_t effectId);
    // True whatever becomes of the skill; the forward direction is (x, y, z).
    static bool RoleSkill(int64_t id, int32_t exprID, float x, float y, float z, int32_t skillLvl, int64_t targetId,
                          bool autoNext);
    static void RoleStopSkill(int64_t entityId);
    static void RoleBuff(int64_t id, int32_t buffID, bool isAdd);
    static void RoleFeature(int64_t id, int32_t featureID, bool isAdd);
    static void RoleFightState(int64_t entityId, bool flag);
    static void RoleRevive(int64_t id);
    static void RoleUpdateMode(int64_t id, int32_t mode);
    static void RoleHideState(int64_t entityId, bool isHide);    // only its friends see it, and it is translucent
    // Whether there is a way. `lastPosition` is where it ends: without one at the nearest edge, looked for back along the
    // line in steps of `checkDis`.
    static bool CanReach(const Vector3& sourcePosition, const Vector3& targetPosition, float checkDis,
                         Vector3& lastPosition);
};

}
