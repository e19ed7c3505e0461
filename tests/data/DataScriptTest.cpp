#include "data/DataScript.h"

#include <gtest/gtest.h>

#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"
#include "support/Buffs.h"

using namespace Orvane;

TEST(DataScript, ReachesTheWholeTree) {
    RegisterClassesForScripts();
    BuffWorld world({{1, "", R"({"effectType":5})"}});
    MonsterData* monster = world.AddMonster(2, RIGHT);
    monster->set_camp(Camp::Monster);
    monster->SetMode(EntityMode::SINGLE);
    world.hero->set_camp(Camp::Player);
    auto state = Make<ScriptState>();
    ScriptValue<EntityData*>::Push(state->lua, world.hero);
    lua_setglobal(state->lua, "hero");
    state->Run(R"(
        hero.coreProp:SetProp('level', 12)
        hero.coreProp:SetProp('exp', 9000000000)
        assert(hero.coreProp:GetIntProp('level') == 12 and hero.coreProp:GetLongProp('exp') == 9000000000)
        assert(hero:GetData('prop'):GetProp('level').totalValue == 12)

        hero.coreProp:SetProp('level', 14 / 2)
        hero.coreProp:SetProp('speed', 3.5)
        assert(hero.coreProp:GetIntProp('level') == 7 and hero.coreProp:GetFloatProp('speed') == 3.5)
        assert(hero:GetMotion(1) == nil and not pcall(Orvane.DamageHelper.CalcDamage, hero, nil))

        hero.buffData:AddBuff(1)
        assert(hero.buffData:IsHaveBuff(1) and hero.buffData:IsHaveEffect(5))
        assert(hero.buffData:GetAysnList()[2].value == 1)

        local enemies = hero:GetAroundEnemy(5, true)
        assert(#enemies == 1 and enemies[1].initState == 14 and hero:IsEnemy(enemies[1]))
        enemies[1].dieHandler.killerID = hero.id
    )",
               "test");
    EXPECT_EQ(monster->dieHandler->killerID(), 1);
}
