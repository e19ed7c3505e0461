#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Value.h"

namespace Orvane::inline Config {

// A flat table of names and values from a JSON object: whole numbers, reals, texts, truth values, and lists of them.
class KeyValueConfig {
public:
    static constexpr const char* COMMENT_KEY = "--";    // its entries are passed over

    KeyValueConfig() = default;
    explicit KeyValueConfig(std::string path);
    explicit KeyValueConfig(Bytes bytes);
    virtual ~KeyValueConfig() = default;
    virtual void Parse();    // throws when the text is no JSON object or names a key twice

    void Merge(const Value& data);
    void AddKeyValue(std::string_view key, const Value& value);    // throws when the key is there
    void SetValue(std::string_view key, std::string_view value) { keyValues.Set(key, value); }

    const Value& GetObj(std::string_view key) const;
    std::string GetValue(std::string_view key) const;    // "" when it is missing
    int32_t GetInt(std::string_view key, int32_t nValue) const;
    float GetFloat(std::string_view key) const;
    bool GetBool(std::string_view key) const;
    std::vector<std::string> GetValues(std::string_view key) const;
    std::vector<int32_t> GetInts(std::string_view key) const;
    std::vector<float> GetFloats(std::string_view key) const;
    std::vector<bool> GetBools(std::string_view key) const;

protected:
    ValueMap keyValues;
    std::string mPath;
    Bytes mBytes;    // waiting for Parse
};

}
