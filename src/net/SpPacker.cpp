#include "net/SpPacker.h"

#include <array>
#include <bit>
#ifdef __x86_64__
#include <immintrin.h>
#define TARGET __attribute__((target("ssse3,popcnt")))    // which every processor has that can draw the game
#else
#define TARGET
#endif

namespace Orvane {

namespace {
    constexpr size_t GROUP = 8;
    constexpr size_t MAX_RUN = 256;    // groups behind one 0xFF
    constexpr uint8_t WHOLE = 0xFF;

    // For each mask: where each byte of the result comes from; NOWHERE gives a zero.
    constexpr uint8_t NOWHERE = 0x80;
    using Places = std::array<std::array<uint8_t, GROUP>, 256>;
    constexpr Places MakePlaces(bool isPacking) {
        Places places{};
        for (size_t mask = 0; mask < 256; ++mask) {
            places[mask].fill(NOWHERE);
            for (uint8_t i = 0, count = 0; i < GROUP; ++i) {
                if (mask >> i & 1) places[mask][isPacking ? count : i] = isPacking ? i : count, ++count;
            }
        }
        return places;
    }
    constexpr Places PACKED = MakePlaces(true), UNPACKED = MakePlaces(false);

    TARGET inline uint64_t Shuffle(uint64_t group, const std::array<uint8_t, GROUP>& places) {
#ifdef __x86_64__
        __m128i from = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(places.data()));
        return uint64_t(_mm_cvtsi128_si64(_mm_shuffle_epi8(_mm_cvtsi64_si128(int64_t(group)), from)));
#else
        uint64_t result = 0;
        for (size_t i = 0; i < GROUP; ++i)
            if (places[i] != NOWHERE) result |= (group >> 8 * places[i] & 0xFF) << 8 * i;
        return result;
#endif
    }

    // One bit for each byte that isn't zero.
    inline uint8_t MaskOf(uint64_t group) {
        constexpr uint64_t LOW = 0x7F7F7F7F7F7F7F7F;
        uint64_t high = (((group & LOW) + LOW) | group) & ~LOW;
        return uint8_t((high >> 7) * 0x0102040810204080 >> 56);
    }

    uint64_t LoadGroup(const uint8_t* from, size_t size) {
        uint64_t group = 0;
        size >= GROUP ? std::memcpy(&group, from, GROUP) : std::memcpy(&group, from, size);
        return group;
    }
}

TARGET bool SpPacker::Pack(std::span<const uint8_t> input, SpStream& output) {
    uint8_t* out = output.mBuffer.data();
    size_t room = output.mBuffer.size(), at = output.mPosition;
    size_t run = 0, runLength = 0;    // where the length of the open run stands
    for (size_t i = 0; i < input.size(); i += GROUP) {
        uint64_t group = LoadGroup(&input[i], input.size() - i);
        uint8_t mask = MaskOf(group);
        size_t count = size_t(std::popcount(mask)), size = count + 1;
        uint8_t spare[GROUP + 2];    // at the end of the room
        uint8_t* to = at + sizeof(spare) <= room ? out + at : spare;

        // A run starts with a group without zeros. Inside of it two zeros cost less than a new start.
        if (runLength > 0 && runLength < MAX_RUN && count >= GROUP - 2) {
            std::memcpy(to, &group, GROUP);
            size = GROUP;
            if (run < room) out[run] = uint8_t(runLength);
            ++runLength;
        } else if (mask == WHOLE) {
            to[0] = WHOLE;
            to[1] = 0;
            std::memcpy(to + 2, &group, GROUP);
            size = GROUP + 2;
            run = at + 1;
            runLength = 1;
        } else {
            uint64_t packed = Shuffle(group, PACKED[mask]);
            to[0] = mask;
            std::memcpy(to + 1, &packed, GROUP);
            runLength = 0;
        }
        if (to == spare && at + size <= room) std::memcpy(out + at, spare, size);
        at += size;
    }
    output.Wrote(at);
    return at <= room;
}

TARGET bool SpPacker::Unpack(std::span<const uint8_t> input, SpStream& output) {
    const uint8_t* in = input.data();
    const uint8_t* end = in + input.size();
    uint8_t* out = output.mBuffer.data();
    size_t room = output.mBuffer.size(), at = output.mPosition;
    bool isGood = true;
    while (in < end) {
        uint8_t mask = *in++;
        size_t size = mask == WHOLE && in < end ? (size_t(*in++) + 1) * GROUP : size_t(std::popcount(mask));
        isGood = size <= size_t(end - in);
        if (!isGood) break;
        size_t grown = GROUP;
        if (mask == WHOLE) {
            grown = size;
            if (at + size <= room) std::memcpy(out + at, in, size);
        } else if (at + GROUP <= room) {
            uint64_t group = Shuffle(LoadGroup(in, size_t(end - in)), UNPACKED[mask]);
            std::memcpy(out + at, &group, GROUP);
        }
        in += size;
        at += grown;
    }
    output.Wrote(at);
    return isGood && at <= room;
}

}
