#pragma once
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "base/Json.h"

namespace Orvane {

// Reads JSON strictly. A value of another kind than asked for is logged, and then the read throws. A key that is
// missing gives 0, false, none or nothing.
class JsonHelper {
public:
    static bool ContainsKey(const Value& jsonData, std::string_view key);
    static int32_t GetInt(const Value& jsonData, std::string_view key);
    static double GetDouble(const Value& jsonData, std::string_view key);    // throws when it is missing
    static bool GetBool(const Value& jsonData, std::string_view key);
    static std::optional<std::string> GetString(const Value& jsonData, std::string_view key);
    static Value GetObject(const Value& jsonData, std::string_view key);
    static Value GetArray(const Value& jsonData, std::string_view key);
    static float GetFloat(const Value& jsonData, std::string_view key);    // -1 when it is missing
    static Vector3 GetVector3(const Value& jsonData, std::string_view key);

    static std::vector<bool> GetBoolArray(const Value& jsonData);
    static std::vector<bool> GetBoolArray(const Value& jsonData, std::string_view key);
    static std::vector<int32_t> GetIntArray(const Value& jsonData);
    static std::vector<int32_t> GetIntArray(const Value& jsonData, std::string_view key);
    static std::vector<float> GetFloatArray(const Value& jsonData);
    static std::vector<float> GetFloatArray(const Value& jsonData, std::string_view key);
    static std::vector<std::string> ConvertStringArray(const Value& jsonData);
    static std::vector<std::string> ConvertStringArray(const Value& jsonData, std::string_view key);

    static float ConvertToFloat(const Value& jsonData);        // of any number; others are logged, and 0
    static Vector3 ConvertToVector3(const Value& jsonData);    // [x, y, z] or {"x", "y", "z"}

    static ValueMap ParseJsonFileEx(std::string_view bytes);    // throws on failure
    // A file that was encrypted by VxSimpleEncrypt, or a plain one; none when it is neither.
    static Value ReadScrambledFile(const std::string& path);

    // Key paths are like "a/b/c". Only SaveJsonData changes what it is given; it makes the objects that are missing,
    // and is false when something else stands in the way.
    static bool SaveJsonData(Value& rootJsonData, std::string_view keyPath, Value newJsonData);
    static Value DeleteKey(Value data, const std::vector<std::string>& keys);
    static Value DeleteKey(Value jsonData, std::string_view key);
    static Value DeleteKeyPaths(Value rootJsonData, const std::vector<std::string>& keyPaths);
    // Without the elements whose member `checkKey` is one of `keys`.
    static Value DeleteArrKey(Value data, const std::vector<std::string>& keys, std::string_view checkKey);
    // -1 when there is none.
    static int32_t GetArrDataIndex(const Value& data, std::string_view checkKey, std::string_view checkValue);

    static std::string PrettyPrintJson(const Value& obj, bool pretty);
    template <class T> static T ToObject(std::string_view text) {    // of a class that names its fields
        T object;
        if (!ReadFields(object, Json::Parse(text))) throw std::runtime_error("the JSON text doesn't fit the object");
        return object;
    }
};

}
