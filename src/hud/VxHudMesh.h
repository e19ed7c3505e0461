#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/MeshRenderer.h"
#include "engine/SceneObject.h"
#include "hud/HudView.h"

namespace Orvane {

class HudMgr;

enum class HudMeshType { Text, Sprite };
// The point of a mesh's content that sits on its anchor.
enum class HudAnchorType {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

// Something that follows a point of the world and is drawn at a fixed size above it. HudMgr makes and pools them; its life
// ends when it goes back to its pool. Sizes and offsets in pixels are those of a screen of 1136 x 640.
class VxHudMesh : public Living {
public:
    enum class HudEffectType { Normal, Outline };

    VxHudMesh(HudMgr& manager, const std::string& name, int64_t tagId);
    virtual ~VxHudMesh() = default;
    void Construct() { Reactive(mGO->name, mTagId); }

    int64_t tagId() const { return mTagId; }
    int32_t instanceId() const { return mInstanceId; }     // -1 while it is pooled
    const Vector2& hudSize() const { return mHudSize; }    // of the content, in pixels; as it was last built
    SceneObject* object() const { return mGO.get(); }
    const Asset<Mesh>& mesh() const { return mMesh; }
    const Asset<Material>& material() const { return mMaterial; }

    void SetTagId(int64_t tagId) { mTagId = tagId; }    // it stays in its container
    void SetAnchorPos(const Vector3& position) { mAnchorPos = position; }
    void SetAnchorOffset(const Vector3& offset) { mAnchorOffset = offset; }
    void SetPixelOffset(const Vector2& offset);
    void SetAnchorType(HudAnchorType type);
    void SetEffectType(HudEffectType type);
    void SetColor(const Color& color);
    void SetOutline(const Color& color, float size);
    void SetActive(bool active);
    void Show(bool show);    // hidden, it is still placed and built
    void SetParent(Transform* parent);
    void MarkMeshDirty() { mIsMeshDirty = true; }
    void MarkMaterialDirty() { mIsMaterialDirty = true; }
    void ApplyModification();
    void ForceUpdate();                                         // builds it now
    void UpdatePosition(const std::optional<HudView>& view);    // without one it stands in the world

    virtual void Reactive(const std::string& name, int64_t tagId);    // it is in use again
    virtual void Inactive();                                          // it goes to its pool
    virtual void Destroy();
    virtual void Loop(const std::optional<HudView>& view);    // once a frame

protected:
    virtual void UpdateMesh() {}
    virtual void UpdateMaterial() {}
    Vector2 OriginOffset(const Vector2& size, float bottom = 0) const;    // of the content whose lower edge is there
    float PackOutline(float a) const;                                     // its colour, for the shader
    Mesh& ClearMesh();                                                    // empty, to be filled
    void ShowMesh();
    void ShowMaterial(Asset<Material> material);

    HudMgr& mManager;
    int64_t mTagId;
    int32_t mInstanceId = -1;
    Vector3 mAnchorPos, mAnchorOffset;    // in the world
    Vector2 mPixelOffset{0, 0};
    HudAnchorType mAnchorType = HudAnchorType::LowerCenter;
    Ref<SceneObject> mGO;
    Ref<MeshRenderer> mRenderer;
    Asset<Mesh> mMesh;
    Asset<Material> mMaterial;    // shared with others
    Color mColor;
    HudEffectType mEffectType = HudEffectType::Normal;
    Color mOutlineCol{0, 0, 0, 1};
    float mOutlineSize = 1;    // kept, but not drawn
    Vector2 mHudSize{0, 0};
    bool mIsMeshDirty = false, mIsMaterialDirty = false;
};

}
