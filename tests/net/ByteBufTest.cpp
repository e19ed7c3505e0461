/*
 * Pins down a growing byte buffer with its own reader and writer positions: first the exact bytes
 * it writes in both byte orders, then what it does at its limits, then copying. The last two cases
 * use a pool shared by the whole process, and their counts hold only when it starts empty.
 */
#include "net/ByteBuf.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(ByteBuf, ReadsWhatItWroteInBothByteOrders) {
    ByteBuf buffer;
    // Of 0x1FF only the low byte 0xFF is kept. -257 is 0xFEFF, so its little-endian form is FF FE.
    buffer.WriteByte(0x1FF)
        .WriteShort(-2)
        .WriteShortLE(-257)
        .WriteInt(0x01020304)
        .WriteIntLE(0x01020304)
        .WriteUTF8("é")
        .WriteUTF8LE("");
    EXPECT_EQ(buffer.GetRaw(), (Bytes{0xFF, 0xFF, 0xFE, 0xFF, 0xFE, 1, 2, 3, 4, 4, 3, 2, 1, 0, 2, 0xC3, 0xA9, 0, 0}));

    EXPECT_EQ(buffer.ReadByte(), 255);
    EXPECT_EQ(buffer.ReadShort(), -2);
    EXPECT_EQ(buffer.ReadShortLE(), -257);
    EXPECT_EQ(buffer.ReadInt(), 0x01020304);
    EXPECT_EQ(buffer.ReadIntLE(), 0x01020304);
    EXPECT_EQ(buffer.ReadUTF8(), "é");
    EXPECT_EQ(buffer.ReadableBytes(), 2);
    // Two bytes are too few for an int, so the reader stays put and the empty text's length can
    // still be read after this.
    EXPECT_EQ(buffer.ReadInt(), 0) << "too few bytes";
    EXPECT_EQ(buffer.ReadUTF8LE(), "");
    EXPECT_EQ(buffer.ReadableBytes(), 0);
}

TEST(ByteBuf, StaysInsideItsArrayAndItsText) {
    ByteBuf buffer(Bytes{0, 9, 'a', 'b'});
    EXPECT_ANY_THROW(buffer.ReadUTF8()) << "longer than what was written";
    EXPECT_EQ(ByteBuf(Bytes{0xFF, 0xFF, 'a'}).GetShort(2), 0);
    EXPECT_ANY_THROW(ByteBuf(Bytes{0xFF, 0xFF, 'a'}).ReadUTF8()) << "a negative length";
    EXPECT_ANY_THROW(buffer.GetInt(-1));
    EXPECT_ANY_THROW(buffer.SetByte(-1, 0));
    EXPECT_ANY_THROW(buffer.SetBytes(0, Bytes(4), 2, 3));
    EXPECT_ANY_THROW(buffer.WriteBytes(Bytes(4), -1, 2));
    EXPECT_ANY_THROW(buffer.WriteUTF8(std::string(70000, 'x')));
    EXPECT_EQ(buffer.GetInt(INT32_MAX), 0);
    EXPECT_EQ(buffer.ReaderIndex(-1).SkipBytes(INT32_MIN).SkipBytes(5).WriterIndex(5).SetIndex(3, 2).ReadableBytes(),
              4);
    // The second copy would need indexes 3 and 4 of a four-byte array, so it writes nothing at all
    // and the 3 stays.
    buffer.SetBytes(2, Bytes{1, 2, 3}, 1, 2).SetBytes(3, Bytes(2), 0, 2);
    EXPECT_EQ(buffer.GetRaw(), (Bytes{0, 9, 2, 3}));
}

TEST(ByteBuf, CopiesFromBuffersAndMovesTheirReader) {
    ByteBuf source(Bytes{1, 2, 3, 4}), target;
    target.WriteBytes(source, 3).WriteBytes(source).WriteBytes(target);
    EXPECT_EQ(target.GetRaw(), (Bytes{1, 2, 3, 4, 1, 2, 3, 4}));
    EXPECT_EQ(source.ReadableBytes(), 0);
}

TEST(ByteBuf, TakesTheFirstPooledBufferThatIsLargeEnough) {
    for (int capacity : {64, 16, 128}) ByteBuf::Release(std::make_shared<ByteBuf>(capacity));
    auto taken = ByteBuf::Alloc(32);
    EXPECT_EQ(taken->Capacity(), 64);
    EXPECT_EQ(ByteBuf::GetPoolCount(), 2);
    taken->WriteInt(5);
    ByteBuf::Release(taken);
    // A second release must not add the buffer again, or two later callers could be given the same
    // one.
    ByteBuf::Release(taken);
    EXPECT_EQ(ByteBuf::GetPoolCount(), 3);
    EXPECT_EQ(taken->WriterIndex(), 0);
}

TEST(ByteBuf, KeepsASharedArrayOutOfThePool) {
    auto reply = std::make_shared<ByteBuf>(Bytes{1, 2});
    auto kept = reply->Duplicate();
    reply->SetByte(0, 7);
    EXPECT_EQ(kept->ReadByte(), 7) << "one array";
    EXPECT_EQ(reply->ReaderIndex(), 0) << "positions of their own";

    ByteBuf::Release(reply);
    EXPECT_EQ(ByteBuf::GetPoolCount(), 0);
    // The two-byte array is full, so this write moves reply to a new one. Only then may reply go
    // into the pool.
    reply->WriteByte(3);
    reply->SetByte(1, 9);
    EXPECT_EQ(kept->ReadByte(), 2) << "growth separates them";
    ByteBuf::Release(reply);
    EXPECT_EQ(ByteBuf::GetPoolCount(), 1);
}
