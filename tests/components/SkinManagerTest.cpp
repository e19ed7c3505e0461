/*
 * Draws a crowd of animated boars through one manager and reads the recorded draw calls back as
 * text. A boar is registered under an entity id and a model number; the manager prepares the model
 * within the first frames, then moves clips, fades and colours and draws boars of equal look
 * together. The tests therefore run a few frames before they compare anything. A draw such as
 * "Boar x2 " names the shader and the number of instances, so a boar that is hidden, out of view
 * or in another look shows up in the text.
 */
#include "components/SkinManager.h"

#include "base/Clock.h"
#include "components/Motions.h"
#include "components/VxAnimation.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/TweenManager.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/RecordingDevice.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "resources/ResLoaderMgr.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
struct Shaders : AssetBundleResLoader {    // the shaders of other looks, by path
    Asset<Shader> LoaderShader(const std::string& path) override {
        // One shader for each path, so boars that change to the same look share it and can be
        // drawn together.
        auto& shader = made[path];
        // Keeps what follows the last slash, the name seen in the draw calls. Without a slash
        // rfind gives npos, npos + 1 is 0, and the whole path is the name.
        if (!shader) shader = Make(path.substr(path.rfind('/') + 1));
        return shader;
    }
    static Asset<Shader> Make(const std::string& name) {
        // The rim intensity of 0.5 is the value a boar must have again after a flash.
        return Shader::Parse(
            "shader " + name +
                "\nkeywords GPUSKIN\ntexture _GPUSkinning_TextureMatrix\ninstanced color _RimColor 1 0 0 1\n"
                "instanced float _RimIntensity 0.5\ninstanced float _Alpha 1\n"
                "pass\nvertex\nend\nfragment\nend\npass\nvertex\nend\nfragment\nend\n",
            "test");    // a crowd is drawn with the first pass
    }
    OrderedMap<std::string, Asset<Shader>> made;
};

// Boars of one model in front of the main camera. Their head rises by 1 unit within "run".
struct CrowdTest : testing::Test {
    // Kept apart from anim, because a test builds a second animation from them after the first is
    // unloaded.
    Asset<Template> figure, motions;
    Asset<GPUSkinningAnimation> anim = Make<GPUSkinningAnimation>();
    Asset<Mesh> mesh = Make<Mesh>();
    Asset<Material> material;
    Camera* eye;
    SkinManager* skins;
    LogWatch log;

    CrowdTest() {
        Clock::Set(0, 0);         // background work ends in the next frame
        Time::maxDelta = 1000;    // a frame of any length counts in full
        Graphics::Start(Output::Recording);
        ResourceHelper::resLoader = std::make_unique<Shaders>();
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::tweenManager = TweenManager::Instance();
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        GlobalContext::skinManager = skins = SkinManager::Instance();
        mesh->name = "boar";
        mesh->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
        mesh->set_indices(std::vector<uint32_t>{0, 1, 2});
        mesh->set_boneWeights(std::vector<Mesh::BoneWeight>(3, {{0}, {1}}));
        // Takes back the head's height of 2, so at rest the mesh stays where it is: a vertex at 1
        // goes to 1 - 2 + 2 = 1.
        mesh->set_bindPoses(std::vector<Matrix4>{Trs({0, -2, 0}, {}, Vector3(1))});
        material = Make<Material>(Shaders::Make("Boar"));

        auto* root = SceneObject::Create("boar", &SceneObject::Shelf().transform);
        auto* head = SceneObject::Create("Bip001", &root->transform);
        head->transform.set_localPosition({0, 2, 0});
        auto* renderer = root->AddComponent<SkinnedMeshRenderer>();
        renderer->sharedMesh = mesh;
        renderer->bones = {&head->transform};
        anim->figure = figure = Make<Template>(*root);
        // The offset goes from 0 to 1 at half a second and back to 0, so the loop closes without a
        // jump. Read returns a function that makes the clip, hence the second pair of brackets.
        auto run = AnimationClip::Read(Json::Parse(R"({"length": 1, "wrap": "Loop",
            "poses": [[0, {"root": [0, 0, 0]}], [0.5, {"root": [0, 1, 0]}], [1, {"root": [0, 0, 0]}]]})"))();
        run->name = "run";
        // The order gives the clip indices: run is 0 and die is 1.
        anim->motions = motions = MotionFile({run, Motion("die", 1, "Once")});
        anim->exposedBones = {"Bip001"};

        auto* camera = SceneObject::Create("eye");
        camera->tag = "MainCamera";
        camera->transform.set_position({0, 0, -20});
        eye = camera->AddComponent<Camera>();
    }
    // All boars share animation, mesh and material, which lets one draw call take them together.
    // At x = 500 a boar is outside the camera's view.
    SceneObject* Boar(float x = 0, const char* layer = "Entity") {
        auto* boar = SceneObject::Create("boar");
        boar->transform.set_position({x, 0, 0});
        boar->set_layer(Layer(layer));
        auto* skin = boar->AddComponent<SkinComponent>();
        skin->anim = anim;
        skin->mesh = mesh;
        skin->material = material;
        return boar;
    }
    SkinObject* Join(int64_t id, SceneObject* boar) { return skins->Register(id, 1, boar, boar->layer()); }
    // The draw calls of the last frame, as "Boar x2 VxCharacter.shader x1 ".
    std::string Run(double seconds, int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            // Tweens move first so that their values are in this frame's draws, and the draws are
            // requested before the frame that carries them out.
            GlobalContext::tweenManager->Loop();
            skins->DrawMonster(eye);
            skins->DrawMonsterRT();
            Frame::Run(seconds);
        }
        std::string drawn;
        // The cast is to a reference, so it throws if the device isn't the recording one.
        for (auto& draw : dynamic_cast<RecordingDevice&>(Graphics::device()).Draws())
            drawn += draw.shader + " x" + std::to_string(draw.instances) + " ";
        return drawn;
    }
};
}

TEST_F(CrowdTest, DrawsAllThatAreSeenAtOnce) {
    SceneObject* boars[] = {Boar(500), Boar(0), Boar(1)};
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(Join(i + 1, boars[i]));
    // Refused are an id already in use, a missing object and an object without a SkinComponent.
    // None of these may write to the log, which is checked at the end.
    EXPECT_FALSE(Join(1, boars[0]));
    EXPECT_FALSE(skins->Register(9, 2, nullptr, 11));
    EXPECT_FALSE(skins->Register(9, 2, SceneObject::Create("stone"), 11));
    Run(0.01, 4);
    EXPECT_EQ(Run(0.01), "Boar x2 ");    // the camera doesn't see the first
    skins->RemoveEntity(1);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Run(0.01), "Boar x2 ");    // the others are drawn in every frame
    Join(1, boars[0]);
    Run(0.01, 2);
    boars[0]->transform.set_position({});
    Run(0.01, 3);
    EXPECT_EQ(Run(0.01), "Boar x3 ");
    skins->GetSkinObject(1)->isHidden = true;
    Run(0.01, 2);
    EXPECT_EQ(Run(0.01), "Boar x2 ");

    // A camera on another layer, as for previews.
    auto* mirror = SceneObject::Create("mirror")->AddComponent<Camera>();
    mirror->object().set_layer(Layer("ModelRT"));
    mirror->transform().set_position({0, 0, -20});
    // The two cameras see one layer each. Of the boars, 1 is hidden and 2 is removed, so the main
    // camera is left with 3 and the mirror with 4.
    mirror->cullingMask = 1u << Layer("ModelRT");
    mirror->depth = 1;
    skins->RegisterCamera(mirror);
    eye->cullingMask = 1u << Layer("Entity");
    Join(4, Boar(0, "ModelRT"));
    skins->RemoveEntity(2);
    Run(0.01, 3);
    // Eight characters are just the first draw call, "Boar x1 ". Boars 3 and 4 must not be drawn
    // together in it.
    EXPECT_EQ(Run(0.01).substr(0, 8), "Boar x1 ");
    // The camera is still registered when its object goes, so the manager must cope with that in
    // the next frame.
    DestroyNow(&mirror->object());
    skins->DoClean();
    EXPECT_EQ(Run(0.01), "");
    EXPECT_EQ(log.text, "");
}

TEST_F(CrowdTest, MovesClipsAndJoints) {
    anim->exposedBones = {"Bip001 Tail", "Bip001"};    // the model has no tail
    auto* boar = Boar();
    // This reference becomes empty when the entity is removed, as the end of the test checks.
    Ref<SkinObject> object = Join(1, boar);
    Run(0.01, 3);    // baked
    EXPECT_EQ(skins->PlayAnimation(object.get(), "fly", 0), nullptr);
    EXPECT_EQ(skins->PlayAnimation(object.get(), "run", 0)->length, 1);
    Run(0.25, 2);
    // A clip of one second has 30 frames, so half a second gives 0.5 * 30 = 15. The joint is then
    // at 2 + 1 = 3.
    EXPECT_EQ(object->frame, 15);
    EXPECT_NEAR(boar->transform.Find("Bip001")->localPosition().y, 3, 0.01f);
    Run(0.25, 2);
    EXPECT_EQ(object->frame, 0);    // it loops
    Run(0.25);
    skins->PlayAnimation(object.get(), "die", 0.3f);
    Run(0.25);
    // 0.25 of the 0.3 seconds have passed, so run, index 0, is still blended in. -1 means that no
    // clip is fading out.
    EXPECT_EQ(object->lastClipIndex, 0);    // still fading out
    skins->PlayAnimation(object.get(), "run", 0);
    EXPECT_EQ(object->lastClipIndex, -1);    // without a fade, even if another fade is running
    Run(0.25);
    skins->PlayAnimation(object.get(), "die", 0.3f);
    // 1.25 seconds are longer than both the fade and the clip, so the frame stops at 29, the last
    // of 30.
    Run(0.25, 5);
    EXPECT_EQ(object->lastClipIndex, -1);
    EXPECT_EQ(object->frame, 29);    // it keeps its last pose
    skins->RemoveEntity(1);
    EXPECT_FALSE(object);
    // A clip shorter than a frame, and a model without clips.
    GPUSkinningClip clip;
    // Length and frame count are still unset here, and the result must be a valid index all the
    // same.
    EXPECT_EQ(clip.FrameAt(1), 0);
    clip.length = 0.01f;
    clip.frames = 1;
    EXPECT_EQ(clip.FrameAt(1), 0);
}

TEST_F(CrowdTest, FlashesAndFadesAway) {
    for (int i = 1; i <= 3; ++i) Join(i, Boar(float(i)));
    Run(0.01, 4);
    EXPECT_FALSE(skins->SetAlphaEffect(9, 0, 1));
    EXPECT_TRUE(skins->SetRimEffect(1, 1, 0, 0, 2, 3, 0.5f));
    Run(0.1, 3);
    // A flashing boar changes to another shader and so needs a draw call of its own.
    EXPECT_EQ(Run(0.1), "Boar x2 VxCharacter.shader x1 ");
    EXPECT_TRUE(skins->SetRimEffect(1, 1, 0, 0, 2, 3, 0.5f));    // the second flash isn't ended by the end of the first
    // 0.7 seconds after the first flash began and 0.3 after the second: the end of the first at
    // 0.5 has passed without effect.
    EXPECT_EQ(Run(0.1, 3), "Boar x2 VxCharacter.shader x1 ");
    Run(0.1, 5);
    EXPECT_EQ(Run(0.1), "Boar x3 ");
    EXPECT_EQ(skins->GetSkinObject(1)->rimIntensity, 0.5f);    // the value of its material

    skins->SetRimEffect(2, 1, 0, 0, 2, 3, 0.3f);
    EXPECT_TRUE(skins->SetAlphaEffect(2, 0, 1));
    // A boar that is fading away refuses a flash, while a fade may replace a flash.
    EXPECT_FALSE(skins->SetRimEffect(2, 1, 0, 0, 2, 3, 0.3f));
    EXPECT_EQ(Run(0.1, 8), "Boar x2 PureTextureForceTransparent_gpu.shader x1 ");
    Run(0.1, 6);
    EXPECT_EQ(Run(0.1), "Boar x2 ");    // the dead monster stays invisible
    skins->RemoveEntity(2);
    // The same id starts afresh, with nothing left of the fade.
    Join(2, Boar(2));
    Run(0.1, 2);
    EXPECT_EQ(Run(0.1), "Boar x3 ");
}

TEST_F(CrowdTest, RefusesMoreThanCanBeDrawn) {
    SkinManager::LimitMax = 2;
    EXPECT_TRUE(Join(1, Boar()));
    EXPECT_TRUE(Join(2, Boar()));
    EXPECT_FALSE(Join(3, Boar()));
    EXPECT_EQ(log.text, "已到达绘制上限\n");
    // LimitMax is static and would otherwise keep the 2. Even with 5000 a second limit holds: 1023
    // boars of one model are accepted and the next is refused.
    SkinManager::LimitMax = 5000;
    auto* boar = Boar();
    for (int64_t id = 3; id <= 1023; ++id) ASSERT_TRUE(Join(id, boar));
    EXPECT_FALSE(Join(1024, boar));
}

TEST_F(CrowdTest, KeepsModelsForAWhile) {
    Join(1, Boar());
    Frame::Run(1);
    skins->RemoveEntity(1);
    Frame::Run(27);
    // Many calls of Loop, so that the clean-up gets its turn even if it doesn't run in each.
    for (int i = 0; i < 180; ++i) skins->Loop();
    // A model unused for 27 seconds is kept, and one unused for 29 is gone. Joining again in
    // between starts the wait anew.
    EXPECT_TRUE(skins->GetAnimation(1));
    Frame::Run(2);
    Join(2, Boar());    // the model is needed again
    for (int i = 0; i < 180; ++i) skins->Loop();
    EXPECT_TRUE(skins->GetClip(1, "run"));
    skins->RemoveEntity(2);
    Frame::Run(29);
    for (int i = 0; i < 180; ++i) skins->Loop();
    EXPECT_FALSE(skins->GetAnimation(1));

    Ref<SceneObject> boars[] = {Boar(), Boar(), Boar()};
    EXPECT_FALSE(skins->Recycle(1, SceneObject::Create("stone")));
    skins->SetPersistModels({5, 6});
    skins->Recycle(5, boars[0].get());
    skins->Recycle(1, boars[1].get());
    skins->Recycle(1, boars[2].get());
    // A parked boar can be destroyed by others. Reuse must pass it over and give the living one,
    // then null.
    DestroyNow(boars[1]);
    EXPECT_EQ(skins->Reuse(1), boars[2].get());
    EXPECT_EQ(skins->Reuse(1), nullptr);
    Frame::Run(31);
    for (int i = 0; i < 180; ++i) skins->Loop();
    EXPECT_EQ(skins->Reuse(5), boars[0].get());
    // Returns the models that were persistent before and no longer are.
    EXPECT_EQ(skins->SetPersistModels({6}), std::vector<int32_t>{5});
}

TEST_F(CrowdTest, OutlivesItsBundles) {
    Join(1, Boar());
    Run(0.01, 3);
    anim->Unload();
    Run(0.01);
    EXPECT_EQ(Run(0.01), "");
    anim = Make<GPUSkinningAnimation>();
    anim->figure = figure;
    anim->motions = motions;
    // The same model number with a new animation: boar 1, which had vanished, is drawn again as
    // well.
    EXPECT_TRUE(Join(2, Boar()));
    Run(0.01, 3);
    EXPECT_EQ(Run(0.01), "Boar x2 ");
    // Puts boar 1 into another look, so losing the mesh has to stop the draws of both looks.
    skins->SetAlphaEffect(1, 0, 1);
    mesh->Unload();
    Run(0.01);
    EXPECT_EQ(Run(0.01), "");
}

TEST_F(CrowdTest, AnimatesEntities) {
    VxListener bus;
    std::string heard;
    bus.AddEvent(ComEvent::MOTION_PLAY_END_EVENT, Delegate<bool(std::string)>([&](std::string motion) {
                     heard += motion + " ";
                     return true;
                 }));
    auto animation = Make<VxAnimation>();
    animation->AddEventListener(&bus);
    animation->SetID(7);
    animation->Create();
    // The animation registers the boar with the manager under its own id 7, so Destroy must remove
    // that entry.
    animation->ChangeModel(1);
    SceneObject* boar = Boar();
    animation->UpdateComponent(boar);
    EXPECT_TRUE(animation->IsHaveMotion("die"));
    auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            animation->Loop();
            Run(0.25);
        }
        return std::exchange(heard, {});
    };
    Run(0.25);
    animation->PlayMotion("none", false, 1);    // ends after a second, as for other models
    EXPECT_EQ(run(5), "none ");
    animation->PlayMotion("run", false, 3);
    // The clip's own length of one second, not the 3 passed above.
    EXPECT_EQ(animation->length(), 1);
    EXPECT_EQ(run(5), "run ");
    animation->PlayMotion("die", true, 1);
    EXPECT_EQ(run(5), "die ");
    eye->cullingMask = LayerMask({"Entity"});
    EXPECT_EQ(Run(0.1), "Boar x1 ");
    for (const char* layer : {"ModelRT", "Default", "Entity"}) {    // set after the model has come
        boar->set_layer(Layer(layer));
        EXPECT_EQ(run(1), "die ") << "the motion stays";
        // Compared as string_view, since == on two char pointers would compare addresses.
        EXPECT_EQ(Run(0.1), layer == std::string_view("Entity") ? "Boar x1 " : "") << layer;
    }
    bus.Post(ComEvent::MODEL_VISIBLE_EVENT, int64_t(0));
    run(1);
    EXPECT_EQ(Run(0.1), "");
    animation->Destroy();
    EXPECT_EQ(skins->GetSkinObject(7), nullptr);
}

TEST_F(CrowdTest, ObeysScripts) {
    RegisterClassesForScripts();
    auto state = Make<ScriptState>();
    // Push leaves the value on the Lua stack and lua_setglobal takes it off, so the pairs must
    // stay together.
    ScriptValue<SkinManager*>::Push(state->lua, skins);
    lua_setglobal(state->lua, "skins");
    ScriptValue<SceneObject*>::Push(state->lua, Boar());
    lua_setglobal(state->lua, "boar");
    state->Run(R"(
        local one = skins:Register(7, 1, boar, 11)
        assert(one == skins.onlyOne and one == skins:GetSkinObject(7))
        assert(skins:PlayAnimation(one, 'run', 0) == skins:GetClip(1, 'run') and skins:GetClip(1, 0) ~= nil)
        skins:PlayAnimation(7, 'die', 0.2)
        assert(skins:SetRimEffect(7, 1, 0, 0, 2, 2, 1) and not skins:SetAlphaEffect(8, 0, 1))
        skins:UpdateMaterial(7, skins.shaderPropID_GPURimIntensity, 0.25)
        assert(one.playingClip.name == 'die' and #one.joints == 1 and skins:GetAnimation(1).clips[1].wrapMode == 1)
        local pool = skins.SkinPools
        assert(pool.countActive == 2)    -- one for each look
        pool:Release(pool:Get())
        skins.SkinPools = pool
        assert(pool.countInactive == 1 and pool == skins.SkinPools)
        skins.LimitMax = 500
        assert(#skins:SetPersistModels({3, 4}) == 0 and skins:SetPersistModels({4})[1] == 3)
    )",
               "test");
    // Index 1 is die, which the script started by entity id instead of by object.
    EXPECT_EQ(skins->onlyOne->clipIndex, 1);
    EXPECT_EQ(skins->onlyOne->rimIntensity, 0.25f);
    EXPECT_EQ(SkinManager::LimitMax, 500);
}
