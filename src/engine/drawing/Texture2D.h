#pragma once
#include <span>
#include <string_view>
#include <vector>

#include "base/Make.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/Texture.h"

namespace Orvane {

// A texture whose pixels are in memory and can be read and written; Apply() shows what was written. Its format is
// Rgba8, Alpha8 or RgbaFloat, which holds any numbers for shaders.
class Texture2D : public Texture {
public:
    // Transparent black. A size below 1 or above MAX_SIDE throws.
    Texture2D(int width, int height, PixelFormat format = PixelFormat::Rgba8, bool hasMipmaps = false);
    explicit Texture2D(const Picture& picture, bool hasMipmaps = false);
    // From the bytes of a PNG or JPEG file; a damaged one is logged with its name, and gives null.
    static std::shared_ptr<Texture2D> Decode(std::span<const uint8_t> file, std::string_view name);
    static Asset<Texture2D> White();    // a single pixel
    static Asset<Texture2D> Black();

    static constexpr int MAX_SIDE = 16384;

    // Rectangles that reach over the edge: only what lies inside is read (the rest is transparent) or written.
    Color32 GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Color32 color);
    std::vector<Color32> GetPixels() const { return GetPixels(0, 0, mWidth, mHeight); }
    std::vector<Color32> GetPixels(int x, int y, int width, int height) const;
    void SetPixels(std::span<const Color32> pixels) { SetPixels(0, 0, mWidth, mHeight, pixels); }
    void SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels);      // too few pixels throw
    void SetAlphas(int x, int y, int width, int height, std::span<const uint8_t> alphas);      // for Alpha8
    void SetVectors(int x, int y, int width, int height, std::span<const Vector4> vectors);    // for RgbaFloat
    Vector4 GetVector(int x, int y) const;                                                     // zero outside
    void Apply();

    void Resize(int width, int height);    // everything transparent black again
    void Load(const Picture& picture);     // takes its size and content, shown at once
    Picture ToPicture() const;

    bool hasMipmaps() const { return mHasMipmaps; }
    const uint8_t* data() const { return mPixels.data(); }    // row by row

    int bytesPerPixel() const {
        return mFormat == PixelFormat::Alpha8 ? 1 : mFormat == PixelFormat::RgbaFloat ? int(sizeof(Vector4)) : 4;
    }

    struct Area {
        int x0, y0, x1, y1;
        bool empty() const { return x0 >= x1; }
    };
    bool HasChanges() const { return !mApplied.empty(); }
    Area TakeChanges() const;    // the part that the device hasn't got yet; called by the device

private:
    uint8_t* At(int x, int y) { return &mPixels[(size_t(y) * size_t(mWidth) + size_t(x)) * size_t(bytesPerPixel())]; }
    const uint8_t* At(int x, int y) const { return const_cast<Texture2D*>(this)->At(x, y); }
    template <class F> void WriteRows(int x, int y, int width, int height, size_t given, F&& copy);
    void Changed(int x0, int y0, int x1, int y1);
    void OnUnload() override;

    std::vector<uint8_t> mPixels;
    bool mHasMipmaps;
    Area mWritten{};            // since the last Apply
    mutable Area mApplied{};    // since the device last asked
};

}
