#include <gtest/gtest.h>

#include "resources/ConfigHelper.h"
#include "support/Tables.h"

using namespace Orvane;

TEST(ConfigHelper, FindsRowsByTableAndKey) {
    SetTable("player", R"({"1":{"sex":2},"-5":{"sex":3},"boss":{"sex":4}})");
    SetTable("jump_path", R"({"3":[{"jumpType":0},{"jumpType":2}],"4_1":[{}]})");
    EXPECT_EQ(ConfigHelper::GetFlxConfig("player", 1)["sex"].AsInt(), 2);
    EXPECT_EQ(ConfigHelper::GetFlxConfig("player", -5)["sex"].AsInt(), 3);
    EXPECT_EQ(ConfigHelper::GetFlxConfig("player", "boss")["sex"].AsInt(), 4);
    EXPECT_EQ(ConfigHelper::GetFlxConfig("player", 7).length(), 0);
    EXPECT_EQ(ConfigHelper::GetFlxConfig("nothing", 1).length(), 0);
    EXPECT_EQ(ConfigHelper::GetFlxConfigVector("jump_path", 3)[1].AsMap()["jumpType"].AsInt(), 2);
    EXPECT_EQ(ConfigHelper::GetFlxConfigVectorStrKey("jump_path", "4_1").length(), 1);
    EXPECT_EQ(ConfigHelper::GetFlxConfigVector("jump_path", 9).length(), 0);
    EXPECT_THROW(ConfigHelper::GetFlxConfig("jump_path", 3), std::runtime_error);
    EXPECT_EQ(ConfigHelper::GetProfSex(1), 2);
    EXPECT_EQ(ConfigHelper::GetProfSex(7), 1);
}

TEST(ConfigHelper, JoinsModelPaths) {
    SetTable("model",
             R"({"1":{"path":"Role/a","modelPrefabName":"m","motionPrefabName":""},"2":{"modelPrefabName":"m"}})");
    EXPECT_EQ(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", 1)), "Role/a/m");
    EXPECT_EQ(ConfigHelper::GetModelMotionPath(ConfigHelper::GetFlxConfig("model", 1)), "");
    EXPECT_EQ(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", 2)), "");
}

TEST(ParamConfigHelper, HasDefaultsUntilTheTableIsThere) {
    EXPECT_EQ(ParamConfigHelper::GetInt("loadMaxCount", 3), 3);
    EXPECT_EQ(ParamConfigHelper::GetString("cdn"), "");
    EXPECT_FALSE(ParamConfigHelper::GetBool("isOpenVoice"));
    EXPECT_EQ(ParamConfigHelper::GetFlxConfigVector("list").length(), 0);
    SetTable("config", R"({"loadMaxCount":4294967297,"cdn":"http://cdn","isOpenVoice":1,"rollTime":0.5,"list":[1]})");
    EXPECT_EQ(ParamConfigHelper::GetInt("loadMaxCount", 3), 1);
    EXPECT_EQ(ParamConfigHelper::GetLong("loadMaxCount"), 4294967297);
    EXPECT_EQ(ParamConfigHelper::GetString("cdn"), "http://cdn");
    EXPECT_TRUE(ParamConfigHelper::GetBool("isOpenVoice"));
    EXPECT_EQ(ParamConfigHelper::GetFloat("rollTime"), 0.5f);
    EXPECT_EQ(ParamConfigHelper::GetInt("other", 3), 3);
    EXPECT_THROW(ParamConfigHelper::GetInt("cdn", 0), std::runtime_error);
}
