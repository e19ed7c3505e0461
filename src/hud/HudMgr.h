#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "context/BaseMgr.h"
#include "hud/HudView.h"
#include "hud/VxSpriteMesh.h"
#include "hud/VxTextMesh.h"

namespace Orvane {

class Camera;

// The texts and sprites that scripts place above things in the world, drawn by a camera of their own. Each has an id;
// those with the same tag, mostly the id of an entity, can be changed and removed together.
class HudMgr : public BaseMgr {
public:
    static constexpr const char* hudLayerName = "Hud";
    static constexpr float hudCameraSize = 10;    // half the height of its camera's picture, in world units
    // Size of the screen for which pixels are given.
    static constexpr int32_t uiDesignWith = 1136, uiDesignHeight = 640;
    static constexpr size_t textMeshPoolSize = 100, spriteMeshPoolSize = 100;

    static constexpr const char *textMeshShader = "Shader/Orvane/Hud/VxTextMesh.shader",
                                *outlineTextMeshShader = "Shader/Orvane/Hud/VxTextMeshOutline.shader",
                                *spriteMeshShader = "Shader/Orvane/Hud/VxSpriteMesh.shader",
                                *outlineSpriteMeshShader = "Shader/Orvane/Hud/VxSpriteMeshOutline.shader";

    explicit HudMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "HudMgr") {}

    // The manager owns what these create, and destroys it after autoDestroyTime seconds, if that is above 0.
    VxHudMesh* CreateHudMesh(HudMeshType type, HudAnchorType anchorType, const std::string& name, int64_t tagId,
                             bool tagIdIsEntityId, float autoDestroyTime);
    VxTextMesh* CreateTextMesh(const std::string& name, int64_t tagId, float autoDestroyTime);
    VxSpriteMesh* CreateSpriteMesh(const std::string& name, int64_t tagId, float autoDestroyTime);
    void DestroyHudMesh(VxHudMesh* hudMesh);
    void DestroyHudMesh(int32_t instanceId) { DestroyHudMesh(GetHudMesh(instanceId)); }
    void DestroyHudMeshByTagId(int64_t tagId);
    void SetActiveHudMeshByTagId(int64_t tagId, bool active);

    // Null: there is no such text or sprite, which all but TryGetHudMesh log as an error.
    VxHudMesh* TryGetHudMesh(int32_t instanceId) const;
    VxHudMesh* GetHudMesh(int32_t instanceId) const;
    VxTextMesh* GetTextMesh(int32_t instanceId) const;
    VxSpriteMesh* GetSpriteMesh(int32_t instanceId) const;
    Vector2 GetHudMeshSize(int32_t instanceId) const;
    float unitPerPixel() const { return mUnitPerPixel; }    // size of a pixel in world units of the HUD's camera

    // Change the text or sprite with this id. If there is none, they only log an error.
    void SetHudMeshActive(int32_t instanceId, bool active);
    void ShowHudMesh(int32_t instanceId, bool show);
    void SetTextMeshProperties(int32_t instanceId, const std::string& text, const Color& col, const Asset<Font>& font,
                               int32_t fontSize, FontStyle fontStyle, VxHudMesh::HudEffectType effectType,
                               const Color& outlineCol, float outlineSize);
    void SetSpriteMeshProperties(int32_t instanceId, const Asset<Sprite>& sprite);
    void AddSpriteMeshSprite(int32_t instanceId, const Asset<Sprite>& sprite, VxSpriteMesh::SliceType sliceType,
                             const Vector2& spriteSize, const Vector2& spriteOffset, float fillAmount);
    void SetSpriteImage(int32_t instanceId, int32_t spriteIndex, const Asset<Sprite>& sprite);
    void SetSpriteFillAmount(int32_t instanceId, int32_t spriteIndex, float fillAmount);
    void SetSpritePixelOffset(int32_t instanceId, int32_t spriteIndex, const Vector2& offset);
    void SetHudMeshAnchorPos(int32_t instanceId, const Vector3& anchorPos);
    void SetHudMeshAnchorOffset(int32_t instanceId, float offsetX, float offsetY);
    void SetHudMeshPixelOffset(int32_t instanceId, float offsetX, float offsetY);

    // Called by the meshes.
    Asset<Material> GetOrCreateFontMaterial(const Asset<Font>& font, VxHudMesh::HudEffectType effectType);
    Asset<Material> GetOrCreatSpriteMaterial(const Asset<Sprite>& sprite, VxHudMesh::HudEffectType effectType);
    Transform* GetTagContainer(int64_t tagId);    // null without a camera
    Transform* GetPoolContainer();
    int32_t GenerateInstanceId() { return mCurInstanceId++; }
    // Returns the position before the HUD's camera for a point of the world.
    Vector3 CalcHudPosition(const Vector3& mainCameraHudPos) const;

    void CreateHudCamera();
    float CalcUnitPerPixel() const;
    void Clear();
    Camera* hudCamera() const { return mHudCamera.get(); }

    void OnUninit() override { Clear(); }
    void OnLoop() override;
    void OnBefore() override { Clear(); }
    void OnAfter() override { CreateHudCamera(); }

private:
    std::optional<HudView> View() const;    // no value without both cameras
    template <class T>
    T* Create(std::vector<std::shared_ptr<T>>& pool, const std::string& name, int64_t tagId, float autoDestroyTime);
    void DelegateDestroyHudMesh(const ValueList& args);

    Ref<Camera> mHudCamera;                                             // null until the first scene is loaded
    std::unordered_map<int64_t, Ref<SceneObject>> mHudTagContainers;    // one child of the camera for each tag
    Ref<SceneObject> mPoolContainer;
    OrderedMap<std::string, Asset<Material>> mFontMats, mOutlineFontMats;    // by the font's name
    OrderedMap<int32_t, Asset<Material>> mAtlasMats, mOutlineAtlasMats;      // by the texture's id
    std::map<int32_t, std::shared_ptr<VxHudMesh>> mHudMeshes;                // meshes in use, by id
    std::vector<std::shared_ptr<VxTextMesh>> mTextMeshPool;
    std::vector<std::shared_ptr<VxSpriteMesh>> mSpriteMeshPool;
    float mUnitPerPixel = CalcUnitPerPixel();    // calculated when the camera was made
    int32_t mCurInstanceId = 0;
};

}
