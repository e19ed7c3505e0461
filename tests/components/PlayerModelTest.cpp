/*
 * Builds player models from small templates, puts them on mounts and a throne, hides and swaps
 * them, and checks what is drawn, what is heard and what returns to the cache. The fixture fills
 * tables and templates, and its listeners write some events into one string. A test asks the model
 * for something, runs a few frames so that loads can end, then looks at the object tree, the
 * merged mesh or the parked objects. Requests often overlap: the last one has to win, and what the
 * earlier ones brought must be given back.
 */
#include "components/PlayerModel.h"

#include "components/Figures.h"
#include "components/Part.h"
#include "components/VxMaterial.h"
#include "core/CommonHelper.h"
#include "engine/bundles/Template.h"
#include "engine/motion/Animation.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
struct PlayerModelTest : testing::Test, Figure<PlayerModel> {
    // Grows until Take empties it, as "box(0) ride(4) ". Tests drop the events of their setup with
    // a bare Take().
    std::string heard;
    Asset<Mesh> blade;    // mesh of all swords

    PlayerModelTest() {
        SetTable("config", R"({"multipleMountMaGuest": 1})");
        // Row 5 gives the path "Model/pony", the template that MoreRideMount(5, 0) loads.
        SetTable("model", R"({"5": {"path": "Model", "modelPrefabName": "pony"}})");
        // An unchanged hero has the merged bones "spine hand ", from body and weapon. The height
        // of 1.8 and the offset of 0.1 must be back after a ride.
        models->templates["hero"] = [](SceneObject& object) {
            auto* capsule = object.AddComponent<CapsuleCollider>();
            capsule->set_height(1.8f);
            auto* figure = AddChild(object, "figure");
            figure->tag = "Player";
            figure->transform.set_localPosition({0, 0.1f, 0});
            auto* spine = AddChild(*figure, "spine");
            auto* hand = AddChild(*spine, "hand");
            AddSkin(*figure, "body", {spine});
            AddSkin(*figure, "weaponRight", {hand});
            AddSkin(*figure, "cloak", {spine});
        };
        // Armour has bones of its own; the model lacks the middle one.
        for (const char* path : {"plate", "slow tunic"})
            models->templates[path] = [](SceneObject& object) {
                auto* spine = AddChild(object, "spine");
                // On the hero this becomes "spine - hand ": bones are matched by name, and the
                // tail leaves an empty slot so that the indices behind it stay right.
                AddSkin(object, "body", {spine, AddChild(object, "tail"), AddChild(object, "hand")});
            };
        for (const char* path : {"stag", "slow horse"})
            models->templates[path] = [](SceneObject& object) {
                object.AddComponent<CapsuleCollider>()->set_height(3);
                // Named like the hero's spine, so a search by name from the top of a ridden model
                // could find the wrong one.
                auto* spine = AddChild(object, "spine");
                // The rider's figure hangs below this point, and a further mount below
                // multi_mount_1.
                AddChild(*spine, "guadian_mount")->transform.set_localPosition({0, 1.5f, 0});
                AddChild(*spine, "multi_mount_1");
                AddSkin(object, "fur", {spine});
            };
        for (const char* path : {"Model/pony", "throne"})
            models->templates[path] = [](SceneObject& object) {
                AddSkin(object, "fur", {&object});
                // Starts without clips, so a test can see whether motions lent to the throne were
                // taken away again.
                object.AddComponent<Animation>();
            };
        auto* motions = SceneObject::Create("motions", &SceneObject::Shelf().transform)->AddComponent<Animation>();
        auto clip = Make<AnimationClip>();
        clip->name = "stand_fight";
        clip->length = 1;
        motions->AddClip(clip, clip->name);
        models->assets["motions"] = Make<Template>(motions->object());
        std::pair<int32_t, std::string> told[] = {{ComEvent::MODEL_RENDER_EVENT, "render"},
                                                  {ComEvent::LOAD_RIDE_COMPLETE, "ride"},
                                                  {ComEvent::UNLOAD_RIDE, "unride"},
                                                  {ComEvent::BEHIT_BOX_UPDATE_EVENT, "box"}};
        // The name is captured by value, because the listeners outlive this local array.
        for (auto& [event, name] : told)
            bus.AddEvent(event, Delegate<void(int64_t)>([this, name](int64_t value) {
                             heard += name + "(" + std::to_string(value) + ") ";
                         }));
        bus.AddEvent(ComEvent::MODEL_CHANGE_EVENT,
                     Delegate<void(ValueList)>([this](ValueList) { model->SetVisible(true); }));
    }
    void Show(const char* path = "hero") {
        model->ChangeModelByPath(path, true);
        Run(2);
    }
    void Run(int frames) {
        // The engine's frame comes first, so Loop already sees what ended in it.
        for (; frames > 0; --frames) Frame::Run(0.01), model->Loop();
    }
    SceneObject* Find(const char* path) {
        // Null for a path that doesn't exist, which tests use to check that a mount is gone.
        Transform* found = model->transform()->Find(path);
        return found ? &found->object() : nullptr;
    }
    SkinnedMeshRenderer* Drawn() {
        // Looked up by name, since the path to the figure changes with a mount. The merged mesh
        // must exist before this is called.
        return CommonHelper::FindChild(model->transform(), "role")->object().GetComponent<SkinnedMeshRenderer>();
    }
    std::string Bones() {
        std::string names;
        for (auto& bone : Drawn()->bones) names += bone ? bone->object().name + " " : "- ";
        return names;
    }
    float Height() { return model->gameobject()->GetComponent<CapsuleCollider>()->height(); }
    std::string Take() { return std::exchange(heard, ""); }
};
}

TEST_F(PlayerModelTest, DrawsItsPiecesAsOneMesh) {
    model->ChangePart(Part::BODY, "plate");    // without a model: forgotten when a model is asked for
    model->ChangeModelByPath("hero", true);
    // Kept until the model has come. As left weapon the plate puts its three slots between the
    // body's spine and the right weapon's hand, which makes 1 + 3 + 1 bones.
    model->ChangePart(Part::L_WEAPON, "plate");
    Run(3);
    EXPECT_EQ(Bones(), "spine spine - hand hand ");
    Take();

    model->ChangePart(Part::BODY, "slow tunic");
    model->ChangePart(Part::BODY, "plate");
    model->RevertPart(Part::L_WEAPON);
    Run(6);
    EXPECT_EQ(Bones(), "spine - hand hand ");
    EXPECT_EQ(Take(), "render(0) ");    // both in one frame
    EXPECT_EQ(Drawn()->sharedMesh->vertexCount(), 6u);
    EXPECT_EQ(Drawn()->sharedMesh->subMeshCount(), 2u);
    // The last vertex belongs to the weapon. Its bone 0 moves behind the three slots of the plate
    // and becomes 3.
    EXPECT_EQ(Drawn()->sharedMesh->boneWeights().back().bones[0], 3u);
    // It has to be the hero's own spine: the plate's object is released, and its bones wouldn't
    // follow the figure.
    EXPECT_EQ(Drawn()->bones[0].get(), &Find("figure/spine")->transform);
    EXPECT_FALSE(Find("figure/body")->activeSelf());
    EXPECT_TRUE(Find("figure/cloak")->activeSelf());    // not a part: its own renderer draws it

    model->ChangePart(Part::BODY, "slow tunic");
    model->RevertPart(Part::BODY);
    Run(6);
    EXPECT_EQ(Bones(), "spine hand ");    // also if the part is loaded later
    for (auto& object : models->made)
        if (object) EXPECT_EQ(object->name, "hero");    // all others were released
}

TEST_F(PlayerModelTest, HoldsAnEqualSwordInEachHand) {
    models->templates["twin"] = [](SceneObject& object) {
        auto* figure = AddChild(object, "figure");
        auto* left = AddSkin(*figure, "weaponLeft", {AddChild(*figure, "left")});
        // Both renderers share one mesh and differ in their bone, so the merge must keep a piece
        // for each renderer, not for each mesh.
        AddSkin(*figure, "weaponRight", {AddChild(*figure, "right")}, left->sharedMesh);
    };
    Show("twin");
    EXPECT_EQ(Bones(), "left right ");
    EXPECT_EQ(Drawn()->sharedMesh->boneWeights()[5].bones[0], 1u);
}

TEST_F(PlayerModelTest, RidesTheLastMountAskedFor) {
    Show();
    Take();
    // Overtaken by the stag before a frame runs, so 3 is not reported and the horse goes to the
    // cache.
    model->Ride("slow horse", 3);
    model->Ride("stag", 4);
    Run(6);
    EXPECT_EQ(Take(), "box(0) ride(4) ");
    EXPECT_EQ(Parked("slow horse"), 1u);
    EXPECT_TRUE(Find("mount/spine/guadian_mount/figure"));
    EXPECT_FLOAT_EQ(Height(), 3);
    EXPECT_EQ(Bones(), "spine hand ");
    model->ChangePart(Part::BODY, "plate");
    Run(3);
    EXPECT_EQ(&Drawn()->bones[0]->parent()->object(),
              Find("mount/spine/guadian_mount/figure"));    // not the mount's spine
    Take();

    model->UnRide();
    // Asked for and withdrawn without a frame in between, so it leaves no trace in the log: the
    // one "unride" belongs to the stag.
    model->Ride("slow horse", 5);
    model->UnRide();
    Run(6);
    EXPECT_EQ(Take(), "unride(0) box(0) ");
    EXPECT_FLOAT_EQ(Height(), 1.8f);
    EXPECT_EQ(Find("figure")->transform.localPosition(), Vector3(0, 0.1f, 0));
    EXPECT_EQ(Parked("stag"), 1u);
    EXPECT_EQ(Parked("slow horse"), 1u);
}

// The next owner of these objects gets them visible and with their own materials.
TEST_F(PlayerModelTest, ReturnsWhatHungOnItWithItsOwnLook) {
    models->templates["monk"] = models->templates["hero"];
    models->templates[VxModel::SHADOW_PATH] = [](SceneObject& object) { AddSkin(object, "blot", {&object}); };
    auto looks = Make<VxMaterial>();
    looks->AddEventListener(&bus);
    looks->Create();
    model->SetShadow(ShadowType::Image);
    Show();
    model->Ride("stag", 4);
    model->Throne("throne", "motions");
    Run(6);
    model->MoreRideMount(5, 0);
    Run(6);
    // Plain pointers stay usable after the removal, because the objects are parked and not
    // destroyed.
    std::vector<SkinnedMeshRenderer*> lent;
    for (const char* path : {"throne", "mount/spine/multi_mount_1/back_multi_mount_1"})
        lent.push_back(Find(path)->GetComponentInChildren<SkinnedMeshRenderer>());
    std::vector<Asset<Material>> own;
    for (auto* skin : lent) {
        skin->object().tag = "RenderObjectMesh";
        own.push_back(skin->sharedMaterial());
    }
    looks->UpdateRendererMats();
    for (size_t i = 0; i < lent.size(); ++i) EXPECT_NE(lent[i]->sharedMaterial(), own[i]);

    model->UnThrone();
    model->DeleteMoreMountModel();
    // Hiding comes after throne and further mount have left, so it must no longer reach their
    // renderers.
    model->SetVisible(false);
    for (size_t i = 0; i < lent.size(); ++i) {
        EXPECT_EQ(lent[i]->sharedMaterial(), own[i]);
        EXPECT_TRUE(lent[i]->enabled());
    }
    EXPECT_FALSE(Drawn()->enabled());
    model->ChangeModelByPath("monk", true);
    Run(2);
    EXPECT_TRUE(CommonHelper::FindChild(model->transform(), "blot")->object().GetComponent<Renderer>()->enabled());
}

// A model on a mount collects its renderers anew, with those of all that hangs on it then.
TEST_F(PlayerModelTest, KeepsItsShadowAndLetsEffectsGo) {
    models->templates[VxModel::SHADOW_PATH] = [](SceneObject& object) { AddSkin(object, "blot", {&object}); };
    model->SetShadow(ShadowType::Image);
    Show();
    Run(3);
    // Hung on before the ride, so it is among the renderers collected when the mount comes.
    auto* effect = AddSkin(*model->gameobject(), "aura", {});
    model->Ride("stag", 4);
    Run(6);
    effect->transform().SetParent(nullptr);    // it has ended, and is played on somebody else
    model->SetVisible(false);
    EXPECT_TRUE(effect->enabled());
    // Model and shadow are both hidden while UnRide changes the tree. Hidden renderers must be
    // kept as well, or they couldn't be shown again.
    model->SetShadowVisible(false);
    model->UnRide();
    Run(6);
    model->SetVisible(true);
    model->SetShadowVisible(true);
    EXPECT_TRUE(CommonHelper::FindChild(model->transform(), "blot")->object().GetComponent<Renderer>()->enabled());
}

// Listeners may end what they are told of, or ask for another model, whether loads end at once or later.
TEST_F(PlayerModelTest, TakesRequestsInsideItsEvents) {
    using E = ComEvent;
    // Split by argument type, since a listener's delegate has to fit what the event carries.
    const int32_t lists[] = {E::MODEL_CREATED_EVENT, E::MODEL_CHANGE_EVENT},
                  numbers[] = {E::MODEL_VISIBLE_EVENT, E::MODEL_RENDER_EVENT,     E::LOAD_RIDE_COMPLETE,
                               E::UNLOAD_RIDE,         E::BEHIT_BOX_UPDATE_EVENT, E::LOAD_Throne_COMPLETE};
    models->templates["monk"] = models->templates["hero"];
    models->templates[VxModel::SHADOW_PATH] = [](SceneObject&) {};
    int32_t event = 0;
    bool isEnd = false;
    auto tell = [&](int32_t told) {
        if (told != event) return;
        // Cleared before the request, which can raise the same event again and would then call
        // itself without end.
        event = 0;
        isEnd ? model->Destroy() : model->ChangeModelByPath("monk", true);
    };
    // The listeners hold copies of tell, but these refer to event and isEnd of this test, so
    // setting the two steers all listeners.
    for (int32_t told : lists) bus.AddEvent(told, Delegate<void(ValueList)>([=](ValueList) { tell(told); }));
    for (int32_t told : numbers) bus.AddEvent(told, Delegate<void(int64_t)>([=](int64_t) { tell(told); }));
    auto play = [&](int32_t at, bool isParked) {
        auto& cache = *GlobalContext::sceneManager->mCacheMgr;
        if (!isParked) cache.ClearEntityCache();
        Run(1);
        event = at;
        // These requests and pauses raise the awaited event at least once, which the check for 0
        // below proves. If a listener has ended the model, the remaining requests reach a
        // destroyed model.
        model->SetShadow(ShadowType::Image);
        model->ChangeModelByPath("hero", true);
        model->Ride("stag", 4);
        model->ChangePart(Part::BODY, "plate");
        Run(3);
        model->Throne("throne", "motions");
        model->MoreRideMount(5, 0);
        Run(3);
        model->UnRide();
        Run(3);
        EXPECT_EQ(event, 0) << at;
        if (!isEnd) EXPECT_EQ(model->gameobject()->name, "monk") << at;
        // With isEnd this is a second Destroy, which has to be harmless.
        model->Destroy();
        Begin();
        Run(6);
        size_t alive = 0;
        // Entries of destroyed objects count as 0. If the cache holds as many objects as are
        // alive, none was left behind in the scene.
        for (auto& object : models->made) alive += bool(object);
        EXPECT_EQ(size_t(cache.GetCacheCount()), alive) << at;
    };
    // Four combinations with eight events make 32 rounds.
    for (bool isParked : {false, true})
        for (bool isLast : {false, true}) {
            isEnd = isLast;
            for (int32_t at : lists) play(at, isParked);
            for (int32_t at : numbers) play(at, isParked);
        }
}

// The mount returns to the cache under its own path, also when a listener of UNLOAD_RIDE destroys the model.
TEST_F(PlayerModelTest, GivesTheMountBackWhenItsEndIsHeard) {
    models->templates["monk"] = models->templates["hero"];
    Show();
    model->Ride("stag", 4);
    Run(6);
    bus.AddEvent(ComEvent::UNLOAD_RIDE, Delegate<void(int64_t)>([&](int64_t) { model->Destroy(); }));
    // Leaving the hero ends his ride, so the listener destroys the model in the middle of this
    // call. Stag and hero must still be parked exactly once each.
    model->ChangeModelByPath("monk", true);
    Run(3);
    EXPECT_EQ(Parked("stag"), 1u);
    EXPECT_EQ(Parked("hero"), 1u);
    Begin();
}

// Model, mount, further mounts and throne are returned unchanged, and the next model gets the wanted mount.
TEST_F(PlayerModelTest, GivesAllBackUndamaged) {
    models->templates["monk"] = models->templates["hero"];
    Show();
    model->Ride("stag", 4);
    // Asked for before the stag has come, so it has to wait for the point on the stag.
    model->MoreRideMount(5, 0);
    model->Throne("throne", "motions");
    model->ChangePart(Part::BODY, "plate");
    Run(6);
    auto* throne = Find("throne")->GetComponent<Animation>();
    EXPECT_TRUE(throne->IsPlaying("stand_fight"));
    EXPECT_EQ(Find("mount/spine/multi_mount_1/back_multi_mount_1")->transform.childCount(), 1u);
    model->SetVisible(false);
    for (auto* renderer : model->gameobject()->GetComponentsInChildren<Renderer>())
        EXPECT_FALSE(renderer->enabled()) << renderer->object().name;

    Ref<SceneObject> hero = model->gameobject();
    model->ChangeModelByPath("monk", true);
    // Checked without a frame in between: mount, throne and merged mesh must be off the hero at
    // once, as the cache may hand him out next.
    EXPECT_EQ(hero->transform.childCount(), 1u);
    EXPECT_EQ(hero->transform.GetChild(0)->childCount(), 4u);    // its spine and the three skins
    EXPECT_FLOAT_EQ(hero->GetComponent<CapsuleCollider>()->height(), 1.8f);
    EXPECT_EQ(Parked("Model/pony"), 1u);
    EXPECT_EQ(Parked("throne"), 1u);
    EXPECT_TRUE(throne->states.empty());    // the added motions are removed
    EXPECT_EQ(models->released, "motions ");
    Run(6);
    // The ride passes to the monk without a new request, but the plate doesn't: his bones are
    // those of the plain body.
    EXPECT_TRUE(Find("mount"));
    EXPECT_EQ(Bones(), "spine hand ");

    model->Destroy();
    EXPECT_EQ(Parked("monk") + Parked("stag") + Parked("throne"), 3u);
    Begin();
    Show();
    Run(6);
    EXPECT_FALSE(Find("mount"));    // the next user has no mount
}
