#pragma once
#include <cstdint>
#include <span>

#include "net/SpStream.h"

namespace Orvane {

// Leaves out zero bytes. Of each 8 bytes a mask tells which follow; 0xFF, n stands before n + 1 whole groups.
class SpPacker {
public:
    // To the output's position; the data are taken as filled up with zeros to a multiple of 8. False: they don't fit.
    static bool Pack(std::span<const uint8_t> input, SpStream& output);
    static bool Unpack(std::span<const uint8_t> input, SpStream& output);    // false also when the input is damaged
};

}
