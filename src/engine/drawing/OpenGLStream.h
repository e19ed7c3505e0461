#pragma once
#include <array>
#include <cstdint>
#include <initializer_list>
#include <vector>

#include <epoxy/gl.h>

namespace Orvane::gl {

// Memory for what is written anew whenever it is drawn, used in a circle: the device may still read what was drawn a
// moment ago while the next is written, and no frame takes new memory from the driver.
class Stream {
public:
    struct Piece {
        uint8_t* memory = nullptr;
        size_t offset = 0, size = 0;    // in the buffer
    };
    Piece Take(size_t size, size_t stride);    // the offset is a multiple of the stride
    void Send(const Piece& piece) const;       // called once it is written; it has to be drawn before the next Take

    // OpenGL's name of the buffer with the pieces, and the number of its memory. Take may replace the buffer by a
    // larger one. That may get a name which was used before, but never a number which was, not even by another stream.
    GLuint buffer() const { return mBuffer; }
    uint32_t memory() const { return mNumber; }

private:
    void Grow(size_t size);
    void EnterNextPart();

    static constexpr size_t PARTS = 4, FIRST_SIZE = 1 << 20;
    static inline uint32_t sNumbers = 0;
    uint32_t mNumber = 0;
    GLuint mBuffer = 0;
    uint8_t* mMemory = nullptr;
    std::vector<uint8_t> mCopy;    // where the device's memory can't be written to directly
    size_t mSize = 0, mAt = 0, mPart = 0;
    std::array<GLsync, PARTS> mFences{};    // passed once the device has read all that lies in that part
};

// A stream that shaders read number by number, by texelFetch from the texture unit of its kind.
class NumberStream {
public:
    enum Unit : GLuint { FOURFOLD = 32, SINGLE, BONES };    // above those of a material's textures
    explicit NumberStream(std::initializer_list<Unit> units);
    Stream::Piece Take(size_t size);    // the offset is a multiple of 48, and so of the size of what any unit reads
    void Send(const Stream::Piece& piece) const { mStream.Send(piece); }

private:
    struct Texture {
        Unit unit;
        GLuint id;
    };
    Stream mStream;
    std::vector<Texture> mTextures;
    uint32_t mMemory = 0;    // the Stream::memory() that the textures show
};

}
