#include "engine/drawing/Picture.h"

#include <memory>
#include <stdexcept>

#include <png.h>
#include <turbojpeg.h>

namespace Orvane {

namespace {
    constexpr int MAX_SIDE = 16384;

    Picture MakePicture(int64_t width, int64_t height) {
        if (width < 1 || height < 1 || width > MAX_SIDE || height > MAX_SIDE)
            throw std::runtime_error("picture size out of range");
        return {int(width), int(height), std::vector<uint8_t>(size_t(width * height * 4))};
    }

    Picture DecodePng(std::span<const uint8_t> file) {
        png_image png{};
        png.version = PNG_IMAGE_VERSION;
        std::unique_ptr<png_image, decltype(&png_image_free)> guard(&png, png_image_free);
        if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) throw std::runtime_error(png.message);
        png.format = PNG_FORMAT_RGBA;
        png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;    // as those with 8 bits; by itself it takes them for linear
        Picture picture = MakePicture(png.width, png.height);
        if (!png_image_finish_read(&png, nullptr, picture.pixels.data(), 0, nullptr))
            throw std::runtime_error(png.message);
        return picture;
    }

    Picture DecodeJpeg(std::span<const uint8_t> file) {
        std::unique_ptr<void, decltype(&tjDestroy)> jpeg(tjInitDecompress(), tjDestroy);
        int width = 0, height = 0, subsampling, colours;
        if (tjDecompressHeader3(jpeg.get(), file.data(), file.size(), &width, &height, &subsampling, &colours))
            throw std::runtime_error(tjGetErrorStr2(jpeg.get()));
        Picture picture = MakePicture(width, height);
        if (tjDecompress2(jpeg.get(), file.data(), file.size(), picture.pixels.data(), width, 0, height, TJPF_RGBA,
                          0) &&
            tjGetErrorCode(jpeg.get()) == TJERR_FATAL)
            throw std::runtime_error(tjGetErrorStr2(jpeg.get()));
        return picture;
    }
}

Picture DecodePicture(std::span<const uint8_t> file) {
    if (file.size() > 8 && png_sig_cmp(file.data(), 0, 8) == 0) return DecodePng(file);
    if (file.size() > 2 && file[0] == 0xFF && file[1] == 0xD8) return DecodeJpeg(file);
    throw std::runtime_error("neither PNG nor JPEG");
}

std::vector<uint8_t> EncodePng(const Picture& picture) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(picture.width);
    png.height = png_uint_32(picture.height);
    png.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, picture.pixels.data(), 0, nullptr))
        throw std::runtime_error(png.message);
    file.resize(size);
    return file;
}

}
