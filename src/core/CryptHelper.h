#pragma once
#include <string>
#include <string_view>

#include "base/Value.h"

namespace Orvane {

// Encodings and ciphers. What fails throws, but for DES, which logs the reason. Any thread.
class CryptHelper {
public:
    static Bytes key;    // AES: 32 bytes, and 16; given to the client at its start as hexadecimal
    static Bytes iv;     // texts in the variables ORVANE_AES_KEY and ORVANE_AES_IV

    static std::string ToAscii(std::string_view text);        // other characters become "?"
    static std::string Base64Encode(std::string_view str);    // of ToAscii
    static std::string Base64Decode(std::string_view str);
    static Bytes AESEncrypt(const Bytes& buff);    // 256 bits, CBC
    static Bytes AESDecrypt(const Bytes& buff);
    // Hexadecimal; "" on failure.
    static std::string DESEncrypt(std::string_view strEncryptString, std::string_view key);
    static std::string DESDecrypt(std::string_view strDecryptString, std::string_view key);
    // For these two, key and iv have 8 bytes each. They throw on failure.
    static Bytes DESEncryptBlocks(const Bytes& buff, std::string_view key);    // each 8 bytes by themselves
    static Bytes DESDecryptCBC(const Bytes& buff, std::string_view key, std::string_view iv);
    static void SimpleEncrypt(Bytes& buff);    // CommonHelper::VxSimpleEncrypt over the whole buffer
    static void SimpleDecrypt(Bytes& buff);

    class XXTEA {
    public:
        static Bytes Encrypt(const Bytes& Data, const Bytes& Key);
        static Bytes Decrypt(const Bytes& Data, const Bytes& Key);    // empty when the key is wrong or the data damaged
    };
};

}
