#include "engine/drawing/Renderer.h"

#include <algorithm>

#include "engine/drawing/RendererList.h"

namespace Orvane {

namespace {
    bool Contains(const std::vector<int>& ids, const Material& material) {
        return std::find(ids.begin(), ids.end(), material.id()) != ids.end();
    }
}

Renderer::Renderer() : TransformWatch(rendererList.mMoved) {}

Renderer::Renderer(const Renderer& other)
    : Component(other),
      TransformWatch(other),
      properties(other.properties),
      lightmapIndex(other.lightmapIndex),
      lightmapScaleOffset(other.lightmapScaleOffset),
      sortingLayer(other.sortingLayer),
      sortingOrder(other.sortingOrder),
      castsShadows(other.castsShadows),
      receivesShadows(other.receivesShadows),
      usesLightProbes(other.usesLightProbes),
      usesReflectionProbes(other.usesReflectionProbes),
      mMaterials(other.mMaterials) {
    for (auto& material : mMaterials) {
        if (!material || !Contains(other.mOwn, *material)) continue;
        material = Make<Material>(*material);
        mOwn.push_back(material->id());
    }
}

const Matrix4& Renderer::Placement() const { return transform().localToWorld(); }

Bounds Renderer::bounds() const {
    const Mesh* mesh = Shape();
    return mesh ? mesh->bounds().Transformed(Placement()) : Bounds{transform().position(), {}};
}

void Renderer::set_sharedMaterial(Asset<Material> material) {
    if (mMaterials.empty()) mMaterials.emplace_back();
    mMaterials[0] = std::move(material);
    Changed();
}

const std::vector<Asset<Material>>& Renderer::materials() {
    for (auto& material : mMaterials) {
        if (!material || Contains(mOwn, *material)) continue;
        auto copy = Make<Material>(*material);
        copy->name += " (own)";
        mOwn.push_back(copy->id());
        material = copy;
        Changed();
    }
    return mMaterials;
}

void Renderer::OnActiveChanged() { isActive() ? rendererList.Add(*this) : rendererList.Remove(*this); }

}
