/*
 * Implements a byte buffer whose array can be shared between duplicates, and a pool that hands
 * used buffers out again. Numbers pass through Get and Set, which put their bytes in the chosen
 * order; Read and Write add the moving of the positions. Writes at the end make room first, and it
 * is this growing that separates a shared array. One mutex guards the pool, but a buffer itself
 * has no lock, so threads must not use the same one at once.
 */
#include "net/ByteBuf.h"

#include <algorithm>
#include <cstring>
#include <mutex>
#include <stdexcept>

namespace Orvane::inline Core {

namespace {
    struct BufferPool {
        std::mutex lock;
        std::vector<ByteBuf::Ptr> buffers;
    };
    BufferPool& Pool() {
        // Never destroyed, so buffers can still be released while the program exits.
        static auto& pool = *new BufferPool;
        return pool;
    }

    // The place of some bytes of an array; throws when they aren't all inside.
    uint8_t* At(const Bytes& bytes, int64_t from, int64_t count) {
        // The callers pass 32-bit values, so this 64-bit sum can't overflow.
        if (from < 0 || count < 0 || from + count > int64_t(bytes.size()))
            throw std::out_of_range("bytes outside of the buffer");
        return const_cast<uint8_t*>(bytes.data()) + from;
    }
}

ByteBuf::ByteBuf(int32_t capacity) : mData(std::make_shared<Bytes>()) { Capacity(capacity); }

// The whole content counts as written. This relies on mData being declared before mWriter, since
// Capacity() reads it.
ByteBuf::ByteBuf(Bytes content) : mData(std::make_shared<Bytes>(std::move(content))), mWriter(Capacity()) {}

ByteBuf::Ptr ByteBuf::Alloc(int32_t capacity) {
    auto& pool = Pool();
    std::lock_guard guard(pool.lock);
    // Takes the first buffer that is large enough, not the best fit: a request for 16 bytes may
    // get one of 1024.
    auto found =
        std::find_if(pool.buffers.begin(), pool.buffers.end(), [&](auto& b) { return b->Capacity() >= capacity; });
    if (found == pool.buffers.end()) return std::make_shared<ByteBuf>(capacity);
    Ptr buffer = std::move(*found);
    pool.buffers.erase(found);
    buffer->mIsPooled = false;
    return buffer;
}

void ByteBuf::Release(const Ptr& buffer) {
    if (!buffer) return;
    auto& pool = Pool();
    std::lock_guard guard(pool.lock);
    // A buffer pooled twice would be handed to two owners, and a shared array would show a
    // duplicate the bytes of the next owner. The caller's pointer still leads to the pooled
    // buffer, so it must not be used after the release.
    if (buffer->mIsPooled || buffer->mData.use_count() > 1) return;
    buffer->Clear();
    buffer->mIsPooled = true;
    pool.buffers.push_back(buffer);
}

int32_t ByteBuf::GetPoolCount() {
    std::lock_guard guard(Pool().lock);
    return int32_t(Pool().buffers.size());
}

ByteBuf::Ptr ByteBuf::Duplicate() const {
    auto duplicate = std::make_shared<ByteBuf>(*this);
    // The copy constructor has copied this flag along with the positions and marks, but the
    // duplicate isn't in the pool.
    duplicate->mIsPooled = false;
    return duplicate;
}

ByteBuf::Ptr ByteBuf::Copy() const {
    Ptr copy = Duplicate();
    copy->mData = std::make_shared<Bytes>(*mData);
    return copy;
}

ByteBuf& ByteBuf::Capacity(int32_t capacity) {
    if (capacity < 0) throw std::length_error("a buffer of negative size");
    if (capacity <= Capacity()) return *this;
    // Separates the array before resizing, so that duplicates keep their size. From here on,
    // writes to one are no longer seen by the other.
    if (mData.use_count() > 1) mData = std::make_shared<Bytes>(*mData);
    mData->resize(size_t(capacity));
    return *this;
}

void ByteBuf::Grow(int64_t count) {
    if (mWriter + count > INT32_MAX) throw std::length_error("the buffer is too large");
    Capacity(int32_t(mWriter + count));
}

ByteBuf& ByteBuf::SetIndex(int32_t reader, int32_t writer) {
    // Both positions change or neither does.
    if (0 <= reader && reader <= writer && writer <= Capacity()) mReader = reader, mWriter = writer;
    return *this;
}

ByteBuf& ByteBuf::SkipBytes(int32_t count) {
    int64_t reader = int64_t(mReader) + count;
    // With reader 5 and writer 10, a count of 3 moves to 8 and a count of 6 does nothing. A count
    // of -9 gives -4, which becomes -1 and is refused by SetIndex.
    return reader <= mWriter ? ReaderIndex(int32_t(std::max<int64_t>(reader, -1))) : *this;
}

uint32_t ByteBuf::Get(int32_t i, int32_t size, Order order) const {
    if (int64_t(i) + size > Capacity()) return 0;
    const uint8_t* bytes = At(*mData, i, size);
    uint32_t value = 0;
    // The bytes 1 and 2 give 258 in big-endian order and 513 in little-endian order.
    for (int32_t k = 0; k < size; ++k) value |= uint32_t(bytes[k]) << 8 * (order == BIG ? size - 1 - k : k);
    return value;
}

uint32_t ByteBuf::Read(int32_t size, Order order) {
    // Reading ends at the writer position, whereas Get reaches up to the capacity.
    if (ReadableBytes() < size) return 0;
    mReader += size;
    return Get(mReader - size, size, order);
}

ByteBuf& ByteBuf::Set(int32_t i, int32_t value, int32_t size, Order order) {
    if (int64_t(i) + size > Capacity()) return *this;
    uint8_t* bytes = At(*mData, i, size);
    // Higher bits are dropped: 300 written as one byte is stored as 44.
    for (int32_t k = 0; k < size; ++k) bytes[k] = uint8_t(uint32_t(value) >> 8 * (order == BIG ? size - 1 - k : k));
    return *this;
}

ByteBuf& ByteBuf::Write(int32_t value, int32_t size, Order order) {
    Grow(size);
    Set(mWriter, value, size, order);
    mWriter += size;
    return *this;
}

ByteBuf& ByteBuf::SetBytes(int32_t i, const Bytes& source, int32_t from, int32_t count) {
    if (int64_t(i) + count > Capacity()) return *this;
    // The source may be this buffer's own array, so the ranges may overlap.
    std::memmove(At(*mData, i, count), At(source, from, count), size_t(count));
    return *this;
}

ByteBuf& ByteBuf::WriteBytes(ByteBuf& source, int32_t count) {
    if (count <= 0) return *this;
    // Checks the source before growing, so that a throw leaves both buffers unchanged.
    At(*source.mData, source.mReader, count);
    Grow(count);
    SetBytes(mWriter, *source.mData, source.mReader, count);
    mWriter += count;
    source.mReader += count;
    return *this;
}

ByteBuf& ByteBuf::WriteBytes(const Bytes& source, int32_t from, int32_t count) {
    if (count <= 0) return *this;
    At(source, from, count);
    Grow(count);
    SetBytes(mWriter, source, from, count);
    mWriter += count;
    return *this;
}

std::string ByteBuf::ReadText(Order order) {
    if (ReadableBytes() < 2) return {};
    int32_t length = int16_t(Get(mReader, 2, order));
    // Checked before the reader moves, so a throw leaves the position at the length.
    if (length < 0 || length > ReadableBytes() - 2) throw std::out_of_range("the text is longer than what was written");
    const uint8_t* text = At(*mData, mReader + 2, length);
    mReader += 2 + length;
    return {text, text + length};
}

ByteBuf& ByteBuf::WriteText(std::string_view text, Order order) {
    if (text.size() > UINT16_MAX) throw std::length_error("the text is too long for a length of 16 bits");
    // Makes room for length and text together, so a failure to grow comes before anything is
    // written. A text of 5 bytes takes 7.
    Grow(2 + int64_t(text.size()));
    Write(int32_t(text.size()), 2, order);
    std::copy(text.begin(), text.end(), mData->begin() + mWriter);
    mWriter += int32_t(text.size());
    return *this;
}

}
