#pragma once
#include "engine/PropertyBlock.h"
#include "engine/RenderTexture.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // Draws what another camera would see in a level mirror, into a texture that all shaders know as
    // "_ReflectionEffectTex". Camera and texture come with the first drawing.
    class MirrorCamera {
    public:
        explicit MirrorCamera(float scale) : mScale(scale) {}
        ~MirrorCamera() { Clear(); }
        MirrorCamera(const MirrorCamera&) = delete;
        MirrorCamera& operator=(const MirrorCamera&) = delete;

        // `main` gives the settings and, by what it draws to, the size; `view` the place from which to look. What is below
        // `height` isn't seen.
        void Render(const Camera& main, const Camera& view, float height);
        void Clear();

        const Asset<RenderTexture>& texture() const { return mRenderTexture; }

        static const PropertyId TEXTURE;    // that name

    private:
        void FitTexture(const Camera& main);

        float mScale;    // of the texture, by the screen or what the main camera draws into
        Asset<RenderTexture> mRenderTexture;
        Ref<Camera> mReflectionCamera;
    };

}

}
