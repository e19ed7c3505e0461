/*
 * Compares the key exchange, signing, hashing and block encryption with fixed values, and checks
 * what they do with input of the wrong size. Keys, challenges and secrets are eight raw bytes,
 * which the tests show as hex or base64.
 */
#include "net/SkynetCrypt.h"

#include <gtest/gtest.h>

#include "base/Text.h"

using namespace Orvane;

namespace {
std::string Hex(std::string_view bytes) { return SkynetCrypt::hexencode(bytes); }
const std::string CHALLENGE = "\1\2\3\4\5\6\7\x08", CLIENT_KEY = "\x11\x22\x33\x44\x55\x66\x77\x88";
const std::string SERVER_KEY = "\xa1\xb2\xc3\xd4\xe5\xf6\x07\x18";
}

TEST(SkynetCrypt, AgreesWithTheServer) {
    std::string ours = SkynetCrypt::dhexchange(CLIENT_KEY), theirs = SkynetCrypt::dhexchange(SERVER_KEY);
    EXPECT_EQ(SkynetCrypt::base64encode(ours), "ISkxwPmkUxg=");
    EXPECT_EQ(SkynetCrypt::base64encode(theirs), "2MxC/4DLpCE=");
    std::string secret = SkynetCrypt::dhsecret(theirs, CLIENT_KEY);
    EXPECT_EQ(Hex(secret), "220af18182d01c6f");
    // Each side combines the other's public half with its own key and gets the same secret.
    EXPECT_EQ(SkynetCrypt::dhsecret(ours, SERVER_KEY), secret);
    EXPECT_EQ(SkynetCrypt::base64encode(SkynetCrypt::hmac64(CHALLENGE, secret)), "Ikid9quz9Rc=");

    // The length is given because a literal with zero bytes would otherwise end at the first. Key
    // 1, lowest byte first, gives the base of the exchange itself, 5.
    EXPECT_EQ(SkynetCrypt::dhexchange(std::string("\1\0\0\0\0\0\0\0", 8)), std::string("\5\0\0\0\0\0\0\0", 8));
    std::string key = SkynetCrypt::randomkey(), other = SkynetCrypt::randomkey();
    EXPECT_NE(key, other);
    EXPECT_EQ(SkynetCrypt::dhsecret(SkynetCrypt::dhexchange(key), other),
              SkynetCrypt::dhsecret(SkynetCrypt::dhexchange(other), key));
}

TEST(SkynetCrypt, RefusesKeysOfTheWrongSize) {
    const std::string zero(8, 0);
    EXPECT_EQ(SkynetCrypt::dhexchange("1234567"), "");
    EXPECT_EQ(SkynetCrypt::dhsecret(CHALLENGE, "123456789"), "");
    EXPECT_EQ(SkynetCrypt::dhsecret("", CLIENT_KEY), "");
    EXPECT_EQ(SkynetCrypt::dhsecret(zero, CLIENT_KEY), "");
    EXPECT_EQ(SkynetCrypt::desencode("short", "text"), "");
    // Unlike the functions above, these two throw.
    EXPECT_ANY_THROW(SkynetCrypt::hmac64("1234567", CHALLENGE));
    EXPECT_ANY_THROW(SkynetCrypt::base64decode("AQI?"));
    // Seven bytes are two groups of three and one left over, which does not come back.
    EXPECT_EQ(SkynetCrypt::base64decode(SkynetCrypt::base64encode("1234567")), "123456");
}

TEST(SkynetCrypt, HashesText) {
    EXPECT_EQ(Hex(SkynetCrypt::hashkey("")),
              "05150000"
              "a7c6674e");
    EXPECT_EQ(SkynetCrypt::hashkey("\u00e9\u4e2d"), SkynetCrypt::hashkey("??")) << "one for each character";
}

// The values are those of the published cipher.
TEST(SkynetCrypt, EncryptsEachBlockByItself) {
    const std::string key = "\x01\x23\x45\x67\x89\xab\xcd\xef";
    // 24 characters fill three blocks, or 48 hex digits; the block of padding behind them is cut
    // off.
    EXPECT_EQ(Hex(SkynetCrypt::desencode(key, "Now is the time for all ")).substr(0, 48),
              "3fa40e8a984d4815"
              "6a271787ab8883f9"
              "893d51ec4b563b53");
    // Padding is added even to full blocks: 7 gives 8, but 8 gives 16.
    for (size_t length : {0, 7, 8, 15})
        EXPECT_EQ(SkynetCrypt::desencode(key, std::string(length, 'x')).size(), (length + 8) / 8 * 8);
}
