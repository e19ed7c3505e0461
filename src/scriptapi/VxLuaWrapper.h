#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "hud/VxSpriteMesh.h"
#include "hud/VxTextMesh.h"

namespace Orvane {

class Camera;
class HUDTitleInfo;
class SceneObject;
class ScriptTable;
class Transform;
struct PlayerBrief;
struct ThumbData;

// Functions for scripts: the world, its entities, and the HUD.
class VxLuaWrapper {
public:
    // The account.
    static int32_t GetPlayerBriefsCount();               // number of the account's roles
    static PlayerBrief GetPlayerBrief(int32_t index);    // index from 0; an empty record if there is no such role
    static int64_t GetPlayerId();
    static int32_t GetPlayerLevel();
    static void SetPlayerProfData(int32_t prof);
    static void SetAllowQuitting(bool isAllow);

    // Titles, talk bubbles and numbers above heads.
    static void InitHudSetting(const std::shared_ptr<ScriptTable>& properties);
    static void InitNumberSetting(int32_t types, const std::shared_ptr<ScriptTable>& luaTable);
    static void RegisterHudNumber(float posX, float posY, float posZ, int64_t damage, int32_t type, float offsetX);
    static HUDTitleInfo* RegisterHud(int64_t eid, float offsetY, bool isMain, Transform* transform);
    static void RemoveHud(int64_t entityId);
    static void ShowHudTitle(bool isShow);    // shows or hides all titles
    static void EntityTalk(int64_t eid, const std::string& szTalk, float fOffsetY, float fShowTime, int32_t nColorIndex,
                           Transform* bind);
    static void UpdateEntityTalk(bool isShow);

    // Texts and sprites above entities, see HudMgr. The id is the one that CreateEntityHudMesh returns.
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

    // The main camera, the hero's joystick, and sounds.
    static void UpdateCamera(float cx, float cy, float cz, bool updateRot, float qx, float qy, float qz, float qw);
    // Time: 0 to 1, the share of the turn that is made now.
    static void LerpCameraRot(float qx, float qy, float qz, float qw, float time);
    static void SetChunkLoadParams(const Ref<Transform>& cameraTransform, float viewDist, int32_t loadRange);
    // Also sets the layer of all objects below it.
    static void SetGOLayer(SceneObject* gameObject, const std::string& layerName);
    // Returns whether the ray hits something, and where. `hitInfo` has no effect.
    static bool GetRaycastHitPos(const Vector3& origin, const Vector3& direction, const Value& hitInfo,
                                 float maxDistance, int32_t layerMask, float& hitPosX, float& hitPosY, float& hitPosZ);
    static void JoystickControl(float x, float y, float z);
    static void SetHeroLocked(bool isLocked);    // locked: the hero neither walks nor attacks
    static void TouchScene(float x, float y, float z);
    // Plays a sound on a channel, or stops the channel. Channel 0 is the music of the login.
    static void AudioPlayAndStop(int32_t audioType, int32_t soundId, bool bStop);
    static void AudioPlayAndStopAsync(int32_t audioType, int32_t soundId, bool bStop);
    static void TurnOffBgm(bool isOff);    // does nothing if the player has switched music off

    // Effects over the whole picture (EffectMgr::ScreenEffectType), and at a place. AddEffectToScene returns the
    // effect's id, or 0.
    static void SetScreenEffect(int32_t effectType, float param1, float param2, float param3);
    static void EnableReflectionTex(bool enable);
    // Lets the picture of this camera glow.
    static void EnableModelRTBloom(const Ref<Camera>& modelRTCamera, bool enable);
    static int64_t AddEffectToScene(int32_t effectId, float x, float y, float z, int32_t sceneEffectTagID,
                                    bool isLoadWait);

    // Entities that scripts create. The functions return the id, or 0. `Magicals` are the ids in "magical_list" that an
    // entity wears.
    using Magicals = std::optional<std::vector<int32_t>>;
    static int64_t CreateEntity(int32_t type, int32_t configId, float x, float y, float z);
    static int64_t CreatePlayerEntityByHero(float x, float y, float z);         // a copy of the hero
    static int64_t CopyTargetEntity(int64_t eid, float x, float y, float z);    // a copy of a monster or deputy
    // Returns `entityId` if such an entity exists.
    static int64_t CreateAloneEntity(int32_t eType, int32_t configId, float x, float y, float z,
                                     const Magicals& magicalTable, int64_t entityId);
    static int64_t CreateAloneByHero(int32_t eType, int32_t configId, float x, float y, float z, int64_t entityId);
    static void RemoveEntity(int64_t eid);
    // Outlooks: entities that are only shown in windows. They look like a fighting entity, or have a given model. If
    // `outlookEntityId` exists, it is changed instead.
    static int64_t CreateRoleOutlookEntity(int64_t entityId, const Magicals& magicalTable, int32_t rideModelId,
                                           bool showEffect, int64_t outlookEntityId, bool showGuardianSpirit);
    static int64_t CreateNewOutlookEntity(int32_t modelID, const Magicals& magicalTable, int64_t outlookEntityId);
    static SceneObject* GetOutlookEntityObj(int64_t entityId);    // null until its motions are loaded
    static SceneObject* GetOutlookFightEntityObj(int64_t entityId);
    // Model, head, body, left and right weapon of a player, or of a profession.
    static std::vector<int32_t> GetRoleModelsById(int64_t entityId, const Magicals& magicalTable);
    static std::vector<int32_t> GetRoleModelsByProfession(int32_t prof, const Magicals& magicalTable);
    static void CreateSinglePet(const std::optional<ValueMap>& propTable, const std::optional<ValueMap>& fightTable);
    static void CreateLootEntity(int32_t configId, const Vector3& createPos, const std::string& param,
                                 const Vector3& targetPos, int64_t traceEid, int32_t itemId, int64_t itemNum);

    // Data of an entity.
    static void UpdateEntityProp(int64_t eid, const std::string& prop, int32_t value);
    static void OnSetEntityName(int64_t entityId, const std::string& name);
    static void OnSetEntityCampId(int64_t entityId, int32_t campId);
    static void OnUpdateCollectState(int64_t entityId, bool bState);      // only for players
    static void OnSetFollowerId(int64_t entityId, int64_t followerId);    // entity that the hero follows to attack it

    static void SetSourceVolume(int32_t audioType, int32_t volume);    // volume of a channel in percent
    static void SetBgSourceVolume(int64_t volume);                     // volume of the music in percent
    static void UpdateSetting(int32_t type, int32_t value);            // `type` is a PerformManager::SettingType

    // Single entities. Without such an entity they return false or 0, and do nothing. Positions are in the world.
    static ThumbData GetThumbData(int64_t eid);
    // Sets the target; the entity moves at its own speed.
    static bool RoleMove(int64_t id, float x, float y, float z, float speed, bool isIngroneObstruct);
    static bool RoleSpeed(int64_t id, float speed);
    static void RoleStop(int64_t entityId);
    static void RolePosition(int64_t entityId, float x, float y, float z);    // moves it there at once
    static void Transmit(int64_t entityId, int32_t type, float x, float y, float z);
    static void RoleJump(int64_t id, int32_t jumpID);
    static void RoleSlide(int64_t id, int32_t type);
    static void HeroRide();    // the hero mounts or dismounts
    static bool RoleCanReach(int64_t id, float x, float y, float z);
    static void FaceToPoint(int64_t entityId, float x, float y, float z, bool isAnim, float rotateSpeed);
    // In degrees.
    static void RoleRotation(int64_t entityId, float x, float y, float z, bool isAnim, float rotateSpeed);
    static Quaternion GetRoleRotation(int64_t entityId);
    static void PlayMotion(int64_t entityId, const std::string& motionName, const std::string& extraMotionPath);
    static void PlayDanceMotion(int64_t entityId, const std::string& motionName);    // only for players
    // Replaces the motion of a state; "": the state's own motion again.
    static void RoleMotion(int64_t id, int32_t state, const std::string& motion, const std::string& path);
    static bool IsEntityHaveMotion(int64_t entityId, const std::string& motionName);
    static float GetEntityMotionLength(int64_t entityId, const std::string& motionName);    // in seconds
    static void PauseSM(int64_t entityId, bool enable);                                     // pauses its state machine
    // Only for entities that SkinManager draws.
    static void PlayGpuMotion(int64_t entityId, const std::string& motion);
    static void SetDeathFade(int64_t entityId, float duration);    // the same
    static void SetEntityMaterialEffect(int64_t entityId, int32_t effectType, const ValueList& args);
    static void RoleChangeNameRelation(int64_t entityId, bool addOrRemove);    // whether its name plate follows it
    static void PlayAudio(int64_t entityId, int32_t soundId);
    static int64_t AddEffectToEntity(int64_t entityId, int32_t effectId, int32_t bindType, bool isLoadWait);
    static int64_t AddEffectFacePoint(int64_t entityId, int32_t effectId, int32_t bindType, float x, float y, float z,
                                      bool isLoadWait);
    static void RemoveEffectToEntity(int64_t entityId, int64_t effectId);
    // Always true if the entity exists, even if the skill can't be cast. (x, y, z) is the direction.
    static bool RoleSkill(int64_t id, int32_t exprID, float x, float y, float z, int32_t skillLvl, int64_t targetId,
                          bool autoNext);
    static void RoleStopSkill(int64_t entityId);
    static void RoleBuff(int64_t id, int32_t buffID, bool isAdd);
    static void RoleFeature(int64_t id, int32_t featureID, bool isAdd);
    static void RoleFightState(int64_t entityId, bool flag);
    static void RoleRevive(int64_t id);
    static void RoleUpdateMode(int64_t id, int32_t mode);
    static void RoleHideState(int64_t entityId, bool isHide);    // see EntityData::Hide
    // As EntityUtil's.
    static bool CanReach(const Vector3& sourcePosition, const Vector3& targetPosition, float checkDis,
                         Vector3& lastPosition);

    static void CheckRow(std::string_view table, int64_t key);    // warns of a missing row, with the script's line
};

}
