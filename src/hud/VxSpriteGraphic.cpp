#include "hud/VxSpriteGraphic.h"

#include <algorithm>

namespace Orvane {

void VxSpriteGraphic::set_spriteAsset(std::shared_ptr<SpriteAsset> asset) {
    mSpriteAsset = std::move(asset);
    SetVerticesDirty();
}

void VxSpriteGraphic::set_mesh(Asset<Mesh> mesh) {
    mMesh = std::move(mesh);
    SetVerticesDirty();
}

Asset<Texture> VxSpriteGraphic::mainTexture() const {
    return mSpriteAsset && mSpriteAsset->texSource ? mSpriteAsset->texSource : MaskableGraphic::mainTexture();
}

void VxSpriteGraphic::OnPopulateMesh(VertexHelper& mesh) {
    if (!mMesh) return MaskableGraphic::OnPopulateMesh(mesh);
    auto& places = mMesh->vertices();
    auto& uvs = mMesh->uv();
    for (size_t i = 0; i < places.size(); ++i) mesh.AddVertex(places[i], color(), i < uvs.size() ? uvs[i] : Vector2());
    auto indices = mMesh->indices();
    for (size_t i = 0; i + 3 <= indices.size(); i += 3)
        if (std::max({indices[i], indices[i + 1], indices[i + 2]}) < places.size())
            mesh.AddTriangle(indices[i], indices[i + 1], indices[i + 2]);
}

}
