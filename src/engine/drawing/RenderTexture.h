#pragma once
#include "engine/drawing/Picture.h"
#include "engine/drawing/Texture.h"

namespace Orvane {

// A texture to draw into. It takes memory from its first use on; its sides are at least 1.
class RenderTexture : public Texture {
public:
    // With several samples a pixel its edges are smooth, as those on the screen with Quality::antiAliasing.
    RenderTexture(int width, int height, int depthBits = 0, PixelFormat format = PixelFormat::Rgba8, int samples = 0);
    static std::shared_ptr<RenderTexture> Like(const RenderTexture& other);    // size, depth and format of another

    int depthBits() const { return mDepthBits; }
    int samples() const { return mSamples; }    // 0 or 1: one
    bool IsCreated() const { return gpu != nullptr; }
    bool Create();                     // takes its memory now
    void Release() { gpu.reset(); }    // gives it back until the next use; the content is lost

    Picture Read() const;    // what was drawn

    // Short-lived ones, kept for the next who asks for the same kind. What nobody takes for some seconds is freed.
    static Asset<RenderTexture> GetTemporary(int width, int height, int depthBits = 0,
                                             PixelFormat format = PixelFormat::Rgba8, int samples = 0);
    static void ReleaseTemporary(const Asset<RenderTexture>& texture);

private:
    friend class Graphics;
    static void FreeUnused();
    int mDepthBits, mSamples;
};

}
