#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/Task.h"
#include "core/VxSingleton.h"
#include "resources/FlxValue.h"

namespace Orvane {

// The config tables, one FlexBuffers buffer each: bytes until they are first read. Use ConfigHelper for their rows.
class StreamManager : public VxSingleton<StreamManager> {
public:
    // All tables, unless they are there; ends with the event OnConfigLoadComplete.
    void ReLoad() {
        if (!mLoad && !mFirstLoaded) mLoad = LoadFirst().routine();
    }
    bool isLoading() const { return bool(mLoad); }
    Task<> LoadAllConfigTextAssets();    // all tables, in any case
    bool firstLoaded() const { return mFirstLoaded; }
    void DoClean() override;    // the tables stay until others are there

    void AddTable(std::string_view name, std::string bytes);    // the first of a name counts
    bool HasTable(std::string_view name) { return FindTable(name) != nullptr; }
    FlxValue GetFlxValueData(std::string_view sFile);    // the whole table
    FlxMap GetFlxConfigData(std::string_view sFile, std::string_view skey);
    FlxVector GetFlxConfigVector(std::string_view sFile, std::string_view skey);
    std::string GetConfigText(const std::string& fileName);    // the whole table as JSON; "" without a name

    // Which doodads, NPCs, monsters and plants the current scene has, and where.
    Task<> LoadDistributeConfig(std::string sFileName);
    void ClearDynamicConfigs() { mSceneDistribute = {}; }
    const FlxMap& SceneDistribute() const { return mSceneDistribute; }
    FlxMap GetDoodadDistributeConfigList() const { return mSceneDistribute["doodad"].AsMap(); }
    FlxMap GetNpcDistributeConfigList() const { return mSceneDistribute["npc"].AsMap(); }
    FlxMap GeMonsterDistributeConfigList() const { return mSceneDistribute["monster"].AsMap(); }
    FlxMap GePlantDistributeConfigList() const { return mSceneDistribute["plant"].AsMap(); }

private:
    struct Table {
        std::string bytes;    // until it is read
        bool isRead = false;
        FlxValue root;
        FlxMap rows;    // the same, ready for look-ups
    };
    using TableMap = std::unordered_map<std::string, Table, TextHash, std::equal_to<>>;
    Task<> LoadFirst();
    Task<bool> LoadTables();    // false: there are none, and the old ones stay
    static void AddTo(TableMap& tables, std::string_view name, std::string bytes);
    Table* FindTable(std::string_view name);    // read, or null
    static inline auto& sTables = *new TableMap;
    static inline FlxMap& mSceneDistribute = *new FlxMap;
    Ref<Routine> mLoad;
    bool mFirstLoaded = false;
};

}
