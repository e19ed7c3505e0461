#include "scene/AoiMgr.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "components/Figures.h"
#include "data/AoiSkillData.h"
#include "data/EntityHandlers.h"
#include "scene/SceneStage.h"

using namespace Orvane;

namespace {
enum { ADD = 1, DEL = 2, MOVE = 3, DIE = 6, REVIVE = 7, INTEREST = 9, SKILL = 10, TRANSMIT = 15, HP = 17 };

std::string Newcomer(int64_t id, int32_t etype) {
    return Format(R"({{"eid":{0}, "etype":{1}, "objId":1, "name":"", "prof":0, "level":1, "posx":0, "posy":0, "posz":0,
                      "forwardx":0, "forwardy":0, "forwardz":100, "groupId":0, "extra":""}})",
                  id, etype);
}
std::string Way(int64_t id, int x, int toX, int isSkilling) {
    return Format(R"({{"eid":{0}, "curx":{1}, "cury":0, "curz":0, "tarx":{2}, "tary":0, "tarz":0, "speed":500,
                      "isSkilling":{3}}})",
                  id, x, toX, isSkilling);
}
}

TEST(AoiMgr, MessagesWaitForTheirEntity) {
    SceneStage stage;
    stage.Aoi(DIE, "EntityDie", R"({"eid":7, "isSoul":0})");
    stage.Aoi(ADD, "EntityAdd", Newcomer(7, EntityType::MONSTER));
    stage.Pass(1);
    ASSERT_NE(stage.scene.GetEntityData(7), nullptr) << stage.log.text;
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 1);
    stage.Pass(2);
    EXPECT_TRUE(stage.scene.GetEntityData(7)->isDead);
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 0);

    Ref<EntityData> former = stage.scene.GetEntityData(7);
    stage.Aoi(DEL, "EntityDel", R"({"eid":7})");
    stage.Aoi(ADD, "EntityAdd", Newcomer(7, EntityType::MONSTER));    // another entity with the same id
    stage.Aoi(HP, "EntityHp",
              R"({"eid":7, "hpMax":300, "hp":200, "darkHpMax":0, "darkHp":0, "godHpMax":0, "godHp":0})");
    stage.Pass(1);
    EXPECT_TRUE(stage.scene.IsEntityExist(7));
    stage.Pass(5);
    EXPECT_TRUE(stage.scene.IsEntityExist(7));
    EXPECT_FALSE(former);
    EXPECT_EQ(stage.scene.GetEntityData(7)->coreProp->GetLongProp("hp"), 200) << "it is told of the new one";
}

// On a bad network an entity comes and goes within one event.
TEST(AoiMgr, TheLastMessageSaysWhetherAnEntityIsThere) {
    SceneStage stage;
    SetTable("npc", R"({"1": {"configId": 1, "modelId": 1}})");
    SetTable("model", R"({"1": {"modelId": 1, "path": "Model", "modelPrefabName": "elder"}})");
    auto models = std::make_unique<Models>();
    models->templates["Model/elder"] = [](SceneObject& object) { AddChild(object, "figure"); };
    ResourceHelper::resLoader = std::move(models);
    stage.EnterScene();
    for (std::string_view messages : {"+", "+-", "-+", "+-+", "+-+-", "+ -+", "+ -+-", "++-", "+ --+", "+ + -",
                                      "+ -+--+"}) {    // ' ': a while passes
        for (char message : messages) {
            if (message == '+') stage.Aoi(ADD, "EntityAdd", Newcomer(7, EntityType::NPC));
            else if (message == '-') stage.Aoi(DEL, "EntityDel", R"({"eid":7})");
            else stage.Pass(10);
        }
        stage.Pass(10);
        BaseEntity* view = stage.scene.GetEntity(7);
        EXPECT_EQ(view != nullptr, messages.ends_with('+')) << messages;
        if (!view) continue;
        EXPECT_TRUE(view->isActive()) << messages;
        stage.scene.RemoveEntity(7);
        stage.Pass(2);
    }
    stage.Aoi(ADD, "EntityAdd", Newcomer(7, EntityType::NPC));
    stage.Aoi(DEL, "EntityDel", R"({"eid":7})");
    stage.Aoi(ADD, "EntityAdd", Newcomer(7, EntityType::MONSTER));    // the id is used again
    stage.Pass(10);
    EXPECT_TRUE(dynamic_cast<MonsterData*>(stage.scene.GetEntityData(7)));

    // The hero isn't created by messages, not even while the next scene has none yet.
    EntityData* hero = stage.scene.GetEntityData(50);
    stage.scene.DoChangeBefore();
    stage.Aoi(ADD, "EntityAdd", Newcomer(50, EntityType::PLAYER));
    stage.Pass(2);
    stage.EnterScene();
    stage.Pass(2);
    EXPECT_EQ(stage.scene.GetEntityData(50), hero);
    EXPECT_EQ(stage.scene.GetEntity(50)->data(), hero);
    EXPECT_EQ(stage.datas().mRegDatas.size(), 0u);
}

TEST(AoiMgr, HandlesSoManyInAFrame) {
    SceneStage stage;
    int64_t npc = stage.Create(EntityType::NPC, {}, 7);
    stage.Pass(1);
    for (int i = 0; i < 260; ++i) stage.Aoi(REVIVE, "EntityRevive", R"({"eid":99})");    // an entity that never comes
    stage.Aoi(MOVE, "EntityMove", Way(npc, 0, 500, 1));
    auto target = [&] { return stage.scene.GetEntityData(npc)->moveHandler->targetPos.x; };
    stage.Pass(1);
    EXPECT_EQ(target(), 0);
    stage.Pass(1);
    EXPECT_FLOAT_EQ(target(), 5.5f) << "those that wait hold nobody back";
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 260);
    stage.Pass(1000);
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 0);

    stage.Aoi(REVIVE, "EntityRevive", R"({"eid":99})");
    stage.scene.SetIsNeedClearMsg(false);
    stage.scene.DoChangeBefore();
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 1);
    stage.scene.DoChangeBefore();
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 0);
}

TEST(AoiMgr, CorrectsWhoIsTooFarAway) {
    SceneStage stage;
    stage.EnterScene();
    struct {
        float x;    // position of the view; on the server it is at 0, on its way to 20
        float after;
    } cases[] = {{3.9f, 3.9f}, {4.5f, 0}};
    for (auto& c : cases) {
        int64_t npc = stage.Create(EntityType::NPC, {c.x, 0, 0});
        stage.Pass(3);
        ASSERT_TRUE(stage.scene.GetEntity(npc)->inView());
        stage.Aoi(MOVE, "EntityMove", Way(npc, 0, 2000, 0));
        stage.Pass(1);
        EXPECT_FLOAT_EQ(stage.scene.GetEntity(npc)->position().x, c.after);
    }
}

TEST(AoiMgr, AWalkThatIsToldBeforeTheViewExistsOnlyPlacesIt) {
    SceneStage stage;
    stage.EnterScene();
    stage.Aoi(ADD, "EntityAdd", Newcomer(7, EntityType::NPC));
    stage.Aoi(TRANSMIT, "TransmitPosition", R"({"eid":7, "posx":900, "posy":0, "posz":0})");    // waits for the view
    stage.Aoi(MOVE, "EntityMove", Way(7, 100, 2000, 0));
    stage.Pass(4);
    BaseEntity* view = stage.scene.GetEntity(7);
    ASSERT_NE(view, nullptr);
    EXPECT_FLOAT_EQ(view->position().x, 1);
    EXPECT_EQ(view->GetCurState(), EntityState::Stand);
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 0);
}

TEST(AoiMgr, DamagedMessagesCostThemselvesOnly) {
    SceneStage stage;
    stage.EnterScene();
    auto tell = [&](int32_t type, std::string text) {
        stage.Tell(*stage.scene.mAoiMgr, &AoiMgr::AoiEvent, type, std::move(text));
    };
    tell(4, "AAAA");
    tell(DIE, "?");
    tell(HP, stage.Encoded("EntityHp", R"({"eid":50, "hpMax":500})"));    // the other fields are missing
    tell(DEL, stage.Encoded("EntityDel", R"({"eid":0})"));
    tell(HP, stage.Encoded("EntityHp", R"({"eid":50, "hpMax":300, "hp":200, "darkHpMax":0, "darkHp":0, "godHpMax":0,
                                           "godHp":0})"));
    stage.Pass(1);
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 0);
    EXPECT_EQ(stage.scene.GetHeroData()->coreProp->GetLongProp("hp"), 200);
    for (const char* text : {"aoi msg error: type =4", "aoi msg error: type =6", "AoiMgr: parse type error EntityHp",
                             "aoi entity id error: type =2"})
        EXPECT_TRUE(Contains(stage.log.text, text)) << text;
}

TEST(AoiMgr, TellsTheHeroAndOthersOfSkillsAndLife) {
    SceneStage stage;
    stage.EnterScene();
    HeroData* hero = stage.scene.GetHeroData();
    FightData* monster = stage.AddMonster(7);
    hero->SetFollowAttack(50);
    hero->coreProp->SetProp("hpMax", 300);
    stage.Aoi(SKILL, "EntitySkillNew", R"({"eid":50, "exprId":11, "posx":100, "posy":0, "posz":0, "forwardx":0,
                                           "forwardy":0, "forwardz":100, "tars":[0, 7]})");
    stage.Pass(1);
    stage.Aoi(DIE, "EntityDie", R"({"eid":50, "isSoul":1})");
    stage.Pass(1);
    EXPECT_EQ(hero->skillHandler->skillData->skillID, 11);
    EXPECT_EQ(hero->coreProp->GetLongProp("fightID"), monster->id());
    EXPECT_TRUE(hero->isDead && hero->IsSoulState());
    stage.Aoi(REVIVE, "EntityRevive", R"({"eid":50})");
    stage.Pass(1);
    EXPECT_FALSE(hero->isDead || hero->IsSoulState());
    EXPECT_EQ(hero->coreProp->GetLongProp("hp"), 300);
    EXPECT_EQ(stage.login().props().Find("hp")->ToLong(), 300) << "the login knows it, too";
    stage.Aoi(INTEREST, "EntityInterest", R"({"eid":50, "starsShield":20, "starsShieldMax":30})");
    stage.Pass(1);
    EXPECT_EQ(hero->mCurProp->GetLongProp("starsShield"), 20);
}

TEST(ServerMessages, PassesOverDamagedEntries) {
    SceneStage stage;
    ServerMessagesParser parser("aoi");
    parser.Parse(stage.Record(R"({"retcode":0, "msgList":[5, {"msg":"a"}, {"type":99999999999, "msg":"a"}, {"type":3},
                                  {"type":6, "msg":1}, {"type":17, "msg":"?"}]})"));
    EXPECT_EQ(static_cast<ServerMessages&>(*parser.protoObj).messages.size(), 2u);
    stage.scene.mAoiMgr->AoiEvent(*parser.protoObj);
    EXPECT_EQ(stage.scene.GetAOICacheCount(), 1);
    for (const char* text : {"recv aoi type error...", "recv aoi msg error:3", "add aoi msg error. "})
        EXPECT_TRUE(Contains(stage.log.text, text)) << text;
    parser.Parse(stage.Record(R"({"retcode":0, "msgList":7})"));
}

// Listeners may end the scene inside the message that they are told of.
TEST(AoiMgr, ListenersMayEndTheScene) {
    struct Ender : Living {
        SceneStage* stage;
        int how;
        int count = 0;
        void On(VxData*) {
            if (count++ > 0) return;
            if (how == 0) return stage->scene.DoChangeBefore();
            if (how == 2) return stage->scene.DoClean();
            stage->scene.ReconnectClearData();
            stage->scene.ReconnectInitData();
        }
    };
    SceneStage stage;
    for (int how : {0, 1, 2}) {
        stage.EnterScene();
        int64_t npc = stage.Create(EntityType::NPC, {}, 7);
        stage.Pass(1);
        Ender ender;
        ender.stage = &stage;
        ender.how = how;
        ASSERT_NE(stage.scene.GetEntityData(npc), nullptr);
        stage.scene.GetEntityData(npc)->coreProp->Bind(Bind<&Ender::On>(&ender));
        const char* hp = R"({"eid":7, "hpMax":3, "hp":2, "darkHpMax":0, "darkHp":0, "godHpMax":0, "godHp":0})";
        for (int i = 0; i < 3; ++i) stage.Aoi(HP, "EntityHp", hp);
        stage.Pass(1);
        EXPECT_GT(ender.count, 0) << how;
        EXPECT_EQ(stage.scene.GetAOICacheCount(), 0);
        stage.Pass(2);
    }
}
