/*
 * Computes the key exchange, the digests and the DES encryption of the login on plain byte
 * strings. Two sides each raise a public number to their own key modulo P, so dhexchange followed
 * by dhsecret gives both the same secret. hashkey shrinks a text to the 8 bytes that hmac64 needs,
 * and hmac64 mixes them with a second key. The functions keep no state between calls.
 */
#define OPENSSL_SUPPRESS_DEPRECATED    // only the old interface runs a single step of MD5
#include "net/SkynetCrypt.h"

#include <cstdint>
#include <cstring>
#include <stdexcept>

#include <openssl/md5.h>
#include <openssl/rand.h>

#include "base/File.h"
#include "base/Text.h"
#include "core/CryptHelper.h"

namespace Orvane::inline Game {

namespace {
    constexpr size_t KEY_SIZE = 8;
    constexpr uint64_t P = 0xFFFFFFFFFFFFFFC5;    // the largest prime of 64 bits
    constexpr uint64_t GENERATOR = 5;

    uint64_t NumberOf(std::string_view key) {
        // Copied because key.data() may be unaligned. The caller must have checked that there are
        // 8 bytes.
        uint64_t number;
        std::memcpy(&number, key.data(), KEY_SIZE);
        return number;
    }
    std::string BytesOf(uint64_t number) { return {reinterpret_cast<const char*>(&number), KEY_SIZE}; }

    // Squares power once for each bit of exponent and multiplies it in where the bit is set:
    // exponent 5, binary 101, takes base and base^4, so base 5 gives 3125. The products need 128
    // bits before they are reduced.
    uint64_t PowModP(uint64_t base, uint64_t exponent) {
        unsigned __int128 power = base % P;
        uint64_t result = 1;
        for (; exponent; exponent >>= 1, power = power * power % P)
            if (exponent & 1) result = uint64_t(result * power % P);
        return result;
    }
}

std::string SkynetCrypt::randomkey() {
    std::string key(KEY_SIZE, 0);
    if (RAND_bytes(reinterpret_cast<uint8_t*>(key.data()), int(key.size())) != 1)
        throw std::runtime_error("no random numbers");
    // Catches the number 0, which dhsecret refuses, along with other keys whose bytes cancel out;
    // the lowest bit makes sure of a nonzero key.
    char all = 0;
    for (char c : key) all ^= c;
    if (all == 0) key[0] |= 1;
    return key;
}

std::string SkynetCrypt::dhexchange(std::string_view key) {
    return key.size() == KEY_SIZE ? BytesOf(PowModP(GENERATOR, NumberOf(key))) : "";
}

std::string SkynetCrypt::dhsecret(std::string_view publicValue, std::string_view key) {
    if (publicValue.size() != KEY_SIZE || key.size() != KEY_SIZE || !NumberOf(publicValue) || !NumberOf(key)) return "";
    return BytesOf(PowModP(NumberOf(publicValue), NumberOf(key)));
}

// One step of MD5 over both keys, repeated to a full block, without the final addition of the initial state.
std::string SkynetCrypt::hmac64(std::string_view x, std::string_view y) {
    if (x.size() < KEY_SIZE || y.size() < KEY_SIZE) throw std::invalid_argument("a key has less than 8 bytes");
    auto halvesSwapped = [](std::string_view key) { return std::string(key.substr(4, 4)).append(key.substr(0, 4)); };
    // 16 bytes four times make the 64 that MD5_Transform reads.
    std::string part = halvesSwapped(x) + halvesSwapped(y), block = part + part + part + part;
    MD5_CTX initial, state;
    MD5_Init(&initial);
    state = initial;
    MD5_Transform(&state, reinterpret_cast<const uint8_t*>(block.data()));
    // MD5_Transform has already added the initial values, hence the subtraction.
    uint32_t low = (state.C - initial.C) ^ (state.D - initial.D), high = (state.A - initial.A) ^ (state.B - initial.B);
    return BytesOf(uint64_t(high) << 32 | low);
}

std::string SkynetCrypt::hashkey(std::string_view text) {
    uint32_t djb = 5381, js = 1315423911;
    for (char c : CryptHelper::ToAscii(text)) {
        // For "a" this gives 5381 * 33 + 97 = 177670; longer texts wrap at 32 bits.
        djb = djb * 33 + uint8_t(c);
        js ^= (js << 5) + uint8_t(c) + (js >> 2);
    }
    return BytesOf(uint64_t(js) << 32 | djb);
}

std::string SkynetCrypt::desencode(std::string_view key, std::string_view text) {
    if (key.size() != KEY_SIZE) return "";
    // The 0x80 marks where the text ends, and zeros fill the last block: 7 characters make 8
    // bytes, 8 make 16.
    Bytes data = ToBytes(CryptHelper::ToAscii(text) + '\x80');
    data.resize((data.size() + 7) / 8 * 8);
    return std::string(AsText(CryptHelper::DESEncryptBlocks(data, key)));
}

std::string SkynetCrypt::base64encode(std::string_view bytes) { return ToBase64(bytes); }

std::string SkynetCrypt::base64decode(std::string_view text) {
    auto bytes = FromBase64(text);
    if (!bytes) throw std::invalid_argument("the text is no base64");
    bytes->resize(bytes->size() / 2 * 2);
    return *bytes;
}

std::string SkynetCrypt::hexencode(std::string_view bytes) { return ToHex(bytes.data(), bytes.size()); }

}
