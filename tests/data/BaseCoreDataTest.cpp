#include "data/BaseCoreData.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "data/AoiSkillData.h"
#include "support/World.h"

using namespace Orvane;

namespace {
const char PLAIN[] = R"("objId":5000000000,"name":"An","prof":3,"level":40,"posx":-2050,"posy":100,"posz":0,
                            "forwardx":100,"forwardy":0,"forwardz":0,"groupId":6)";

// Parses a record with an "extra" part of this type, as the server sends it.
template <class Core> std::shared_ptr<Core> Parsed(int32_t etype, std::string_view type, std::string_view extra) {
    auto core = Make<Core>();
    std::string text = type.empty() ? "" : World::Encoded(type, extra);
    core->Parse(World::Record(Format(R"({{"etype":{0},{1},"extra":"{2}"}})", etype, PLAIN, text)), 77);
    return core;
}
std::string TextOf(const ValueMap& values) {
    std::string text;
    for (auto& [name, value] : values) text += Format("{0}={1}:{2} ", name, value.ToText(), int32_t(value.type()));
    return text;
}
}

TEST(BaseCoreData, ReadsWhatAllRecordsHave) {
    World world;
    BaseCoreData core;
    core.Parse(
        World::Record(Format(
            R"({{"etype":5,{0},"buffs":[{{"id":4,"curLayer":2,"totalTick":300,"duration":9000,"creator":3000000000}}]}})",
            PLAIN)),
        77);
    EXPECT_EQ(core.etype, 5);
    EXPECT_EQ(core.configID, 5000000000);
    EXPECT_EQ(core.nickName, "An");
    EXPECT_EQ(core.prof + core.level, 43);
    EXPECT_EQ(core.position(), Vector3(-20.5f, 1, 0));
    EXPECT_NEAR(Distance(core.rotation * FORWARD, RIGHT), 0, 1e-5);
    ASSERT_EQ(core.buffList.size(), 1u);
    EXPECT_EQ(core.buffList[0].creator, 3000000000);
    EXPECT_EQ(core.buffList[0].duration, 9000);
    for (VxData* node : std::initializer_list<VxData*>{&core, core.posData.get(), core.forwardData.get(),
                                                       core.attackBox.get(), core.behitBox.get()})
        EXPECT_EQ(node->id(), 77);

    Quaternion before = core.rotation;
    std::string still = Replace(PLAIN, R"("forwardx":100)", R"("forwardx":0)");
    core.Parse(World::Record(Format(R"({{"etype":5,{0}}})", still)), 77);
    EXPECT_EQ(core.rotation, before) << "no direction";
    EXPECT_ANY_THROW(core.Parse(World::Record(R"({"etype":5,"objId":1})"), 77));
}

TEST(BaseCoreData, EachKindReadsItsOwnPart) {
    World world;
    LogWatch log;
    auto player = Parsed<PlayerCoreData>(
        1, "PlayerExtraInfo",
        R"({"magicalList":[11,12],"extraAttr":{"hp":5000000000,"campId":1,"gangName":"G","hadeState":true,"strange":{"x":1}}})");
    EXPECT_EQ(player->magicalList, (std::vector<int32_t>{11, 12}));
    EXPECT_EQ(TextOf(player->propExtras), "campId=1:2 hadeState=true:1 hp=5000000000:3 gangName=G:6 ");

    EXPECT_EQ(Parsed<MonsterCoreData>(2, "MonsterExtraInfo", "{}")->initState, EntityState::Appear);
    auto monster = Parsed<MonsterCoreData>(2, "MonsterExtraInfo",
                                           R"({"isAppearing":false,"extraAttr":{"hp":9},"magicalList":[3]})");
    EXPECT_EQ(monster->initState, EntityState::Stand);
    EXPECT_EQ(TextOf(monster->propList), "hp=9:2 ");
    EXPECT_EQ(monster->distData.groupId, 6);
    EXPECT_TRUE(monster->magicalList.empty());
    EXPECT_EQ(Parsed<OutlookFightCoreData>(15, "MonsterExtraInfo", R"({"magicalList":[3]})")->magicalList.size(), 1u);

    auto npc = Parsed<NpcCoreData>(8, "NpcExtraInfo", R"({"bornPos":{"x":100,"y":0,"z":-50},"pathId":4})");
    EXPECT_EQ(npc->bornPos, Vector3(1, 0, -0.5f));
    EXPECT_EQ(npc->pathId, 4);
    EXPECT_EQ(TextOf(Parsed<PlantCoreData>(9, "PlantExtraInfo", R"({"extraAttr":{"level":2}})")->propList),
              "level=2:2 ");
    EXPECT_EQ(TextOf(Parsed<DeputyCoreData>(13, "DeputyExtraInfo", R"({"extraAttr":{"level":2}})")->propExtras),
              "level=2:2 ");

    auto drop = Parsed<DropCoreData>(
        5, "LootExtraInfo",
        R"({"ownerId":8,"origPos":{"x":100,"y":200,"z":300},"createTime":5,"itemId":5000000000,"teamId":true})");
    EXPECT_EQ(drop->ownerId, 8);
    EXPECT_EQ(drop->beginPos, Vector3(1, 2, 3));
    EXPECT_EQ(TextOf(drop->propList), "createTime=5:2 itemId=5000000000:3 ");

    EXPECT_EQ(log.text, "");
    EXPECT_EQ(Parsed<PlayerCoreData>(1, "", "")->nickName, "An") << "without a part of its own";
    EXPECT_ANY_THROW(Parsed<NpcCoreData>(8, "NpcExtraInfo", R"({"pathId":4})"));
}

TEST(BaseCoreData, DoodadsHaveTheirDestination) {
    World world;
    auto doodad = [](int type, const std::string& data) {
        return Parsed<DoodadCoreData>(
            4, "DoodadExtraInfo",
            Format(R"({{"ownerType":1,"owner":9,"doodadType":{0},"distId":3,"index":2,"extraData":"{1}"}})", type,
                   data));
    };
    auto jump = doodad(6, World::Encoded("JumpInfo", R"({"jumpId":12})"));
    EXPECT_EQ(jump->distData.jumpId, 12);
    EXPECT_EQ(jump->distData.distId * 10 + jump->distData.distIndex, 32);
    auto teleporter = doodad(
        2, World::Encoded("TeleporterInfo", R"({"sceneId":1001,"isToSpawnPos":true,"toPos":{"x":100,"y":0,"z":0}})"));
    EXPECT_EQ(teleporter->distData.sceneId, 1001);
    EXPECT_TRUE(teleporter->distData.isToSpawnPos);
    EXPECT_EQ(teleporter->distData.toPos, RIGHT);
    auto damaged = doodad(6, "????????");
    EXPECT_EQ(damaged->distData.jumpId, 0);
    EXPECT_EQ(damaged->owner, 9);

    DoodadCoreData copy;
    teleporter->Copy(&copy);
    EXPECT_EQ(copy.distData.sceneId, 1001);
    EXPECT_EQ(copy.owner, 9);
}

TEST(BaseCoreData, TheHerosPetIsRemembered) {
    World world;
    Parsed<PetCoreData>(12, "PetExtraInfo", R"({"ownerId":0,"extraAttr":{"level":3},"magicalList":[22]})");
    EXPECT_TRUE(world.login().petMagicList.empty()) << "it has no owner, and there is no hero yet";
    world.AddHero(8);
    Parsed<PetCoreData>(12, "PetExtraInfo", R"({"ownerId":8,"extraAttr":{"level":3},"magicalList":[21]})");
    EXPECT_EQ(world.login().petMagicList, std::vector<int32_t>{21});
    EXPECT_EQ(world.login().petConfigID, 5000000000);

    PetCoreData own;
    own.ParseLus(Json::Parse(R"({"configId":4,"level":5.0,"quality":2})"), Json::Parse(R"({"hp":100.0,"atk":7})"), 0, 8,
                 {1, 2, 3});
    EXPECT_EQ(own.configID, 5000000000) << "as the server told it";
    EXPECT_EQ(own.magicalList, std::vector<int32_t>{21});
    EXPECT_EQ(own.level, 5);
    EXPECT_EQ(TextOf(own.propExtras), "quality=2:2 ");
    EXPECT_EQ(TextOf(*own.fightAttrs), "hp=100:2 atk=7:2 ");
    EXPECT_TRUE(own.IsSingleMode());
    EXPECT_EQ(own.forward(), -FORWARD);

    auto bare = Parsed<PetCoreData>(12, "PetExtraInfo", R"({"ownerId":8,"magicalList":[21]})");
    EXPECT_TRUE(bare->magicalList.empty());
    EXPECT_TRUE(world.login().petMagicList.empty());
}

TEST(BaseCoreData, DeputiesArePushed) {
    World world;
    DeputyCoreData deputy;
    deputy.ParsePush(
        World::Record(
            R"({"avatarId":31,"name":"D","prof":2,"level":9,"pos":{"x":100,"y":0,"z":0},"face":{"x":0,"y":0,"z":100},
        "feature":[1,2],"fightAttr":{"hp":50},"campId":21,"gangName":"G","pkMode":5000000000})"),
        0);
    EXPECT_EQ(deputy.etype, EntityType::DEPUTY);
    EXPECT_EQ(deputy.configID, 31);
    EXPECT_EQ(deputy.features.size(), 2u);
    EXPECT_EQ(TextOf(deputy.propExtras), "speed=5:2 gangName=G:6 campId=21:2 ");
    EXPECT_EQ(TextOf(*deputy.fightAttrs), "hp=50:2 ");
}

TEST(BaseCoreData, CopiesIntoTheRightKind) {
    World world;
    auto fill = [](BaseCoreData& core) {
        core.nickName = "An";
        core.magicalList = {4};
        core.set_position(RIGHT);
        core.distData.groupId = 6;
    };
    OutlookFightCoreData look;
    MonsterCoreData monster;
    NpcCoreData npc;
    fill(look);
    look.Copy(&npc);
    EXPECT_EQ(npc.nickName, "");
    look.Copy(&monster);
    EXPECT_EQ(monster.nickName, "An");
    EXPECT_EQ(monster.position(), RIGHT);
    EXPECT_EQ(monster.distData.groupId, 6);
    EXPECT_EQ(monster.magicalList.size(), 1u);
    look.Copy(nullptr);

    BulletCoreData bullet, second;
    bullet.skillData = Make<AoiSkillData>();
    bullet.skillData->targetList = {1, 2};
    bullet.skillData->bullet = 5;
    bullet.Copy(&second);
    ASSERT_NE(second.skillData, bullet.skillData);
    EXPECT_EQ(second.skillData->targetList.size(), 2u);
    EXPECT_EQ(second.skillData->bullet, 0);
}
