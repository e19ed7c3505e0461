/*
 * Loads the config tables as raw bytes and parses each one when it is first looked up. ReLoad runs
 * LoadFirst, which adds the loaded flag and the final event to what LoadTables does;
 * LoadAllConfigTextAssets runs LoadTables alone. The tables and the scene's distribution are
 * static, while the state of loading belongs to the instance and is what DoClean resets.
 */
#include "resources/StreamManager.h"

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "resources/ParamConfigHelper.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

void StreamManager::DoClean() {
    // ReLoad does nothing while this flag or mLoad is set, so both have to go before it can load
    // again.
    mFirstLoaded = false;
    if (mLoad) mLoad->Stop();    // those tables are for the last login
    mLoad = {};
}

Task<> StreamManager::LoadFirst() {
    if (!co_await LoadTables()) throw std::runtime_error("the tables can't be loaded");    // the next call tries again
    // The state is set before the event, so that its listeners find firstLoaded true and isLoading
    // false.
    mFirstLoaded = true;
    mLoad = {};
    GlobalContext::eventDispatcher->Execute(VxEventType::OnConfigLoadComplete, int64_t(0));
}

Task<> StreamManager::LoadAllConfigTextAssets() { co_await LoadTables(); }

Task<bool> StreamManager::LoadTables() {
    auto assets = co_await ResourceHelper::resLoader->LoadTextAssetsAsync("config");
    if (assets.empty()) co_return false;
    // Filled apart from sTables, where the old table of a name would count as the first and keep
    // the new one out.
    TableMap tables;
    for (auto& asset : assets)
        if (asset) AddTo(tables, asset->name, asset->text());
    // The old tables go with this coroutine's local map, so a Table pointer must not be kept
    // across a load.
    sTables.swap(tables);
    // Comes after the swap, so that look-ups from here and from the event's listeners meet the new
    // tables.
    ParamConfigHelper::InitParamConfig();
    GlobalContext::eventDispatcher->Execute(VxEventType::OnLuaConfigLoadComplete, int64_t(0));
    co_return true;
}

Task<> StreamManager::LoadDistributeConfig(std::string sFileName) {
    std::string path = CommonHelper::CombinePath("Config", sFileName + ".bytes");
    auto asset = co_await ResourceHelper::LoadResourceAsync<TextAsset>(path, {}, -1);
    // Without the asset the distribution of before stays until ClearDynamicConfigs.
    if (asset) mSceneDistribute = FlxValue::Parse(asset->text()).AsMap();
}

void StreamManager::AddTable(std::string_view name, std::string bytes) { AddTo(sTables, name, std::move(bytes)); }

void StreamManager::AddTo(TableMap& tables, std::string_view name, std::string bytes) {
    auto [table, isNew] = tables.try_emplace(std::string(name));
    // Only a new entry takes the bytes; those of a repeated name are logged and dropped.
    if (isNew) table->second.bytes = std::move(bytes);
    else LogHelper::Error("================>repeated key is:" + table->first);
}

StreamManager::Table* StreamManager::FindTable(std::string_view name) {
    auto found = sTables.find(name);
    if (found == sTables.end()) return nullptr;
    Table& table = found->second;
    if (!table.isRead) {
        table.root = FlxValue::Parse(table.bytes);
        table.rows = table.root.AsMap();
        table.isRead = true;
        // Swapping with an empty string gives the memory back, which clear() needn't do. It relies
        // on root not pointing into these bytes.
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
    // An unknown table gives an empty map, so callers needn't ask HasTable first.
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
