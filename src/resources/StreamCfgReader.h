/*
 * Bounds-checked access to the bytes of a config stream, which the reader owns. A read moves
 * nothing, so the caller keeps count of the position and adds each field's size itself. The typed
 * reads all go through At, which checks the range before a byte is touched.
 */
#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>

#include "base/Value.h"

namespace Orvane::inline VxStream {

// The numbers are those of the files.
enum class StreamType : uint8_t { Int = 1, Long = 2, Float = 3, Bool = 4, String = 5, Double = 6 };

// Reads a config stream at absolute positions; all numbers are little-endian. Reading past the end throws.
class StreamCfgReader {
public:
    explicit StreamCfgReader(Bytes bytes) : mBuffer(std::move(bytes)) {}

    uint8_t ReadByte(int64_t pos) const { return *At(pos, 1); }
    bool ReadBoolean(int64_t pos) const { return ReadByte(pos) != 0; }
    int32_t ReadInt32(int64_t pos) const { return Read<int32_t>(pos); }
    int64_t ReadInt64(int64_t pos) const { return Read<int64_t>(pos); }
    float ReadFloat(int64_t pos) const { return Read<float>(pos); }
    double ReadDouble(int64_t pos) const { return Read<double>(pos); }
    // A negative length throws in At, before it could turn into a huge size_t.
    std::string ReadUTF8String(int64_t pos, int64_t len) const {
        return {reinterpret_cast<const char*>(At(pos, len)), size_t(len)};
    }

    // The header takes ten bytes: the array flag at 0, the number of keys at 1, the position of
    // the index at 5, the number of columns at 9.
    bool ReadArray() const { return ReadByte(0) == 1; }
    int32_t ReadIndexNum() const { return ReadInt32(1); }
    int32_t ReadIndexPos() const { return ReadInt32(5); }
    int32_t ReadTypeNum() const { return ReadByte(9); }

private:
    static_assert(std::endian::native == std::endian::little);
    template <class T> T Read(int64_t pos) const {
        T value;
        // Copied instead of cast, as a number may start at an odd position, like the one at 1.
        memcpy(&value, At(pos, sizeof value), sizeof value);
        return value;
    }
    const uint8_t* At(int64_t pos, int64_t size) const {
        // With 10 bytes, reading 4 at 6 passes and at 7 throws.
        if (pos < 0 || size < 0 || pos + size > int64_t(mBuffer.size()))
            throw std::out_of_range("the config stream is too short");
        return mBuffer.data() + pos;
    }
    Bytes mBuffer;
};

}
