#include "engine/drawing/OpenGLStream.h"

#include <algorithm>

namespace Orvane::gl {

Stream::Piece Stream::Take(size_t size, size_t stride) {
    if (size + stride > mSize / PARTS) Grow((size + stride) * PARTS);
    auto place = [&] { return (mAt + stride - 1) / stride * stride; };
    if (place() + size > (mPart + 1) * (mSize / PARTS)) EnterNextPart();
    size_t offset = place();
    mAt = offset + size;
    return {mMemory + offset, offset, size};
}

void Stream::EnterNextPart() {
    mFences[mPart] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    mPart = (mPart + 1) % PARTS;
    mAt = mPart * (mSize / PARTS);
    GLsync& fence = mFences[mPart];
    if (fence) glClientWaitSync(fence, GL_SYNC_FLUSH_COMMANDS_BIT, 1'000'000'000);
    glDeleteSync(fence);
    fence = nullptr;
}

void Stream::Grow(size_t size) {
    mSize = std::max(mSize, FIRST_SIZE);
    while (mSize < size) mSize *= 2;
    for (GLsync& fence : mFences) {
        glDeleteSync(fence);
        fence = nullptr;
    }
    mAt = mPart = 0;
    mNumber = ++sNumbers;
    glDeleteBuffers(1, &mBuffer);    // the driver keeps it for what is still to be drawn
    glGenBuffers(1, &mBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, mBuffer);
    auto length = GLsizeiptr(mSize);
    mMemory = nullptr;
    if (epoxy_gl_version() >= 44 || epoxy_has_gl_extension("GL_ARB_buffer_storage")) {
        constexpr GLbitfield ACCESS = GL_MAP_WRITE_BIT | GL_MAP_PERSISTENT_BIT | GL_MAP_COHERENT_BIT;
        glBufferStorage(GL_ARRAY_BUFFER, length, nullptr, ACCESS | GL_DYNAMIC_STORAGE_BIT);
        mMemory = static_cast<uint8_t*>(glMapBufferRange(GL_ARRAY_BUFFER, 0, length, ACCESS));
    } else {
        glBufferData(GL_ARRAY_BUFFER, length, nullptr, GL_STREAM_DRAW);
    }
    if (mMemory) return;
    mCopy.resize(mSize);
    mMemory = mCopy.data();
}

NumberStream::NumberStream(std::initializer_list<Unit> units) {
    for (Unit unit : units) {
        glGenTextures(1, &mTextures.emplace_back(Texture{unit, 0}).id);
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_BUFFER, mTextures.back().id);
    }
}

Stream::Piece NumberStream::Take(size_t size) {
    Stream::Piece piece = mStream.Take(size, 48);
    if (mMemory == mStream.memory()) return piece;
    mMemory = mStream.memory();
    for (auto& texture : mTextures) {
        glActiveTexture(GL_TEXTURE0 + texture.unit);
        glTexBuffer(GL_TEXTURE_BUFFER, texture.unit == SINGLE ? GL_R32F : GL_RGBA32F, mStream.buffer());
    }
    return piece;
}

void Stream::Send(const Piece& piece) const {
    if (mCopy.empty()) return;
    glBindBuffer(GL_ARRAY_BUFFER, mBuffer);
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(piece.offset), GLsizeiptr(piece.size), piece.memory);
}

}
