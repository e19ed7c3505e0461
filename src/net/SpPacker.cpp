#include "net/SpPacker.h"

#include <bit>

namespace Orvane {

namespace {
    constexpr size_t GROUP = 8;
    constexpr size_t MAX_RUN = 256;          // groups behind one 0xFF
    constexpr uint8_t WHOLE = 0xFF;
}

bool SpPacker::Pack(std::span<const uint8_t> input, SpStream& output) {
    uint8_t* out = output.mBuffer.data();
    size_t room = output.mBuffer.size(), at = output.mPosition;
    size_t run = 0, runLength = 0;           // where the length of the open run stands
    for (size_t i = 0; i < input.size(); i += GROUP) {
        uint8_t group[GROUP] = {};
        if (input.size() - i >= GROUP) std::memcpy(group, &input[i], GROUP);
        else std::memcpy(group, &input[i], input.size() - i);

        uint8_t spare[GROUP + 2];            // at the end of the room
        uint8_t* to = at + sizeof(spare) <= room ? out + at : spare;
        size_t size = 1;
        uint8_t mask = 0;
        for (size_t k = 0; k < GROUP; ++k) {
            to[size] = group[k];
            size += group[k] != 0;
            mask |= uint8_t((group[k] != 0) << k);
        }
        to[0] = mask;
        // A run starts with a group without zeros. Inside of it two zeros cost less than a new start.
        bool goesOn = runLength > 0 && runLength < MAX_RUN && size >= GROUP - 1;
        if (goesOn) {
            std::memcpy(to, group, GROUP);
            size = GROUP;
            if (run < room) out[run] = uint8_t(runLength);
            ++runLength;
        } else if (size == GROUP + 1) {
            to[0] = WHOLE;
            to[1] = 0;
            std::memcpy(to + 2, group, GROUP);
            size = GROUP + 2;
            run = at + 1;
            runLength = 1;
        } else runLength = 0;
        if (to == spare && at + size <= room) std::memcpy(out + at, spare, size);
        at += size;
    }
    if (at < room) std::memset(out + at, 0, std::min(GROUP, room - at));
    output.Wrote(at);
    return at <= room;
}

bool SpPacker::Unpack(std::span<const uint8_t> input, SpStream& output) {
    const uint8_t* in = input.data();
    const uint8_t* end = in + input.size();
    uint8_t* out = output.mBuffer.data();
    size_t room = output.mBuffer.size(), at = output.mPosition;
    bool isGood = true;
    while (in < end && isGood) {
        uint8_t mask = *in++;
        size_t size = mask == WHOLE && in < end ? (size_t(*in++) + 1) * GROUP : size_t(std::popcount(mask));
        isGood = size <= size_t(end - in);
        if (!isGood) break;
        if (mask == WHOLE) {
            if (at + size <= room) std::memcpy(out + at, in, size);
            in += size;
            at += size;
            continue;
        }
        uint8_t spare[GROUP] = {};           // at the end of the input
        const uint8_t* from = in;
        if (end - in < ptrdiff_t(GROUP)) from = static_cast<uint8_t*>(std::memcpy(spare, in, size));
        if (at + GROUP <= room) {
            for (size_t k = 0; k < GROUP; ++k) {
                size_t isSet = mask >> k & 1;
                out[at + k] = uint8_t(*from * isSet);
                from += isSet;
            }
        }
        in += size;
        at += GROUP;
    }
    output.Wrote(at);
    return isGood && at <= room;
}

}
