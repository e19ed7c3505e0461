#include "scriptapi/CoreScript.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/ProgressInfo.h"
#include "core/TimerManager.h"
#include "core/VxData.h"
#include "core/VxKeyValue.h"
#include "engine/objects/Frame.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"

using namespace Orvane;

TEST(CoreScript, ShowsTheSwitchesAndServices) {
    RegisterClassesForScripts();
    auto state = Make<ScriptState>();
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::timerManager = TimerManager::Instance();
    auto pair = Make<VxKeyValue>("level", 5);
    ScriptValue<std::shared_ptr<VxKeyValue>>::Push(state->lua, pair);
    lua_setglobal(state->lua, "pair");
    auto data = Make<VxData>();
    data->AddData(Make<VxData>("pos"));
    ScriptValue<VxData*>::Push(state->lua, data.get());
    lua_setglobal(state->lua, "data");
    state->Run(R"(
        Context, Constant = Orvane.GlobalContext, Orvane.GlobalConstant
        Constant.IS_SHOW_LOG = not Constant.IS_SHOW_LOG
        Constant.LANG_ID = Constant.LANG_ID .. '2'
        assert(Context.langManager == nil and Context.eventDispatcher ~= nil and Context.GetGamePoolCount() == 0)

        local timers, ticks = Context.timerManager, 0
        local id = timers:AddTimer(0, 10, function() ticks = ticks + 1 end)
        timers:RemoveTimer(id)
        assert(id == 1 and ticks == 1)

        Context.timerManager = timers
        assert(not pcall(function() Context.timerManager = nil end) and Context.timerManager == timers)
        for _, name in ipairs {'loadingCanvas', 'caseManager'} do Context[name] = Context[name] end    -- there are none

        local info = Context.progressInfo
        info:Set('load', 0.5, 3, 1)
        Context.progressInfo = info
        assert(Context.progressInfo.tips == 'load' and Context.progressInfo.error == nil)

        heard = ''
        local chain = Context.onLoadResourceAB
        chain:Add(function(path) heard = path end)
        Context.onLoadResourceAB = chain

        local changes = 0
        local function count(node) changes = changes + #node.name end
        data:GetData('pos'):Bind(error)    -- is logged
        data:GetData('pos'):Bind(count)
        data:GetData('pos'):DirtyData()
        data:GetData('pos'):UnBind(count)
        data:GetData('pos'):DirtyData()
        assert(changes == 3 and data:GetData('state') == nil)
        assert(pair.key == 'level' and pair.value == 5)
        pair.value = {1, 'x'}
        assert(Constant.LOCAL_RES_PATH == nil and Constant.InVisiblePosition.x == 10000)
        assert(not pcall(timers.AddTimer, nil, 0, 10, print))
    )",
               "test");
    EXPECT_TRUE(GlobalConstant::IS_SHOW_LOG);
    EXPECT_EQ(GlobalConstant::LANG_ID, "cn2");
    EXPECT_EQ(GlobalContext::progressInfo().type, ProgressType::LoadRes);
    EXPECT_EQ(pair->value[1], Value("x"));
    GlobalContext::onLoadResourceAB("a.ab");
    state->Run("assert(heard == 'a.ab')", "test");
    Frame::Quit();
}
