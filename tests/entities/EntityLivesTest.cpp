/*
 * Puts the scene under random load: up to 300 entities of mixed kinds are created, moved, hurt,
 * dressed and removed while their models and motions load with random delays. One Dice drives
 * delays and actions alike, so the printed seed repeats a run. Listeners on the entities' events
 * act again from inside those events. After each round's frame the views are compared with the
 * data, and at the end everything is removed and pools, load counts and weak pointers must show no
 * trace of it. The loader and the scene's globals have to be in place before the first hero is
 * created.
 */
#include <random>

#include "base/Clock.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "core/DataBehaviour.h"
#include "core/TweenManager.h"
#include "data/ActionConfig.h"
#include "data/BuffData.h"
#include "data/DamageData.h"
#include "data/EffectData.h"
#include "data/OutLookData.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/physics/NavAgent.h"
#include "engine/sound/AudioSource.h"
#include "entities/FightStage.h"
#include "entities/StateParam.h"
#include "resources/ResLoaderMgr.h"
#include "scene/CacheMgr.h"
#include "scene/EntityMgr.h"

using namespace Orvane;

namespace {
constexpr int32_t BOARS_SHAPE = 6;    // a buff: turns its owner into a boar
// Limits what Come tries to create. The hero isn't counted, but a try that leaves no entity is.
constexpr int LIVES = 300;
// Lies outside the ids 100 to 159 that At hands out, so At can't give it to another entity.
constexpr int64_t HERO = 50;

// Results are plain remainders of the engine's numbers. The standard fixes those numbers for a
// given seed, but not what its distributions make of them, which can differ between libraries.
struct Dice {
    std::mt19937 engine;
    // Needs sides above 0, as a remainder by zero is undefined. The unsigned division keeps the
    // result from being negative.
    int Roll(int sides) { return int(engine() % unsigned(sides)); }    // 0 to sides - 1
    bool IsOneIn(int sides) { return Roll(sides) == 0; }
    // The list mustn't be empty, since that would roll a die with no sides.
    template <class T> const T& Of(const std::vector<T>& all) { return all[size_t(Roll(int(all.size())))]; }
    // Whole numbers from -20 to 19, well inside the ground, which reaches from -50 to 50. The
    // braces make x roll before z.
    Vector3 Place() { return {float(Roll(40) - 20), 0, float(Roll(40) - 20)}; }
};

// The sample's models. Each is loaded up to 6 frames after it was asked for; some can't be loaded.
struct LateFigures : SampleFigures {
    explicit LateFigures(Dice& dice) : dice(dice) {}

    // Ends in one of three ways: no object and no callback when IsForNobody holds, a callback with
    // null when the load fails, or a callback with a new object, which is also kept in made for
    // the check at the end.
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        // The delay is rolled once, as the loop starts. Loads asked for in one order can so end in
        // another, or after their entity has gone.
        for (int frames = dice.Roll(7); frames > 0; --frames) co_await NextFrame();
        Ref<SceneObject> object;
        if (co_await IsForNobody(callback)) co_return object;
        // About one load in 30 fails, and those under Prefab/EffectNeed fail each time. The object
        // is then null, and the callback still gets to know.
        if (!dice.IsOneIn(30) && !path.starts_with("Prefab/EffectNeed"))
            made.push_back(object = FileOf(path).Instantiate());
        // The path serves as the name so that CheckNothingIsLeft can find the template this object
        // was made from.
        if (object) object->name = path;
        callback(object.get());
        co_return object;
    }
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) override {
        for (int frames = dice.Roll(5); frames > 0; --frames) co_await NextFrame();
        // A file that isn't in the sample gives an empty asset here. Passed on, a missing motion
        // would make Source throw, as it takes the file's content for granted.
        if (!ReadFile("sample/Assets/Res/" + path)) co_return Asset<Resource>();
        Asset<Resource> file = co_await SampleFigures::LoadResourceAsync(path, priority, kind);
        // Only a load that gave a file counts, so a failed one needs no release.
        if (file) ++held[path];
        co_return file;
    }
    // One release too many leaves a count of -1, which is reported here by false and again by the
    // check for zero at the end.
    bool Release(const std::string& path) override { return --held[path] >= 0; }
    Asset<Shader> LoaderShader(const std::string&) override { return Shader::Find("Orvane/Unlit/Color"); }

    // Builds the template of a path once and hands out the same one after that. CheckIsAsMade
    // relies on this: it compares used objects with the template they were copied from.
    Template& FileOf(const std::string& path) {
        Asset<Template>& file = files[path];
        if (file) return *file;
        // Anything but a model becomes an object without parts.
        Value source = path.starts_with("Model/") ? Source("Assets/Res/" + path) : Value::Map();
        Strip(source);
        file = Template::FromSource(source, path);
        for (auto* skin : file->root().GetComponentsInChildren<SkinnedMeshRenderer>(true)) {
            Vector3 corners[] = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
            uint32_t indices[] = {0, 1, 2};
            auto mesh = Make<Mesh>();
            mesh->set_vertices(corners);
            mesh->set_boneWeights(std::vector<Mesh::BoneWeight>(3, {{0}, {1}}));
            // One bind pose for each bone. Strip leaves a single bone, so this is one identity
            // matrix.
            mesh->set_bindPoses(std::vector<Matrix4>(skin->bones.size(), Matrix4(1)));
            mesh->set_indices(indices);
            skin->sharedMesh = mesh;
            skin->set_sharedMaterial(Make<Material>(Shader::Find("Orvane/Unlit/Color")));
        }
        return *file;
    }
    static void Strip(Value& object) {    // removes the assets, which don't exist here
        // The result is gathered in a new map and assigned at the end, because the old map is
        // still being walked in the loop.
        ValueMap kept;
        for (auto& [name, value] : object.map()) {
            if (name == "SkinComponent") continue;
            Value part = value;
            // Keeps the first bone alone, so a renderer in the source must have at least one.
            if (name == "SkinnedMeshRenderer") part = Value::Map({{"bones", Value::List({value["bones"].list()[0]})}});
            if (name == "children")
                for (Value& child : part.EditList()) Strip(child);
            kept.Set(name, part);
        }
        object = kept;
    }

    Dice& dice;
    OrderedMap<std::string, Asset<Template>> files;
    // Holds each object that was handed out, also those in the pool, so that the end check can
    // look at them all. An entry turns null if its object is destroyed.
    std::vector<Ref<SceneObject>> made;
    std::map<std::string, int> held;    // loaded files that aren't released yet
};

// Stands before FightStage in the list of bases, and bases are constructed in that order, so the
// clock is set before the stage is built.
struct StoppedClocks {    // so that a seed gives the same run each time
    StoppedClocks() { Clock::Set(0, 0); }
};

struct EntityLives : testing::Test, StoppedClocks, FightStage, Living {
    Dice dice;
    LateFigures* figures;
    SceneManager& scene = *GlobalContext::sceneManager;
    std::vector<int64_t> ids;    // of all entities that were created; some are removed
    // Weak, so that the list itself keeps no data alive. At the end each pointer must have
    // expired.
    std::vector<std::weak_ptr<EntityData>> known;
    // The first counts towards LIVES, the second is how many calls of Meddle are running inside
    // each other.
    int lives = 0, depth = 0;
    std::string errors;

    EntityLives() {
        auto loader = std::make_unique<LateFigures>(dice);
        figures = loader.get();
        // Replaces the loader that FightStage has just installed. This has to come before
        // ChangeScene, which creates the hero.
        ResourceHelper::resLoader = std::move(loader);
        SceneObject::Find("eye")->tag = "MainCamera";
        GlobalContext::tweenManager = TweenManager::Instance();
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        // High enough to keep the limit out of the way during the run. The end check lowers it to
        // test the count of effects.
        GlobalContext::performManager->MAX_EFFECT = 1000;
        GlobalContext::poolParent = SceneObject::Create("Pools");
        GlobalContext::modelParent = SceneObject::Create("Models");
        GlobalContext::effectParent = SceneObject::Create("Effects");
        Log::isOnConsole = false;
        Log::Subscribe(Bind<&EntityLives::OnLog>(this));
        login().entityId = HERO;
        login().prof = 1;
        // The listeners are added after this, so nothing meddles with the very first hero. Those
        // of later scene changes do meet them.
        ChangeScene();
        scene.AddEvent(MgrEvent::OnRoleCreate, Bind<&EntityLives::OnRole>(this));
        scene.AddEvent(MgrEvent::OnRoleChange, Bind<&EntityLives::OnRole>(this));
        scene.AddEvent(MgrEvent::OnRoleRemove, Bind<&EntityLives::OnRole>(this));
        GlobalContext::eventDispatcher->Register(VxEventType::OnUpdateEntityActive, Bind<&EntityLives::OnActive>(this));
    }

    // The hero is created between the two halves of the change, and Reconnect goes through the
    // same steps.
    void ChangeScene() {
        scene.DoChangeBefore();
        scene.CreateHero();
        scene.DoChangeAfter();
    }
    void Reconnect() {    // removes all entities, also those that are still loading
        scene.ReconnectClearData();
        // Leaves 0 to 3 frames between clearing and setting up, so that loads begun earlier can
        // end while the scene is empty. The ids of the removed entities stay in the list until Go
        // takes them out; Act ignores them.
        for (int frames = dice.Roll(4); frames > 0; --frames) After(0.02);
        scene.ReconnectInitData();
        ChangeScene();
    }
    void OnLog(std::string text, std::string stack, LogKind kind) {
        // Other kinds of log are expected here. An exception ends the main loop and fails the
        // test, with its stack in the message.
        if (kind == LogKind::Exception) errors += text + "\n" + stack + "\n";
    }

    // Called by listeners: does something at random, also to the entity of the event.
    void Meddle(int64_t id) {
        // An action can raise events that lead back here. The limit of three ends such chains, and
        // below it one event in six leads to an action.
        if (depth >= 3 || !dice.IsOneIn(6)) return;
        ++depth;
        // Half of the time this hits the entity whose event is still being sent, which may thereby
        // be removed in the middle of its own change.
        Act(dice.IsOneIn(2) ? id : AnyId());
        --depth;
    }
    void OnRole(int64_t id) { Meddle(id); }
    void OnActive(int64_t id, bool) { Meddle(id); }
    void OnNode(VxData* node) { Meddle(node->id()); }
    void Listen(EntityData& data) {
        std::vector<VxData*> nodes = {data.outlook.get(),     data.effect.get(),       data.stateData.get(),
                                      data.modelData.get(),   data.coreProp.get(),     data.fadeHandler.get(),
                                      data.moveHandler.get(), data.createHandler.get()};
        // The nodes of damage, buffs and skills exist for fighters only.
        if (FightData* fighter = data.AsFight())
            nodes.insert(nodes.end(), {fighter->damage.get(), fighter->buffData->notify.get(),
                                       fighter->skillHandler.get(), data.coreData->behitBox.get()});
        for (VxData* node : nodes) node->Bind(Bind<&EntityLives::OnNode>(this));
    }

    // Mostly one of the known ids, and the hero once in 15 times. The test for an empty list comes
    // first, so that Of never gets one. An id may belong to an entity that is gone already.
    int64_t AnyId() { return ids.empty() || dice.IsOneIn(15) ? HERO : dice.Of(ids); }

    template <class C> std::shared_ptr<C> At(int32_t etype, std::vector<int64_t> rows) {
        auto core = Core<C>(etype, dice.Of(rows), dice.Place(), float(dice.Roll(360)));
        // Half of the entities ask for an id from 100 to 159 if it is free. With so few ids, one
        // soon returns for a new entity, perhaps while a load for its former owner is still
        // running. Otherwise the id isn't set here, and Come uses the one that CreateEntity
        // returns.
        if (int64_t id = dice.IsOneIn(2) ? 100 + dice.Roll(60) : 0; id != 0 && !scene.GetEntityData(id))
            core->set_id(id);
        return core;
    }
    std::shared_ptr<BaseCoreData> AnyCore() {
        using T = EntityType;
        const ValueMap life{{"hpMax", 100}, {"hp", 100}, {"speed", 3.0f}};
        // Of 15 sides, three give a monster, two a player and one each of the other kinds. The
        // default is side 14, a bullet.
        switch (dice.Roll(15)) {
            case 0:
            case 1:
            case 2: {
                auto core = At<MonsterCoreData>(T::MONSTER, {101, 105, 201});
                core->initState = dice.IsOneIn(2) ? EntityState::Appear : EntityState::Stand;
                core->propList = life;
                return core;
            }
            case 3:
            case 4: {
                auto core = At<PlayerCoreData>(T::PLAYER, {1});
                core->prof = 1 + dice.Roll(2);
                core->magicalList = AnyMagic();
                core->propExtras = life;
                return core;
            }
            case 5: return At<NpcCoreData>(T::NPC, {1, 9});    // 9 has no row
            case 6: {
                auto core = At<PetCoreData>(T::PET, {1});
                // The owner may be any entity, the hero or one that has already been removed.
                // Bullets and loot get their ids in the same way.
                core->belongID = AnyId();
                return core;
            }
            case 7: {
                auto core = At<DeputyCoreData>(T::DEPUTY, {1});
                core->magicalList = AnyMagic();
                core->prof = 2;
                return core;
            }
            case 8: return At<DoodadCoreData>(T::DOODAD, {1, 2, 3, 5});
            case 9: return At<PlantCoreData>(T::PLANT, {1});
            case 10: return At<DropCoreData>(T::DROP, {1, 2});
            case 11: {
                auto core = At<LootCoreData>(T::LOOT, {1, 2});
                core->targetPos = dice.Place();
                core->traceEid = AnyId();
                core->param = "[[11, true], [8, 0, 0, 0.3, 0]]";
                return core;
            }
            case 12: {
                auto core = At<PlayerCoreData>(T::LOOK, {1});
                core->prof = 1 + dice.Roll(2);
                core->magicalList = AnyMagic();
                return core;
            }
            case 13: {
                auto core = At<OutlookFightCoreData>(T::OUTLOOK_FIGHT, {101, 201});
                core->propList = life;
                core->prof = 1;
                core->magicalList = AnyMagic();
                return core;
            }
            default: {
                auto core = At<BulletCoreData>(dice.IsOneIn(2) ? T::BULLET : T::HERO_BULLET, {5001, 5003, 5021});
                core->belongID = AnyId();
                core->skillID = 3001;
                core->skillLvl = 1;
                return core;
            }
        }
    }
    std::vector<int32_t> AnyMagic() {    // clothes, a weapon, a mount and so on
        std::vector<int32_t> worn;
        // Each list is one place to wear something. It is filled half of the time, and with one
        // item at most, so two items never compete for a place.
        for (auto& choice :
             std::vector<std::vector<int32_t>>{{1001, 1002}, {1101, 1102, 1103, 1104}, {1201}, {1401}, {1501}})
            if (dice.IsOneIn(2)) worn.push_back(dice.Of(choice));
        return worn;
    }

    void Come() {
        if (lives >= LIVES) return;
        // Counted before the creation, because listeners can call Come again from inside
        // CreateEntity and would otherwise go past the limit.
        ++lives;
        auto core = AnyCore();
        int64_t id = scene.CreateEntity(core);
        EntityData* data = scene.GetEntityData(id);
        // A listener may have removed the entity before CreateEntity returned.
        if (!data) return;
        // An id that is used again can still be in the list from its former owner.
        if (!std::ranges::count(ids, id)) ids.push_back(id);
        known.push_back(std::static_pointer_cast<EntityData>(data->shared_from_this()));
        Listen(*data);
    }

    void Go(int64_t id) {
        // The id leaves the list before the removal, whose listeners may pick ids themselves. The
        // hero stays: for him this method does nothing more.
        std::erase(ids, id);
        if (id != 0 && !scene.IsHero(id)) scene.RemoveEntity(id);
    }

    void Act(int64_t id) {
        Ref<EntityData> data = scene.GetEntityData(id);
        if (!data) return;
        // Null as long as the entity has no view, for example. The actions that need one are then
        // skipped, while those on the data go ahead, so data also changes before its model is
        // there.
        auto* view = scene.GetObjectById<BaseEntity>(id);
        FightData* fighter = data->AsFight();
        switch (dice.Roll(15)) {
            case 0: return Come();
            case 1: return Go(id);
            case 2:
                if (view) view->MoveToPoint(dice.Place(), dice.IsOneIn(2), dice.IsOneIn(3));
                return;
            case 3:
                // Place gives whole numbers, so with the added half x can't be 0 and there is
                // always a direction to normalize: (0, 0, 0) becomes (0.5, 0, 0).
                if (view) view->MoveToDir(Normalized(dice.Place() + Vector3(0.5f, 0, 0)), {}, dice.IsOneIn(2));
                return;
            case 4: return data->moveHandler->SetTaget(dice.Place(), 4);
            case 5:
                if (auto* fighting = dynamic_cast<FightEntity*>(view))
                    fighting->UseSkill(dice.Of(skills), 1, AnyId(), false);
                return;
            case 6: return fighter ? Hurt(*fighter) : void();
            case 7:
                if (fighter) fighter->buffData->AddBuff(BOARS_SHAPE);
                // The first buff may have set off a listener that removed this entity, so data is
                // tested again before the second.
                if (fighter && data) fighter->buffData->AddBuff(BOARS_SHAPE, 1, 0, 300, 0);
                return;
            case 8:
                if (fighter) fighter->buffData->AddBuff(1 + dice.Roll(5));
                return;
            case 9: return data->set_magicalList(AnyMagic());
            case 10: return data->outlook->UpdateModelID(1 + dice.Roll(2));
            case 11: {
                auto [name, value] = dice.Of(props);
                data->coreProp->SetProp(name, value);
                return;
            }
            case 12: return data->effect->Trigger({SpecialEffect::Fade, id, id, dice.IsOneIn(2)});
            case 13: return data->set_isInHide(dice.IsOneIn(3));
            case 14:
                if (view) view->SetParamValue(dice.Of(params), true);
                return;
        }
    }
    void Hurt(FightData& target) {
        auto box = std::make_shared<HitBoxStruct>();
        box->hitEffectId = 201;
        box->targetMotion = dice.Of(reactions);
        Hit hit;
        // The one who hits can be any entity, even the target itself or one that is gone.
        hit.hitId = AnyId();
        // From 0 to 59, so some hits do no damage, while two can use up the 100 hp that AnyCore
        // gives: 59 + 59 = 118.
        hit.hurt = dice.Roll(60);
        hit.belongType = EntityType::HERO;
        hit.isShowBehitEffect = true;
        hit.hitBoxConfig = box;
        target.coreData->behitBox->Damage(hit);
    }

    const std::vector<int32_t> skills = {3001, 3011, 3111, 1001, 1011, 1021, 2001, 2011};
    const std::vector<int32_t> params = {StateParam::PARAM_SHOW, StateParam::PARAM_ROLL, StateParam::PARAM_FLOAT,
                                         StateParam::PARAM_FLY, StateParam::PARAM_THRONE};
    const std::vector<std::string> reactions = {"rigidity", "rigidity_slight", "float", "fly"};
    // Most states appear with a value that starts them and one that ends them, so that they begin
    // and end in any order. An hp of 0 is followed at some time by 90, which brings the entity
    // back from zero.
    const std::vector<std::pair<const char*, Value>> props = {
        {"rideId", 1},  {"rideId", 0},      {"throneMagicId", 1501}, {"throneStates", 1},  {"emoji", 1},
        {"emoji", 0},   {"impart", 1},      {"impart", 0},           {"jumpId", 1},        {"jumpId", 0},
        {"isSoul", 1},  {"isSoul", 0},      {"hadeState", true},     {"hadeState", false}, {"subProf", 2},
        {"subProf", 1}, {"hp", int64_t(0)}, {"hp", int64_t(90)}};

    std::string Text(int64_t id) {
        EntityData* data = scene.GetEntityData(id);
        return Format("{0} of kind {1}", id, data ? data->coreData->etype : 0);
    }

    // Each view has an object of its own, which is visible if the entity is.
    void CheckViews() {
        // Maps each object to the first entity that shows it. If emplace finds the object already
        // there, two entities share it.
        std::map<SceneObject*, int64_t> shown;
        for (auto& [id, data] : datas().mEntityDatas) {
            BaseEntity* view = scene.GetEntity(id);
            // Entities without a view or object are passed over, as their model may still be
            // loading.
            if (!view) continue;
            ASSERT_EQ(view->data(), data.get()) << Text(id);
            SceneObject* object = view->GetGameObject();
            if (!object) continue;
            auto [other, isNew] = shown.emplace(object, id);
            EXPECT_TRUE(isNew) << Text(id) << " shares an object with " << Text(other->second);
            EXPECT_FALSE(object->transform.IsChildOf(GlobalContext::poolParent->transform)) << Text(id);
            // Objects are used again through the pool, so the id on them must be that of the
            // present owner and not of the last one.
            auto* owner = object->GetComponent<DataBehaviour>();
            EXPECT_TRUE(owner && owner->id == id)
                << Text(id) << " shows " << object->name << " of " << (owner ? owner->id : 0);
            auto* figure = object->GetComponentInChildren<SkinnedMeshRenderer>();
            EXPECT_TRUE(!figure || figure->enabled() == view->isActive())
                << Text(id) << (view->isActive() ? " isn't seen" : " is seen though it is hidden");
        }
    }

    // All entities are removed: their objects are in the cache as they were made, and everything else is released.
    void CheckNothingIsLeft() {
        // Adds what the scene holds but the list lacks, so that nothing is left out.
        for (size_t i = 0; i < datas().mEntityDatas.size(); ++i) ids.push_back(datas().mEntityDatas.At(i).first);
        // Walks over a copy taken out of ids, because Go erases from ids and listeners may add to
        // it meanwhile.
        for (int64_t id : std::exchange(ids, {})) Go(id);
        // Listeners can still create entities during the removal, until LIVES is reached, so it is
        // repeated for up to 2000 frames, or 40 seconds of game time. The one entity that may
        // remain is the hero.
        for (int frames = 0; frames < 2000 && datas().mEntityDatas.size() > 1; ++frames) {
            After(0.02);
            // An index that is compared with the size each time stays valid when Go changes the
            // container. An entry that moves into a place already passed is met in the next frame.
            for (size_t i = 0; i < datas().mEntityDatas.size(); ++i) Go(datas().mEntityDatas.At(i).first);
        }
        // 25 frames, more than the longest single delay of a load, so that late ones end while the
        // manager is still there.
        After(0.5);
        scene.mEntityMgr->OnUninit();    // the hero, too
        After(3);                        // until fades and effects on the ground have ended, too
        EXPECT_EQ(datas().mEntityDatas.size(), 0u);
        EXPECT_EQ(datas().mRegDatas.size(), 0u);
        EXPECT_EQ(std::ranges::count_if(known, [](auto& data) { return !data.expired(); }), 0);
        // Above zero a file was kept, below zero it was released too often.
        for (auto& [path, count] : figures->held) EXPECT_EQ(count, 0) << path;
        // Tests the limit from both sides: at 0 one more effect must be allowed, and at -1 it must
        // not. An effect that stayed in the count would already be refused at 0.
        PerformManager::MAX_EFFECT = 0;
        EXPECT_TRUE(GlobalContext::performManager->CanShowEffect());
        PerformManager::MAX_EFFECT = -1;
        EXPECT_FALSE(GlobalContext::performManager->CanShowEffect());
        for (auto& object : figures->made) {
            if (!object) continue;
            EXPECT_EQ(object->transform.parent(), &GlobalContext::poolParent->transform) << object->name;
            EXPECT_TRUE(object->GetComponentsInChildren<NavAgent>(true).empty()) << object->name;
            EXPECT_TRUE(object->GetComponentsInChildren<AudioSource>(true).empty()) << object->name;
            CheckIsAsMade(*object, figures->FileOf(object->name).root());
            // Stops at the first wrong object, as the others would often repeat the same failure.
            if (HasFailure()) return;
        }
    }
    void CheckIsAsMade(SceneObject& object, SceneObject& source) {
        auto *skin = object.GetComponent<SkinnedMeshRenderer>(), *from = source.GetComponent<SkinnedMeshRenderer>();
        if (from) EXPECT_EQ(skin->sharedMaterial(), from->sharedMaterial()) << object.name;
        // Follows the children of the source, so parts that were added to the object go unnoticed
        // here. That is why the caller searches for agents and sounds itself.
        for (Transform* child : source.transform.children()) {
            Transform* own = object.transform.Find(child->object().name);
            // Leaves only the call for this object. The callers go on with its siblings.
            ASSERT_TRUE(own) << object.name << " lacks " << child->object().name;
            EXPECT_EQ(own->object().activeSelf(), child->object().activeSelf()) << child->object().name;
            CheckIsAsMade(own->object(), child->object());
        }
    }
};
}

TEST_F(EntityLives, HundredsComeChangeAndGoAtRandomAndLeaveNothingBehind) {
    const char* chosen = getenv("SEED");
    unsigned seed = chosen ? unsigned(atoi(chosen)) : std::random_device()();
    // Written and flushed before anything happens, so that the seed is known even if the run
    // crashes.
    std::cout << "SEED=" << seed << " repeats this run" << std::endl;
    // The constructor ran before this, with the engine's default seed, which is the same each
    // time. The game's own random numbers get the seed as well.
    dice.engine.seed(seed);
    RandomHelper::globalRandom().seed(seed);

    while (lives < LIVES && !HasFailure() && errors.empty()) {
        // Makes room first, after which the list is filled up to 12 again. That uses up lives, and
        // so the loop comes to its end.
        Go(AnyId());
        while (ids.size() < 12 && lives < LIVES) Come();
        for (int i = 0; i < 10; ++i) Act(AnyId());
        if (dice.IsOneIn(60)) ChangeScene();
        if (dice.IsOneIn(60)) Reconnect();
        After(0.02);
        CheckViews();
    }
    // After a failure the scene may be in disorder, and more messages would hide the first.
    // Exceptions are reported in either case.
    if (!HasFailure()) CheckNothingIsLeft();
    EXPECT_EQ(errors, "");
}
