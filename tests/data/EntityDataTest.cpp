#include "data/EntityData.h"

#include <gtest/gtest.h>

#include "context/SceneHelper.h"
#include "data/EffectData.h"
#include "data/EntityHandlers.h"
#include "data/OutLookData.h"
#include "data/StateData.h"
#include "support/World.h"

using namespace Orvane;

namespace {
std::string NamesOf(const VxData& data) {
    std::string names;
    for (auto& child : data.children()) names += child->name() + " ";
    return names;
}
void ExpectIds(const VxData& data, int64_t id) {
    EXPECT_EQ(data.id(), id) << data.name();
    for (auto& child : data.children()) ExpectIds(*child, id);
}
}

TEST(EntityData, HasItsNodesInOrder) {
    World world;
    HeroData* hero = world.AddHero(7);
    EXPECT_EQ(NamesOf(*hero),
              "core fadeHandler dieHandler createHandler delHandler flyHandler moveHandler rollHandler rotateHandler "
              "outlook effect state model prop cosplay damage feature buff aoiSkill skillCD skillHandler gestSkill "
              "changeProp clickGround stick jump ");
    EXPECT_EQ(NamesOf(*hero->coreData), "pos forward attackBox behitBox ");
    EXPECT_EQ(hero->GetData("lootStateHnadler"), nullptr);
    EXPECT_EQ(world.Add<LootData>(EntityType::LOOT, 8)->children().back()->name(), "lootStateHnadler");
    hero->set_id(9);
    ExpectIds(*hero, 9);
}

TEST(EntityData, EachKindHasItsClassAndCamp) {
    World world;
    struct {
        int32_t etype;
        std::shared_ptr<BaseCoreData> core;
        Camp camp;
        bool isForbid;
    } cases[] = {
        {1, Make<PlayerCoreData>(), Camp::Player, false}, {2, Make<MonsterCoreData>(), Camp::None, false},
        {3, Make<BulletCoreData>(), Camp::Player, true},  {4, Make<DoodadCoreData>(), Camp::None, false},
        {5, Make<DropCoreData>(), Camp::Drop, false},     {6, Make<PlayerCoreData>(), Camp::Player, false},
        {8, Make<NpcCoreData>(), Camp::None, false},      {9, Make<PlantCoreData>(), Camp::None, false},
        {10, Make<BulletCoreData>(), Camp::Player, true}, {11, Make<BaseCoreData>(), Camp::None, false},
        {12, Make<PetCoreData>(), Camp::Player, false},   {13, Make<DeputyCoreData>(), Camp::Deputy, false},
        {14, Make<FollowCoreData>(), Camp::None, false},  {15, Make<OutlookFightCoreData>(), Camp::None, false},
        {20, Make<LootCoreData>(), Camp::Loot, true}};
    int64_t id = 100;
    for (auto& c : cases) {
        c.core->etype = c.etype;
        c.core->set_id(++id);
        EntityData* data = world.Add(c.core);
        ASSERT_TRUE(data) << c.etype;
        data->Init();
        data->UpdatePropData();
        data->Loop();
        EXPECT_EQ(data->camp(), c.camp) << c.etype;
        EXPECT_EQ(data->isForbid(), c.isForbid) << c.etype;
        EXPECT_EQ(SceneHelper::GetEntityData(id), data);
    }
    LogWatch log;
    auto strange = Make<BaseCoreData>();
    strange->etype = 7;
    EXPECT_EQ(world.Add(strange), nullptr);
    EXPECT_EQ(log.text, "DataMgr:CreateEntityData can't parse entity type = 7\ncreate data error, type = 7\n");
}

TEST(EntityData, ThoseOfTheClientHaveHighIds) {
    World world;
    EntityData* own = world.AddMonster(0);
    EXPECT_EQ(own->id(), int64_t(1) << 31);
    EXPECT_EQ(own->GetMode(), EntityMode::SINGLE);
    EXPECT_FALSE(own->IsServerObj());
    EXPECT_EQ(world.AddMonster(INT32_MAX)->GetMode(), EntityMode::MULT);
}

TEST(EntityData, TakesAnotherCoreRecord) {
    World world;
    EntityData* data = world.AddMonster(7, RIGHT);
    auto old = data->coreData;
    Ear ear(old->posData.get());
    auto fresh = Make<MonsterCoreData>();
    data->ReplaceCoreData(fresh);
    EXPECT_EQ(data->GetData("core"), fresh.get());
    EXPECT_EQ(data->GetData("pos"), fresh->posData.get());
    EXPECT_EQ(fresh->posData->id(), 7);
    EXPECT_FALSE(old->isCreate());
    old->posData->DirtyData();
    EXPECT_EQ(ear.count, 0);

    fresh->set_position(UP);    // the hero keeps its core record in the next scene
    auto pos = fresh->posData;
    data->ReplaceCoreData(fresh);
    EXPECT_EQ(data->GetData("pos"), pos.get());
    EXPECT_EQ(NamesOf(*fresh), "pos forward attackBox behitBox ");
    EXPECT_EQ(data->GetPosData()->GetPos(), UP);

    auto later = Make<LookData>(Make<BaseCoreData>());
    later->ReplaceCoreData(fresh);
    EXPECT_EQ(later->GetData("core"), nullptr);
}

TEST(EntityData, TellsOnceALoopAndHidesOnce) {
    World world;
    EntityData* data = world.AddPlayer(7);
    Ear root(data), hidden(data->coreProp->GetProp("isInHade"));
    data->coreProp->SetProp("speed", 3);
    data->Loop();
    data->Loop();
    EXPECT_EQ(root.count, 2);
    data->set_isInHide(true);
    EXPECT_EQ(hidden.count, 0);
    data->set_isInHide(false);
    EXPECT_EQ(hidden.count, 1);

    for (int32_t state = EntityState::Stand; state <= EntityState::Throne; ++state) {
        data->stateData->set_state(state);
        EXPECT_EQ(data->isForbid(), state == 10 || state == 14 || state == 16 || state == 20) << state;
    }
    data->ChangeMotion(2, "run", "a/run");
    data->ChangeMotion(2, "walk", "");
    EXPECT_EQ(data->GetMotion(2) + data->GetMotionPath(2), "walka/run");
    data->RevertMotion(2);
    EXPECT_EQ(data->GetMotion(2) + data->GetMotionPath(2), "");
}

TEST(EntityHandlers, TellWhenThereIsACommand) {
    World world;
    FightData* data = world.AddPlayer(7);
    Ear move(data->moveHandler.get()), die(data->dieHandler.get()), del(data->delHandler.get()),
        state(data->stateData.get());
    data->moveHandler->SetTaget(RIGHT, 3);
    data->moveHandler->SetTaget(RIGHT, 5);
    EXPECT_EQ(data->moveHandler->moveSpeed, 3);
    data->moveHandler->SetTaget(RIGHT * 1.001f, 0);
    EXPECT_EQ(move.Take(), 2);
    EXPECT_EQ(data->moveHandler->moveSpeed, 3);
    data->moveHandler->StopMove();
    data->moveHandler->StopMove();
    EXPECT_EQ(move.Take(), 2);

    data->dieHandler->set_killerID(5);
    data->dieHandler->set_killerID(7);
    EXPECT_EQ(data->dieHandler->killerID(), 5);
    data->dieHandler->ClearKiller();
    data->dieHandler->set_killerID(7);
    EXPECT_EQ(data->dieHandler->killerID(), 7);
    EXPECT_EQ(die.count, 2);

    data->delHandler->AddDelData(std::vector<int64_t>());
    data->delHandler->AddDelData(std::vector<int64_t>{1, 2, 3});
    data->delHandler->AddDelData(4);
    EXPECT_EQ(data->delHandler->GetDelList().size(), 4u);
    EXPECT_EQ(del.count, 2);

    data->stateData->set_state(3);
    data->stateData->set_state(3);
    EXPECT_EQ(state.count, 1);
    EXPECT_EQ(data->stateData->GetAysnData()[1]->value, Value(3));
    data->stateData->set_state(4);
    EXPECT_EQ(data->stateData->GetAysnData()[1]->value, Value(4));
}

TEST(OutLookData, WearsThings) {
    World world;
    SetTable("player", R"({"3":{"modelId":300}})");
    SetTable("magical_list", R"({
        "1":{"id":1,"showType":10,"profession":0,"exprType":1,"model1":11,"model2":12,"effectId1":5,"effectId2":0},
        "2":{"id":2,"showType":10,"profession":300,"exprType":1,"model1":21,"model2":22,"effectId1":0,"effectId2":6},
        "3":{"id":3,"showType":11,"profession":4,"exprType":1,"model1":31,"model2":32,"effectId1":0,"effectId2":0},
        "4":{"id":4,"showType":16,"profession":0,"exprType":2,"model1":0,"model2":0,"effectId1":7,"effectId2":0},
        "5":{"id":5,"showType":16,"profession":0,"exprType":1,"model1":0,"model2":0,"effectId1":8,"effectId2":0},
        "6":{"id":6,"showType":21,"profession":0,"exprType":1,"model1":61,"model2":0,"effectId1":0,"effectId2":0},
        "7":{"id":7,"showType":23,"profession":0,"exprType":2,"model1":0,"model2":0,"effectId1":0,"effectId2":0}})");
    LogWatch log;
    OutLookData look;
    Ear ear(&look);
    look.UpdateModelID(3);
    EXPECT_EQ(look.curModel(), 300);
    look.ParseMagic({1, 0, 2, 3, 4, 6, 7, 99}, true, false);
    EXPECT_EQ(ear.Take(), 2);
    EXPECT_EQ(look.headID + look.bodyID, 43);
    EXPECT_EQ(look.leftWeaponID, 0) << "of another profession";
    EXPECT_EQ(look.rideModelId(), 61);
    EXPECT_EQ(look.effectList, (std::vector<int32_t>{5, 6, 7}));
    EXPECT_EQ(look.flowList, std::vector<int32_t>{4});
    EXPECT_EQ(log.text,
              "OutLookData:ParseMagic() error has same type 1 and 2 !!\nOutLookData:ParseMagic() can't find id = 99\n");

    look.UpdateMagic({5}, true);
    EXPECT_EQ(look.GetMaigicByPart(16), 5);
    EXPECT_EQ(look.GetMaigicByPart(10), 2);
    EXPECT_EQ(look.rideModelId(), 61);
    EXPECT_EQ(look.effectList, (std::vector<int32_t>{6, 8}));
    look.UpdateMagic({}, false);
    EXPECT_TRUE(look.effectList.empty());
    EXPECT_EQ(ear.count, 2);
}

TEST(EffectData, TellsOnlyWhatConcernsTheHero) {
    World world;
    world.AddHero(1);
    world.AddOwned<PetData, PetCoreData>(EntityType::PET, 2, 1);
    MonsterData* monster = world.AddMonster(3);
    Ear ear(monster->effect.get());
    using enum SpecialEffect;
    struct {
        SpecialEffect type;
        int64_t target;
        bool isForced, isTold;
    } cases[] = {{WhiteScreen, 3, false, false}, {WhiteScreen, 1, false, true}, {RadialBlur, 2, false, false},
                 {ShakeCamera, 3, false, false}, {ShakeCamera, 3, true, true},  {BehitColor, 3, false, false},
                 {BehitColor, 2, false, true},   {Fade, 3, false, true}};
    for (auto& c : cases) {
        monster->effect->Trigger({c.type, c.target, 50, c.isForced});
        EXPECT_EQ(ear.Take(), c.isTold) << int(c.type) << " " << c.target;
    }
    EXPECT_EQ(monster->effect->dataParams, (ValueList{50, false, 3, 4, 5, 6}));
}
