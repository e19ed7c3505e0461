#include "scriptapi/ScriptApi.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <regex>

#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "core/GlobalConstant.h"
#include "core/VxCoroutine.h"
#include "core/VxEventType.h"
#include "data/EntityHandlers.h"
#include "data/OutLookData.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Input.h"
#include "engine/physics/Collider.h"
#include "engine/system/App.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"
#include "scriptapi/ScriptReference.h"
#include "support/World.h"

using namespace Orvane;

namespace {
// The functions and properties that scripts use.
const std::pair<const char*, const char*> MEMBERS[] = {
    {"Orvane.VxLuaHelper",
     "RunCase StopCase GetTimeTick GetTimeTickInUs GetDelayTime DoSchemeLoginGame DoSchemeEnterGame "
     "DoSchemeChangeScene "
     "DownloadMissingFiles GetCreatePlayerProf DeleteLoadingUICamera SetConnectParam GetConnectParam "
     "Relogin ReStart Reconnect Disconnect RemoveLuaCache CreateKVData GetBatteryLevel IsDllMode "
     "IsDebugMode IsLuaProfileEnabled GetCheckSerDataPath isMD5CheckSerMode LogInfo LogWarn LogError "
     "MakeSureDirExists WriteText ReadText ReadTxtFile DeleteFile DeleteDirectory ClearDirectory GetMD5 "
     "CheckUpdateFileIsExists GetPathInAppUpdatePath WriteTexture2D GetLogoTexture GetSubLogoTexture "
     "GetLoginBgTextureAsync LoadGameObject LoadGameObjectAsync LoadPrefab LoadPrefabAsync LoadClip "
     "LoadSprite LoadMaterial LoadTexture LoadClipAsync LoadSpriteAsync LoadMaterialAsync LoadTextureAsync "
     "LoadTextAsset LoadTextAssetAsync LoadVideoClip LoadVideoClipAsync LoadSubSprite LoadSubSpriteAsync "
     "LoadTextAssets LoadTextAssetsAsync "
     "LoadShader LoadUIFont LoadHudSetting ReleaseGameObject ReleaseAsset PreLoadCacheAsync "
     "SetLoadFromStreamingAssetsFirst GetResVersion GetCodeVersion CountSubPackSize "
     "LoadAllConfigTextAssets GetConfigText UnloadConfigTextAsset GetDistConfig LoadLoadDynamicConfig "
     "HttpGet HttpPost PointIsRight GetScrollBound HudSetOffset IsSettingOn IsVideoOpen IsNewLoot "
     "SettingShowMonsterIsOpen"},
    {"Orvane.VxLuaWrapper",
     "EnableModelRTBloom GetServerTime GetPlayerBriefsCount GetPlayerBrief GetPlayerId GetPlayerLevel "
     "SetPlayerProfData "
     "SetServerLevel SetAllowQuitting StartCoroutine StopCoroutine CreateEntity CreatePlayerEntityByHero "
     "CopyTargetEntity RemoveEntity CreateAloneEntity CreateAloneByHero CreateRoleOutlookEntity "
     "CreateNewOutlookEntity GetOutlookEntityObj GetOutlookFightEntityObj GetRoleModelsById "
     "GetRoleModelsByProfession GetThumbData UpdateEntityProp OnSetEntityName OnSetEntityCampId "
     "OnUpdateCollectState OnSetFollowerId UpdateHeroMagicalList CreateSinglePet CreateLootEntity "
     "CheckIsOpenMultipleMount CheckIsOpenMagicMount CheckIsOpenModelBoneHips CheckIsOpenAntiaddiction "
     "CheckIsOpenVoice OpenHiLog GetUsePrefabList UpdateHeroOutLookByProf UpdateCamera LerpCameraRot "
     "SetChunkLoadParams SetPhaseMode SetStoryMode SetFollowEntityVisible SetShadowVisible SetGOLayer "
     "GetRaycastHitPos GetGyroVector TouchScene TouchLock SetScreenEffect SetCustomScreenEffect "
     "ScreenEffectFadeIn GetSceneRenderTexture EnableReflectionTex PlaySceneMaskEffect StopSceneMaskEffect "
     "AddEffectToEntity AddEffectFacePoint RemoveEffectToEntity AddEffectToScene SetAllSceneEffectHide "
     "RemoveSceneEffect RemoveEffectToScene AudioPlayAndStop AudioPlayAndStopAsync SetSourceVolume "
     "SetBgSourceVolume TurnOffBgm UpdateSetting InitHudSetting InitNumberSetting RegisterHudNumber "
     "RegisterHud RemoveHud ShowHudTitle EntityTalk UpdateEntityTalk CreateEntityHudMesh ShowHudMesh "
     "GetHudMeshSize SetTextMeshProperties SetSpriteMeshProperties AddSpriteMeshSprite SetSpriteImage "
     "SetSpriteFillAmount SetSpritePixelOffset SetHudMeshAnchorOffset SetHudMeshPixelOffset DestroyHudMesh "
     "DestroyEntityHudMeshes SetActiveEntityHudMeshes JoystickControl SetHeroLocked RoleMove RoleSpeed "
     "RoleStop RolePosition Transmit RoleJump RoleSlide HeroRide RoleCanReach CanReach FaceToPoint "
     "RoleRotation GetRoleRotation QuaternionMultiply RoleMotion PlayMotion PlayDanceMotion PauseSM "
     "IsEntityHaveMotion GetEntityMotionLength PlayGpuMotion SetDeathFade RegisterCamera "
     "SetEntityMaterialEffect PlayAudio RoleSkill RoleStopSkill RoleBuff RoleFeature RoleFightState "
     "RoleRevive RoleUpdateMode RoleHideState RoleChangeNameRelation"},
    {"Orvane.VxLuaPlatform",
     "GetChannelKey GetServerKey GetPlatformId GetAppParam GetDeviceId GetOpenId GetAppId Login Logout "
     "GetSDKLoginData Pay ShowCenter SwitchAccount SubmitGameData SubmitLuaData IsHairScreen "
     "IsShowGameExitWindow GetDeviceInfo CopyTextToClipboard GetUserInfo GetVipInfo RealNameQuery "
     "RealNameRegister ShowOpenVip FilterString ExitGame LoadUrlView FaceBookShare"},
    {"Orvane.VxLuaResource",
     "GetMissingFilesCount GetMissingABsDownloadSize DownloadMissingFiles IsDownloading StopDownload "
     "GetDownloadedInfo DeleteABsExceptEssential GetAbListDownloadedInfo DownLoadAbList"},
    {"Orvane.VxLuaVoice", "StartRecord StopRecord PlayVoice StopVoice ChangeMode SpeechToText"},
    {"Orvane.VxLuaSetting", "IsOn settings"},
    {"Orvane.VxLuaCore",
     "SendProto SendSproto SendData onStart onGame onInit onUninit onLogin onLogout onChangeBefore "
     "onChangeAfter onDaily onLoop onLateLoop onPause onClear onQuit onProto onPush onEvent onLowMemory "
     "onData"},
    {"Orvane.VxLuaClientProfiler", "BeginSample EndSample"},
    {"Orvane.GlobalContext",
     "Init Relogin Reconnect AssignModelRoot AssignPoolRoot GetGamePoolCount VxCompreStr GetModelRTCount "
     "Clean DoLoad streamcfgManager mainCamera viewCamera poolParent modelParent effectParent nameParent "
     "audioBgm videoCamera gameParent currContextType progressInfo logManager httpManager coroutineEngine "
     "eventDispatcher timerManager langManager performManager tweenManager platformManager toolManager "
     "networkManager protoManager skinManager hudNumberRender hudTitleRender hudTalkRender hudSetting "
     "atlasMng appMgr verMgr resMgr downloadMgr chainNodeMgr assetBundleManager dynamicAtlasMgr "
     "flowManager loginManager luaManager sceneManager caseManager chunkSystem loadingCanvas "
     "onLoadResourceAB isMobilePlatform isTestUpdate isAuditMode isMD5AuditMode isSubmitMode "
     "isUseSDKRealName isAllowQuitting isUseAntiAddiction isAuditIPMode mpigfile isAllCleanedLastScene "
     "mUiCamera"},
    {"Orvane.GlobalConstant",
     "SINGLE_SCENE_ID MAX_PLAYER InVisiblePosition InVisibleV2Position isForceCalReflectionDis "
     "FRAME_PERIOD IS_NETWORK IS_DEBUG_MODE IS_CLEAN_LUACACHE IS_DEBUG_FIGHT IS_CHECK_FIGHT IS_SHOW_LOG "
     "LOAD_ASSET_TYPE LOCAL_RES_PATH LANG_ID NEWBIE_SCENE_ID LOAD_CFG_TICK NEW_DOWNLOAD IS_PREDOWNLOADED "
     "NEW_SCENE_CHUNK"},
    {"Orvane.VxPlexaEvent", "Add Remove Invoke"},
    {"Orvane.UIEventTrigger",
     "Get ExecuteBeginDrag OnPointerClick OnPointerDown OnPointerUp OnPointerEnter OnPointerExit OnSelect "
     "OnUpdateSelected OnDrag OnEndDrag OnBeginDrag OnDrop onClick onDown onEnter onExit onUp onSelect "
     "onUpdateSelect onDowning onDrag onBeginDrag onEndDrag onDrop onLongPress onPointEnd "
     "durationThreshold passClickEvent passClickArea"},
    {"Orvane.Core.ByteBuf", "Release Duplicate WriterIndex GetRaw"},
    {"Orvane.PlayerBrief", "playerId name prof level sceneId createSrvId registTime subProf"},
    {"Orvane.BaseTween",
     "Execute ExecuteInternal Reset OnFinished Stop Destroy Loop Clear tweenType started finished isInited "
     "time"},
    {"Orvane.CallbackTween", "SetParam Loop"},
    {"Orvane.ComposeTween",
     "Append AppendOneParamCallback AppendCallback AppendInterval OnFinished Stop Destroy Reset Clear "
     "GetChild childCount onFinish"},
    {"Orvane.IntervalTween", "Clear SetParam Loop"},
    {"Orvane.MaterialTween", "Clear SetParam Loop"},
    {"Orvane.ParallelTween", "Loop"},
    {"Orvane.ParamsCallbackTween", "Clear SetParam AddCallbackArg Loop"},
    {"Orvane.PositionTween", "Clear SetParam SetDropTweenParam OnFinished Loop onChange onFinish"},
    {"Orvane.SequenceTween", "ExecuteInternal Reset Clear Loop"},
    {"Orvane.TweenUtil",
     "EaseValue EaseLinear EaseInQuad EaseOutQuad EaseInOutQuad EaseInCubic EaseOutCubic EaseInOutCubic "
     "EaseInQuart EaseOutQuart EaseInOutQuart EaseInQuint EaseOutQuint EaseInOutQuint EaseInSine "
     "EaseOutSine EaseInOutSine EaseInExpo EaseOutExpo EaseInOutExpo EaseInCirc EaseOutCirc EaseInOutCirc"},
    {"Orvane.HudTitleAttribute",
     "Style clrShadow OffsetX OffsetY clrLeftUp clrLeftDown clrRightUp clrRightDown CharGap LineGap Height "
     "AlignType LockMaxHeight SpriteReduceHeight SpriteOffsetY FontOffsetY"},
    {"Orvane.HUDVertex",
     "QueryVertex ReleaseVertex GetCharWidth ConvertToTexCoords InitChar RebuildCharUV InitSprite "
     "SlicedFill ID Scale vecRU vecRD vecLD vecLU uvRD uvRU uvLU uvLD clrRD clrRU clrLU clrLD WorldPos "
     "Offset Move SpriteID AtlasID ch width height hudMesh m_hudVertexIndex hudGif"},
    {"Orvane.HUDTitleRender",
     "GetCmdBuffer OnAtlasSizeChange GetTitleOffsetY Clear OnOpenUI OnCloseUI OnAllTitleShow RegisterTitle "
     "ReleaseTitle GetTitle SetTitleActive Render UpdateLogic ScreenScale"},
    {"Orvane.HUDTitleBase",
     "ClearSprite PrepareRebuildMesh SlicedFill Transform m_fDistToCamera m_vPos m_fScale m_fOffsetY "
     "m_aSprite"},
    {"Orvane.HUDTitleInfo",
     "BindSelf Rebuild SetAtlasDirty GetLine RebuildCharUV RebuildFontUI UpdateGif ApplyMove "
     "EraseSpriteFromMesh ShowTitle OnScale OnRelease SetOffsetY ClearAll Clear PushGifSpriteByNode "
     "PushTitleCore PushSliceSprite EntityId m_bInitHUDMesh m_bNeedHide m_bDirty m_bIsMain "
     "m_bHaveHyperlink m_TitleLine m_nTitleNum m_fLineOffsetY m_fCurLineHeight m_fCurLineWidth "
     "m_nStartLineIndex m_nBloodIndex m_nBloodVertexIndex m_nBloodSpriteID m_nLines m_pBatcher "
     "m_nBatcherIndex m_fLastMoveTime m_nTitleID"},
    {"Orvane.CAtlasMng",
     "SpriteNamesToID SpriteNameToID SpriteNameToID2 SpriteNameToID3 SpriteNameToGif SpriteNameToGif2 "
     "Instance Clear ReleaseSpriteData AllocateSpriteData ReleaseRectangle AllocateRectangle Update "
     "ReleaseMaterial ReleaseLogic ReadData GetAllSpriteNumb GetAllAtlasNumb LoadAltasData OnQueryAtlasTex "
     "OnSwitchScene DeleteSprite FindSpriteByName GetAltas GetAtlasNameBySpriteName IsLoadAtlasBySpriteID "
     "GetAtlasByID AtlasNameToID GetAtlasIDBySpriteID GetSpriteAtlasID CopyAtlas InsertSpriteGift "
     "QueryAtlasByID ReleaseAtlasByID GetAltasBySpriteName GetSpriteByID GetSprite GetSpriteWidth "
     "GetSpriteHeight GetSafeSpriteByID GetAllSprite GetAtlasPixelBilinear ReleaseSprite AddSprite "
     "InitRenderTexture CreateAtlas UnRegSprite RegSprite m_SpritePtr rectPools spritePools BlitSprite "
     "BlitRect BlitParamId CopyTexture"},
    {"Orvane.UITexAtlas",
     "Blit RecreateRenderTexture RemoveSprite ReleaseSprite SetSize UpdateUVRatio SetTextureSizeByMaterial "
     "SetTextureSizeByTexture AdjustAtlas Serailize SerializeToTxt Clear InsertArea MergeFreeArea "
     "AddExistSprite AddSprite texWidth texHeight coordinates pixelSize m_szAtlasName m_szTexName "
     "m_nAtlasID m_nType m_nRef m_nSpriteNum m_bNeedDestroy m_fReleaseTime m_bLoading m_bLoaded "
     "m_bSizeDirty m_szMainResName m_fLoadingTime mainTexture debugTexture mainRenderTexture "
     "subRenderTexture m_lpOnLoadAtlas"},
    {"Orvane.SkinManager",
     "AddEntity PlayAni NextFrame PrevFrame Recycle Reuse SetPersistModels DrawMonster DoClean "
     "GetSkinObject Register PlayAnimation GetAnimation GetClip SetAlphaEffect SetRimEffect RemoveEntity "
     "UpdateMaterial ResetMaterial DrawMonsterRT RegisterCamera onlyOne motion "
     "shaderPropID_GPUSkinning_TextureMatrix shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame "
     "shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation "
     "shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade shaderPropID_GPURimColor "
     "shaderPropID_GPURimPower shaderPropID_GPURimIntensity shaderPropID_GPUAlpha LimitMax InvisibleMatrix "
     "SkinPools"},
    {"Orvane.VxLinkText", "SetVerticesDirty OnPointerClick onlinkClick preferredWidth preferredHeight"},
    {"Orvane.VxSpriteGraphic", "mainTexture spriteAsset mesh"},
    {"Orvane.SpriteAsset", "texSource listSpriteInfor"},
    {"Orvane.ShaderOutline", "ModifyMesh effectColor outlineSize"},
};

// The type of a class's member, by the reference. Empty if there is no such member.
std::string TypeIn(const std::string& reference, const std::string& type, const std::string& member) {
    size_t begin = reference.find("\n## " + type + "\n");
    if (begin == reference.npos) return "";
    std::string section = reference.substr(begin, reference.find("\n## ", begin + 1) - begin);
    std::smatch found;
    if (std::regex_search(section, found, std::regex("\n    [.:]" + member + "\\b(?:: ([\\w.]+))?")))
        return "Orvane." + found.str(1);
    if (!std::regex_search(section, found, std::regex("Has all that (\\S+) has"))) return "";
    return TypeIn(reference, found.str(1), member);
}

struct ScriptApi : testing::Test, World {
    ScriptApi() {
        RegisterClassesForScripts();
        state = Make<ScriptState>();
    }
    ~ScriptApi() { state->Dispose(); }
    void Check(const std::string& code) {
        try {
            state->Run("local Helper, World, V = Orvane.VxLuaHelper, Orvane.VxLuaWrapper, Orvane.Vector3 " + code,
                       "test");
        } catch (const ScriptError& error) { ADD_FAILURE() << error.what(); }
    }
    std::shared_ptr<ScriptState> state;
};
}

TEST_F(ScriptApi, HasAllItsMembers) {
    std::map<std::string, const ScriptClass*> classes;
    for (auto& [type, shown] : ScriptClass::All()) classes[shown->name] = shown;
    for (auto& [name, members] : MEMBERS) {
        ASSERT_TRUE(classes.contains(name)) << name;
        for (auto& member : Split(members, " ")) {
            bool isThere = false;
            for (const ScriptClass* at = classes[name]; at; at = at->base)
                for (auto& shown : at->members) isThere |= shown->name == member;
            EXPECT_TRUE(isThere) << name << "." << member;
        }
    }
}

TEST_F(ScriptApi, ItsReferenceIsUpToDate) {
    std::string reference = ScriptReference::Write();
    EXPECT_TRUE(ReadFile("docs/scripts.md") == reference)
        << "docs/scripts.md is old. ./run builds what writes it anew: build/run/game --reference docs/scripts.md";
    for (auto line :
         {".CanReach(sourcePosition: Vector3, targetPosition: Vector3, checkDis: number) -> boolean, Vector3",
          ".FaceToPoint(entityId: integer, x: number, y: number, z: number, [isAnim: boolean], [rotateSpeed: number])",
          ".LoadSpriteAsync(path: string, callback: function(Sprite))", ":GetComponent(class) -> Component",
          ".GetRoleModelsById(entityId: integer, magicalTable: integer[]?) -> integer[]",
          ".activeSelf: boolean    (read only)"})
        EXPECT_TRUE(Contains(reference, "    " + std::string(line) + "\n")) << line;
}

TEST_F(ScriptApi, TheEventsOfTheDocsExist) {
    std::string page = *ReadFile("docs/events.md");
    int count = 0;
    for (size_t at = 0; (at = page.find("`On", at)) != page.npos; ++count) {
        size_t end = page.find('`', ++at);
        EXPECT_TRUE(ParseEnum<VxEventType::Id>(page.substr(at, end - at))) << page.substr(at, end - at);
        at = end + 1;
    }
    EXPECT_GT(count, 10);
}

TEST_F(ScriptApi, TheFunctionsOfTheDocsExist) {
    std::string page = *ReadFile("docs/functions.md"), reference = ScriptReference::Write();
    int count = 0;
    std::regex names(
        "`([A-Z]\\w*)[.:]([\\w.:]+)");    // of a class, and of its member: GlobalContext, timerManager:AddTimer
    for (std::sregex_iterator at(page.begin() + page.find("\n## "), page.end(), names), end; at != end; ++at, ++count) {
        std::string type = "Orvane." + at->str(1);
        for (auto& member : Split(Replace(at->str(2), ":", "."), ".")) type = TypeIn(reference, type, member);
        EXPECT_NE(type, "") << at->str();
    }
    EXPECT_GT(count, 100);
}

TEST_F(ScriptApi, TheFirstButtonOfTheDocsWorks) {
    std::string page = *ReadFile("docs/first-button.md");
    size_t begin = page.find("```lua\n") + 7;
    Check(page.substr(begin, page.find("```", begin) - begin) + "Begin()");
    auto* screen = SceneObject::Find("MyScreen");
    ASSERT_TRUE(screen);
    auto* button = screen->GetComponentInChildren<Button>();
    ASSERT_TRUE(button);
    for (int i = 0; i < 2; ++i) button->Click();
    EXPECT_EQ(button->object().GetComponentInChildren<Text>()->text(), "Pressed: 2");
}

TEST_F(ScriptApi, GivesListenersBack) {
    Check(R"(
        local told, tween = '', Orvane.PositionTween()
        assert(tween.onFinish == nil)
        tween.onFinish = function() told = told .. 'a' end
        local first = tween.onFinish
        tween.onFinish = function() first() told = told .. 'b' end
        tween:OnFinished()
        tween.onChange = function(place) told = told .. place.y // 1 end
        tween.onChange(V(1, 2, 3))
        assert(told == 'ab2.0', told)
        assert(not pcall(tween.onChange))

        local atlas = Orvane.CAtlasMng.Instance:CreateAtlas()
        atlas.m_lpOnLoadAtlas = {first}
        assert(#atlas.m_lpOnLoadAtlas == 1)
        atlas.m_lpOnLoadAtlas[1]()
        assert(told == 'ab2.0a')
    )");
}

TEST_F(ScriptApi, RunsRoutinesOfScripts) {
    VxCoroutine::Instance();
    Check(R"(
        steps = ''
        function Routine(name, count, wait) return {MoveNext = function(self)
            steps, count, self.Current = steps .. name, count - 1, wait
            if count < 0 then self.Current = nil return false end
            return true
        end} end
        endless = Routine('e', 99, Orvane.EndOfFrame())
        World.StartCoroutine(Routine('a', 2))
        World.StartCoroutine(Orvane.IEnumeratorHolder(endless))
        assert(steps == 'ae')
    )");
    Frame::Run(0.1);
    Check("assert(steps == 'aeae') World.StopCoroutine(endless)");
    Frame::Run(0.1, 3);
    Check("assert(steps == 'aeaea', steps)");
    Check("World.StartCoroutine(endless)");
    state->Dispose();
    Frame::Run(0.1, 3);
}

TEST_F(ScriptApi, TellsOfRowsThatATableLacks) {
    GlobalConstant::IS_SHOW_LOG = true;
    LogWatch log;
    SetTable("sound", R"({"1": {"soundId": 1}})");
    Check("World.PlayAudio(5, 0) World.PlayAudio(5, 1)");
    EXPECT_EQ(log.text.find("there is no row"), log.text.npos) << log.text;
    Check("World.PlayAudio(5, 9)");
    EXPECT_NE(log.text.find(":1: there is no row 9 in the table sound"), log.text.npos) << log.text;
}

TEST_F(ScriptApi, ReachesFilesOnlyInItsFolders) {
    LogWatch log;
    Check(R"(
        local folder = Orvane.App.persistentPath .. '/api'
        Helper.MakeSureDirExists(folder .. '/deep')
        Helper.WriteText(folder .. '/deep/a.txt', 'text')
        assert(Helper.ReadText(folder .. '/deep/a.txt') == 'text' and Helper.ReadTxtFile(folder .. '/none') == '')
        assert(Helper.ReadText('file://' .. folder .. '/deep/%61.txt') == 'text')
        Helper.DeleteFile(folder .. '/deep/a.txt')
        assert(Helper.ReadText(folder .. '/deep/a.txt') == '')
        assert(Helper.ClearDirectory(folder, false) and not Helper.DeleteDirectory(folder .. '/deep'))
        assert(Helper.DeleteDirectory(folder) and Helper.ClearDirectory(folder, false))
        for _, name in ipairs({'ReadText', 'WriteText', 'DeleteFile', 'DeleteDirectory', 'MakeSureDirExists'}) do
            assert(not pcall(Helper[name], folder .. '/../../../outside', ''), name)
            assert(not pcall(Helper[name], 'http:/x' .. ('/..'):rep(30) .. '/etc/hostname', ''), name)
            assert(name == 'ReadText' or not pcall(Helper[name], 'http://x/a', ''), name)
        end
        assert(Helper.GetMD5('') == 'D41D8CD98F00B204E9800998ECF8427E')
        assert(Helper.IsSettingOn('SCENE_MASK') and not Helper.IsSettingOn('scene_mask') and not pcall(Helper.IsSettingOn))
    )");
}

TEST_F(ScriptApi, HearsTypedTextWhileAScriptReadsIt) {
    setenv("SDL_VIDEODRIVER", "dummy", true);
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);
    Input::Attach();
    for (bool isRead : {true, false}) {
        if (isRead) Check("assert(Orvane.Input.typed == '')");
        Frame::Run(0.02);
        EXPECT_EQ(bool(SDL_IsTextInputActive()), isRead);
    }
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST_F(ScriptApi, BuffersCountAsMemoryOfTheScripts) {
    ScriptState::memoryLimit = 64 << 20;
    Check(R"(
        for i = 1, 20 do Orvane.Core.ByteBuf(16 << 20) end
        local kept = {}
        local isMade, reason = pcall(function() for i = 1, 20 do kept[i] = Orvane.Core.ByteBuf(16 << 20) end end)
        assert(not isMade and reason:find('not enough memory') and #kept == 3, reason)
    )");
    ScriptState::memoryLimit = size_t(2) << 30;
}

TEST_F(ScriptApi, ReachesTheOperationsOfTheScene) {
    AddHero(5);
    Check(R"(
        local scene, object = Orvane.GlobalContext.sceneManager, Orvane.SceneObject.Create('model')
        assert(scene:GetEntityCount() == 1 and scene:GetInViewPlayerCount() == 0 and scene:GetPushCacheCount() == 0)
        scene:CacheGO('a', object)
        assert(scene:GetGOCacheCount() == 1 and scene:GetOrLoadGO('a', 1) == object and scene:GetGO('a', 1) == nil)
        assert(scene:GetSkillOnMountNameById(5, {actionName = 'strike', actionNameOnMount = 'ride'}) == 'strike')
        assert(scene:LoadStoryConfig().isDone)
    )");
}

TEST_F(ScriptApi, LeavesThePartsOfAnEntityInTheirPlace) {
    HeroData* hero = AddHero(5);
    hero->outlook->set_rideModelId(3);
    Check(R"(
        local hero = Orvane.SceneHelper.GetEntityData(5)
        for _, part in ipairs({'coreData', 'coreProp', 'mCurProp', 'outlook', 'stateData', 'moveHandler', 'dieHandler',
                               'buffData', 'changeProp', 'cosPlayData', 'skillHandler', 'aoiSkillData', 'damage'}) do
            assert(not pcall(function() hero[part] = nil end) and hero[part], part)
        end
        World.HeroRide()
    )");
    Frame::Run(0.1);
    EXPECT_EQ(hero->coreProp->GetIntProp("rideId"), 1);
}

TEST_F(ScriptApi, SlidesEachTimeButSprintsOnce) {
    Ear slides(AddHero(5)->rollHandler.get());
    Check("for _, type in ipairs({1, 1, 2, 2, 1}) do World.RoleSlide(5, type) end");
    EXPECT_EQ(slides.Take(), 4);
}

TEST_F(ScriptApi, LooksAtTheWorld) {
    auto* eye = SceneObject::Create("eye")->AddComponent<Camera>();
    eye->object().tag = "MainCamera";
    GlobalContext::appMgr->UpdateMainCamera(true);
    auto* wall = SceneObject::Create("wall")->AddComponent<BoxCollider>();
    wall->transform().set_position({0, 0, 10});
    Check(R"(
        assert(Helper.PointIsRight(2, 0, 5, 1, 0, 5) and not Helper.PointIsRight(1, 0, 9, 1, 0, 5))
        local hit, x, y, z = World.GetRaycastHitPos(V(0, 0, 0), V(0, 0, 1), nil, 20, -1)
        assert(hit and x == 0 and y == 0 and math.abs(z - 9.5) < 1e-3)
        hit, x, y, z = World.GetRaycastHitPos(V(0, 0, 0), V(0, 0, 1), nil, 5, -1)
        assert(not hit and z == 0)
        World.LerpCameraRot(0, -math.sqrt(0.5), 0, -math.sqrt(0.5), 0.5)    -- 90 degrees, written the other way round
    )");
    EXPECT_NEAR(eye->transform().eulerAngles().y, 45, 1e-3);
}

TEST_F(ScriptApi, MakesEntitiesThatLookLikeOthers) {
    SetTable("magical_list", R"({"1": {"id": 1, "showType": 10, "model1": 5, "model2": 6},
        "2": {"id": 2, "showType": 16}, "3": {"id": 3, "showType": 11, "model1": 7, "model2": 8}})");
    SetTable("monster", R"({"70": {"modelId": 201}})");
    HeroData* hero = AddHero(5, {1, 2, 3});
    hero->coreData->nickName = "Ann";
    hero->coreData->prof = 4;
    hero->set_magicalList({1, 2, 3, 9});
    AddMonster(7)->coreData->configID = 70;
    Check(R"(
        copy, monster = World.CreatePlayerEntityByHero(7, 8, 9), World.CopyTargetEntity(7, 1, 0, 1)
        assert(copy ~= 0 and monster ~= 0 and World.CopyTargetEntity(5, 0, 0, 0) == 0 and World.CopyTargetEntity(99, 0, 0, 0) == 0)
        look = World.CreateRoleOutlookEntity(5, nil, 501, true, 0)
        assert(World.CreateRoleOutlookEntity(5, nil, 501, true, look) == look)
        waiting = World.CreateRoleOutlookEntity(7, nil, 0, true, 0)    -- a monster that has no view yet
        assert(World.CreateRoleOutlookEntity(5, nil, 0, true, 7) ~= 7 and World.CreateRoleOutlookEntity(99, nil, 0, true, 0) == 0)
        local models = World.GetRoleModelsById(5, {1, nil, 3})
        assert(#models == 5 and models[2] == 5 and models[3] == 6 and models[4] == 7 and models[5] == 8)
        assert(#World.GetRoleModelsById(7, {}) == 0)
        assert(Orvane.SceneHelper.GetObjectById(99) == nil)
        World.OnSetEntityCampId(7, 3)
        World.OnUpdateCollectState(7, true)
    )");
    auto id = [&](const char* name) {
        int64_t value = 0;
        state->Call([&](lua_State* lua) {
            lua_getglobal(lua, name);
            value = lua_tointeger(lua, -1);
        });
        return value;
    };
    EntityData* copy = datas().GetEntityData(id("copy"));
    EXPECT_EQ(copy->coreData->etype, EntityType::PLAYER);
    EXPECT_EQ(copy->coreData->nickName, "Ann");
    EXPECT_EQ(copy->coreData->position(), Vector3(7, 8, 9));
    EXPECT_EQ(copy->coreData->magicalList, (std::vector<int32_t>{1, 3}));
    EXPECT_EQ(datas().GetEntityData(id("waiting"))->outlook->curModel(), 201);
    EXPECT_EQ(datas().GetEntityData(id("monster"))->coreData->configID, 70);
    EntityData* look = datas().GetEntityData(id("look"));
    EXPECT_EQ(look->outlook->rideModelId(), 501);
    EXPECT_EQ(look->outlook->bodyID, 6);
    EXPECT_EQ(look->coreProp->GetIntProp("rideId"), 1);
    EXPECT_EQ(datas().GetEntityData(7)->coreProp->GetIntProp("campId"), 3);
    EXPECT_FALSE(datas().GetEntityData(7)->coreProp->GetBoolProp("collectState"));
}
