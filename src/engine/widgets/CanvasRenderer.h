#pragma once
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Component.h"
#include "engine/widgets/VertexHelper.h"

namespace Orvane {

// Holds what a widget looks like; its canvas draws it.
class CanvasRenderer final : public Component {
public:
    void SetVertices(const VertexHelper& vertices);
    void Clear();
    // No material: the canvas's own.
    void SetMaterial(const Asset<Material>& material, const Asset<Texture>& texture);

    const Color& color() const { return mColor; }    // the colours of the vertices are multiplied by it
    void set_color(const Color& color) {
        if (mColor != color) {
            mColor = color;
            Changed();
        }
    }
    void set_alpha(float alpha) { set_color({mColor.r, mColor.g, mColor.b, alpha}); }
    void set_isPixelAligned(bool isAligned) { mIsPixelAligned = isAligned; }    // moved to whole pixels: sharp text

    const std::vector<UIVertex>& vertices() const { return mVertices; }
    const std::vector<uint32_t>& indices() const { return mIndices; }
    const Asset<Material>& material() const { return mMaterial; }
    const Asset<Texture>& texture() const { return mTexture; }
    bool isPixelAligned() const { return mIsPixelAligned; }
    uint64_t version() const { return mVersion; }    // another one after each change, and never another renderer's

protected:
    void OnActiveChanged() override;

private:
    void Changed() { mVersion = ++sVersions; }
    static inline uint64_t sVersions = 0;
    std::vector<UIVertex> mVertices;
    std::vector<uint32_t> mIndices;
    Asset<Material> mMaterial;
    Asset<Texture> mTexture;
    Color mColor;
    bool mIsPixelAligned = false;
    uint64_t mVersion = ++sVersions;
};

}
