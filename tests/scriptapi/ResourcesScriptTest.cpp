#include "scriptapi/ResourcesScript.h"

#include <gtest/gtest.h>

#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "resources/AssetBundleManager.h"
#include "resources/ResourceDownloadTrigger.h"
#include "resources/StreamManager.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"
#include "support/Cdn.h"
#include "support/LogWatch.h"
#include "support/Package.h"

using namespace Orvane;

TEST(ResourcesScript, LoadsAndReleasesBundles) {
    Package package;
    package.AddText("a");
    package.Install();
    RegisterClassesForScripts();
    auto state = Make<ScriptState>();
    state->Run(R"(
        context = Orvane.GlobalContext
        assert(context.resMgr:GetConvertAddressName('A.png') == 'a=a')
        assert(context.resMgr:GetShaderAsset(1) == nil)
        context.assetBundleManager:Load('a.txt', 0, function(bundle)
            bundle:Retain()
            text = bundle:GetObject('a.txt')
            count = context.assetBundleManager:GetAssetBundleRefCount('a.txt')
        end)
        context.assetBundleManager:Load('none.txt', 0, function(bundle) missing = bundle == nil end)
    )",
               "load");
    Frame::Run(0.1, 3);
    state->Run("assert(missing and text and count == 1 and Orvane.ResourceHelper.Release('a.txt'))", "check");
    EXPECT_EQ(GlobalContext::assetBundleManager->GetBundleInfo("a")->refCount, 0);
}

TEST(ResourcesScript, DownloadsForATriggerOfTheScene) {
    StartUpdateServices("http://cdn");
    RegisterClassesForScripts();
    SceneObject::Create("trigger")->AddComponent<ResourceDownloadTrigger>();
    Make<ScriptState>()->Run(R"(
        local trigger, ended = Orvane.SceneObject.Find('trigger'):GetComponent(Orvane.ResourceDownloadTrigger), false
        trigger.downloadDelegate = function(id) Orvane.GlobalContext.eventDispatcher:Execute(115, id) end
        trigger.onDownloadFinished = function() ended = true end
        trigger:StartDownload()
        assert(ended)
    )",
                             "test");
}

TEST(ResourcesScript, SaysWhichScriptAsksForAnUnknownTable) {
    GlobalContext::streamManager = StreamManager::Instance();
    RegisterClassesForScripts();
    GlobalConstant::IS_SHOW_LOG = true;
    LogWatch log;
    Make<ScriptState>()->Run(R"(local tables, helper = Orvane.GlobalContext.streamManager, Orvane.VxLuaHelper
        assert(tables:GetConfigText('') == '' and helper.GetConfigText('') == nil)
        assert(tables:GetConfigText('lost') == 'null')
        assert(helper.GetConfigText('lost') == 'null'))",
                             "@Tables.lua.txt");
    EXPECT_EQ(log.text, "Tables.lua.txt:3: there is no table lost\nTables.lua.txt:4: there is no table lost\n");
}
