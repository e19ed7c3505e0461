/*
 * Reads typed members out of parsed JSON, and edits JSON trees by key or by slash-separated path.
 * The getters look a member up through Member, which logs a wrong kind but still returns it; those
 * that convert to a plain type then pass it to Require, which throws. Array getters convert
 * element by element through All. What a missing key gives differs from getter to getter, so check
 * the one in question before swapping them.
 */
#include "core/JsonHelper.h"

#include <algorithm>

#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"

namespace Orvane {

namespace {
    using IsKind = bool (*)(const Value&);

    // A long passes when its value survives as an int: 5 does, 3000000000 doesn't.
    bool IsInt(const Value& value) {
        return value.type() == Value::INT || (value.type() == Value::LONG && value.ToLong() == value.ToInt());
    }
    bool IsDouble(const Value& value) { return value.type() == Value::DOUBLE; }
    bool IsBool(const Value& value) { return value.type() == Value::BOOL; }
    bool IsText(const Value& value) { return value.IsText(); }
    bool IsMap(const Value& value) { return value.IsMap(); }
    bool IsList(const Value& value) { return value.IsList(); }

    // Null when it is missing.
    const Value* Member(const Value& jsonData, std::string_view key, const char* read) {
        // Only logs; the lookup below still takes place.
        if (!jsonData.IsMap()) LogHelper::Error(Format("JsonHelper {0} 传的jsonData只能是个字典", read));
        return jsonData.map().Find(key);
    }
    const Value* Member(const Value& jsonData, std::string_view key, const char* read, IsKind isKind,
                        const char* kind) {
        auto member = Member(jsonData, key, read);
        // The member is returned in spite of the mismatch, which leaves it to the caller to throw
        // or to pass it on.
        if (member && !isKind(*member)) LogHelper::Error(Format("JsonHelper {0} 对应的key值不是{1}类型", read, kind));
        return member;
    }
    // The message quotes at most the first 100 bytes of the value, to keep it short.
    const Value& Require(const Value& value, IsKind isKind) {
        if (isKind(value)) return value;
        throw std::runtime_error("a JSON value of another kind was expected: " + Json::Write(value).substr(0, 100));
    }

    template <class T> std::vector<T> All(const Value& jsonData, T (*convert)(const Value&)) {
        // Keeps the order of the list. If one element's conversion throws, the whole result is
        // lost.
        std::vector<T> all;
        for (auto& element : jsonData.list()) all.push_back(convert(element));
        return all;
    }
    template <class T>
    std::vector<T> AllOf(const Value& jsonData, std::string_view key, std::vector<T> (*convert)(const Value&)) {
        auto member = Member(jsonData, key, "GetArray");
        // A missing key gives an empty vector without calling convert. The member's kind isn't
        // checked here, so that is up to convert.
        return member ? convert(*member) : std::vector<T>();
    }
    void CheckList(const Value& jsonData) {
        if (!jsonData.IsList()) LogHelper::Error("JsonHelper GetArray 对应的key值不是array类型");
    }

    // Follows "a/b/c" one step at a time and removes only c from its parent. If a step is missing,
    // nothing changes. A key that contains a slash can't be reached this way.
    void RemovePath(Value& at, std::string_view path) {
        size_t slash = path.find('/');
        std::string_view key = path.substr(0, slash);
        if (!at.Has(key)) return;
        // Has was true above, so Find has a member to return.
        if (slash == path.npos) at.EditMap().Remove(key);
        else RemovePath(*at.EditMap().Find(key), path.substr(slash + 1));
    }
}

bool JsonHelper::ContainsKey(const Value& jsonData, std::string_view key) { return jsonData.Has(key); }

// A missing key gives 0, a member of another kind throws.
int32_t JsonHelper::GetInt(const Value& jsonData, std::string_view key) {
    auto member = Member(jsonData, key, "GetInt", IsInt, "int");
    return member ? Require(*member, IsInt).ToInt() : 0;
}

double JsonHelper::GetDouble(const Value& jsonData, std::string_view key) {
    auto member = Member(jsonData, key, "GetDouble", IsDouble, "double");
    // A missing key becomes an empty Value, which Require refuses, so unlike GetInt this throws.
    // An integer member is refused as well.
    return Require(member ? *member : Value(), IsDouble).ToDouble();
}

bool JsonHelper::GetBool(const Value& jsonData, std::string_view key) {
    auto member = Member(jsonData, key, "GetBool", IsBool, "boolean");
    return member && Require(*member, IsBool).ToBool();
}

std::optional<std::string> JsonHelper::GetString(const Value& jsonData, std::string_view key) {
    // Comes first so that a null member, or a null jsonData, counts as missing without an error
    // being logged or thrown.
    if (jsonData.IsNone() || (jsonData.Has(key) && jsonData[key].IsNone())) return {};
    auto member = Member(jsonData, key, "GetString", IsText, "string");
    return member ? std::optional(Require(*member, IsText).text()) : std::nullopt;
}

Value JsonHelper::GetObject(const Value& jsonData, std::string_view key) {
    if (jsonData.IsNone()) return {};
    auto member = Member(jsonData, key, "GetObject", IsMap, "object");
    // No Require here: a member of another kind is logged and still returned, so callers have to
    // check what they get. GetArray does the same.
    return member ? *member : Value();
}

Value JsonHelper::GetArray(const Value& jsonData, std::string_view key) {
    auto member = Member(jsonData, key, "GetArray", IsList, "array");
    return member ? *member : Value();
}

float JsonHelper::GetFloat(const Value& jsonData, std::string_view key) {
    // Only a missing key gives -1. A null member, or one that isn't a number, gives 0 through
    // ConvertToFloat.
    return jsonData.Has(key) ? ConvertToFloat(jsonData[key]) : -1;
}

Vector3 JsonHelper::GetVector3(const Value& jsonData, std::string_view key) {
    Value member = GetArray(jsonData, key);
    return member.IsNone() ? Vector3() : ConvertToVector3(member);
}

std::vector<bool> JsonHelper::GetBoolArray(const Value& jsonData) {
    return All<bool>(jsonData, [](const Value& element) { return Require(element, IsBool).ToBool(); });
}
std::vector<bool> JsonHelper::GetBoolArray(const Value& jsonData, std::string_view key) {
    return AllOf<bool>(jsonData, key, GetBoolArray);
}

std::vector<int32_t> JsonHelper::GetIntArray(const Value& jsonData) {
    return All<int32_t>(jsonData, [](const Value& element) { return Require(element, IsInt).ToInt(); });
}
std::vector<int32_t> JsonHelper::GetIntArray(const Value& jsonData, std::string_view key) {
    // Goes through GetArray rather than AllOf, so a wrong kind is logged; a missing key reaches
    // the other overload as an empty Value.
    return GetIntArray(GetArray(jsonData, key));
}

std::vector<float> JsonHelper::GetFloatArray(const Value& jsonData) {
    // Logs without stopping, so the conversion goes ahead regardless.
    CheckList(jsonData);
    return All<float>(jsonData, ConvertToFloat);
}
std::vector<float> JsonHelper::GetFloatArray(const Value& jsonData, std::string_view key) {
    return AllOf<float>(jsonData, key, GetFloatArray);
}

std::vector<std::string> JsonHelper::ConvertStringArray(const Value& jsonData) {
    CheckList(jsonData);
    return All<std::string>(jsonData, [](const Value& element) { return Require(element, IsText).text(); });
}
std::vector<std::string> JsonHelper::ConvertStringArray(const Value& jsonData, std::string_view key) {
    return AllOf<std::string>(jsonData, key, ConvertStringArray);
}

float JsonHelper::ConvertToFloat(const Value& jsonData) {
    // Null quietly counts as 0; other kinds that aren't numbers give 0 too, but are logged.
    if (!jsonData.IsNumber() && !jsonData.IsNone())
        LogHelper::Error("JsonHelper GetFloat 参数jsonData必须是int或者double类型");
    return jsonData.IsNumber() ? jsonData.ToFloat() : 0;
}

Vector3 JsonHelper::ConvertToVector3(const Value& jsonData) {
    if (jsonData.IsMap())
        return {ConvertToFloat(jsonData["x"]), ConvertToFloat(jsonData["y"]), ConvertToFloat(jsonData["z"])};
    // Takes the first three elements and ignores the rest; [1, 2] is too short and ends in the
    // error below.
    if (jsonData.size() > 2)
        return {ConvertToFloat(jsonData[0]), ConvertToFloat(jsonData[1]), ConvertToFloat(jsonData[2])};
    LogHelper::Error("JsonHelper:ConvertToVector3 failure");
    return {};
}

Value JsonHelper::ReadScrambledFile(const std::string& path) {
    std::string text = CommonHelper::ReadTxtFile(path);
    Bytes bytes = ToBytes(text);
    CommonHelper::VxSimpleDecrypt(bytes, bytes.size());
    Value read;
    // Tries the unscrambled bytes first and then the text as it was read, so a plain JSON file
    // loads too. The bytes are a separate copy, which keeps text intact for the second try.
    if (!Json::TryParse(AsText(bytes), read) || !read.IsMap()) Json::TryParse(text, read);
    return read.IsMap() ? read : Value();
}

ValueMap JsonHelper::ParseJsonFileEx(std::string_view bytes) {
    if (Trim(bytes).empty()) return {};
    Value root = Json::Parse(bytes);
    // A null root gives an empty map, while a root of another kind, such as a list, throws.
    return root.IsNone() ? ValueMap() : Require(root, IsMap).map();
}

bool JsonHelper::SaveJsonData(Value& rootJsonData, std::string_view keyPath, Value newJsonData) {
    // An empty value is accepted so that missing steps of the path can become maps. Something else
    // in the way stops the call: with {"a": 1}, the path "a/b" returns false and leaves the 1 in
    // place.
    if (!rootJsonData.IsMap() && !rootJsonData.IsNone()) return false;
    size_t slash = keyPath.find('/');
    std::string_view key = keyPath.substr(0, slash);
    if (slash != keyPath.npos)
        return SaveJsonData(rootJsonData.EditMap()[key], keyPath.substr(slash + 1), std::move(newJsonData));
    rootJsonData.Set(key, std::move(newJsonData));
    return true;
}

Value JsonHelper::DeleteKey(Value data, const std::vector<std::string>& keys) {
    // Looks at the top level only; keys that aren't there are passed over.
    for (auto& key : keys)
        if (data.Has(key)) data.EditMap().Remove(key);
    return data;
}

Value JsonHelper::DeleteKey(Value jsonData, std::string_view key) {
    return DeleteKey(std::move(jsonData), std::vector{std::string(key)});
}

Value JsonHelper::DeleteKeyPaths(Value rootJsonData, const std::vector<std::string>& keyPaths) {
    // Paths are taken in order, so after "a" the path "a/b" finds nothing left to remove.
    for (auto& path : keyPaths) RemovePath(rootJsonData, path);
    return rootJsonData;
}

Value JsonHelper::DeleteArrKey(Value data, const std::vector<std::string>& keys, std::string_view checkKey) {
    if (data.IsList())
        std::erase_if(data.EditList(), [&](const Value& element) {
            // Elements without checkKey stay. The comparison uses ToText, so the element's value
            // needn't be a string. Data that isn't a list comes back unchanged.
            return element.Has(checkKey) && std::ranges::count(keys, element[checkKey].ToText());
        });
    return data;
}

int32_t JsonHelper::GetArrDataIndex(const Value& data, std::string_view checkKey, std::string_view checkValue) {
    // The first match wins when several elements have the same value.
    for (size_t i = 0; i < data.list().size(); ++i)
        if (data[i].Has(checkKey) && data[i][checkKey].ToText() == checkValue) return int32_t(i);
    return -1;
}

std::string JsonHelper::PrettyPrintJson(const Value& obj, bool pretty) { return Json::Write(obj, pretty ? 4 : -1); }

}
