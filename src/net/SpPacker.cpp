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

static_assert(std::endian::native == std::endian::little);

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

    TARGET inline void Shuffle(const uint8_t* from, const std::array<uint8_t, GROUP>& places, uint8_t* to) {
#ifdef __x86_64__
        auto load = [](const void* at) { return _mm_loadl_epi64(static_cast<const __m128i*>(at)); };
        _mm_storel_epi64(reinterpret_cast<__m128i*>(to), _mm_shuffle_epi8(load(from), load(places.data())));
#else
        for (size_t i = 0; i < GROUP; ++i) to[i] = places[i] == NOWHERE ? 0 : from[places[i]];
#endif
    }

    uint64_t Load(const uint8_t* at) {
        uint64_t word;
        std::memcpy(&word, at, sizeof word);
        return word;
    }

    // One bit for each byte that isn't zero.
    TARGET inline uint8_t MaskOf(const uint8_t* group) {
#ifdef __x86_64__
        __m128i bytes = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(group));
        return uint8_t(~_mm_movemask_epi8(_mm_cmpeq_epi8(bytes, _mm_setzero_si128())));
#else
        uint8_t mask = 0;
        for (size_t i = 0; i < GROUP; ++i) mask |= uint8_t(group[i] != 0) << i;
        return mask;
#endif
    }

    // Packs two groups at a time, so that neither waits for the other, up to one without zeros or to the last ones.
    TARGET inline void PackPairs(const uint8_t*& in, const uint8_t* end, uint8_t*& to) {
#ifdef __x86_64__
        for (; end - in >= ptrdiff_t(GROUP) * 2; in += GROUP * 2) {
            __m128i bytes = _mm_loadu_si128(reinterpret_cast<const __m128i*>(in));
            auto masks = uint16_t(~_mm_movemask_epi8(_mm_cmpeq_epi8(bytes, _mm_setzero_si128())));
            auto first = uint8_t(masks), second = uint8_t(masks >> 8);
            if (first == WHOLE) return;
            uint8_t* between = to + 1 + std::popcount(first);
            *to = first;
            Shuffle(in, PACKED[first], to + 1);
            if (second == WHOLE) {
                in += GROUP;
                to = between;
                return;
            }
            *between = second;
            Shuffle(in + GROUP, PACKED[second], between + 1);
            to += 2 + std::popcount(masks);
        }
#endif
    }

    // Writes up to 10 bytes for each group. Returns the end.
    TARGET uint8_t* PackAll(std::span<const uint8_t> input, uint8_t* to) {
        const uint8_t *in = input.data(), *end = in + input.size();
        uint8_t last[GROUP] = {};    // filled up with zeros
        auto next = [&] {
            if (end - in >= ptrdiff_t(GROUP)) return std::exchange(in, in + GROUP);
            std::copy(std::exchange(in, end), end, last);
            return static_cast<const uint8_t*>(last);
        };
        for (PackPairs(in, end, to); in < end; PackPairs(in, end, to)) {
            const uint8_t* group = next();
            uint8_t mask = MaskOf(group);
            if (mask != WHOLE) {
                *to++ = mask;
                Shuffle(group, PACKED[mask], to);
                to += std::popcount(mask);
                continue;
            }
            // A run starts with a group without zeros. Inside of it two zeros cost less than a new start.
            uint8_t* start = std::exchange(to, to + 2);
            size_t length = 0;
            while (true) {
                to = std::copy_n(group, GROUP, to);
                if (++length == MAX_RUN || in == end) break;
                const uint8_t* before = in;
                group = next();
                if (std::popcount(MaskOf(group)) >= int(GROUP) - 2) continue;
                in = before;
                break;
            }
            start[0] = WHOLE;
            start[1] = uint8_t(length - 1);
        }
        return to;
    }
}

bool SpPacker::Pack(std::span<const uint8_t> input, SpStream& output) {
    size_t at = output.mPosition, most = input.size() / GROUP * (GROUP + 2) + GROUP + 2;
    uint8_t* out = output.mBuffer.data();
    if (at + most <= output.Room()) {    // enough for any content
        output.Wrote(size_t(PackAll(input, out + at) - out));
        return true;
    }
    Bytes packed(most);
    packed.resize(size_t(PackAll(input, packed.data()) - packed.data()));
    bool fits = at + packed.size() <= output.Room();
    if (fits) std::copy(packed.begin(), packed.end(), out + at);
    output.Wrote(at + packed.size());
    return fits;
}

TARGET bool SpPacker::Unpack(std::span<const uint8_t> input, SpStream& output) {
    uint8_t* out = output.mBuffer.data();
    size_t room = output.Room(), at = output.mPosition;
    uint8_t last[GROUP * 3] = {};    // a copy of the last bytes, so that whole words can be read
    const uint8_t* in = input.data();
    const uint8_t* end = in + input.size();
    for (const uint8_t* stop = end - std::min(input.size(), GROUP); in < end; stop = end) {
        uint8_t mask = *in;
        while (in < stop) {
            ++in;
            if (mask != WHOLE) {
                size_t size = size_t(std::popcount(mask));
                if (at <= room) Shuffle(in, UNPACKED[mask], out + at);
                mask = uint8_t(Load(in) >> size * 8);    // the next mask is in the same word: saves a load
                in += size;
                at += GROUP;
                continue;
            }
            size_t size = in < end ? (size_t(*in++) + 1) * GROUP : GROUP;
            if (size > size_t(end - in)) return output.Wrote(at), false;
            if (at + size <= room)
                for (size_t i = 0; i < size; i += GROUP) std::memcpy(out + at + i, in + i, GROUP);
            at += size;
            in += size;
            mask = in < end ? *in : 0;
        }
        if (stop == end) break;
        end = std::copy(in, end, last);
        in = last;
    }
    output.Wrote(at);
    return in <= end && at <= room;
}

}
