/*
 * Creates, removes and carries over entities, and checks that their data and views stay in step.
 * Creating and removing are spread over frames, one of each in a frame, so the tests let Pass()
 * run enough of them before they look. EnterScene() changes to the next scene and keeps the hero
 * and outlooks, while ReconnectClearData() drops these too. The later tests throw, create, remove
 * or change the scene from inside listeners, when the manager is in the middle of its own work.
 */
#include "scene/EntityMgr.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "components/Figures.h"
#include "data/EffectData.h"
#include "data/EntityHandlers.h"
#include "data/HitBoxData.h"
#include "data/OutLookData.h"
#include "data/StateData.h"
#include "scene/SceneStage.h"

using namespace Orvane;

TEST(EntityMgr, OneComesAndOneGoesInAFrame) {
    SceneStage stage;
    EventEar ear({51, 53});
    int64_t first = stage.Create(EntityType::NPC);
    for (int i = 0; i < 2; ++i) stage.Create(EntityType::NPC);
    // Removed before its turn came, so it is never announced and uses up no frame: number 1 comes
    // in the first frame and number 2 in the second.
    stage.scene.RemoveEntity(first);
    // Ids are given out in sequence, so a number counted from the first id names an entity: 3 is
    // the fourth NPC created.
    auto name = [&](int64_t number, const char* event) { return Format("{0}({1}) ", event, first + number); };
    std::string frames;
    for (int frame = 0; frame < 3; ++frame) stage.Pass(1), frames += ear.TakeHeard() + "| ";
    EXPECT_EQ(frames, name(1, "OnRoleCreate") + "| " + name(2, "OnRoleCreate") + "| | ") << "the first is called off";
    EXPECT_EQ(stage.scene.GetEntityData(first), nullptr);

    for (int64_t id : {first + 1, first + 2}) stage.scene.RemoveEntity(id);
    stage.Create(EntityType::NPC);
    frames.clear();
    for (int frame = 0; frame < 2; ++frame) stage.Pass(1), frames += ear.TakeHeard() + "| ";
    // A creation and a removal share the first frame; the second removal has to wait for the next
    // one.
    EXPECT_EQ(frames, name(3, "OnRoleCreate") + name(1, "OnRoleRemove") + "| " + name(2, "OnRoleRemove") + "| ");
    EXPECT_EQ(stage.scene.GetEntityCacheCount(), 2);
    stage.Create(EntityType::NPC);
    stage.Pass(1);
    EXPECT_EQ(stage.scene.GetEntityCacheCount(), 1) << "one is used again";
}

TEST(EntityMgr, KeepsTheHeroAndOutlooksWhenTheSceneChanges) {
    SceneStage stage;
    stage.EnterScene();
    BaseEntity* hero = stage.scene.GetEntity(50);
    ASSERT_NE(hero, nullptr);
    Ear hits(hero->data()->coreData->behitBox.get());
    int64_t npc = stage.Create(EntityType::NPC), look = stage.Create(EntityType::LOOK);
    stage.Pass(1);
    EXPECT_TRUE(stage.scene.IsEntityExist(npc));

    // The server may give the hero another id. The same view must then be found under 51, with its
    // new position.
    stage.login().entityId = 51;
    stage.login().mapX = 7;
    stage.EnterScene();
    EXPECT_EQ(stage.scene.GetEntity(npc), nullptr);
    EXPECT_EQ(stage.scene.GetEntityData(npc), nullptr);
    EXPECT_NE(stage.scene.GetEntity(look), nullptr);
    EXPECT_NE(stage.scene.GetEntityData(look), nullptr);
    EXPECT_EQ(stage.scene.GetEntity(51), hero);
    EXPECT_EQ(hero->id(), 51);
    EXPECT_EQ(hero->position().x, 7);
    // One call exactly: the listener bound under the old id is neither lost nor doubled by the
    // change.
    hero->data()->coreData->behitBox->DirtyData();
    EXPECT_EQ(hits.count, 1) << "his nodes still have their listeners";

    stage.scene.ReconnectClearData();
    EXPECT_EQ(stage.scene.GetEntity(51), nullptr);
    EXPECT_EQ(stage.scene.GetHeroData(), nullptr);
    EXPECT_EQ(stage.scene.GetEntity(look), nullptr);
}

TEST(EntityMgr, ADeadHeroIsTranslucentInTheNextSceneToo) {
    SceneStage stage;
    SetTable("model", R"({"1": {"modelId": 1, "path": "Model", "modelPrefabName": "hero"}})");
    auto models = std::make_unique<Models>();
    models->templates["Model/hero"] = [](SceneObject& object) { AddChild(object, "figure"); };
    ResourceHelper::resLoader = std::move(models);
    stage.EnterScene();
    BaseEntity* hero = stage.scene.GetEntity(50);
    hero->ChangeModel(1, true);
    stage.Pass(5);
    ASSERT_TRUE(hero->isActive());
    hero->data()->coreProp->SetProp("isSoul", 1);
    EffectData& effect = *hero->data()->effect;
    // Ends whatever effect is running, so the Fade found below must have been started by entering
    // the next scene.
    effect.Trigger({int32_t(SpecialEffect::None), int64_t(50), int64_t(50), false});
    stage.EnterScene();
    stage.Pass(2);
    EXPECT_TRUE(hero->isActive());
    EXPECT_EQ(effect.type, SpecialEffect::Fade);
    EXPECT_TRUE(effect.dataParams[1].ToBool());
}

TEST(EntityMgr, AFailingViewStopsNoOther) {
    SceneStage stage;
    stage.EnterScene();
    int64_t unborn = stage.Create(EntityType::NPC);
    auto fail = [](VxData*) { throw std::runtime_error("no luck"); };
    OnDataNotify failing(fail, Life());
    stage.scene.GetEntityData(unborn)->outlook->Bind(failing);    // called when its view is created
    int64_t bad = stage.Create(EntityType::NPC), good = stage.Create(EntityType::NPC);
    // Three frames, one for the creation of each of the three NPCs.
    stage.Pass(3);
    EXPECT_EQ(stage.scene.GetEntityData(unborn), nullptr);
    // Bound once the view exists, so this one fails while changes are being told; the other entity
    // must still hear of its own.
    stage.scene.GetEntityData(bad)->Bind(failing);
    Ear ear(stage.scene.GetEntityData(good));
    stage.Pass(1);
    EXPECT_EQ(ear.count, 1);
    EXPECT_TRUE(Contains(stage.log.text, "DataMgr OnLoop() error = no luck")) << stage.log.text;

    EntityData& data = *stage.scene.GetEntityData(bad);
    data.createHandler->AddFollow(good);
    data.delHandler->Bind(failing);    // called when its view is removed
    // The listener throws in the middle of the removal. The data must go all the same, but the
    // view doesn't return to the cache.
    stage.scene.RemoveEntity(bad);
    stage.Pass(1);
    EXPECT_EQ(stage.scene.GetEntityData(bad), nullptr);
    EXPECT_EQ(stage.scene.GetEntityCacheCount(), 0) << "it isn't used again";
}

// The hero's look is built anew when the scene clears his buffs, and his followers with it.
TEST(EntityMgr, WhoComesWhileTheSceneEndsIsNotInTheNext) {
    SceneStage stage;
    stage.EnterScene();
    int64_t late = 0;
    stage.scene.AddEvent(MgrEvent::OnDataUnBind, Delegate<void(int64_t)>([&](int64_t id) {
                             if (id == 50) late = stage.Create(EntityType::NPC);
                         }));
    stage.EnterScene();
    stage.Pass(3);
    // Makes sure that the hero was unbound during the change; without that, no NPC would have been
    // created and the checks below would prove nothing.
    ASSERT_NE(late, 0);
    EXPECT_FALSE(stage.scene.GetEntityData(late));
    EXPECT_FALSE(stage.scene.GetEntity(late));
}

// Whatever listeners do, each entity of the scene has a view afterwards, and others can still be created.
TEST(EntityMgr, ListenersMayDoAnything) {
    SceneStage stage;
    stage.EnterScene();
    std::function<void(int64_t)> act;
    auto once = [&](int64_t id) {
        // act is emptied before it is called, because acts can raise the same event again:
        // creating an NPC on each creation would never end.
        if (auto first = std::exchange(act, nullptr)) first(id);
    };
    const std::function<void(int64_t)> acts[] = {[&](int64_t id) { stage.scene.RemoveEntity(id); },
                                                 [&](int64_t) { stage.scene.RemoveEntity(50); },
                                                 [&](int64_t) { stage.Create(EntityType::NPC); },
                                                 [&](int64_t) { stage.Create(EntityType::LOOK); },
                                                 [&](int64_t) { stage.EnterScene(); },
                                                 [&](int64_t) {
                                                     stage.scene.ReconnectClearData();
                                                     stage.scene.ReconnectInitData();
                                                     stage.EnterScene();
                                                 }};
    // Four events with six acts each give 24 rounds. A round creates and removes an entity to
    // raise the event, then checks that the manager still works.
    for (MgrEvent event :
         {MgrEvent::OnDataBind, MgrEvent::OnRoleCreate, MgrEvent::OnDataUnBind, MgrEvent::OnRoleRemove}) {
        Delegate<void(int64_t)> listener(once, Life());
        stage.scene.AddEvent(event, listener);
        for (size_t i = 0; i < std::size(acts); ++i) {
            std::string place = Format("event {0}, act {1}", int(event), i);
            act = acts[i];
            int64_t first = stage.Create(EntityType::NPC);
            stage.Create(EntityType::MONSTER);
            stage.Pass(3);
            stage.scene.RemoveEntity(first);
            stage.Pass(3);
            // An act that is still set here means the event never came. Taking it out also keeps
            // the rest of the round free of it.
            EXPECT_FALSE(std::exchange(act, nullptr)) << "nothing was told at " << place;
            int64_t next = stage.Create(EntityType::NPC);
            // Views come one in a frame, and the act may have put more entities in the queue,
            // hence the nine frames.
            stage.Pass(9);
            EXPECT_TRUE(stage.scene.IsEntityExist(next)) << place;
            // The rule that must hold after any act: each entity's data has a view under the same
            // id, and that view points back to this very data.
            for (auto& [id, data] : stage.datas().mEntityDatas) {
                BaseEntity* view = stage.scene.GetEntity(id);
                EXPECT_TRUE(view && view->data() == data.get()) << id << " at " << place;
            }
            // Some acts remove the hero or clear the scene; entering again must bring him back,
            // which also prepares the next round.
            stage.EnterScene();
            EXPECT_TRUE(stage.scene.IsEntityExist(50)) << place;
            EXPECT_TRUE(stage.datas().mEntityDatas.Has(50)) << place;
        }
        // Left in place, this listener could use up the act meant for the next event.
        stage.scene.RemoveEvent(event, listener);
    }

    int64_t late = stage.Create(EntityType::NPC);
    // Changes the scene while the view is being created, so the half-made entity must not turn up
    // in the new one.
    auto leave = [&](VxData*) { stage.EnterScene(); };
    stage.scene.GetEntityData(late)->outlook->Bind(OnDataNotify(leave, Life()));    // called when its view is created
    stage.Pass(3);
    EXPECT_EQ(stage.scene.GetEntity(late), nullptr) << "it belongs to the last scene";

    // Comes last, as the manager no longer exists afterwards. It is destroyed from inside one of
    // its own events, and the frame under way must still come to its end.
    act = [&](int64_t) { stage.scene.Destroy(); };    // as logging in again does
    Delegate<void(int64_t)> listener(once, Life());
    stage.scene.AddEvent(MgrEvent::OnDataBind, listener);
    stage.Create(EntityType::NPC);
    stage.Pass(2);
    EXPECT_FALSE(SceneManager::Exists());
}
