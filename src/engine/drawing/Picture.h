#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace Orvane {

// A picture in memory: RGBA, 8 bits each, top row first.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;
};

// Reads a PNG or JPEG file's bytes; throws a runtime_error that says what is wrong with them.
Picture DecodePicture(std::span<const uint8_t> file);
std::vector<uint8_t> EncodePng(const Picture& picture);

}
