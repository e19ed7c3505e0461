#pragma once
#include <cstdint>
#include <memory>

#include "base/Vector.h"
#include "engine/objects/Asset.h"

namespace Orvane {

// What a graphics device keeps for a texture, mesh or shader; it is freed with its owner.
struct GpuObject {
    virtual ~GpuObject() = default;
};

enum class Filter : uint8_t { Point, Linear, Trilinear };    // Trilinear: blends the smaller copies as well
enum class Wrap : uint8_t { Repeat, Clamp, Mirror };
enum class PixelFormat : uint8_t {
    Rgba8,
    Alpha8,    // reads as white with that alpha: glyphs
    RgbaHalf,
    RgbaFloat,
    RFloat,    // only for what is drawn into
    Depth      // a depth buffer that shaders can read
};

// Anything that a material can show. Row 0 is at the bottom.
class Texture : public Resource {
public:
    int width() const { return mWidth; }
    int height() const { return mHeight; }
    PixelFormat format() const { return mFormat; }
    Vector2 texelSize() const { return {1.0f / float(mWidth), 1.0f / float(mHeight)}; }

    Filter filter = Filter::Linear;
    Wrap wrap = Wrap::Repeat;
    int anisotropy = 1;

    mutable std::unique_ptr<GpuObject> gpu;

protected:
    Texture(int width, int height, PixelFormat format) : mWidth(width), mHeight(height), mFormat(format) {}
    void OnUnload() override { gpu.reset(); }

    int mWidth, mHeight;
    PixelFormat mFormat;
};

}
