#pragma once
#include <cstdint>

#include "engine/drawing/PropertyBlock.h"
#include "engine/drawing/RenderTexture.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // Draws the mirror image of a horizontal plane into a texture, which all shaders know as "_ReflectionEffectTex".
    // Camera and texture are created with the first call of Render; the image is drawn when the frame is.
    class MirrorCamera {
    public:
        explicit MirrorCamera(float scale) : mScale(scale) {}
        ~MirrorCamera() { Clear(); }
        MirrorCamera(const MirrorCamera& other) : mScale(other.mScale) {}    // with its own camera and texture
        MirrorCamera& operator=(const MirrorCamera&) = delete;

        // `main`: its settings are used, and the size of the texture or screen that it draws to. `view`: the camera for
        // whose position the image is drawn. Objects below `height` aren't drawn. `isSeen`: false while nothing that
        // shows the image is in the view; then the texture keeps what it had.
        void Render(const Camera& main, const Camera& view, float height, bool isSeen = true);
        void Hide();     // takes the image from the shaders, unless another MirrorCamera has replaced it
        void Clear();    // hides the image and frees camera and texture

        static bool IsUsed();    // whether any MirrorCamera was rendered in this frame

        static const PropertyId TEXTURE;    // the id of "_ReflectionEffectTex"

    private:
        void FitTexture(const Camera& main);

        float mScale;    // size of the texture, relative to what the main camera draws to
        Asset<RenderTexture> mRenderTexture;
        Ref<Camera> mReflectionCamera;
        static inline int64_t sLastFrame = -1;    // the frame of the last Render of any of them
    };

}

}
