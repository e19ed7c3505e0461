#include "engine/widgets/CanvasRenderer.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

void CanvasRenderer::SetVertices(const VertexHelper& vertices) {
    mVertices = vertices.vertices();
    mIndices = vertices.indices();
    Changed();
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

void CanvasRenderer::OnActiveChanged() { RectTransform::Note(*this, &RectTransform::Widget::renderer); }

}
