#pragma once
#include "engine/drawing/Texture.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

// Shows a texture of any kind, also one that is being drawn into or a video.
class RawImage : public Graphic {
public:
    const Asset<Texture>& texture() const { return mTexture; }
    void set_texture(Asset<Texture> texture) {
        if (mTexture == texture) return;
        mTexture = std::move(texture);
        SetVerticesDirty();
    }
    const Rect& uvRect() const { return mUvRect; }
    void set_uvRect(const Rect& rect) {
        mUvRect = rect;
        SetVerticesDirty();
    }

    Asset<Texture> mainTexture() const override { return mTexture ? mTexture : Graphic::mainTexture(); }
    void SetNativeSize() override {
        if (mTexture) rectTransform().set_size({mTexture->width(), mTexture->height()});
    }
    void OnPopulateMesh(VertexHelper& mesh) override { mesh.AddQuad(rectTransform().rect(), mUvRect, color()); }

    template <class F> static void Fields(F& field) {
        Graphic::Fields(field);
        field("texture", &RawImage::texture, &RawImage::set_texture);
        field("uvRect", &RawImage::uvRect, &RawImage::set_uvRect);
    }

private:
    Asset<Texture> mTexture;
    Rect mUvRect{0, 0, 1, 1};
};

}
