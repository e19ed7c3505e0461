#include "engine/widgets/CanvasRenderer.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

void CanvasRenderer::SetVertices(const VertexHelper& vertices) {
    mVertices = vertices.vertices();
    mIndices = vertices.indices();
    Changed();
}

void CanvasRenderer::SetMesh(const Asset<Mesh>& mesh) {
    Clear();
    if (!mesh) return;
    auto at = [](const auto& all, size_t i) {
        return i < all.size() ? all[i] : typename std::decay_t<decltype(all)>::value_type();
    };
    for (size_t i = 0; i < mesh->vertexCount(); ++i)
        mVertices.push_back({mesh->vertices()[i], at(mesh->colors32(), i), at(mesh->uv(0), i), at(mesh->uv(1), i),
                             at(mesh->uv(2), i), at(mesh->uv(3), i)});
    for (uint32_t index : mesh->indices())
        if (index < mVertices.size()) mIndices.push_back(index);
    mIndices.resize(mIndices.size() / 3 * 3);
}

void CanvasRenderer::Clear() {
    mVertices.clear();
    mIndices.clear();
    Changed();
}

void CanvasRenderer::SetMaterial(const Asset<Material>& material, const Asset<Texture>& texture) {
    if (mMaterial == material && mTexture == texture) return;
    mMaterial = material;
    mTexture = texture;
    Changed();
}

void CanvasRenderer::OnActiveChanged() {
    if (auto* widget = RectTransform::WidgetOf(*this)) widget->renderer = isActive() ? this : nullptr;
}

}
