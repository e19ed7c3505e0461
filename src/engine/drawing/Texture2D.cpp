#include "engine/drawing/Texture2D.h"

#include <cstring>
#include <stdexcept>

#include "base/Numbers.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    Asset<Texture2D> Pixel(Color32 color, const char* name) {
        auto texture = Make<Texture2D>(1, 1);
        texture->name = name;
        texture->SetPixel(0, 0, color);
        texture->Apply();
        return texture;
    }
}

Texture2D::Texture2D(int width, int height, PixelFormat format, bool hasMipmaps)
    : Texture(width, height, format), mHasMipmaps(hasMipmaps) {
    if (format != PixelFormat::Rgba8 && format != PixelFormat::Alpha8 && format != PixelFormat::RgbaFloat)
        throw std::runtime_error("this pixel format is for render textures");
    Resize(width, height);
}

Texture2D::Texture2D(const Picture& picture, bool hasMipmaps)
    : Texture(1, 1, PixelFormat::Rgba8), mHasMipmaps(hasMipmaps) {
    Load(picture);
}

std::shared_ptr<Texture2D> Texture2D::Decode(std::span<const uint8_t> file, std::string_view name) {
    try {
        auto texture = Make<Texture2D>(DecodePicture(file));
        texture->name = name;
        return texture;
    } catch (const std::exception& error) {
        Log::Error("The picture " + std::string(name) + " can't be read: " + error.what());
        return nullptr;
    }
}

Asset<Texture2D> Texture2D::White() {
    static auto& white = *new Asset<Texture2D>(Pixel({255, 255, 255}, "white"));
    return white;
}

Asset<Texture2D> Texture2D::Black() {
    static auto& black = *new Asset<Texture2D>(Pixel({0, 0, 0}, "black"));
    return black;
}

void Texture2D::Resize(int width, int height) {
    if (width < 1 || height < 1 || width > MAX_SIDE || height > MAX_SIDE)
        throw std::runtime_error("a texture can't be " + std::to_string(width) + " by " + std::to_string(height));
    mWidth = width;
    mHeight = height;
    mPixels.assign(size_t(width) * size_t(height) * size_t(bytesPerPixel()), 0);
    gpu.reset();
    mWritten = mApplied = {};
}

void Texture2D::Load(const Picture& picture) {
    if (mFormat != PixelFormat::Rgba8) throw std::runtime_error("only a texture with colours can take a picture");
    if (picture.width != mWidth || picture.height != mHeight || mPixels.empty()) Resize(picture.width, picture.height);
    size_t row = size_t(mWidth) * 4;
    if (picture.pixels.size() < row * size_t(mHeight)) throw std::runtime_error("the picture has too few pixels");
    for (int y = 0; y < mHeight; ++y) std::memcpy(At(0, y), &picture.pixels[size_t(mHeight - 1 - y) * row], row);
    Changed(0, 0, mWidth, mHeight);
    Apply();
}

Picture Texture2D::ToPicture() const {
    Picture picture{mWidth, mHeight, {}};
    picture.pixels.reserve(size_t(mWidth) * size_t(mHeight) * 4);
    for (int y = mHeight; y-- > 0;) {
        for (int x = 0; x < mWidth; ++x) {
            Color32 c = GetPixel(x, y);
            picture.pixels.insert(picture.pixels.end(), {c.r, c.g, c.b, c.a});
        }
    }
    return picture;
}

Color32 Texture2D::GetPixel(int x, int y) const {
    if (x < 0 || y < 0 || x >= mWidth || y >= mHeight || mPixels.empty()) return {0, 0, 0, 0};
    if (mFormat == PixelFormat::RgbaFloat) {
        Vector4 v = GetVector(x, y);
        return Color{v.x, v.y, v.z, v.w};
    }
    const uint8_t* p = At(x, y);
    return mFormat == PixelFormat::Alpha8 ? Color32(255, 255, 255, p[0]) : Color32(p[0], p[1], p[2], p[3]);
}

void Texture2D::SetPixel(int x, int y, Color32 color) { SetPixels(x, y, 1, 1, {&color, 1}); }

std::vector<Color32> Texture2D::GetPixels(int x, int y, int width, int height) const {
    std::vector<Color32> pixels;
    pixels.reserve(size_t(std::max(width, 0)) * size_t(std::max(height, 0)));
    for (int j = 0; j < height; ++j)
        for (int i = 0; i < width; ++i) pixels.push_back(GetPixel(x + i, y + j));
    return pixels;
}

// Copies what of a rectangle lies inside, row by row: `copy(pixel, index of its first source pixel, count)`.
template <class F> void Texture2D::WriteRows(int x, int y, int width, int height, size_t given, F&& copy) {
    if (width < 1 || height < 1 || mPixels.empty()) return;
    if (given < size_t(width) * size_t(height))
        throw std::runtime_error("too few pixels for this part of the texture " + name);
    int x0 = std::max(x, 0), y0 = std::max(y, 0), x1 = std::min(x + width, mWidth), y1 = std::min(y + height, mHeight);
    if (x0 >= x1 || y0 >= y1) return;
    for (int j = y0; j < y1; ++j) copy(At(x0, j), size_t(j - y) * size_t(width) + size_t(x0 - x), size_t(x1 - x0));
    Changed(x0, y0, x1, y1);
}

void Texture2D::SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels) {
    WriteRows(x, y, width, height, pixels.size(), [&](uint8_t* to, size_t first, size_t count) {
        if (mFormat == PixelFormat::Rgba8) return (void)std::memcpy(to, &pixels[first], count * 4);
        for (size_t i = 0; i < count; ++i) {
            Color32 pixel = pixels[first + i];
            if (mFormat == PixelFormat::Alpha8) to[i] = pixel.a;
            else reinterpret_cast<Vector4*>(to)[i] = Color(pixel).ToVector();
        }
    });
}

void Texture2D::SetAlphas(int x, int y, int width, int height, std::span<const uint8_t> alphas) {
    if (mFormat != PixelFormat::Alpha8) throw std::runtime_error("the texture " + name + " holds more than alphas");
    WriteRows(x, y, width, height, alphas.size(),
              [&](uint8_t* to, size_t first, size_t count) { std::memcpy(to, &alphas[first], count); });
}

void Texture2D::SetVectors(int x, int y, int width, int height, std::span<const Vector4> vectors) {
    if (mFormat != PixelFormat::RgbaFloat) throw std::runtime_error("the texture " + name + " holds no floats");
    WriteRows(x, y, width, height, vectors.size(), [&](uint8_t* to, size_t first, size_t count) {
        std::memcpy(to, &vectors[first], count * sizeof(Vector4));
    });
}

Vector4 Texture2D::GetVector(int x, int y) const {
    if (mFormat != PixelFormat::RgbaFloat) return Color(GetPixel(x, y)).ToVector();
    if (x < 0 || y < 0 || x >= mWidth || y >= mHeight || mPixels.empty()) return {};
    return *reinterpret_cast<const Vector4*>(At(x, y));
}

namespace {
    void Join(Texture2D::Area& area, const Texture2D::Area& more) {
        if (more.empty()) return;
        if (area.empty()) area = more;
        else
            area = {std::min(area.x0, more.x0), std::min(area.y0, more.y0), std::max(area.x1, more.x1),
                    std::max(area.y1, more.y1)};
    }
}

void Texture2D::Changed(int x0, int y0, int x1, int y1) { Join(mWritten, {x0, y0, x1, y1}); }

void Texture2D::Apply() {
    Join(mApplied, mWritten);
    mWritten = {};
}

Texture2D::Area Texture2D::TakeChanges() const { return std::exchange(mApplied, Area{}); }

void Texture2D::OnUnload() {
    Texture::OnUnload();
    mPixels = {};
}

}
