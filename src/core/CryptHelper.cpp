/*
 * Turns text and bytes into encoded or encrypted forms and back. The AES and DES methods meet in
 * Cipher, which checks the key and vector lengths and drives OpenSSL; the text versions of DES add
 * hexadecimal and zero filling around it. XXTEA is worked out here on 32-bit words, with the
 * data's length stored as a last word. The AES key and vector are shared static state, read from
 * the environment before main.
 */
#include "core/CryptHelper.h"

#include <openssl/evp.h>

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <span>
#include <stdexcept>

#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"

namespace Orvane {

namespace {
    // A last odd digit is passed over.
    Bytes FromHex(std::string_view text) {
        // "ABC" gives the single byte 0xAB.
        Bytes bytes(text.size() / 2);
        for (size_t i = 0; i < bytes.size(); ++i) {
            const char* digits = &text[i * 2];
            // Both digits must be consumed: "4G" stops after the 4 and throws.
            if (std::from_chars(digits, digits + 2, bytes[i], 16).ptr != digits + 2)
                throw std::runtime_error("not hexadecimal");
        }
        return bytes;
    }

    // Runs during static initialisation, where an escaping exception would end the program, so a
    // malformed text is reported and gives an empty result, as an unset variable does. Cipher then
    // refuses the empty key by its length.
    Bytes Variable(const char* name) {
        const char* text = getenv(name);
        try {
            return FromHex(text ? text : "");
        } catch (const std::exception& error) { fprintf(stderr, "%s: %s\n", name, error.what()); }
        return {};
    }

    Bytes Cipher(const EVP_CIPHER* cipher, bool encrypts, std::span<const uint8_t> data, const Bytes& key,
                 const Bytes& iv, bool isPadded) {
        // OpenSSL gets bare pointers and reads as many bytes as the cipher needs, so short buffers
        // must be stopped here. ECB takes no vector, so its expected length is 0.
        if (key.size() != size_t(EVP_CIPHER_get_key_length(cipher)) ||
            iv.size() != size_t(EVP_CIPHER_get_iv_length(cipher)))
            throw std::runtime_error("the key or initialisation vector has the wrong length");
        std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
        // Padding can make the output up to one block longer than the input.
        Bytes result(data.size() + EVP_MAX_BLOCK_LENGTH);
        int first = 0, last = 0;
        // The chain stops at the first failing call. The final one fails when unpadded data isn't
        // a whole number of blocks, or when the padding found in decryption is malformed.
        bool isGood = EVP_CipherInit_ex(context.get(), cipher, nullptr, key.data(), iv.data(), encrypts) == 1 &&
                      EVP_CIPHER_CTX_set_padding(context.get(), isPadded) == 1 &&
                      EVP_CipherUpdate(context.get(), result.data(), &first, data.data(), int(data.size())) == 1 &&
                      EVP_CipherFinal_ex(context.get(), result.data() + first, &last) == 1;
        if (!isGood) throw std::runtime_error("the data doesn't fit the cipher");
        result.resize(size_t(first + last));
        return result;
    }

    // DES is triple DES with the same key three times.
    Bytes DesKey(std::string_view key) { return ToBytes(std::string(key).append(key).append(key)); }

    // Without padding, the data has to be a multiple of 8 bytes long.
    Bytes DesBlocks(bool encrypts, const Bytes& data, std::string_view key) {
        return Cipher(EVP_des_ede3_ecb(), encrypts, data, DesKey(key), {}, false);
    }

    Bytes Des(bool encrypts, const Bytes& data, std::string_view key) {
        // Longer keys are cut here, so only their beginning matters; a character of several bytes
        // makes the size differ from 8.
        auto eight = FirstChars(key, 8);
        if (eight.size() != 8) throw std::runtime_error("the DES key has to begin with 8 characters of one byte");
        return DesBlocks(encrypts, data, eight);
    }

    using Words = std::vector<uint32_t>;
    // The first byte goes into the lowest bits: 01 02 03 04 05 becomes 0x04030201 and 0x00000005.
    Words ToWords(const Bytes& bytes) {
        Words words((bytes.size() + 3) / 4);
        for (size_t i = 0; i < bytes.size(); ++i) words[i / 4] |= uint32_t(bytes[i]) << 8 * (i % 4);
        return words;
    }
    // The words must hold at least size bytes; what lies beyond is dropped.
    Bytes FromWords(const Words& words, size_t size) {
        Bytes bytes(size);
        for (size_t i = 0; i < size; ++i) bytes[i] = uint8_t(words[i / 4] >> 8 * (i % 4));
        return bytes;
    }

    // Corrected Block TEA.
    void Xxtea(bool encrypts, Words& v, Words key) {
        constexpr uint32_t DELTA = 0x9E3779B9;
        // Short keys are filled up with zero words. Of longer ones only the first four words
        // count, as the index in mix stays within 0 to 3.
        key.resize(std::max(key.size(), size_t(4)));
        size_t n = v.size();
        if (n < 2) return;
        // Short data gets more rounds: 32 for 2 words, 6 for 60.
        auto rounds = uint32_t(6 + 52 / n);
        // Decryption starts from the sum that encryption ends with; both wrap at 32 bits.
        uint32_t sum = encrypts ? 0 : rounds * DELTA;
        // Reads the neighbours of v[i] but never v[i] itself, so subtracting the same mix undoes
        // the addition.
        auto mix = [&](size_t i) {
            uint32_t y = v[(i + 1) % n], z = v[(i + n - 1) % n];
            return ((z >> 5 ^ y << 2) + (y >> 3 ^ z << 4)) ^ ((sum ^ y) + (key[(i & 3) ^ (sum >> 2 & 3)] ^ z));
        };
        while (rounds-- > 0) {
            if (encrypts) {
                sum += DELTA;
                for (size_t i = 0; i < n; ++i) v[i] += mix(i);
            } else {
                // Goes backwards, and lowers sum only afterwards, so that each word meets the same
                // neighbours and sum as in encryption.
                for (size_t i = n; i-- > 0;) v[i] -= mix(i);
                sum -= DELTA;
            }
        }
    }
}

Bytes CryptHelper::key = Variable("ORVANE_AES_KEY");
Bytes CryptHelper::iv = Variable("ORVANE_AES_IV");

std::string CryptHelper::ToAscii(std::string_view text) {
    std::string ascii;
    // Works on characters rather than bytes, so a character of several bytes becomes one "?".
    for (char32_t c : ToChars(text)) ascii += c < 128 ? char(c) : '?';
    return ascii;
}

std::string CryptHelper::Base64Encode(std::string_view str) { return ToBase64(ToAscii(str)); }

std::string CryptHelper::Base64Decode(std::string_view str) {
    auto decoded = FromBase64(str);
    if (!decoded) throw std::runtime_error("not Base64");
    // Here each byte above 127 is replaced, so binary content doesn't survive the decoding.
    for (char& c : *decoded)
        if (uint8_t(c) > 127) c = '?';
    return *decoded;
}

Bytes CryptHelper::AESEncrypt(const Bytes& buff) { return Cipher(EVP_aes_256_cbc(), true, buff, key, iv, true); }
Bytes CryptHelper::AESDecrypt(const Bytes& buff) { return Cipher(EVP_aes_256_cbc(), false, buff, key, iv, true); }

std::string CryptHelper::DESEncrypt(std::string_view strEncryptString, std::string_view key) {
    try {
        Bytes data = ToBytes(strEncryptString);
        // Fills up with zero bytes to whole blocks: 5 bytes become 8, while 8 stay 8.
        data.resize((data.size() + 7) / 8 * 8);
        Bytes result = Des(true, data, key);
        return ToHex(result.data(), result.size(), true);
    } catch (const std::exception& error) {
        LogHelper::Error(Format("DESEncrypt: {0}", error.what()));
        return "";
    }
}

std::string CryptHelper::DESDecrypt(std::string_view strDecryptString, std::string_view key) {
    try {
        std::string text(AsText(Des(false, FromHex(strDecryptString), key)));
        // Takes off the zero filling, along with any zeros that ended the text itself. If there is
        // nothing but zeros, npos + 1 wraps to 0 and the text becomes empty.
        text.resize(text.find_last_not_of('\0') + 1);
        return text;
    } catch (const std::exception& error) {
        LogHelper::Error(Format("DESDecrypt: {0}", error.what()));
        return "";
    }
}

Bytes CryptHelper::DESEncryptBlocks(const Bytes& buff, std::string_view key) { return DesBlocks(true, buff, key); }

// Unlike the block version, this expects padded data and removes the padding.
Bytes CryptHelper::DESDecryptCBC(const Bytes& buff, std::string_view key, std::string_view iv) {
    return Cipher(EVP_des_ede3_cbc(), false, buff, DesKey(key), ToBytes(iv), true);
}

void CryptHelper::SimpleEncrypt(Bytes& buff) { CommonHelper::VxSimpleEncrypt(buff, buff.size()); }
void CryptHelper::SimpleDecrypt(Bytes& buff) { CommonHelper::VxSimpleDecrypt(buff, buff.size()); }

Bytes CryptHelper::XXTEA::Encrypt(const Bytes& Data, const Bytes& Key) {
    if (Data.empty()) return Data;
    Words words = ToWords(Data);
    // Decrypt needs the length to cut off the filling: 5 bytes make 2 words, and with this one the
    // result has 12 bytes.
    words.push_back(uint32_t(Data.size()));
    Xxtea(true, words, ToWords(Key));
    return FromWords(words, words.size() * 4);
}

Bytes CryptHelper::XXTEA::Decrypt(const Bytes& Data, const Bytes& Key) {
    if (Data.empty()) return Data;
    Words words = ToWords(Data);
    Xxtea(false, words, ToWords(Key));
    size_t size = words.back();
    // The length can't exceed the room in the words before it: with 12 bytes of input, a size
    // above 8 gives an empty result.
    return size > (words.size() - 1) * 4 ? Bytes() : FromWords(words, size);
}

}
