#include "engine/system/Settings.h"

#include <cstdio>

#include "base/File.h"
#include "base/Json.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    ValueMap& values = *new ValueMap;
    std::string path;    // "": not loaded yet
    bool isChanged = false;

    ValueMap& Loaded() {
        if (path.empty()) Settings::Load();
        return values;
    }
    const Value& Get(std::string_view key) {
        static const Value none;
        const Value* value = Loaded().Find(key);
        return value ? *value : none;
    }
    void Set(std::string_view key, Value value) {
        Value& known = Loaded()[key];
        if (known == value) return;
        known = std::move(value);
        isChanged = true;
    }
}

int64_t Settings::GetInt(std::string_view key, int64_t otherwise) { return Get(key).ToLong(otherwise); }
float Settings::GetFloat(std::string_view key, float otherwise) { return Get(key).ToFloat(otherwise); }
std::string Settings::GetText(std::string_view key, std::string_view otherwise) {
    const Value& value = Get(key);
    return value.IsNone() ? std::string(otherwise) : value.ToText();
}
void Settings::SetInt(std::string_view key, int64_t value) { Set(key, value); }
void Settings::SetFloat(std::string_view key, float value) { Set(key, value); }
void Settings::SetText(std::string_view key, std::string_view value) { Set(key, value); }

bool Settings::Has(std::string_view key) { return Loaded().Has(key); }
void Settings::Delete(std::string_view key) { isChanged |= Loaded().Remove(key); }

bool Settings::Save() {
    if (!isChanged) return true;
    if (!WriteFile(path, Json::Write(values, 2))) {
        Log::Error("Can not write the settings: " + path);
        return false;
    }
    isChanged = false;
    return true;
}

void Settings::Load() {
    path = JoinPath(App::persistentPath, "settings.json");
    values.clear();
    isChanged = false;
    auto text = ReadFile(path);
    if (!text) return;
    Value read;
    if (Json::TryParse(*text, read) && read.IsMap()) values = read.map();
    else {
        Log::Error("The settings file " + path +
                   " is damaged: it is kept as settings.json.damaged, and all settings are lost");
        rename(path.c_str(), (path + ".damaged").c_str());
    }
}

}
