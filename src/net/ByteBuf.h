#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Value.h"

namespace Orvane::inline Core {

// A growing byte buffer with a position to read and one to write, and a mark for each. Numbers are big-endian, in the
// operations ending in LE little-endian; texts follow their length in 16 bits. A read without enough bytes gives 0, and
// a write or position that doesn't fit does nothing. Bytes outside of a given array, and a text that is longer than the
// data, throw.
class ByteBuf {
public:
    using Ptr = std::shared_ptr<ByteBuf>;

    explicit ByteBuf(int32_t capacity = 0);
    explicit ByteBuf(Bytes content);

    // The pool. Any thread.
    static Ptr Alloc(int32_t capacity);         // empty; its storage isn't cleared
    static void Release(const Ptr& byteBuf);    // not pooled while a duplicate shares the array
    static int32_t GetPoolCount();

    Ptr Copy() const;
    Ptr Duplicate() const;    // shares the array until one of them grows
    const Bytes& GetRaw() const { return *mData; }
    int32_t Capacity() const { return int32_t(mData->size()); }
    ByteBuf& Capacity(int32_t capacity);    // never less than before
    ByteBuf& Clear() { return mReader = mWriter = mMarkReader = mMarkWriter = 0, *this; }

    int32_t ReaderIndex() const { return mReader; }
    int32_t WriterIndex() const { return mWriter; }
    ByteBuf& ReaderIndex(int32_t i) { return SetIndex(i, mWriter); }
    ByteBuf& WriterIndex(int32_t i) { return SetIndex(mReader, i); }
    ByteBuf& SetIndex(int32_t reader, int32_t writer);
    ByteBuf& MarkReaderIndex() { return mMarkReader = mReader, *this; }
    ByteBuf& MarkWriterIndex() { return mMarkWriter = mWriter, *this; }
    ByteBuf& ResetReaderIndex() { return ReaderIndex(mMarkReader); }
    ByteBuf& ResetWriterIndex() { return WriterIndex(mMarkWriter); }
    int32_t ReadableBytes() const { return mWriter - mReader; }
    int32_t WritableBytes() const { return Capacity() - mWriter; }
    int32_t MaxWritableBytes() const { return WritableBytes(); }
    ByteBuf& SkipBytes(int32_t count);

    uint8_t ReadByte() { return uint8_t(Read(1, BIG)); }
    int16_t ReadShort() { return int16_t(Read(2, BIG)); }
    int16_t ReadShortLE() { return int16_t(Read(2, LITTLE)); }
    int32_t ReadInt() { return int32_t(Read(4, BIG)); }
    int32_t ReadIntLE() { return int32_t(Read(4, LITTLE)); }
    std::string ReadUTF8() { return ReadText(BIG); }
    std::string ReadUTF8LE() { return ReadText(LITTLE); }

    uint8_t GetByte(int32_t i) const { return uint8_t(Get(i, 1, BIG)); }
    int16_t GetShort(int32_t i) const { return int16_t(Get(i, 2, BIG)); }
    int16_t GetShortLE(int32_t i) const { return int16_t(Get(i, 2, LITTLE)); }
    int32_t GetInt(int32_t i) const { return int32_t(Get(i, 4, BIG)); }
    int32_t GetIntLE(int32_t i) const { return int32_t(Get(i, 4, LITTLE)); }

    ByteBuf& SetByte(int32_t i, int32_t value) { return Set(i, value, 1, BIG); }
    ByteBuf& SetShort(int32_t i, int32_t value) { return Set(i, value, 2, BIG); }
    ByteBuf& SetShortLE(int32_t i, int32_t value) { return Set(i, value, 2, LITTLE); }
    ByteBuf& SetInt(int32_t i, int32_t value) { return Set(i, value, 4, BIG); }
    ByteBuf& SetIntLE(int32_t i, int32_t value) { return Set(i, value, 4, LITTLE); }
    ByteBuf& SetBytes(int32_t i, const Bytes& source, int32_t from, int32_t count);

    ByteBuf& WriteByte(int32_t value) { return Write(value, 1, BIG); }
    ByteBuf& WriteShort(int32_t value) { return Write(value, 2, BIG); }
    ByteBuf& WriteShortLE(int32_t value) { return Write(value, 2, LITTLE); }
    ByteBuf& WriteInt(int32_t value) { return Write(value, 4, BIG); }
    ByteBuf& WriteIntLE(int32_t value) { return Write(value, 4, LITTLE); }
    ByteBuf& WriteBytes(ByteBuf& source) { return WriteBytes(source, source.ReadableBytes()); }
    ByteBuf& WriteBytes(ByteBuf& source, int32_t count);
    ByteBuf& WriteBytes(const Bytes& source) { return WriteBytes(source, 0, int32_t(source.size())); }
    ByteBuf& WriteBytes(const Bytes& source, int32_t from, int32_t count);
    ByteBuf& WriteUTF8(std::string_view text) { return WriteText(text, BIG); }
    ByteBuf& WriteUTF8LE(std::string_view text) { return WriteText(text, LITTLE); }

private:
    enum Order { BIG, LITTLE };
    uint32_t Get(int32_t i, int32_t size, Order order) const;
    uint32_t Read(int32_t size, Order order);
    ByteBuf& Set(int32_t i, int32_t value, int32_t size, Order order);
    ByteBuf& Write(int32_t value, int32_t size, Order order);
    std::string ReadText(Order order);
    ByteBuf& WriteText(std::string_view text, Order order);
    void Grow(int64_t count);    // makes room for `count` more bytes

    std::shared_ptr<Bytes> mData;
    int32_t mReader = 0, mWriter = 0;
    int32_t mMarkReader = 0, mMarkWriter = 0;
    bool mIsPooled = false;
};

}
