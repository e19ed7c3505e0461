#include <gtest/gtest.h>

#include "base/Text.h"
#include "core/GlobalConstant.h"
#include "data/StateData.h"
#include "support/World.h"

using namespace Orvane;

namespace {
// Sets the properties in a text like "campId=1 teamId=4", and resets those of an earlier case.
void SetProps(EntityData* data, std::string_view props) {
    for (const char* name : {"campId", "teamId", "gangId", "pkMode", "isSafeArea", "evil"})
        data->coreProp->SetProp(name, 0);
    data->coreProp->SetProp("level", 50);
    for (auto& prop : Split(props, " ", true)) {
        auto parts = Split(prop, "=");
        data->coreProp->SetProp(parts[0], *ParseNumber<int32_t>(parts[1]));
    }
}
}

TEST(IsEnemy, FollowsTheRulesOfEachKind) {
    World world;
    SetTable("config", R"({"pkOpenLevel":30,"evilValueThreshold":100})");
    PlayerData* player = world.AddPlayer(1);
    player->AddFightBack(9);
    player->AddFightBack(9);
    EXPECT_EQ(player->mFightBackList.size(), 1u);
    std::map<std::string, EntityData*> all = {
        {"player", player},
        {"other", world.AddPlayer(2)},
        {"foe", world.AddPlayer(9)},
        {"monster", world.AddMonster(3)},
        {"monster2", world.AddMonster(4)},
        {"npc", world.Add<NpcData, NpcCoreData>(EntityType::NPC, 5)},
        {"look", world.Add<OutlookFightData, OutlookFightCoreData>(EntityType::OUTLOOK_FIGHT, 6)},
        {"look2", world.Add<OutlookFightData, OutlookFightCoreData>(EntityType::OUTLOOK_FIGHT, 7)},
        {"deputy", world.Add<DeputyData, DeputyCoreData>(EntityType::DEPUTY, 8)},
        {"pet", world.AddOwned<PetData, PetCoreData>(EntityType::PET, 10, 1)},
        {"bullet", world.AddOwned<BulletData, BulletCoreData>(EntityType::BULLET, 11, 1)}};
    struct {
        const char *asker, *askers, *target, *targets;
        bool isEnemy;
    } cases[] = {{"player", "campId=1", "monster", "campId=2", true},
                 {"player", "campId=1", "monster", "campId=0", false},
                 {"player", "campId=0", "monster", "campId=2", false},
                 {"player", "campId=1 gangId=5", "monster", "campId=2 gangId=5", false},
                 {"player", "campId=1", "npc", "", false},
                 {"player", "campId=1", "pet", "campId=2", false},
                 {"player", "campId=1", "player", "campId=1", false},
                 {"player", "campId=1 pkMode=3", "other", "campId=1", true},
                 {"player", "campId=1 pkMode=3 teamId=4", "other", "campId=1 teamId=4", false},
                 {"player", "campId=1 pkMode=3 gangId=4", "other", "campId=1 gangId=4", false},
                 {"player", "campId=1 pkMode=3", "other", "campId=1 isSafeArea=1", false},
                 {"player", "campId=1 pkMode=3", "other", "campId=1 level=30", false},
                 {"player", "campId=1 pkMode=3 evil=100", "other", "campId=1", false},
                 {"player", "campId=1 pkMode=3 evil=100", "monster", "campId=2", true},
                 {"player", "campId=1 pkMode=1 evil=100", "foe", "campId=1", true},
                 {"player", "campId=1 pkMode=1 gangId=4", "foe", "campId=1 gangId=4", false},
                 {"player", "campId=1 pkMode=2", "other", "campId=1 pkMode=1", false},
                 {"player", "campId=1 pkMode=2", "other", "campId=1 pkMode=3", true},
                 {"player", "campId=1 pkMode=4 level=1 evil=100", "other", "campId=2 pkMode=4 level=1", true},
                 {"player", "campId=1 pkMode=4", "other", "campId=1 pkMode=4", false},
                 {"player", "campId=1 pkMode=4", "other", "campId=2 pkMode=4 isSafeArea=1", false},
                 {"player", "campId=1 pkMode=4", "other", "campId=2 pkMode=3", false},
                 {"player", "campId=1 pkMode=0", "other", "campId=2", false},
                 {"monster", "campId=2", "player", "campId=1", true},
                 {"monster", "campId=2 gangId=3", "player", "campId=1 gangId=3", false},
                 {"monster", "campId=2 teamId=3", "player", "campId=1 teamId=3", false},
                 {"monster", "campId=21 gangId=3", "player", "campId=22 gangId=3", true},
                 {"monster", "campId=21", "monster2", "campId=21", false},
                 {"monster", "campId=2", "bullet", "campId=1", false},
                 {"look", "campId=2", "look2", "campId=1", true},
                 {"look", "campId=2", "player", "campId=1", false},
                 {"deputy", "campId=8", "monster", "campId=2", true},
                 {"deputy", "campId=8", "monster", "campId=2 isSafeArea=1", false},
                 {"npc", "", "monster", "campId=2", false}};
    LogWatch log;
    GlobalConstant::IS_SHOW_LOG = true;
    for (auto& c : cases) {
        SetProps(all[c.target], c.targets);
        SetProps(all[c.asker], c.askers);
        if (c.target == std::string("npc")) all["npc"]->set_camp(Camp::Npc);
        EXPECT_EQ(all[c.asker]->IsEnemy(all[c.target]), c.isEnemy)
            << c.asker << " " << c.askers << ", " << c.target << " " << c.targets;
        if (c.asker != std::string("player") || c.target == std::string("player")) continue;
        // Targets in a safe area are no enemies of a pet.
        bool isSafe = Contains(c.targets, "isSafeArea=1");
        EXPECT_EQ(all["bullet"]->IsEnemy(all[c.target]), c.isEnemy) << c.target << " " << c.targets;
        EXPECT_EQ(all["pet"]->IsEnemy(all[c.target]), c.isEnemy && !isSafe) << c.target << " " << c.targets;
    }
    EXPECT_EQ(log.text.substr(0, log.text.find('\n')), "checkIsEnemy: unknow pkMode = Special");
    EXPECT_FALSE(player->IsEnemy(nullptr));
    SetProps(all["monster"], "campId=2");
    EXPECT_FALSE(all["bullet"]->IsEnemy(player)) << "who shot it";
    // A pet's pet fights for the player, too. Those that own each other, as wrong data may say it, fight for nobody.
    world.AddOwned<BulletData, BulletCoreData>(EntityType::BULLET, 23, 24);
    const std::pair<int64_t, int64_t> owners[] = {{20, 20}, {21, 22}, {22, 21}, {24, 23}, {25, 24}, {26, 10}, {27, 26}};
    for (auto [id, owner] : owners) world.AddOwned<PetData, PetCoreData>(EntityType::PET, id, owner);
    for (auto [id, owner] : owners) EXPECT_EQ(world.datas().GetEntityData(id)->IsEnemy(all["monster"]), id >= 26) << id;
    world.datas().UnregEntityData(1, false);
    EXPECT_FALSE(all["bullet"]->IsEnemy(all["monster"])) << "who shot it is gone";
}

TEST(Around, ListsWhoCounts) {
    World world;
    HeroData* hero = world.AddHero(1);
    hero->set_camp(Camp::Player);
    for (int64_t id : {2, 3, 4, 5, 6}) world.AddMonster(id)->set_camp(Camp::Monster);
    auto get = [&](int64_t id) { return world.datas().GetEntityData(id); };
    get(3)->stateData->set_state(EntityState::Die);
    get(4)->coreProp->SetProp("hadeState", true);
    get(5)->coreProp->SetProp("isSoul", 1);
    get(6)->SetMode(EntityMode::SINGLE);
    world.AddPlayer(7)->coreProp->SetProp("teamId", 8);
    auto idsOf = [](auto list) {
        std::string ids;
        for (auto* data : list) ids += std::to_string(data->id()) + " ";
        return ids;
    };
    EXPECT_EQ(idsOf(hero->GetAllAround(0)), "1 2 4 5 6 7 ");
    EXPECT_EQ(idsOf(hero->GetAttackList(0, true)), "2 6 ");
    EXPECT_EQ(idsOf(hero->GetAttackList(0, false)), "2 4 6 ");
    EXPECT_EQ(idsOf(hero->GetAroundEnemy(0, true)), "2 3 6 ");
    EXPECT_EQ(idsOf(hero->GetAroundFriend(0)), "1 7 ");
    EXPECT_EQ(idsOf(get(6)->AsFight()->GetAroundEnemy(0, false)), "1 ") << "of the server's it sees the hero alone";
    EXPECT_EQ(idsOf(get(2)->AsFight()->GetAroundEnemy(0, false)), "1 ");

    EXPECT_EQ(idsOf(hero->GetAroundTeam()), "");
    hero->coreProp->SetProp("teamId", 8);
    EXPECT_EQ(idsOf(hero->GetAroundTeam()), "1 7 ");
    EXPECT_TRUE(hero->IsTeamMember(get(7)) && hero->IsTeamMember(hero) && !hero->IsTeamMember(get(2)));
}
