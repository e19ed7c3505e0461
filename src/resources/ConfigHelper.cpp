#include "resources/ConfigHelper.h"

#include <charconv>

#include "resources/StreamManager.h"

namespace Orvane {

namespace {
    struct Digits {    // a number as a row key
        char text[20];
        size_t size;
        explicit Digits(int64_t key) : size(size_t(std::to_chars(text, text + sizeof text, key).ptr - text)) {}
        operator std::string_view() const { return {text, size}; }
    };

    std::string PathOf(const FlxMap& row, std::string_view name) {
        FlxValue folder = row["path"], file = row[name];
        if (folder.AsString().empty() || file.AsString().empty()) return {};
        return std::string(folder.AsString()).append("/").append(file.AsString());
    }
}

FlxMap ConfigHelper::GetFlxConfig(std::string_view fileName, int64_t key) {
    return StreamManager::Instance()->GetFlxConfigData(fileName, Digits(key));
}
FlxMap ConfigHelper::GetFlxConfig(std::string_view fileName, std::string_view key) {
    return StreamManager::Instance()->GetFlxConfigData(fileName, key);
}
FlxValue ConfigHelper::GetFlxConfigValue(std::string_view fileName) {
    return StreamManager::Instance()->GetFlxValueData(fileName);
}
FlxVector ConfigHelper::GetFlxConfigVector(std::string_view fileName, int32_t key) {
    return StreamManager::Instance()->GetFlxConfigVector(fileName, Digits(key));
}
FlxVector ConfigHelper::GetFlxConfigVectorStrKey(std::string_view fileName, std::string_view key) {
    return StreamManager::Instance()->GetFlxConfigVector(fileName, key);
}

FlxMap ConfigHelper::GetMapConfig(int32_t mapId) {
    FlxMap row = GetFlxConfig("world", mapId);
    return row.length() != 0 ? row : GetFlxConfig("level", mapId);
}

int32_t ConfigHelper::GetProfSex(int32_t prof) {
    FlxMap row = GetFlxConfig("player", prof);
    return row.length() ? row["sex"].AsInt() : 1;
}

std::string ConfigHelper::GetModelPath(const FlxMap& modelConfig) { return PathOf(modelConfig, "modelPrefabName"); }
std::string ConfigHelper::GetModelMotionPath(const FlxMap& modelConfig) {
    return PathOf(modelConfig, "motionPrefabName");
}

}
