#include "engine/Renderer.h"

#include <algorithm>

#include "engine/Transform.h"

namespace Orvane {

std::vector<Renderer*>& Renderer::sAll = *new std::vector<Renderer*>;

Renderer::Renderer(const Renderer& other)
    : Component(other),
      properties(other.properties),
      lightmapIndex(other.lightmapIndex),
      lightmapScaleOffset(other.lightmapScaleOffset),
      sortingLayer(other.sortingLayer),
      sortingOrder(other.sortingOrder),
      mMaterials(other.mMaterials) {}

const Matrix4& Renderer::Placement() const { return transform().localToWorld(); }

Bounds Renderer::bounds() const {
    const Mesh* mesh = Shape();
    return mesh ? mesh->bounds().Transformed(Placement()) : Bounds{transform().position(), {}};
}

void Renderer::set_sharedMaterial(Asset<Material> material) {
    if (mMaterials.empty()) mMaterials.emplace_back();
    mMaterials[0] = std::move(material);
}

const std::vector<Asset<Material>>& Renderer::materials() {
    for (auto& material : mMaterials) {
        if (!material || std::find(mOwn.begin(), mOwn.end(), material->id()) != mOwn.end()) continue;
        auto copy = Make<Material>(*material);
        copy->name += " (own)";
        mOwn.push_back(copy->id());
        material = copy;
    }
    return mMaterials;
}

void Renderer::OnActiveChanged() {
    if (isActive()) {
        mIndex = sAll.size();
        sAll.push_back(this);
    } else {
        sAll[mIndex] = sAll.back();
        sAll[mIndex]->mIndex = mIndex;
        sAll.pop_back();
    }
}

}
