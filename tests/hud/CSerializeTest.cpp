/*
 * Sends values through a binary archive and a text archive, compares what comes back, and then
 * feeds both of them input made by hand. ReadWriteValue serves both directions, so the binary
 * tests must read values in the order in which they were written. Text entries carry names as
 * well.
 */
#include "hud/CSerialize.h"

#include <gmock/gmock.h>

#include "hud/SerializeText.h"
#include "hud/UISpriteGif.h"

using namespace Orvane;

TEST(CSerialize, ReadsWhatIsThereAndLeavesTheRest) {
    CSerialize writer(SerializeType::write, {}, 0);
    std::string text = "abc";
    Rect rect{10, 20, 30, 40};
    int32_t number = -2;
    bool flag = true;
    writer.ReadWriteValue(text);
    writer.ReadWriteValue(rect);
    writer.ReadWriteValue(flag);
    writer.ReadWriteValue(number);
    const std::vector<uint8_t> bytes(writer.GetBuffer().begin(), writer.GetBuffer().begin() + writer.GetBufferSize());
    // The text is a four-byte length, lowest byte first, followed by its characters: 3, then
    // "abc".
    EXPECT_THAT(std::vector(bytes.begin(), bytes.begin() + 7), testing::ElementsAre(3, 0, 0, 0, 'a', 'b', 'c'));

    for (int missing : {0, 1}) {    // if the last byte is missing, the last number keeps its value
        CSerialize reader(SerializeType::read, bytes, int32_t(bytes.size()) - missing);
        // Reset so that nothing left over from writing can pass for a value that was read; 7 tells
        // an untouched number from -2.
        text = "", rect = {}, flag = false, number = 7;
        reader.ReadWriteValue(text);
        reader.ReadWriteValue(rect);
        reader.ReadWriteValue(flag);
        reader.ReadWriteValue(number);
        EXPECT_EQ(text, "abc");
        EXPECT_EQ(rect, (Rect{10, 20, 30, 40}));
        EXPECT_TRUE(flag);
        EXPECT_EQ(number, missing ? 7 : -2);
    }
}

TEST(CSerialize, SeeksFromEitherEnd) {
    using enum CSerialzieStream::SeekOrigin;
    const uint8_t bytes[10] = {};
    CSerialzieStream stream(SerializeType::read, bytes, 10);
    EXPECT_EQ(stream.Seek(4, Begin), 4);
    EXPECT_EQ(stream.Seek(2, Current), 6);
    EXPECT_EQ(stream.Seek(3, End), 7);    // so many bytes before it
    // 10 - 11 would be -1, so the position stops at the start.
    EXPECT_EQ(stream.Seek(11, End), 0);
}

TEST(CSerialize, TakesNoTextThatRunsPastTheEnd) {
    // A negative count, one more than the four characters that follow, and one that would overflow
    // if the position 4 were added to it.
    for (int32_t count : {-1, 5, INT32_MAX}) {
        uint8_t bytes[8] = {0, 0, 0, 0, 'a', 'b', 'c', 'd'};
        memcpy(bytes, &count, 4);
        CSerialzieStream stream(SerializeType::read, bytes, 8);
        std::string text = "old";
        stream.ReadString(text);
        // Unlike a number that is cut off, a refused text loses its old value. The position stays
        // right behind the count.
        EXPECT_EQ(text, "");
        EXPECT_EQ(stream.Position(), 4);
    }
}

TEST(CSerialize, ADamagedCountMakesNoRecordsPastTheEnd) {
    const uint8_t bytes[] = {0, 0, 16, 0, 'a', 'b', 'c'};    // a million records in three bytes
    CSerialize archive(SerializeType::read, bytes, sizeof(bytes));
    UISpriteGifConfig emotes;
    emotes.Serialize(archive);
    // The bytes 0, 0, 16, 0 mean 16 * 65536 = 1048576 records, yet the list gets a single one for
    // the three bytes that are left.
    EXPECT_EQ(emotes.gifList.size(), 1u);
}

TEST(SerializeText, KeepsEveryText) {
    const std::string texts[] = {"", "a, b; c", "C:\\path\\", "http://host//x", "two\r\nlines", "a\tb", "// no remark"};
    for (std::string text : texts) {
        SerializeText writer;
        Rect rect{1, 2, 3, 4.5f};
        int32_t number = 5;
        writer.ReadWriteValue("text", text);
        writer.ReadWriteValue("rect", rect);
        writer.ReadWriteValue("number", number);
        SerializeText reader(writer.text());
        std::string read;
        rect = {}, number = 0;
        reader.ReadWriteValue("text", read);
        reader.ReadWriteValue("rect", rect);
        reader.ReadWriteValue("number", number);
        EXPECT_EQ(read, text);
        EXPECT_EQ(rect, (Rect{1, 2, 3, 4.5f}));
        EXPECT_EQ(number, 5);
    }
}

TEST(SerializeText, ReadsWhatPeopleWrite) {
    SerializeText reader("\r\n flag : TRUE \r\nbox:1 , 2,\t3 ,4\n\ncount:\nlast: 12");
    bool flag = false;
    Rect box;
    int32_t count = 9, last = 0;
    reader.ReadWriteValue("flag", flag);
    reader.ReadWriteValue("box", box);
    reader.ReadWriteValue("count", count);
    reader.ReadWriteValue("last", last);
    EXPECT_TRUE(flag);
    // The four numbers are two corners, so the size is 3 - 1 by 4 - 2.
    EXPECT_EQ(box, (Rect{1, 2, 2, 2}));
    // An entry without a value sets 0 instead of leaving the 9.
    EXPECT_EQ(count, 0);
    EXPECT_EQ(last, 12);
}
