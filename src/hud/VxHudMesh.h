#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "hud/HudView.h"

namespace Orvane {

class HudMgr;

enum class HudMeshType { Text, Sprite };
// The point of the text or sprite that is placed at its anchor.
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

// A text or sprite that follows a point of the world and has the same size at every distance. HudMgr makes and pools
// them; its life ends when it goes back to the pool. Sizes and offsets are in pixels of a screen of 1136 x 640.
class VxHudMesh : public Living {
public:
    enum class HudEffectType { Normal, Outline };

    VxHudMesh(HudMgr& manager, const std::string& name, int64_t tagId);
    virtual ~VxHudMesh() = default;
    void Construct() { Reactive(mGO->name, mTagId); }

    int64_t tagId() const { return mTagId; }
    int32_t instanceId() const { return mInstanceId; }     // -1 in the pool
    const Vector2& hudSize() const { return mHudSize; }    // size in pixels when the mesh was built last
    SceneObject* object() const { return mGO.get(); }
    const Asset<Mesh>& mesh() const { return mMesh; }
    const Asset<Material>& material() const { return mMaterial; }

    void SetTagId(int64_t tagId) { mTagId = tagId; }    // its object stays in the old tag's container
    void SetAnchorPos(const Vector3& position) { mAnchorPos = position; }
    void SetAnchorOffset(const Vector3& offset) { mAnchorOffset = offset; }
    void SetPixelOffset(const Vector2& offset);
    void SetAnchorType(HudAnchorType type);
    void SetEffectType(HudEffectType type);
    void SetColor(const Color& color);
    void SetOutline(const Color& color, float size);
    void SetActive(bool active);
    void Show(bool show);    // a hidden mesh is still placed and built
    void SetParent(Transform* parent);
    void MarkMeshDirty() { mIsMeshDirty = true; }
    void MarkMaterialDirty() { mIsMaterialDirty = true; }
    void ApplyModification();
    void ForceUpdate();                                         // builds the mesh now, not in the next Loop
    void UpdatePosition(const std::optional<HudView>& view);    // no value: the mesh is placed in the world itself

    virtual void Reactive(const std::string& name, int64_t tagId);    // called when it is taken from the pool
    virtual void Inactive();                                          // called when it goes back to the pool
    virtual void Destroy();
    virtual void Loop(const std::optional<HudView>& view);    // called once a frame

protected:
    virtual void UpdateMesh() {}
    virtual void UpdateMaterial() {}
    // Offset from the anchor to the left lower corner; `bottom`: where the content's lower edge is.
    Vector2 OriginOffset(const Vector2& size, float bottom = 0) const;
    float PackOutline(float a) const;    // the outline's colour in one number, for the shader
    Mesh& ClearMesh();                   // its mesh, emptied
    void ShowMesh();
    void ShowMaterial(Asset<Material> material);

    HudMgr& mManager;
    int64_t mTagId;
    int32_t mInstanceId = -1;
    Vector3 mAnchorPos, mAnchorOffset;    // position in the world, and an offset from it
    Vector2 mPixelOffset{0, 0};
    HudAnchorType mAnchorType = HudAnchorType::LowerCenter;
    Ref<SceneObject> mGO;
    Ref<MeshRenderer> mRenderer;
    Asset<Mesh> mMesh;
    Asset<Material> mMaterial;    // shared with others
    Color mColor;
    HudEffectType mEffectType = HudEffectType::Normal;
    Color mOutlineCol{0, 0, 0, 1};
    float mOutlineSize = 1;    // has no effect on drawing
    Vector2 mHudSize{0, 0};
    bool mIsMeshDirty = false, mIsMaterialDirty = false;
};

}
