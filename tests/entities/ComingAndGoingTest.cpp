/*
 * Puts entities of several kinds through random changes on a stage whose models are made in
 * memory, to see that used objects go back to the pool as they came. Tailor stands in for the
 * loader and records each object that it makes with a description of its first state. One test
 * lets a crowd come and go and then compares the pool with those records; the other compares an
 * entity with a long past to one that has just come, after both were told the same. The random
 * generators have fixed seeds, so their draws repeat from run to run.
 */
#include <random>
#include <set>

#include <gtest/gtest.h>

#include "base/Text.h"
#include "components/Figures.h"
#include "components/MaterialPreset.h"
#include "components/VxAnimation.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "data/BuffData.h"
#include "data/OutLookData.h"
#include "engine/drawing/ParticleSystem.h"
#include "entities/FightStage.h"
#include "resources/ResLoaderMgr.h"
#include "scene/SceneManager.h"

using namespace Orvane;

namespace {
// The objects that a template made, without the attach points that models add for good.
std::string Describe(const Transform& at) {
    const std::string& name = at.object().name;
    if (name.ends_with("Bone") || name.starts_with("back_multi_mount_")) return "";
    std::string text = name;
    // The material's address goes in beside its name, so another instance of the same name counts
    // as a change.
    if (auto* skin = at.object().GetComponent<SkinnedMeshRenderer>())
        text += "=" + (skin->sharedMaterial() ? skin->sharedMaterial()->name : "none") +
                std::to_string(reinterpret_cast<uintptr_t>(skin->sharedMaterial().get()));
    if (auto* capsule = at.object().GetComponent<CapsuleCollider>()) text += "|" + std::to_string(capsule->height());
    text += "(";
    // The brackets keep the depth: a child c under b reads a(b(c())), while beside b it reads
    // a(b()c()).
    for (Transform* child : at.children()) text += Describe(*child);
    return text + ")";
}

// Models with every object that an entity may look for. They are loaded within six frames, or never.
struct Tailor : SampleFigures {
    // The reference becomes empty when the object is destroyed, while the path and the description
    // of its first state remain.
    struct Made {
        std::string path;
        Ref<SceneObject> object;
        std::string description;
    };
    std::vector<Made> made;
    std::mt19937 random{5};
    bool isReliable = false;    // everything is loaded
    using AssetBundleResLoader::LoadGameObjectAsync;

    // The path is taken by value because the coroutine goes on in later frames, when the caller's
    // string may be gone. A failed load, one in twenty unless isReliable is set, calls back with
    // null.
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        for (auto frames = Delay(); frames > 0; --frames) co_await NextFrame();
        Ref<SceneObject> object;
        // Asked after the wait and before anything is made, so that no object comes into being
        // that nobody would take over.
        if (co_await IsForNobody(callback)) co_return object;
        if (isReliable || random() % 20 != 0) {
            object = Sew(path);
            // Described before the callback, so that no entity has touched it yet.
            made.push_back({path, object, Describe(object->transform)});
        }
        callback(object.get());
        co_return object;
    }
    // Sets loads against releases: each file that was found must be released once, and the total
    // is 0 when all are given back. A missing file isn't counted.
    int held = 0;    // motion files
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) override {
        for (auto frames = Delay(); frames > 0; --frames) co_await NextFrame();
        if (!ReadFile("sample/Assets/Res/" + path)) co_return Asset<Resource>();
        held += path.ends_with("motion.prefab");
        co_return co_await SampleFigures::LoadResourceAsync(path, priority, kind);
    }
    bool Release(const std::string& path) override {
        held -= path.ends_with("motion.prefab");
        return true;
    }
    Asset<Shader> LoaderShader(const std::string& path) override {
        auto shader = Bundle::Find<Shader>("Assets/" + path);
        return shader ? shader : Shader::Find("Orvane/Unlit/Color");
    }
    // Three of four loads don't wait at all and the others wait 0 to 6 frames, so that loads can
    // overtake each other.
    uint32_t Delay() { return random() % 4 != 0 ? 0 : uint32_t(random() % 7); }
    static bool IsEffect(const std::string& path) {
        return path.starts_with("Effect") || path.ends_with("ring.prefab");
    }
    // The height is the length of the path, 15 for "Effect/a.prefab", so objects whose paths
    // differ in length also differ in their descriptions. Effects are returned before they would
    // get skins, and so Check passes them over.
    SceneObject* Sew(const std::string& path) {
        auto* object = SceneObject::Create(path);
        object->AddComponent<CapsuleCollider>()->set_height(float(path.size()));
        auto* figure = AddChild(*object, "figure");
        figure->tag = "Player";
        figure->AddComponent<Animator>();
        auto* spine = AddChild(*AddChild(*figure, "Bip001"), "Bip001 Spine");
        AddChild(*spine, "effect1");
        auto* seat = AddChild(*spine, "guadian_mount");
        AddChild(*seat, "multi_mount_1");
        figure->AddComponent<ParticleSystem>();
        if (IsEffect(path)) return object;
        AddSkin(*figure, path.find("Weapon") == path.npos ? "body" : "weaponLeft", {spine})->object().tag =
            "RenderObjectMesh";
        AddSkin(*figure, "cloak", {seat})->object().tag = "RenderObjectMesh";
        return object;
    }
};

struct ComingAndGoingTest : testing::Test, Services, FightStage {
    Tailor* tailor;
    std::mt19937 random{7};
    std::vector<int64_t> ids;    // entities that exist, or will

    explicit ComingAndGoingTest(const char* rows = "{}") : FightStage(rows) {
        auto loader = std::make_unique<Tailor>();
        tailor = loader.get();
        ResourceHelper::resLoader = std::move(loader);
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        GlobalContext::modelParent = SceneObject::Create("Models");
        GlobalContext::effectParent = SceneObject::Create("Effects");
        PerformManager::MAX_EFFECT = 60;
    }
    // Gives 0 to count - 1. The count must not be 0, so callers make sure that a list isn't empty
    // before they pass its size.
    uint32_t Any(size_t count) { return uint32_t(random() % count); }
    std::shared_ptr<BaseCoreData> Someone() {
        Vector3 place(float(Any(60)) - 30, 0, float(Any(60)) - 30);
        auto player = [&](int32_t etype) {
            auto core = Core<PlayerCoreData>(etype, 0, place);
            core->prof = 1 + int32_t(Any(2));
            core->magicalList = {1401, core->prof == 1 ? 1101 : 1103};
            core->propExtras = ValueMap{{"hpMax", 100}, {"hp", 100}};
            return core;
        };
        switch (Any(6)) {
            case 0: return Core<MonsterCoreData>(EntityType::MONSTER, 101, place);
            case 1: return Core<NpcCoreData>(EntityType::NPC, 1, place);
            case 2: return Core<PlantCoreData>(EntityType::PLANT, 1, place);
            case 3: return player(EntityType::LOOK);
            // The draws 4 and 5 both end here, so about a third of those who come are players.
            default: return player(EntityType::PLAYER);
        }
    }
    // Each object outside of the pool belongs to one entity, and is visible if that is.
    void Check() {
        std::vector<BaseEntity*> owners;
        // An entity whose view or transform isn't there owns nothing yet, so it is passed over.
        for (int64_t id : ids)
            if (auto* view = SceneHelper::GetObjectById<BaseEntity>(id); view && view->transform())
                owners.push_back(view);
        for (auto& made : tailor->made) {
            if (!made.object || Tailor::IsEffect(made.path)) continue;
            Transform& place = made.object->transform;
            if (place.IsChildOf(GlobalContext::poolParent->transform)) continue;
            auto owner = std::ranges::find_if(owners, [&](auto* view) { return place.IsChildOf(*view->transform()); });
            // A failure here leaves only Check, not the test, so the caller has to ask HasFailure
            // afterwards.
            ASSERT_NE(owner, owners.end()) << made.path;
            // A shadow needs an owner too, but its skins aren't compared with the owner's
            // visibility.
            if (made.path == VxModel::SHADOW_PATH) continue;
            for (auto* skin : made.object->GetComponentsInChildren<SkinnedMeshRenderer>())
                EXPECT_EQ(skin->enabled(), (*owner)->isActive()) << made.path << " " << skin->object().name;
        }
    }
    void Disturb(int64_t id) {
        Ref<EntityData> data = SceneHelper::GetEntityData(id);
        if (!data) return;
        // The view can be missing while the data are there, so each case that uses it asks first.
        auto* view = SceneHelper::GetObjectById<BaseEntity>(id);
        auto color = std::make_shared<Color>(1.0f, 0.0f, 0.0f, 1.0f);
        constexpr int32_t MODELS[] = {1, 2, 201, 301}, EFFECTS[] = {104, 106, 107, 108};
        constexpr int32_t MAGIC[] = {1001, 1002, 1101, 1102};
        switch (Any(10)) {
            case 0: return data->outlook->set_curModel(MODELS[Any(4)]);
            case 1: return data->outlook->UpdateMagic({MAGIC[Any(4)]}, true);
            case 2: data->coreProp->SetProp("rideId", int32_t(Any(2))); return;
            case 3: return data->set_isInHide(Any(2) == 0);
            case 4:
                if (view) view->SetMaterialEffect(MaterialPreset::HitFlash, {color, 0.1f});
                return;
            case 5:
                if (view) view->SetMaterialEffect(MaterialPreset::Transparent, {true});
                return;
            case 6:
                if (view) view->UpdateVisible(Any(2) == 0, false);
                return;
            case 7:
                // The id is set before the state, so whoever reacts to the state finds it in
                // place.
                data->coreProp->SetProp("throneMagicId", 1401);
                data->coreProp->SetProp("throneStates", int32_t(Any(2)));
                return;
            default:
                if (view) view->PlayEffect(EFFECTS[Any(4)], BindType::Origin, nullptr, false, 0);
        }
    }
};
}

// Entities are changed and removed at random moments: while models load, while they are hidden, flash or ride.
TEST_F(ComingAndGoingTest, HundredsComeChangeAndGoAndLeaveNothingBehind) {
    // Goes on until all 300 have had their turn and the last one is removed; at most 12 are there
    // at a time.
    for (int left = 300; left > 0 || !ids.empty();) {
        if (left > 0 && ids.size() < 12) {
            --left;
            int64_t id = GlobalContext::sceneManager->CreateEntity(Someone());
            if (id != 0) ids.push_back(id);
        }
        for (int i = 0; i < 4 && !ids.empty(); ++i) Disturb(ids[Any(ids.size())]);
        if (!ids.empty() && Any(ids.size() < 6 && left > 0 ? 8 : 4) != 0) {
            auto gone = ids.begin() + Any(ids.size());
            GlobalContext::sceneManager->RemoveEntity(*gone);
            ids.erase(gone);
        }
        Frame::Run(0.02);
        // The count changes only when someone comes, so at a multiple of 4 the check runs in each
        // frame, and to the very end once it is 0.
        if (left % 4 == 0) Check();
        if (HasFailure()) return;
    }
    After(1);
    EXPECT_EQ(tailor->held, 0);

    size_t alive = 0;
    OrderedMap<std::string, int> paths;
    for (auto& made : tailor->made) {
        if (!made.object) continue;
        ++alive;
        ++paths[made.path];
        EXPECT_TRUE(made.object->transform.IsChildOf(GlobalContext::poolParent->transform)) << made.path;
        // Anything hung on, taken off or given another material while the object was in use would
        // show here.
        EXPECT_EQ(Describe(made.object->transform), made.description);
    }
    // Empties the pool path by path. An object parked twice would make the sum larger than the
    // number of living objects, one that can't be found under its path would make it smaller.
    size_t parked = 0;
    for (auto& [path, count] : paths)
        while (GlobalContext::sceneManager->GetGO(path, 0)) ++parked;
    EXPECT_EQ(parked, alive);
}

namespace {
constexpr int32_t STEALTH = 8, SECOND_STUN = 9, BUFFS[] = {2, 3, 4, 5, 6, STEALTH, SECOND_STUN};

// What the servers say of an entity.
struct Told {
    int32_t profession, ride;
    std::vector<int32_t> worn, buffs;
};

struct UsedEntityTest : ComingAndGoingTest {
    HeroData* hero = AddHero(5);
    std::string deeds;    // what was done to the one that is used
    int64_t lastId = 100;

    UsedEntityTest()
        : ComingAndGoingTest(R"({
              "buff": {"8": {"id": 8, "overlayType": 1, "maxLayer": 1, "duration": 900, "buffEffectId": 8},
                       "9": {"id": 9, "overlayType": 1, "maxLayer": 1, "duration": 900, "buffEffectId": 9,
                             "keepEffectId": 303}},
              "buff_effect": {"8": [{"buffEffectId": 8, "layer": 1, "effectType": 12}],
                              "9": [{"buffEffectId": 9, "layer": 1, "effectType": 5}]}})") {
        LoadShaders({"Role", "Common"});
        // A model that failed to load for only one of the two entities would make them differ.
        tailor->isReliable = true;
        SceneObject::Find("eye")->tag = "MainCamera";
        // The players that Enter makes are in team 1 too, so they are on the hero's side.
        hero->coreProp->SetProp("teamId", 1);
    }
    // Whatever isn't a player comes as a pet of the hero. The reference lasts only as long as the
    // entity's data, so it must not be used after RemoveEntity.
    FightData& Enter(int32_t etype) {
        std::shared_ptr<BaseCoreData> core;
        if (etype == EntityType::PLAYER) {
            auto player = Core<PlayerCoreData>(etype, 0, {3, 0, 0});
            player->prof = 1;
            player->propExtras = ValueMap{{"hpMax", 100}, {"hp", 100}, {"teamId", 1}};
            core = player;
        } else {
            auto pet = Core<PetCoreData>(etype, 1, {1, 0, -1});
            pet->belongID = hero->id();
            core = pet;
        }
        core->set_id(++lastId);
        core->mode = EntityMode::MULT;
        int64_t id = GlobalContext::sceneManager->CreateEntity(core);
        After(0.06);
        return *datas().GetEntityData(id)->AsFight();
    }
    Told Anything() {
        // Braces evaluate from left to right, so the profession is drawn before the ride and the
        // sequence of draws is fixed.
        Told told{1 + int32_t(Any(2)), int32_t(Any(2)), {}, {}};
        told.worn = {1401, told.profession == 1 ? 1101 : 1103};
        for (int32_t buff : BUFFS)
            if (Any(4) == 0) told.buffs.push_back(buff);
        return told;
    }
    // Brings the entity to the told state whatever it was before: buffs that aren't told are
    // removed, and those already there aren't added a second time. A pet takes only the buffs and
    // a fixed list.
    void Tell(FightData& data, const Told& told) {
        PropData& props = *data.coreProp;
        for (int32_t buff : BUFFS) {
            if (!std::ranges::count(told.buffs, buff)) data.buffData->RemoveBuff(buff);
            else if (!data.buffData->IsHaveBuff(buff, 0)) data.buffData->AddBuff(buff, 1, 0, 900000, 0);
        }
        if (!data.AsPlayer()) return data.set_magicalList({1301});
        deeds += Format("(profession {0}, ride {1}, buffs", told.profession, told.ride);
        for (int32_t buff : told.buffs) deeds += Format(" {0}", buff);
        deeds += ") ";
        // Set before the list, whose second id depends on the profession: 1101 for 1, 1103 for 2.
        props.SetProp("subProf", told.profession);
        data.set_magicalList(told.worn);
        props.SetProp("rideId", told.ride);
    }
    void Use(FightData& data) {
        PropData& props = *data.coreProp;
        Vector3 place(float(Any(9)), 0, float(Any(9)));
        bool isOn = Any(2) == 0;
        // Deeds 0 to 2 change properties that only players are given here, so a pet draws from 3
        // to 8. Both 7 and 8 lead to Tell.
        uint32_t deed = data.AsPlayer() ? Any(9) : 3 + Any(6);
        deeds += Format("{0}:{1} ", deed, isOn);
        switch (deed) {
            case 0: props.SetProp("jumpId", int32_t(isOn)); return;
            case 1: props.SetProp("emoji", int32_t(isOn)); return;
            case 2:
                data.isDead = isOn;
                props.SetProp("hp", isOn ? 0 : 100);
                props.SetProp("isSoul", int32_t(isOn && Any(2) == 0));
                return;
            case 3: return data.set_isInHide(isOn);
            case 4: return data.set_isShowEffect(isOn);
            case 5:
                data.flyHandler->pos = place;
                data.flyHandler->duration = 0.3f;
                return data.flyHandler->DirtyData();
            case 6: return View(&data).MoveToPoint(place, true, isOn);
            default: return Tell(data, Anything());
        }
    }
    // The same for each entity of which the servers say the same.
    std::string Look(FightData& data) {
        BaseEntity& view = View(&data);
        while (view.IsStateOn(EntityState::Show)) After(0.1);    // who stands about does that at random
        // A set sorts and drops repeats, so neither the order in which the objects were made nor
        // their number matters.
        std::set<std::string> seen;
        for (auto& made : tailor->made) {
            if (!made.object || !made.object->activeInHierarchy() ||
                made.object->transform.IsChildOf(GlobalContext::poolParent->transform))
                continue;
            if (Tailor::IsEffect(made.path)) seen.insert(made.path);
            for (auto* skin : made.object->GetComponentsInChildren<SkinnedMeshRenderer>())
                if (skin->enabled())
                    seen.insert(made.path + " " + skin->object().name + " " + skin->sharedMaterial()->shader()->name);
        }
        std::string text = Format("state {0}", view.GetCurState());
        // Who is stunned keeps the motion that the last shape had for it.
        if (view.IsStateOn(EntityState::Stand))
            text += " " + dynamic_cast<VxAnimation&>(*view.GetComponent("animation")).motionName();
        text += "\n";
        for (auto& part : seen) text += part + "\n";
        return text;
    }
};
}

TEST_F(UsedEntityTest, LooksLikeOneThatHasJustCome) {
    for (int round = 0; round < 24 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        Told told = Anything();
        std::string looks[2];
        // The used one comes first and fills looks[1]; the new one fills looks[0].
        for (bool isUsed : {true, false}) {
            // Each fourth round, beginning with 0, is a pet's: 6 of the 24.
            FightData& data = Enter(round % 4 ? EntityType::PLAYER : EntityType::PET);
            // The used one gets 0 to 0.38 seconds, so its first deeds may fall into the loading of
            // its models; the new one gets a whole second.
            After(isUsed ? 0.02 * Any(20) : 1);
            for (int i = isUsed ? 12 : 0; i > 0; --i) {
                Use(data);
                After(0.02 * Any(10));
            }
            // Both are brought back to the same ground, the new one as well, so that only their
            // past differs.
            for (const char* prop : {"isSoul", "jumpId", "emoji"}) data.coreProp->SetProp(prop, 0);
            data.coreProp->SetProp("hp", 100);
            data.isDead = false;
            data.set_isShowEffect(true);
            data.set_isInHide(false);
            View(&data).MoveToPoint({4, 0, 12}, true, false);    // ends an emote
            After(1);
            Tell(data, told);
            // Six seconds for motions, flights and loads to come to rest before the looks are
            // taken.
            for (int i = 0; i < 60; ++i) Frame::Run(0.1);
            looks[isUsed] = Look(data);
            // Its objects go back to the pool, where the new one can find them, so leftovers on
            // them could show there too.
            GlobalContext::sceneManager->RemoveEntity(data.id());
            After(0.1);
        }
        EXPECT_EQ(looks[true], looks[false]) << deeds;
        deeds.clear();
    }
}
