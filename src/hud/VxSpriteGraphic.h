#pragma once
#include "engine/drawing/Mesh.h"
#include "engine/widgets/Graphic.h"
#include "hud/SpriteAsset.h"

namespace Orvane {

// Draws the pictures of the VxLinkText above it, which also builds the mesh.
class VxSpriteGraphic : public MaskableGraphic {
public:
    const std::shared_ptr<SpriteAsset>& spriteAsset() const { return mSpriteAsset; }
    void set_spriteAsset(std::shared_ptr<SpriteAsset> asset);
    void set_mesh(Asset<Mesh> mesh);
    void DestroyMesh() { set_mesh({}); }

    Asset<Texture> mainTexture() const override;    // the texture of the sprites
    void OnPopulateMesh(VertexHelper& mesh) override;

    template <class F> static void Fields(F& field) { MaskableGraphic::Fields(field); }

private:
    std::shared_ptr<SpriteAsset> mSpriteAsset;
    Asset<Mesh> mMesh;
};

}
