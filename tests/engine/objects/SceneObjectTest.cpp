#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TransformWatch.h"
#include "engine/system/Log.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"

using namespace Orvane;

namespace {
std::string heard;

struct Speaker : Behaviour {
    std::string word;
    void OnAwake() override { heard += "a"; }
    void OnEnable() override { heard += "e"; }
    void OnStart() override { heard += "s"; }
    void OnFixedUpdate() override { heard += "f"; }
    void OnUpdate() override { heard += "u"; }
    void OnLateUpdate() override { heard += "l"; }
    void OnDisable() override { heard += "d"; }
    void OnDestroy() override { heard += object().GetComponent<Speaker>() ? "?" : "x"; }
};
struct Thrower : Behaviour {
    void OnUpdate() override { throw std::runtime_error("thrown on purpose"); }
};
struct Counter : Behaviour {
    int count = 0;
    void OnUpdate() override { ++count; }
    void Tick() { ++count; }
};
struct Pair : Component {
    std::string text;
    int number = 0;
};

std::string Take() { return std::exchange(heard, ""); }
}

TEST(SceneObject, CallsItsBehavioursInTheOrderOfTheFrame) {
    auto* object = SceneObject::Create("speaker");
    auto* speaker = object->AddComponent<Speaker>();
    EXPECT_EQ(Take(), "ae");
    Frame::Run(0.02);
    EXPECT_EQ(Take(), "sful");
    speaker->set_enabled(false);
    Frame::Run(0.02);
    EXPECT_EQ(Take(), "d");
    object->SetActive(false);
    speaker->set_enabled(true);
    EXPECT_EQ(Take(), "");
    object->SetActive(true);
    Frame::Run(0.001);
    EXPECT_EQ(Take(), "eul");
    Ref<Speaker> kept = speaker;
    Destroy(object);
    EXPECT_TRUE(kept);
    EXPECT_EQ(SceneObject::Find("speaker"), nullptr);
    Frame::Run(0.001);
    EXPECT_EQ(Take(), "uldx");
    EXPECT_FALSE(kept);
}

TEST(SceneObject, GoesOnAfterAnExceptionInACallback) {
    auto* object = SceneObject::Create("object");
    object->AddComponent<Thrower>();
    auto* counter = object->AddComponent<Counter>();
    Frame::Run(0.01, 3);
    EXPECT_EQ(counter->count, 3);
}

TEST(SceneObject, IsFoundByNamePathTagAndType) {
    auto* root = SceneObject::Create("Canvas");
    SceneObject::Create("Canvas")->SetActive(false);
    auto* second = SceneObject::Create("Canvas");
    auto* bar = SceneObject::Create("bar", &SceneObject::Create("bg", &second->transform)->transform);
    bar->tag = "Player";
    bar->AddComponent<Counter>();
    EXPECT_EQ(SceneObject::Find("Canvas"), root);
    EXPECT_EQ(SceneObject::Find("Canvas/bg/bar"), bar);
    EXPECT_EQ(SceneObject::Find("bg/bar"), nullptr);
    EXPECT_EQ(SceneObject::FindWithTag("Player"), bar);
    EXPECT_EQ(&SceneObject::FindByType<Counter>()->object(), bar);
    second->SetActive(false);
    EXPECT_EQ(SceneObject::Find("Canvas/bg/bar"), nullptr);
    EXPECT_EQ(second->transform.Find("bg/bar"), &bar->transform);
    EXPECT_EQ(second->GetComponentsInChildren<Counter>(true).size(), 1u);
    EXPECT_EQ(second->GetComponentInChildren<Counter>(), nullptr);
}

TEST(SceneObject, DropsDestroyedChildrenFromTheirParentAtOnce) {
    auto* parent = SceneObject::Create("parent");
    auto* child = SceneObject::Create("child", &parent->transform);
    Ref<SceneObject> seen = child;
    Destroy(child);
    EXPECT_EQ(parent->transform.childCount(), 0u);
    EXPECT_TRUE(seen);
    DestroyNow(parent);
    EXPECT_FALSE(seen);
    Frame::Run(0.01);
}

TEST(SceneObject, MayMoveOrGoAtOnceAfterItWasDestroyed) {
    auto *parent = SceneObject::Create("parent"), *other = SceneObject::Create("other");
    SceneObject* children[6];
    for (auto*& child : children) child = SceneObject::Create("child", &parent->transform);
    for (int i : {0, 2, 3}) Destroy(children[i]);
    children[0]->transform.SetParent(&other->transform);
    DestroyNow(children[2]);
    EXPECT_EQ(parent->transform.childCount(), 3u);
    EXPECT_EQ(other->transform.childCount(), 0u);
    Frame::Run(0.01);
    EXPECT_EQ(parent->transform.children(),
              (std::vector{&children[1]->transform, &children[4]->transform, &children[5]->transform}));
    Destroy(children[4]);
    children[4]->transform.SetSiblingIndex(0);
    EXPECT_EQ(parent->transform.childCount(), 2u);
    Destroy(parent);
    Frame::Run(0.01);
    EXPECT_EQ(SceneObject::Find("child"), nullptr);
}

TEST(SceneObject, BearsWhatItsHooksDestroyAndPutToSleep) {
    struct Actor : Behaviour {
        std::function<void()> onAwake, onDestroy;
        int updates = 0;
        void OnAwake() override {
            if (onAwake) onAwake();
        }
        void OnUpdate() override { ++updates; }
        void OnDestroy() override {
            if (onDestroy) onDestroy();
        }
    };
    auto* root = SceneObject::Create("root");
    root->SetActive(false);
    auto add = [&](const char* name) { return SceneObject::Create(name, &root->transform)->AddComponent<Actor>(); };
    Actor *leaver = add("leaver"), *next = add("next"), *sleeper = add("sleeper");
    auto* brief = next->object().AddComponent<Actor>();
    auto* last = next->object().AddComponent<Actor>();
    leaver->onAwake = [=] { Destroy(&leaver->object()); };
    brief->onAwake = [=] { DestroyNow(brief); };
    sleeper->onAwake = [=] { sleeper->object().SetActive(false); };
    root->SetActive(true);
    Frame::Run(0.01);
    EXPECT_EQ(next->updates + last->updates, 2);
    EXPECT_FALSE(sleeper->isActive());
    EXPECT_EQ(sleeper->updates, 0);

    int ends = 0;
    Ref<SceneObject> made;
    next->onDestroy = [&] {
        ++ends;
        made = SceneObject::Create("made", &next->transform());
        DestroyNow(root);
    };
    last->onDestroy = [&] {
        ++ends;
        DestroyNow(last);
    };
    DestroyNow(last);
    DestroyNow(&next->object());
    EXPECT_EQ(ends, 2);
    EXPECT_FALSE(made);
    Frame::Run(0.01);
}

namespace {
// Its hooks change the tree at random, while that is being changed. It checks that it hears of each change once.
struct Meddler : Component {
    static inline std::mt19937 random;
    static inline std::vector<Ref<Meddler>> all;
    static inline int depth = 0;
    bool isAwake = false, isOn = false;

    Meddler() { all.push_back(this); }
    Meddler(const Meddler& other) : Component(other) { all.push_back(this); }
    void OnAwake() override { Hear("awake", !isAwake && !isOn, isAwake); }
    void OnEnable() override { Hear("enable", isAwake && !isOn, isOn); }
    void OnDisable() override { Hear("disable", isAwake && isOn, isOn); }
    void OnDestroy() override { Hear("destroy", isAwake && !isOn, isAwake); }
    void Hear(const char* hook, bool isRight, bool& state) {
        EXPECT_TRUE(isRight) << hook;
        state = !state;
        if (depth < 4 && random() % 3 == 0) Change();
    }

    static Meddler* Pick() {
        std::erase_if(all, [](auto& one) { return !one; });
        return all.empty() ? nullptr : all[random() % all.size()].get();
    }
    static void Change() {
        ++depth;
        Meddler *one = Pick(), *other = Pick();
        SceneObject* object = one ? &one->object() : nullptr;
        Transform* parent = other && random() % 4 ? &other->transform() : nullptr;
        switch (all.size() < 12 ? 9 : random() % 9) {
            case 0:
            case 1: object->SetActive(random() % 2); break;
            case 2:
            case 3: object->transform.SetParent(parent); break;
            case 4: one->set_enabled(random() % 2); break;
            case 5: random() % 2 ? Destroy(object) : DestroyNow(object); break;
            case 6: random() % 2 ? Destroy(one) : DestroyNow(one); break;
            case 7: MoveToScene({object}, *Scenes::active()); break;
            case 8:
                if (all.size() < 40) Clone(*object, parent);
                break;
            default: SceneObject::Create("object", parent)->AddComponent<Meddler>();
        }
        --depth;
    }
};
}

TEST(SceneObject, IsOnWhenAllAboveItAreWhateverHooksChange) {
    auto check = [](auto& self, const SceneObject& object, bool isAboveActive) -> void {
        bool isActive = isAboveActive && object.activeSelf();
        ASSERT_EQ(object.activeInHierarchy(), isActive);
        for (Meddler* meddler : object.GetComponents<Meddler>()) {
            ASSERT_EQ(meddler->isActive(), isActive && meddler->enabled());
            ASSERT_EQ(meddler->isOn, meddler->isActive());
        }
        for (Transform* child : object.transform.children()) self(self, child->object(), isActive);
    };
    for (int step = 0; step < 3000 && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        Meddler::Change();
        for (Transform* root : Scenes::active()->roots()) check(check, root->object(), true);
        if (step % 10 == 0) Frame::Run(0.01);
    }
}

TEST(SceneObject, MayGoInTheFrameInWhichItCame) {
    struct Quiet : Behaviour {};    // is called by nobody
    struct Maker : Behaviour {
        void OnUpdate() override {
            SceneObject* object = SceneObject::Create("short");
            object->AddComponent<Quiet>();
            DestroyNow(object);
        }
    };
    SceneObject::Create("maker")->AddComponent<Maker>();
    Frame::Run(0.1, 3);
}

TEST(Frame, ForgetsWhoGoesWithADestructor) {
    struct Holder : Living {    // as a template that is unloaded
        SceneObject* held = SceneObject::Create("held");
        ~Holder() { DestroyNow(held); }
    };
    auto holder = Make<Holder>();
    holder->held->AddComponent<Speaker>();
    Frame::Run(0.02);
    holder.reset();
    Frame::Run(0.02);
    Take();
    Frame::Run(0.02);
    EXPECT_EQ(Take(), "");
}

TEST(SceneObject, IsClonedWithItsComponentsAndChildren) {
    auto* original = SceneObject::Create("original");
    original->transform.set_position({1, 2, 3});
    auto* pair = SceneObject::Create("child", &original->transform)->AddComponent<Pair>();
    pair->text = "text";
    pair->number = 5;
    Take();
    original->transform.GetChild(0)->object().AddComponent<Speaker>();
    EXPECT_EQ(Take(), "ae");
    Frame::Run(0.001);
    EXPECT_EQ(Take(), "sul");
    auto* copy = Clone(*original);
    EXPECT_EQ(Take(), "ae");
    Frame::Run(0.001);
    EXPECT_EQ(Take(), "suull");
    auto* copied = copy->GetComponentInChildren<Pair>();
    ASSERT_TRUE(copied && copied != pair);
    EXPECT_EQ(copied->text, "text");
    EXPECT_EQ(copied->transform().position(), Vector3(1, 2, 3));
}

TEST(Transform, KeepsItsWorldPlaceWhenItMovesToAnotherParent) {
    auto* parent = SceneObject::Create("parent");
    parent->transform.set_position({10, 0, 0});
    parent->transform.set_eulerAngles({0, 90, 0});
    parent->transform.set_localScale({2, 2, 2});
    auto* child = SceneObject::Create("child");
    child->transform.set_position({1, 2, 3});
    child->transform.SetParent(&parent->transform);
    EXPECT_LT(Distance(child->transform.position(), {1, 2, 3}), 1e-5f);
    EXPECT_LT(Distance(child->transform.lossyScale(), {1, 1, 1}), 1e-5f);
    parent->transform.set_position({11, 0, 0});
    EXPECT_LT(Distance(child->transform.position(), {2, 2, 3}), 1e-5f);
    EXPECT_LT(Distance(parent->transform.forward(), RIGHT), 1e-5f);    // yaw +90 turns forward to the right
    child->transform.SetParent(nullptr, false);
    child->transform.SetParent(&parent->transform, false);
    EXPECT_NE(child->transform.position(), Vector3(1, 2, 3));
}

TEST(Transform, OutlivesAParentWithoutSize) {
    auto* popup = SceneObject::Create("popup");
    popup->transform.set_position({10, 0, 0});
    popup->transform.set_eulerAngles({0, 90, 0});
    auto* row = SceneObject::Create("row");
    for (Vector3 size : {Vector3(0), Vector3(2, 0, 2)}) {
        popup->transform.set_localScale(size);
        row->transform.set_position({1, 2, 3});
        row->transform.SetParent(&popup->transform);
        for (bool isAgain : {false, true}) {
            if (isAgain) row->transform.set_position({1, 2, 3});
            popup->transform.set_localScale({2, 2, 2});
            EXPECT_LT(Distance(row->transform.position(), size == Vector3(0) ? Vector3(10, 0, 0) : Vector3(1, 0, 3)),
                      1e-5f);
            popup->transform.set_localScale(size);
        }
        row->transform.SetParent(nullptr);
        EXPECT_NE(row->transform.lossyScale().y, 0);
    }
}

namespace {
struct Follower : TransformWatch {
    static inline List moved;
    const char* name;
    Follower(const char* name, SceneObject* object) : TransformWatch(moved), name(name) { Watch(object->transform); }
    static std::string Moved() {
        std::string names;
        TakeMoved(moved, [&](TransformWatch& watch) { names += static_cast<Follower&>(watch).name; });
        std::sort(names.begin(), names.end());
        return names;
    }
};
}

TEST(TransformWatch, HearsOfEachMoveOnce) {
    SceneObject* top = SceneObject::Create("top");
    SceneObject* arm = SceneObject::Create("arm", &top->transform);
    Follower a("a", top), b("b", arm);
    auto c = std::make_unique<Follower>("c", arm);
    EXPECT_EQ(Follower::Moved(), "abc");    // as soon as they watch
    EXPECT_EQ(Follower::Moved(), "");
    for (int i = 0; i < 3; ++i) top->transform.Translate({1, 0, 0});
    EXPECT_EQ(Follower::Moved(), "abc");
    arm->transform.set_localScale({2, 2, 2});
    c.reset();
    EXPECT_EQ(Follower::Moved(), "b");
    top->transform.Rotate({0, 90, 0});
    arm->transform.SetParent(nullptr);
    EXPECT_EQ(Follower::Moved(), "ab");
    arm->set_layer(5);
    EXPECT_EQ(Follower::Moved(), "b");
    SceneObject* other = SceneObject::Create("other");    // watched by nobody until now
    arm->transform.SetParent(&SceneObject::Create("joint", &other->transform)->transform);
    EXPECT_EQ(Follower::Moved(), "b");
    other->transform.Translate({1, 0, 0});
    EXPECT_EQ(Follower::Moved(), "b");
}

TEST(TransformWatch, KnowsEveryPlaceAfterManyMoves) {
    auto placeOf = [](auto& self, const Transform& at) -> Matrix4 {
        Matrix4 own = Trs(at.localPosition(), at.localRotation(), at.localScale());
        return at.parent() ? self(self, *at.parent()) * own : own;
    };
    std::mt19937 random(1);
    auto pick = [&](unsigned count) { return random() % count; };
    constexpr const char* NAMES[] = {"a", "b", "c", "d", "e", "f", "g", "h"};
    SceneObject* objects[8];
    std::unique_ptr<Follower> followers[8];
    Matrix4 known[8];
    for (auto*& object : objects) object = SceneObject::Create("object");
    for (int step = 0; step < 5000; ++step) {
        size_t i = pick(8);
        Transform &at = objects[i]->transform, &other = objects[pick(8)]->transform;
        switch (pick(7)) {
            case 0: at.set_localPosition(Vector3(pick(5))); break;
            case 1: at.Rotate({0, 30, 0}); break;
            case 2: at.SetParent(&other, pick(2)); break;
            case 3: at.SetParent(nullptr, pick(2)); break;
            case 4: followers[i] = pick(3) ? std::make_unique<Follower>(NAMES[i], objects[i]) : nullptr; break;
            case 5: EXPECT_EQ(at.localToWorld(), placeOf(placeOf, at)) << step; break;
            default:
                std::string moved = Follower::Moved();
                for (size_t k = 0; k < 8; ++k) {
                    if (moved.find(NAMES[k]) != moved.npos) known[k] = objects[k]->transform.localToWorld();
                    if (followers[k]) ASSERT_EQ(known[k], placeOf(placeOf, objects[k]->transform)) << step;
                }
        }
    }
}

TEST(SceneObject, RefusesLayersThatThereAreNot) {
    std::string log;
    Log::Subscribe([&](std::string text, std::string, LogKind) { log += text + "\n"; });
    SceneObject* object = SceneObject::Create("thing");
    object->set_layer(31);
    object->set_layer(-1);
    object->SetLayer(32, true);
    EXPECT_EQ(object->layer(), 31);
    EXPECT_EQ(log, "The object thing can't be on the layer -1.\nThe object thing can't be on the layer 32.\n");
}

TEST(Scenes, ReplacesEverythingButTheKeptObjects) {
    Scenes::fill = [](Ref<Scene> scene) -> Task<bool> {
        if (scene->name == "missing") co_return false;
        SceneObject::Create("content of " + scene->name);
        co_return true;
    };
    static std::string told;
    Scenes::OnLoaded(
        [](Ref<Scene> scene, SceneMode mode) { told += scene->name + (mode == SceneMode::Single ? "!" : "+"); });
    SceneObject::Create("old");
    KeepAcrossScenes(SceneObject::Create("kept"));
    Scenes::Load("Assets/Scene/first.scene");
    EXPECT_TRUE(SceneObject::Find("old"));
    Frame::Run(0.01);
    EXPECT_EQ(told, "first!");
    EXPECT_FALSE(SceneObject::Find("old"));
    EXPECT_TRUE(SceneObject::Find("kept") && SceneObject::Find("content of first"));
    Scenes::Load("second", SceneMode::Additive);
    Scenes::Load("missing");
    Frame::Run(0.01);
    EXPECT_EQ(told, "first!second+");
    EXPECT_EQ(Scenes::active()->name, "first");
    EXPECT_EQ(Scenes::count(), 2u);
    Scenes::UnloadAsync(Scenes::Find("first"));
    Frame::Run(0.01);
    EXPECT_EQ(Scenes::active()->name, "second");
}

TEST(Scenes, LoadsInTheOrderAsked) {
    static bool isThere = false;
    Scenes::fill = [](Ref<Scene> scene) -> Task<bool> {
        while (scene->name == "slow" && !isThere) co_await NextFrame();
        co_return scene->name != "missing";
    };
    Scenes::Load("slow");
    Scenes::Load("quick");
    Frame::Run(0.01, 3);
    EXPECT_FALSE(Scenes::Find("quick")->isLoaded);
    isThere = true;
    Frame::Run(0.01, 2);
    EXPECT_TRUE(Scenes::Find("quick")->isLoaded);
    EXPECT_EQ(Scenes::active(), Scenes::Find("quick"));
    EXPECT_EQ(Scenes::count(), 1u);
}

TEST(Frame, ResumesTasksWhenTheirWaitIsOver) {
    static std::string steps;
    [](std::string& out) -> Task<> {
        out += "0";
        co_await NextFrame();
        out += "1";
        co_await Seconds(0.25);
        out += "2";
        co_await EndOfFrame();
        out += "3";
    }(steps);
    EXPECT_EQ(steps, "0");
    Frame::Run(0.1);
    EXPECT_EQ(steps, "01");
    Frame::Run(0.1, 2);
    EXPECT_EQ(steps, "01");
    Frame::Run(0.1);
    EXPECT_EQ(steps, "0123");
}

TEST(Frame, LetsATaskBegunInAnUpdateWaitForTheNextFrame) {
    struct Starter : Behaviour {
        int steps = 0;
        void OnUpdate() override {
            if (steps == 0) Walk();
        }
        Task<> Walk() {
            for (;; co_await Seconds(0)) ++steps;
        }
    };
    auto* starter = SceneObject::Create("a")->AddComponent<Starter>();
    for (int i = 1; i <= 3; ++i) {
        Frame::Run(0.1);
        EXPECT_EQ(starter->steps, i);
    }
}

TEST(Frame, RepeatsCallsAndCatchesUpWhenAsked) {
    auto* counter = SceneObject::Create("a")->AddComponent<Counter>();
    auto* eager = SceneObject::Create("b")->AddComponent<Counter>();
    counter->set_enabled(false);
    eager->set_enabled(false);
    counter->Repeat(Bind<&Counter::Tick>(counter), 0.1, 0.01);
    eager->Repeat(Bind<&Counter::Tick>(eager), 0, 0.01, true);
    Frame::Run(0.0505);
    EXPECT_EQ(counter->count, 0);
    EXPECT_EQ(eager->count, 6);
    auto* once = SceneObject::Create("c")->AddComponent<Counter>();
    once->set_enabled(false);
    once->Invoke(Bind<&Counter::Tick>(once), 0.03);
    Time::scale = 0;    // the game stands still, but not its network
    Frame::Run(0.0505);
    Time::scale = 1;
    EXPECT_EQ(counter->count, 1);
    EXPECT_EQ(eager->count, 11);
    EXPECT_EQ(once->count, 0);
    Time::scale = std::numeric_limits<float>::infinity();    // a script has divided by 0
    Frame::Run(0.0505, 2);
    Time::scale = 1;
    EXPECT_EQ(once->count, 1);
    EXPECT_LT(Time::now(), 10);
    Destroy(&counter->object());
    Destroy(&eager->object());
    Frame::Run(0.1, 2);
}
