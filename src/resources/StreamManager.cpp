#include "resources/StreamManager.h"

#include "core/LogHelper.h"

namespace Orvane {

void StreamManager::AddTable(std::string_view name, std::string bytes) {
    auto [table, isNew] = sTables.try_emplace(std::string(name));
    if (isNew) table->second.bytes = std::move(bytes);
    else LogHelper::Error("================>repeated key is:" + table->first);
}

StreamManager::Table* StreamManager::FindTable(std::string_view name) {
    auto found = sTables.find(name);
    if (found == sTables.end()) return nullptr;
    Table& table = found->second;
    if (!table.bytes.empty()) {
        table.root = FlxValue::Parse(table.bytes);
        table.rows = table.root.AsMap();
        std::string().swap(table.bytes);
    }
    return &table;
}

FlxValue StreamManager::GetFlxValueData(std::string_view sFile) {
    Table* table = FindTable(sFile);
    return table ? table->root : FlxValue();
}
FlxMap StreamManager::GetFlxConfigData(std::string_view sFile, std::string_view skey) {
    Table* table = FindTable(sFile);
    return table ? table->rows[skey].AsMap() : FlxMap();
}
FlxVector StreamManager::GetFlxConfigVector(std::string_view sFile, std::string_view skey) {
    Table* table = FindTable(sFile);
    return table ? table->rows[skey].AsVector() : FlxVector();
}

std::string StreamManager::GetConfigText(const std::string& fileName) {
    return fileName.empty() ? "" : GetFlxValueData(fileName).ToJson();
}

}
