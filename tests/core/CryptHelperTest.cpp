#include "core/CryptHelper.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "support/LogWatch.h"

using namespace Orvane;
using C = CryptHelper;

namespace {
std::string Hex(const Bytes& bytes) { return ToHex(bytes.data(), bytes.size()); }
}

TEST(CryptHelper, Base64IsForAscii) {
    EXPECT_EQ(C::Base64Encode("abc\xC3\xA9?"), "YWJjPz8=");
    EXPECT_EQ(C::Base64Decode("YWJjPz8="), "abc??");
    EXPECT_EQ(C::Base64Decode("w6k="), "??");
    EXPECT_THROW(C::Base64Decode("a*c="), std::runtime_error);
}

TEST(CryptHelper, AesNeedsItsKeys) {
    EXPECT_THROW(C::AESEncrypt(ToBytes("password")), std::runtime_error);
    C::key = Bytes(32);
    C::iv = Bytes(16);
    C::key[31] = 1;
    C::iv[15] = 2;
    EXPECT_EQ(Hex(C::AESEncrypt(ToBytes("password"))), "efb94e6ee4596415f423e0f4c0d814ae");
    EXPECT_EQ(AsText(C::AESDecrypt(C::AESEncrypt(ToBytes("password")))), "password");
    EXPECT_THROW(C::AESDecrypt(ToBytes("no whole block")), std::runtime_error);
}

TEST(CryptHelper, DesPadsWithZeros) {
    EXPECT_EQ(C::DESEncrypt("12345678", "secretkey"), "918A7DAF0E751DFA");
    EXPECT_EQ(C::DESEncrypt("123456789", "secretkey").size(), 32u);
    for (auto* text : {"12345678", "123456789",
                       "Ng\xE1\xBB\x8D"
                       "c",
                       ""})
        EXPECT_EQ(C::DESDecrypt(C::DESEncrypt(text, "secretkey"), "secretkey"), text);
    EXPECT_EQ(C::DESDecrypt("918A7DAF0E751DFAA", "secretkey"), "12345678");    // the odd digit
    LogWatch log;
    EXPECT_EQ(C::DESEncrypt("12345678", "seven77"), "");
    EXPECT_EQ(C::DESEncrypt("12345678", "secretk\xC3\xA9"), "");    // 8 characters, 9 bytes
    EXPECT_EQ(C::DESDecrypt("B5C6", "secretkey") + C::DESDecrypt("not hexadecimal!", "secretkey"), "");
    EXPECT_EQ(std::ranges::count(log.text, '\n'), 4);
    EXPECT_TRUE(log.text.ends_with("DESDecrypt: not hexadecimal\n")) << log.text;
}

TEST(CryptHelper, XxteaKeepsTheLength) {
    Bytes key = ToBytes("12345");
    EXPECT_EQ(Hex(C::XXTEA::Encrypt(ToBytes("hello world"), key)), "a6202b5a6e7b5a4f70ba770e307e441a");
    EXPECT_EQ(C::XXTEA::Encrypt(ToBytes("x"), key).size(), 8u);
    for (size_t size : {1, 3, 4, 5, 1000})
        EXPECT_EQ(C::XXTEA::Decrypt(C::XXTEA::Encrypt(Bytes(size, 7), key), key), Bytes(size, 7));
    EXPECT_TRUE(C::XXTEA::Encrypt({}, key).empty());
    EXPECT_TRUE(C::XXTEA::Decrypt(C::XXTEA::Encrypt(ToBytes("hello world"), key), ToBytes("other")).empty());
}

TEST(CryptHelper, TheScrambleUndoesItself) {
    Bytes data = ToBytes("abcdef");
    CommonHelper::VxSimpleEncrypt(data, 4);
    EXPECT_NE(data[3], 'd');
    EXPECT_EQ(data[4], 'e');
    CommonHelper::VxSimpleDecrypt(data, 4);
    EXPECT_EQ(AsText(data), "abcdef");
    EXPECT_THROW(CommonHelper::VxSimpleEncrypt(data, 7), std::out_of_range);
}
