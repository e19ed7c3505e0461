#pragma once
#include <string>
#include <string_view>

namespace Orvane::inline Game {

// The ciphers of the login. Keys, secrets and digests are plain bytes, little-endian where they are numbers.
class SkynetCrypt {
public:
    // The exchange of keys. Empty when a key isn't 8 bytes long, or is 0 where that gives away the secret.
    static std::string randomkey();
    static std::string dhexchange(std::string_view key);                                // the public value for this key
    static std::string dhsecret(std::string_view publicValue, std::string_view key);    // the shared secret

    static std::string hmac64(std::string_view x, std::string_view y);    // throws when one has less than 8 bytes
    static std::string hashkey(std::string_view text);                    // 8 bytes
    static std::string desencode(std::string_view key, std::string_view text);    // empty when the key hasn't 8 bytes

    static std::string base64encode(std::string_view bytes);
    static std::string base64decode(std::string_view text);    // an odd last byte is dropped; throws
    static std::string hexencode(std::string_view bytes);
};

}
