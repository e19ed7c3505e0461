/*
 * Tests a single entity view against sample config tables and models that are built in memory. A
 * test adds the entity's data, hands it to the view with Start and then advances time with Run,
 * which calls the view's Loop and LateLoop by hand. Commands come in through the view's own
 * methods or through its data, and the results are read from the position, the motion, the playing
 * effects and the models in sight. Models and motions take some frames to load, so tests let a few
 * frames pass before they expect a finished view.
 */
#include "entities/BaseEntity.h"

#include "base/File.h"
#include "components/BaseEffect.h"
#include "components/Figures.h"
#include "components/Motions.h"
#include "components/VxAnimation.h"
#include "components/VxEffect.h"
#include "components/VxMaterial.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/DataBehaviour.h"
#include "core/TweenUtil.h"
#include "data/BuffConfig.h"
#include "data/OutLookData.h"
#include "data/StateData.h"
#include "engine/drawing/MeshRenderer.h"
#include "entities/NpcSM.h"
#include "entities/StateParam.h"
#include "platform/PerformManager.h"
#include "resources/ConfigHelper.h"
#include "scene/SceneManager.h"

using namespace Orvane;

namespace {
// An entity with one model, given by the id of its row in "model": a villager or a boar.
struct Villager : BaseEntity {
    struct EffectList : VxEffect {
        std::string Playing() const {    // ids of the effects that are playing
            std::string ids;
            for (auto& effect : mEffectList)
                if (effect->IsPlaying()) ids += std::to_string(effect->effectID()) + " ";
            return ids;
        }
    };
    std::shared_ptr<EffectList> effects = Make<EffectList>();

    void GenEntityConfig() override {
        mConfigData.config = ConfigHelper::GetFlxConfig("model", mEntityData->coreData->configID);
    }
    // The base class must have put its effect component last, because the last place in the list
    // is what gets replaced. mEffect has to follow, or the entity would go on using the component
    // that was taken out.
    void InitComponent() override {
        BaseEntity::InitComponent();
        mComList.back() = effects;
        mEffect = effects.get();
        // Added after the swap, as it would otherwise take the last place itself.
        mState = AddCom(Make<NpcSM>());
    }
    void Init() override {
        BaseEntity::Init();
        SetCurState(EntityState::Stand);
    }
    void OnStateChange(int64_t state) override {
        BaseEntity::OnStateChange(state);
        if (state == EntityState::Run) OnMoveHandler();
    }
    const std::string& motion() { return mAnimation->motionName(); }
};

constexpr int32_t VILLAGER = 301, BOAR = 201;

struct BaseEntityTest : testing::Test, Services, World {
    // Not owned: the loader belongs to ResourceHelper::resLoader, and this pointer is taken before
    // the loader is moved there.
    Models* models;
    std::shared_ptr<Villager> villager = Make<Villager>();

    BaseEntityTest() {
        auto loader = std::make_unique<Models>();
        models = loader.get();
        ResourceHelper::resLoader = std::move(loader);
        for (auto* table : {"model", "motion_compatible", "state_motion_map", "frame_action", "effect", "config"})
            SetTable(table, *ReadFile(JoinPath("sample/Assets/Res/Config", std::string(table) + ".json")));
        for (int32_t id : {VILLAGER, BOAR, 9001, 9002, 9004, 9005, 9006}) {
            FlxMap row = ConfigHelper::GetFlxConfig("model", id);
            // Runs anew for each object made from this path. The quad's renderer is what Shown
            // looks for, and the hand is a place for effects to hang on.
            models->templates[ConfigHelper::GetModelPath(row)] = [](SceneObject& object) {
                AddChild(object, "Bip001 R Hand");
                auto* figure = AddChild(object, "figure");
                figure->tag = "Player";
                figure->AddComponent<MeshRenderer>()->set_mesh(Mesh::Quad());
                figure->AddComponent<Animator>();
            };
            std::vector<Asset<AnimationClip>> clips;
            for (auto* name : {"stand", "run", "whirl", "leap"}) clips.push_back(Motion(name, 1, "Loop"));
            models->assets[ConfigHelper::GetModelMotionPath(row)] = MotionFile(clips);
        }
        // The shadow gets no renderer, so Shown doesn't list it.
        models->templates[VxModel::SHADOW_PATH] = [](SceneObject&) {};
        GlobalContext::performManager = PerformManager::Instance();
        PerformManager::MAX_EFFECT = 60;
        GlobalContext::modelParent = SceneObject::Create("Models");
        GlobalContext::effectParent = SceneObject::Create("EffectContainer");
    }
    std::shared_ptr<EntityData> AddData(int64_t id, int32_t model, const Vector3& pos = {}) {
        auto core = Make<NpcCoreData>();
        core->etype = EntityType::NPC;
        core->set_id(id);
        core->configID = model;
        core->set_position(pos);
        auto data = std::static_pointer_cast<EntityData>(Add(core)->shared_from_this());
        data->isInView = true;
        data->set_isInHide(false);
        return data;
    }
    // The data must be bound before Init, which enters the first state. After Uninit the same view
    // can be started again with other data.
    void Start(const std::shared_ptr<EntityData>& data) {
        villager->set_id(data->id());
        villager->InitData(data);
        villager->Init();
    }
    // The engine's frame goes first, then the view's two steps. The time given is that of one
    // frame: Run(3, 1) lasts three seconds, Run(30, 0.02f) lasts 0.6.
    void Run(int frames = 1, float seconds = 0.01f) {
        for (int i = 0; i < frames; ++i) {
            Frame::Run(seconds);
            villager->Loop();
            villager->LateLoop();
        }
    }
    std::string Shown() const {    // names of all visible models; unused ones are far away in the pool
        std::string names;
        for (auto& object : models->made) {
            auto* renderer = object ? object->GetComponentInChildren<MeshRenderer>() : nullptr;
            // For a name without a slash rfind gives npos, and npos + 1 is 0, so such a name is
            // kept whole.
            if (renderer && renderer->isActive() && !object->transform.IsChildOf(GlobalContext::poolParent->transform))
                names += object->name.substr(object->name.rfind('/') + 1) + " ";
        }
        return names;
    }
};
}

TEST_F(BaseEntityTest, IsSeenOnceItsMotionsAreThereAndLeavesNothingBehind) {
    auto data = AddData(5, VILLAGER, {1, 0, 2});
    Start(data);
    EXPECT_FALSE(villager->isActive());
    Run(6);
    EXPECT_TRUE(villager->isActive());
    EXPECT_EQ(Shown(), "villager.prefab ");
    EXPECT_EQ(villager->GetGameObject()->GetComponent<DataBehaviour>()->id, 5);
    EXPECT_EQ(villager->motion(), "stand");
    EXPECT_EQ(data->modelData->modelId, VILLAGER);

    villager->transform()->set_position({4, 0, 4});    // the position must arrive in its data
    Run();
    EXPECT_EQ(data->coreData->position(), Vector3(4, 0, 4));
    // The model follows the data at once, so it is checked before the frame; the shadow is checked
    // only after it.
    for (bool isHidden : {true, false}) {
        data->set_isInHide(isHidden);
        EXPECT_EQ(Shown(), isHidden ? "" : "villager.prefab ");
        Run();
        for (auto& object : models->made)
            if (object->name == VxModel::SHADOW_PATH) EXPECT_EQ(object->activeInHierarchy(), !isHidden);
    }

    villager->Uninit();
    EXPECT_EQ(Shown(), "");
    // A view that still listened would be flown to (9, 0, 9), away from the (7, 0, 7) that is
    // expected below.
    data->flyHandler->pos = {9, 0, 9};
    data->flyHandler->duration = 1;
    data->flyHandler->DirtyData();    // the removed entity's data have no listeners left
    Start(AddData(6, VILLAGER, {7, 0, 7}));
    Run(6);
    EXPECT_EQ(models->made.size(), 2u);    // the model and its shadow are used again
    EXPECT_EQ(villager->position(), Vector3(7, 0, 7));
    EXPECT_EQ(villager->GetGameObject()->GetComponent<DataBehaviour>()->id, 6);
}

// The entity is removed while its model loads, and another one reuses its view: only the other one's model is shown.
TEST_F(BaseEntityTest, DropsAModelThatIsLoadedTooLate) {
    // 0 to 5 frames cover the stages of a load that is over after six. The ids, 10 to 15 and 20 to
    // 25, never meet.
    for (int frames = 0; frames < 6; ++frames) {
        Start(AddData(10 + frames, VILLAGER));
        Run(frames);
        villager->Uninit();
        Start(AddData(20 + frames, BOAR, {3, 0, 0}));
        Run(8);
        EXPECT_EQ(Shown(), "boar.prefab ") << frames;
        EXPECT_TRUE(villager->isActive());
        villager->Uninit();
    }
}

TEST_F(BaseEntityTest, AModelThatCannotBeHadIsReplacedByThatOfItsKind) {
    models->templates.Remove(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", BOAR)));
    Start(AddData(5, BOAR));
    Run(3);
    // A failed path is accepted only if it is that of the entity's own model; another path is
    // refused.
    EXPECT_FALSE(villager->LoadError("Model/Fox/fox.prefab"));
    EXPECT_TRUE(villager->LoadError(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", BOAR))));
    Run(6);
    EXPECT_EQ(Shown(), "villager.prefab ");
}

TEST_F(BaseEntityTest, WalksByItsStateMachineOrByTheCommandsOfItsData) {
    auto data = AddData(5, VILLAGER);
    data->coreProp->SetProp("speed", 2.0f);
    Start(data);
    Run(6);
    // The target differs only in height, which doesn't count as a way to walk.
    villager->MoveToPoint({0, 3, 0}, true, false);    // it is there already
    Run(2);
    EXPECT_EQ(villager->GetCurState(), EntityState::Stand);

    villager->MoveToPoint({4, 0, 0}, false, true);
    Run(1);
    EXPECT_EQ(villager->GetCurState(), EntityState::Run);
    EXPECT_EQ(villager->motion(), "run");
    Run(1, 1);
    // One second at speed 2. The tolerance has room for the 0.01 seconds of the frame before,
    // which are worth 0.02.
    EXPECT_NEAR(villager->position().x, 2, 0.05f);
    EXPECT_GT(villager->forward().x, 0.99f);
    // The last 2 units need only one of the three seconds; the walk ends exactly on its target
    // instead of passing it.
    Run(3, 1);
    EXPECT_EQ(villager->position(), Vector3(4, 0, 0));
    EXPECT_EQ(villager->GetCurState(), EntityState::Stand);

    villager->MoveToPoint({0, 0, 0}, false, true);
    Run(1);
    Run(1, 0.5f);
    // Half a second back from 4 leads to x = 3, and the three seconds that follow must not change
    // that.
    villager->StopMove();
    Run(3, 1);
    EXPECT_NEAR(villager->position().x, 3, 0.05f);
    villager->SetPosition({4, 0, 0});

    data->flyHandler->pos = {4, 0, 2};
    data->flyHandler->duration = 1;
    data->flyHandler->DirtyData();
    Run(1, 0.5f);
    // A steady flight would be at z = 1 after half of its time; here three quarters of the 2 units
    // are done.
    EXPECT_NEAR(villager->position().z, 1.5f, 0.1f);    // fast at the beginning
    Run(2, 1);
    EXPECT_EQ(villager->position(), Vector3(4, 0, 2));
    // Moved away first, so that a command carried out again would be seen.
    villager->SetPosition({0, 0, 0});
    data->flyHandler->DirtyData();    // the same position as before: no command
    Run(1, 1);
    EXPECT_EQ(villager->position(), Vector3());

    data->isInView = false;
    data->coreData->mode = EntityMode::MULT;
    Run();
    // Out of view and in this mode the view is put on its target at once: no frame runs before the
    // check, and the parameter for moving stays off.
    villager->MoveToPoint({8, 0, 0}, false, false);
    EXPECT_EQ(villager->position(), Vector3(8, 0, 0));
    EXPECT_FALSE(villager->GetBoolValue(StateParam::PARAM_MOVE));
}

TEST_F(BaseEntityTest, SmallTurnsOfWhoWalksAreSmooth) {
    auto data = AddData(5, VILLAGER);
    data->coreProp->SetProp("speed", 2.0f);
    Start(data);
    Run(6);
    villager->SetCurState(EntityState::Run);
    // Turned by 30 degrees, forward has x = sin 30 = 0.5. It is still 0 right after the call and
    // reaches that value within the next 0.1 seconds.
    villager->MoveToDir(FromEuler(0, 30, 0) * FORWARD, {}, true);
    EXPECT_NEAR(villager->forward().x, 0, 0.01f);
    Run(1, 0.1f);
    EXPECT_NEAR(villager->forward().x, 0.5f, 0.01f);
    // A turn of 150 degrees, from 30 to 180, isn't smoothed: it is complete without a frame in
    // between.
    villager->MoveToDir(-FORWARD, {}, true);
    EXPECT_NEAR(villager->forward().z, -1, 0.01f);
}

TEST_F(BaseEntityTest, PlaysTheKeysOfItsMotions) {
    auto data = AddData(5, VILLAGER);
    Start(data);
    Run(6);
    villager->ChangeModel(1, true);    // the motions of the swordsman, whose model isn't loaded
    villager->ChangeModel(VILLAGER, false);
    Run(6);
    Ear shakes(data->effect.get());
    villager->PlayMotion("whirl", true, "");
    Run(30, 0.02f);
    EXPECT_EQ(villager->motion(), "whirl");
    EXPECT_EQ(villager->effects->Playing(), "104 ");
    villager->PlayMotion("leap", true, "");
    EXPECT_EQ(villager->effects->Playing(), "");    // it ends with its motion
    Run(60, 0.01f);
    EXPECT_NEAR(villager->position().z, 4, 0.01f);

    // In place before the state is entered, so that entering Run picks "whirl" where it would have
    // played "run".
    data->ChangeMotion(EntityState::Run, "whirl", "");    // instead of the state's own motion
    villager->SetCurState(EntityState::Run);
    EXPECT_EQ(villager->motion(), "whirl");
    EXPECT_EQ(data->stateData->state(), EntityState::Run);
}

TEST_F(BaseEntityTest, EffectsStandWhereTheirRowsSay) {
    auto data = AddData(5, VILLAGER, {1, 0, 0});
    Start(data);
    Run(6);
    // Facing right turns the offsets of the effects too: 0.5 in front of the entity at x = 1 puts
    // the cut at x = 1.5.
    villager->FaceToDirection(RIGHT, false, 5);
    BaseEffect* cut = villager->PlayEffect(101, BindType::Origin, nullptr, false, 0);
    BaseEffect* ember = villager->PlayEffect(108, BindType::Origin, nullptr, false, 0);
    BaseEffect* whirl = villager->PlayEffect(104, BindType::Origin, nullptr, false, 0);
    EXPECT_EQ(villager->PlayEffect(999, BindType::Origin, nullptr, false, 0), nullptr);
    Run(3);
    ASSERT_TRUE(cut->transform() && ember->transform() && whirl->transform());
    EXPECT_LT(Distance(cut->transform()->position(), {1.5f, 1.1f, 0}), 0.01f);
    EXPECT_EQ(cut->transform()->parent(), &GlobalContext::effectParent->transform);
    EXPECT_EQ(ember->transform()->parent()->parent()->object().name, "Bip001 R Hand");
    // The cut hangs in the common container and stays where it was played, while the whirl goes
    // along with the entity.
    villager->transform()->set_position({5, 0, 0});
    Run(2);
    EXPECT_LT(Distance(cut->transform()->position(), {1.5f, 1.1f, 0}), 0.01f);
    EXPECT_LT(Distance(whirl->transform()->position(), {5, 0.9f, 0}), 0.01f);
}

TEST_F(BaseEntityTest, TheEffectOfAHitLooksAwayFromWhoHasHit) {
    SetTable("npc", R"({"1": {"configId": 1, "modelId": 301}})");
    auto hitter = Make<NpcCoreData>();
    hitter->etype = EntityType::NPC;
    hitter->set_id(9);
    hitter->configID = 1;
    hitter->set_position({-3, 0, 0});
    GlobalContext::sceneManager->CreateEntity(hitter);
    Start(AddData(5, VILLAGER));
    Run(8);
    ASSERT_TRUE(SceneHelper::GetEntityGameObject(9));
    // The last argument is the id of who has hit. He stands at x = -3 and the villager at 0, so
    // away from him is to the right.
    BaseEffect* dust = villager->PlayEffect(107, BindType::Behit, nullptr, false, 9);
    Run(3);
    ASSERT_TRUE(dust && dust->transform());
    EXPECT_LT(Distance(dust->transform()->forward(), RIGHT), 0.01f);
    EXPECT_NEAR(dust->transform()->position().y, 1.15f, 0.01f);    // at the height where the villager is hit
}

TEST_F(BaseEntityTest, KeepsTheEffectsThatItStillWears) {
    auto data = AddData(5, VILLAGER);
    Start(data);
    Run(6);
    data->outlook->effectList = {106, 108};
    villager->OnEquipEffectChange();
    Run(2);
    EXPECT_EQ(villager->effects->Playing(), "106 108 ");
    data->outlook->effectList = {108, 104};
    villager->OnEquipEffectChange();
    Run(2);
    EXPECT_EQ(villager->effects->Playing(), "108 104 ");
    // With 104 listed twice it plays once; when one of the two is taken off, the other still keeps
    // it playing.
    for (int worn : {2, 1}) {    // two things with the same effect
        data->outlook->effectList = {108, 104};
        if (worn == 2) data->outlook->effectList.push_back(104);
        villager->OnEquipEffectChange();
        Run(2);
        EXPECT_EQ(villager->effects->Playing(), "108 104 ") << worn;
    }
    Ref<SceneObject> former = villager->GetGameObject();
    villager->ChangeModel(BOAR, true);
    EXPECT_EQ(former->GetComponentsInChildren<MeshRenderer>().size(), 1u);    // its next owner gets none of the effects
    Run(6);
    EXPECT_EQ(villager->effects->Playing(), "108 104 ");
    villager->ClearEquipEffect();
    EXPECT_EQ(villager->effects->Playing(), "");
}

// Each end callback is called once, also of a path that was begun in such a callback.
TEST_F(BaseEntityTest, EachPathTellsItsEnd) {
    Start(AddData(5, VILLAGER));
    Run(6);
    const char* path = "[[1, true], [0, 2, 0, 0, 3]]";
    std::string ends;
    auto end = [&](const char* name) { return Delegate<void(ValueList)>([&, name](ValueList) { ends += name; }); };
    villager->GoTrack(path, Delegate<void(ValueList)>([&](ValueList) {
                          ends += "1";
                          villager->GoTrack(path, end("2"));
                      }));
    // The third path cuts off the first, whose callback then begins the second; that one is cut
    // off in turn before the third sets out. Both ends are told within this call, hence "12".
    villager->GoTrack(path, end("3"));
    EXPECT_EQ(ends, "12");
    Run(40, 0.1f);
    EXPECT_EQ(ends, "123");
}

// The old model's next owner isn't moved by this path.
TEST_F(BaseEntityTest, GoesOnAlongItsPathWithAnotherModel) {
    Start(AddData(5, VILLAGER));
    Run(6);
    int ends = 0;
    villager->GoTrack("[[1, true], [0, 2, 0, 0, 3]]", Delegate<void(ValueList)>([&](ValueList) { ++ends; }));
    // One second brings it to z = 2. After 2.5 seconds it is still under way, and after 3.5 it has
    // stopped near 6.
    Run(10, 0.1f);
    EXPECT_NEAR(villager->position().z, 2, 0.01f);
    Ref<SceneObject> former = villager->GetGameObject();
    villager->ChangeModel(BOAR, true);
    // The place where the pool keeps it. A path still bound to the old transform would move it
    // from there.
    Vector3 parked = former->transform.position();
    Run(15, 0.1f);
    EXPECT_EQ(former->transform.position(), parked);
    EXPECT_GT(villager->position().z, 3);
    EXPECT_EQ(ends, 0);
    Run(10, 0.1f);
    // The tolerance allows for the way of one frame: 0.1 seconds at 2 units a second is 0.2.
    EXPECT_NEAR(villager->position().z, 6, 0.21f);
    EXPECT_EQ(ends, 1);
}

TEST_F(BaseEntityTest, EffectsEndWithTheModelThatTheyHangOn) {
    Start(AddData(5, VILLAGER));
    Run(6);
    Ref<SceneObject> former = villager->GetGameObject();
    villager->PlayEffect(108, BindType::Origin, nullptr, false, 0);    // its object is still loading
    // The model goes away before the effect's object arrives, so the effect must end unseen and
    // leave nothing on the old model, which keeps only its own renderer.
    villager->ChangeModel(BOAR, true);
    Run(6);
    EXPECT_EQ(villager->effects->Playing(), "");
    EXPECT_EQ(former->GetComponentsInChildren<MeshRenderer>().size(), 1u);

    SceneObject* enemy = SceneObject::Create("enemy");
    villager->PlayEffect(108, BindType::Origin, &enemy->transform, false, 0);
    Run(3);
    EXPECT_EQ(villager->effects->Playing(), "108 ");
    EXPECT_EQ(enemy->transform.childCount(), 1u);
    // Parking the enemy in the pool ends the effect that hangs on it and takes it off, so the
    // enemy's next user starts without it.
    GlobalContext::sceneManager->CacheGO("enemy", enemy);
    Run(2);
    EXPECT_EQ(villager->effects->Playing(), "");
    EXPECT_EQ(enemy->transform.childCount(), 0u);
}

// A stranger in stealth is invisible; members of the hero's team stay visible.
TEST_F(BaseEntityTest, StealthHidesStrangers) {
    auto data = AddData(5, VILLAGER);
    Start(data);
    Run(6);
    auto stealth = [&](bool isOn) { data->effect->Trigger({SpecialEffect::Fade, int64_t(5), int64_t(5), isOn}); };
    stealth(true);
    EXPECT_FALSE(villager->isActive());
    stealth(false);
    EXPECT_TRUE(villager->isActive());
    // The villager becomes the hero himself, and so belongs to the side that still sees him.
    datas().mHeroID = 5;
    stealth(true);
    EXPECT_TRUE(villager->isActive());
    // This flag hides by itself: the end of stealth doesn't bring the villager back as long as it
    // is false.
    data->coreProp->SetProp("visibleFlag", false);
    stealth(false);
    EXPECT_FALSE(villager->isActive());
}
