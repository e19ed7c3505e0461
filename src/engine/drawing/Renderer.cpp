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

Renderer::Materials::Materials(const Materials& other) : vector(other) {
    for (auto& material : *this) {
        if (!material || !Contains(other.own, *material)) continue;
        material = Make<Material>(*material);
        own.push_back(material->id());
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
        if (!material || Contains(mMaterials.own, *material)) continue;
        auto copy = Make<Material>(*material);
        copy->name += " (own)";
        mMaterials.own.push_back(copy->id());
        material = copy;
        Changed();
    }
    return mMaterials;
}

void Renderer::OnActiveChanged() { isActive() ? rendererList.Add(*this) : rendererList.Remove(*this); }

}
