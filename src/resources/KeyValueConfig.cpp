#include "resources/KeyValueConfig.h"

#include <stdexcept>

#include "base/File.h"
#include "core/JsonHelper.h"
#include "core/LogHelper.h"
#include "resources/StreamCfgTool.h"

namespace Orvane::inline Config {

namespace {
    bool IsSimple(const Value& value) { return value.IsNumber() || value.IsText() || value.type() == Value::BOOL; }

    // The first element says what kind all have to be; whole numbers and reals are one kind.
    Value ListOf(const Value& value) {
        ValueList items;
        for (auto& item : value.list()) {
            auto& first = value[0];
            if (item.type() != first.type() && !(item.IsNumber() && first.IsNumber()))
                LogHelper::Error("array must same type");
            else if (item.IsList()) items.push_back(ListOf(item));
            else if (IsSimple(item)) items.push_back(item);
            else LogHelper::Error("base type element in array is invalid");
        }
        return items;
    }

    template <class T, class F> std::vector<T> All(const Value& list, F convert) {
        std::vector<T> items;
        for (auto& item : list.list()) items.push_back(T(convert(item)));
        return items;
    }
    int32_t ToInt(const Value& value) { return int32_t(StreamCfgTool::ToWhole(value, INT32_MIN, INT32_MAX)); }
}

KeyValueConfig::KeyValueConfig(std::string path) : mPath(std::move(path)) {
    if (auto text = ReadFile(mPath)) mBytes = ToBytes(*text);
    Parse();
}
KeyValueConfig::KeyValueConfig(Bytes bytes) : mBytes(std::move(bytes)) { Parse(); }

void KeyValueConfig::Parse() {
    if (mBytes.empty()) return;
    Merge(JsonHelper::ParseJsonFileEx(AsText(mBytes)));
    mBytes.clear();
}

void KeyValueConfig::Merge(const Value& data) {
    for (auto& [key, value] : data.map())
        if (key != COMMENT_KEY) AddKeyValue(key, value);
}

void KeyValueConfig::AddKeyValue(std::string_view key, const Value& value) {
    if (value.IsMap()) return LogHelper::Error("json not support object");
    if (!value.IsList() && !IsSimple(value)) return;
    if (keyValues.Has(key)) throw std::runtime_error("the key is there already: " + std::string(key));
    keyValues.Set(key, value.IsList() ? ListOf(value) : value);
}

const Value& KeyValueConfig::GetObj(std::string_view key) const {
    static const Value none;
    const Value* value = keyValues.Find(key);
    return value ? *value : none;
}

std::string KeyValueConfig::GetValue(std::string_view key) const {
    const Value& value = GetObj(key);
    return value.IsList() ? "" : StreamCfgTool::ToText(value);
}

int32_t KeyValueConfig::GetInt(std::string_view key, int32_t nValue) const {
    std::string text = GetValue(key);
    return text.empty() ? nValue : ToInt(text);
}

float KeyValueConfig::GetFloat(std::string_view key) const { return float(StreamCfgTool::ToReal(GetObj(key))); }
bool KeyValueConfig::GetBool(std::string_view key) const { return StreamCfgTool::ToBool(GetObj(key)); }

std::vector<std::string> KeyValueConfig::GetValues(std::string_view key) const {
    return All<std::string>(GetObj(key), StreamCfgTool::ToText);
}
std::vector<int32_t> KeyValueConfig::GetInts(std::string_view key) const { return All<int32_t>(GetObj(key), ToInt); }
std::vector<float> KeyValueConfig::GetFloats(std::string_view key) const {
    return All<float>(GetObj(key), StreamCfgTool::ToReal);
}
std::vector<bool> KeyValueConfig::GetBools(std::string_view key) const {
    return All<bool>(GetObj(key), StreamCfgTool::ToBool);
}

}
