#include "data/BuffData.h"
#include "data/EffectData.h"
#include "data/HeroData.h"
#include "data/StateData.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "entities/BaseEntity.h"
#include "sample/SampleGame.h"
#include "scene/SceneManager.h"
#include "script/LuaManager.h"

using namespace Orvane;

namespace {
struct Deaths : Living {
    std::vector<int64_t> ids;
    void Hear(int64_t id) {
        EntityData* data = GlobalContext::sceneManager->GetEntityData(id);
        if (data && data->isDead) ids.push_back(id);
    }
};
}

// The sample's scripts lead the hero to a boar, and the server's damage kills it.
using Fight = SampleGame;
TEST_F(Fight, GoesFromTheLoginToTheDeathOfABoar) {
    SceneManager& scene = *GlobalContext::sceneManager;
    Deaths fallen;
    scene.AddEvent(MgrEvent::OnDataUnBind, Bind<&Deaths::Hear>(&fallen));
    ASSERT_TRUE(PlayUntil([&] { return !fallen.ids.empty(); })) << "nobody has died" << errors;
    EXPECT_FALSE(scene.IsEntityExist(fallen.ids[0]));
    EXPECT_TRUE(Has("skill")) << "the hero has fought";
    EXPECT_TRUE(PlayUntil([&] { return scene.IsEntityExist(fallen.ids[0]); })) << "it comes again";

    HeroData& hero = *scene.GetHeroData();
    // It loads the camera that draws the effects on the screen.
    hero.effect->Trigger({int32_t(SpecialEffect::RadialBlur), hero.id(), 0.2f, 0.6f, 1.5f});
    ASSERT_TRUE(PlayUntil([] { return SceneObject::Find("image_effect_camera") != nullptr; }));
    auto depth = [](const char* name) { return SceneObject::Find(name)->GetComponent<Camera>()->depth; };
    EXPECT_GT(depth("HudCamera"), depth("image_effect_camera")) << "the scene's picture covers what stands above heads";
}

// The player presses Space at a boar some way off, and then other skills during strikes.
TEST_F(Fight, TheHeroDoesWhatWasPressedAsSoonAsHeCan) {
    constexpr int64_t BOAR = 100001;
    SceneManager& scene = *GlobalContext::sceneManager;
    auto lua = [](const std::string& text) { GlobalContext::luaManager->TestDoString(text); };
    auto press = [](KeyCode key, int frames) {
        Input::SetKey(key, true);
        Frame::Run(0.02);
        Input::SetKey(key, false);
        Frame::Run(0.02, frames);
    };
    lua("require('Auto').isOn = false "
        "function Left(skill) return require('Skills').Left(require('Skills').Find(skill)) end");
    ASSERT_TRUE(PlayUntil([&] {
        HeroData* hero = scene.GetHeroData();
        BaseEntity* figure = hero ? scene.GetEntity(hero->id()) : nullptr;
        return figure && figure->IsModelMotionReady() && scene.IsEntityExist(BOAR);
    }));
    lua(
        Format("local World = require('World') local boar = World.all[{0}] "
               "Orvane.VxLuaWrapper.RolePosition(World.hero.id, boar.x - 8, boar.y, boar.z)",
               BOAR));
    press(KeyCode::Space, 1);
    ASSERT_TRUE(PlayUntil([&] { return scene.GetHeroData()->stateData->state() == EntityState::Skill; }))
        << "he walks there and strikes";

    Frame::Run(0.02, 10);
    press(KeyCode::Digit1, 25);
    lua("assert(Left(1011) > 0, 'the whirl follows the strike')");
    Frame::Run(0.02, 50);
    press(KeyCode::Digit3, 0);
    press(KeyCode::Digit2, 50);
    lua("assert(Left(1031) > 0 and Left(1021) == 0, 'the leap was pressed in the next frame, and costs nothing')");
    press(KeyCode::Digit2, 25);    // a boar may just have struck him
    lua("assert(Left(1021) > 0, 'the leap can be used now')");

    lua("require('Skills').energy = 100");
    Frame::Run(0.05, 32);
    press(KeyCode::Digit4, 1);
    EXPECT_TRUE(PlayUntil([&] { return scene.GetHeroData()->buffData->IsHaveBuff(4, 0); })) << "the ward's shield";

    lua("local Skills = require('Skills') local use = Skills.Use strikes = 0 "
        "function Skills.Use(...) local isUsed = use(...) strikes = strikes + (isUsed and 1 or 0) return isUsed end");
    Input::SetTouch(0, TouchPhase::Began, Vector2(1222, 112) * (180 / 750.0f));
    Frame::Run(0.05, 120);
    Input::SetTouch(0, TouchPhase::Ended, {});
    lua("assert(strikes > 1, 'he goes on striking while a finger holds the button')");
}
