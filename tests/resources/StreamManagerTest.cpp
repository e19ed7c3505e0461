/*
 * Drives StreamManager through loading, cleaning, failure and a new login, with TextLoader handing
 * out the tables. A test puts tables into the loader's labels or files, starts a load and runs
 * some frames, since the results arrive only there. It then reads rows through ConfigHelper and
 * ParamConfigHelper, or from the manager itself. The fixture writes down the events of a load in
 * the order in which they come.
 */
#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/objects/Frame.h"
#include "resources/ConfigHelper.h"
#include "support/LogWatch.h"
#include "support/Tables.h"
#include "support/TextLoader.h"

using namespace Orvane;

namespace {
std::string TableOf(std::string_view json) { return FlxValue::Write(Json::Parse(json)); }

struct Tables : testing::Test, Living {
    TextLoader& loader = TextLoader::Use();
    StreamManager& tables = *StreamManager::Instance();
    std::string heard;
    // Both events append to the same text, so comparing heard checks their order and their number
    // at once.
    Tables() {
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::eventDispatcher->Register(VxEventType::OnLuaConfigLoadComplete, Bind<&Tables::OnLua>(this));
        GlobalContext::eventDispatcher->Register(VxEventType::OnConfigLoadComplete, Bind<&Tables::OnAll>(this));
    }
    void OnLua(int64_t) { heard += "lua "; }
    void OnAll(int64_t) { heard += "all "; }
};
}

TEST_F(Tables, LoadOnceUntilTheyAreCleaned) {
    loader.labels["config"] = {{"config", TableOf(R"({"level":5})")}, {"buff", TableOf(R"({"1":{"id":1}})")}};
    tables.ReLoad();
    // A call during a running load joins it: heard shows one pair of events, and the loader is
    // asked once.
    tables.ReLoad();
    Frame::Run(0.1, 2);
    EXPECT_EQ(heard, "lua all ");
    EXPECT_EQ(ParamConfigHelper::GetInt("level", 0), 5);
    FlxMap row = ConfigHelper::GetFlxConfig("buff", 1);
    // Once the tables are loaded, another call asks the loader for nothing, until DoClean permits
    // a new load.
    tables.ReLoad();
    EXPECT_EQ(loader.asked, 1);

    tables.DoClean();
    // DoClean does not empty the tables. The old rows can be read until the next load replaces
    // them.
    EXPECT_EQ(ConfigHelper::GetFlxConfig("buff", 1)["id"].AsInt(), 1);
    loader.labels["config"] = {{"buff", TableOf(R"({"1":{"id":2}})")}};
    tables.ReLoad();
    Frame::Run(0.1, 2);
    EXPECT_EQ(heard, "lua all lua all ");
    EXPECT_EQ(ConfigHelper::GetFlxConfig("buff", 1)["id"].AsInt(), 2);
    // The second load has no "config" table, so the default comes back: a load replaces the whole
    // set and does not merge into it.
    EXPECT_EQ(ParamConfigHelper::GetInt("level", 0), 0);
    EXPECT_EQ(row["id"].AsInt(), 1);    // an old row stays as it was
}

TEST_F(Tables, CanBeLoadedAgainAfterAFailure) {
    LogWatch log;
    // No label is set, so this load fails. It must not leave the manager waiting, or the next
    // ReLoad would be ignored.
    tables.ReLoad();
    Frame::Run(0.1, 2);
    EXPECT_NE(log.text.find("no such label"), log.text.npos);
    loader.labels["config"] = {{"buff", TableOf("{}")}};
    tables.ReLoad();
    Frame::Run(0.1, 2);
    EXPECT_TRUE(tables.firstLoaded());
}

TEST_F(Tables, StayUntilOthersAreThereAndAReloginBeginsAnew) {
    loader.labels["config"] = {{"buff", TableOf(R"({"1":{"id":1}})")}};
    tables.LoadAllConfigTextAssets();
    Frame::Run(0.1, 2);
    tables.ReLoad();
    EXPECT_EQ(ConfigHelper::GetFlxConfig("buff", 1)["id"].AsInt(), 1);
    tables.DoClean();    // cut off
    // A label without tables does not count as a load. Afterwards the manager is neither loaded
    // nor loading, and the old rows remain.
    loader.labels["config"] = {};
    LogWatch log;
    tables.ReLoad();
    Frame::Run(0.1, 2);
    EXPECT_FALSE(tables.firstLoaded() || tables.isLoading());
    EXPECT_EQ(ConfigHelper::GetFlxConfig("buff", 1)["id"].AsInt(), 1);
    loader.labels["config"] = {{"buff", TableOf(R"({"1":{"id":2}})")}};
    tables.ReLoad();
    Frame::Run(0.1, 2);
    EXPECT_TRUE(tables.firstLoaded());
    EXPECT_EQ(ConfigHelper::GetFlxConfig("buff", 1)["id"].AsInt(), 2);
}

TEST_F(Tables, KeepTheFirstOfAName) {
    LogWatch log;
    SetTable("buff", R"({"1":"first"})");
    SetTable("buff", R"({"1":"second"})");
    EXPECT_EQ(log.text, "================>repeated key is:buff\n");
    EXPECT_EQ(tables.GetConfigText("buff"), R"({"1":"first"})");
    EXPECT_EQ(tables.GetConfigText("lost"), "null");
    EXPECT_EQ(tables.GetConfigText(""), "");
    // AddTable takes the damaged bytes without an exception; only reading a row throws. The bytes
    // are part of the name because a repeated name would be dropped in favour of the first.
    for (const char* damaged : {"", "ab"}) {
        tables.AddTable(std::string("damaged") + damaged, damaged);
        EXPECT_THROW(ConfigHelper::GetFlxConfig(std::string("damaged") + damaged, 1), std::runtime_error);
    }
}

TEST_F(Tables, KnowWhatStandsInTheScene) {
    // The loader's key shows how the name is completed: "Config/" goes before it and ".bytes"
    // after it.
    loader.files["Config/distributestream/1001.bytes"] = TableOf(R"({"npc":{"7":{"configId":3}}})");
    tables.LoadDistributeConfig("distributestream/1001");
    Frame::Run(0.1, 2);
    EXPECT_EQ(tables.GetNpcDistributeConfigList()["7"].AsMap()["configId"].AsInt(), 3);
    EXPECT_EQ(tables.GeMonsterDistributeConfigList().length(), 0);
    // There is no file for 1002. The failed load leaves the data of 1001 in place, until
    // ClearDynamicConfigs removes it.
    tables.LoadDistributeConfig("distributestream/1002");
    Frame::Run(0.1, 2);
    EXPECT_EQ(tables.SceneDistribute().length(), 1);
    tables.ClearDynamicConfigs();
    EXPECT_EQ(tables.GetNpcDistributeConfigList().length(), 0);
}
