/*
 * Binds scene classes to the names that scripts use: the scene manager, its load handles and scene
 * data, the chunk system, a coroutine class and the scene helper. RegisterSceneForScripts runs
 * three functions, and each describes its classes through chained calls on Class<T>. Members whose
 * signature suits are bound directly; the others go through small adapters in the anonymous
 * namespace. Members are template arguments, so renaming one in C++ breaks the build. The quoted
 * names are plain text that the compiler doesn't compare with the scripts or the signatures, so
 * they have to be kept in step by hand.
 */
#include "scene/SceneScript.h"

#include "components/BaseEffect.h"
#include "context/SceneHelper.h"
#include "core/VxCoroutine.h"
#include "data/BaseCoreData.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture.h"
#include "entities/BaseEntity.h"
#include "hud/HudMgr.h"
#include "resources/FlxValue.h"
#include "scene/ChunkSystem.h"
#include "scene/SceneManager.h"
#include "script/ScriptLoad.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    // Makes a null C string an absent value. Building a std::string from a null pointer is
    // undefined, so the test has to come first. An empty text is still a value: "" gives an
    // optional that holds "", and just null gives nullopt.
    std::optional<std::string> OrNil(const char* text) {
        // The explicit optional gives both branches a common type; a bare text and nullopt have
        // none. It also copies the characters, so the result doesn't depend on how long the
        // pointer stays valid.
        return text ? std::optional<std::string>(text) : std::nullopt;
    }
    // GetDistFileSubKey is called without an object, but scripts get it as a method of the
    // manager. The adapter therefore takes the manager as its first parameter, leaves it unnamed
    // and doesn't use it.
    std::optional<std::string> SubKeyOf(SceneManager*, int32_t etype) {
        return OrNil(SceneManager::GetDistFileSubKey(etype));
    }
    // Has the same form as SubKeyOf. An etype for which GetDistCfgClassName returns null gives
    // nullopt, so the caller can tell "no class" from an empty name.
    std::optional<std::string> ClassNameOf(SceneManager*, int32_t etype) {
        return OrNil(SceneManager::GetDistCfgClassName(etype));
    }
    // A template has no single address to register, so this fixes its type to BaseEntity. The
    // manager's method of the same script name is bound to SceneManager::GetEntity instead, so a
    // change here doesn't affect that one.
    BaseEntity* GetObjectById(int64_t id) { return SceneHelper::GetObjectById<BaseEntity>(id); }
    // The helper can be called with or without a list of scenes. A function pointer carries no
    // default arguments and stands for one signature, so each form has its own wrapper; this is
    // the one without a list.
    bool IsPersistentScene(std::string sceneName) { return SceneHelper::IsPersistentScene(sceneName); }
    // The form with a list. An empty list still reaches the helper as a pointer that isn't null,
    // so it is not the same call as the form without a list.
    bool IsOneOf(std::string sceneName, std::vector<std::string> scenes) {
        // The pointer refers to this function's own copy of the list, which ends with the call, so
        // the helper must not keep it.
        return SceneHelper::IsPersistentScene(sceneName, &scenes);
    }

    // Turns a member function that starts a load into a plain function that returns ScriptLoad.
    // Load is a template argument, so each use is a function of its own:
    // Begin<&SceneManager::LoadDistConfig> calls scene->LoadDistConfig(). Load must be callable
    // through a pointer without arguments, and its result must convert implicitly to ScriptLoad.
    template <auto Load> ScriptLoad Begin(SceneManager* scene) { return (scene->*Load)(); }
    // Scripts pass the skill as a ValueMap, while the manager is given the map of an FlxValue.
    // Writing the map out and parsing it again converts one into the other, at the cost of a full
    // round trip on each call.
    std::string SkillOnMount(SceneManager* scene, int64_t id, const ValueMap& skill) {
        // The written data and the parsed value are temporaries that live until the end of this
        // statement. They outlast the call, and the name is returned as a string of its own.
        return scene->GetSkillOnMountNameById(id, FlxValue::Parse(FlxValue::Write(skill)).AsMap());
    }

    // Registers the manager together with the load handle and the scene data. Some of the texts
    // add the parameters in parentheses, as in "GetGO(path, id)"; when the C++ parameters change,
    // such a text has to be changed too.
    void RegisterManager() {
        // This is the result type of Begin, so the four config loads hand it to scripts, which can
        // read isDone to see whether the load has finished. No setter is named.
        Class<ScriptLoad>("Orvane.Load").Property<&ScriptLoad::isDone>("isDone");
        // Field binds data members directly, with no getter in between. Code that has to run when
        // a script reads one of them would need a Property instead.
        Class<SceneData>("Orvane.SceneData")
            .Field<&SceneData::levelId>("levelId")
            .Field<&SceneData::dungeonId>("dungeonId")
            .Field<&SceneData::addBuff>("addBuff")
            .Field<&SceneData::soundId>("soundId")
            .Field<&SceneData::sceneName>("sceneName")
            .Field<&SceneData::levelName>("levelName")
            .Field<&SceneData::singleScene>("singleScene");

        // Script names can differ from the C++ names: GetEntity is offered as "GetObjectById".
        // RemoveSceneEffect has two overloads, and As picks each by its signature, since the bare
        // address would be ambiguous; scripts see one name, with two numbers for an effect and its
        // tag or with a single 64-bit number. A Property with a second template argument has a
        // setter, as oldAsynMode and serverLevel do. The properties "hudMgr" and "mHudMgr" lead to
        // the same member, so a change to one belongs in both.
        Class<SceneManager>("Orvane.Game.SceneManager")
            // Entities.
            .Method<&SceneManager::CreateEntity>("CreateEntity")
            .Method<&SceneManager::CreateEntityAndData>("CreateEntityAndData")
            .Method<&SceneManager::RemoveEntity>("RemoveEntity")
            .Method<&SceneManager::GetEntity>("GetObjectById")
            .Method<&SceneManager::IsEntityExist>("IsEntityExist")
            .Method<&SceneManager::GetEntityData>("GetEntityData")
            .Method<&SceneManager::RegEntityData>("RegEntityData")
            .Method<&SceneManager::UnregEntityData>("UnregEntityData(id, needKeepData)")
            .Method<&SceneManager::IsHero>("IsHero")
            .Method<&SceneManager::IsEntityVisible>("IsEntityVisible(id, checkHide)", true)
            .Method<&SceneManager::CalcAroundList>("CalcAroundList(pos, radius)")
            .Method<&SceneManager::CreateHero>("CreateHero")
            .Method<&SceneManager::GetHeroData>("GetHeroData")
            .Method<&SceneManager::GetHeroID>("GetHeroID")
            .Method<&SceneManager::JoystickControl>("JoystickControl")
            .Method<&SceneManager::UpdateFightProps>("UpdateFightProps(values, entityId)")
            .Method<&SceneManager::UpdateHeroExtraProp>("UpdateHeroExtraProp")
            .Method<&SkillOnMount>("GetSkillOnMountNameById(id, skill)")
            .Method<&SceneManager::SetIsNeedClearMsg>("SetIsNeedClearMsg")
            .Method<&SceneManager::GetGO>("GetGO(path, id)")
            .Method<&SceneManager::GetOrLoadGO>("GetOrLoadGO(path, id)")
            .Method<&SceneManager::CacheGO>("CacheGO(path, object)")
            .Method<&SceneManager::PutLoadEntityGameObjectTask>(
                "PutLoadEntityGameObjectTask(path, isSync, callback, id, isNeedCache)")
            .Method<&SceneManager::RecvLuaData>("RecvLuaData(dataId, keyValue)")
            // How many there are.
            .Method<&SceneManager::GetEntityCount>("GetEntityCount")
            .Method<&SceneManager::GetInViewCount>("GetInViewCount")
            .Method<&SceneManager::GetInViewPlayerCount>("GetInViewPlayerCount")
            .Method<&SceneManager::GetEntityCacheCount>("GetEntityCacheCount")
            .Method<&SceneManager::GetGOCacheCount>("GetGOCacheCount")
            .Method<&SceneManager::GetAOICacheCount>("GetAOICacheCount")
            .Method<&SceneManager::GetPushCacheCount>("GetPushCacheCount")
            // What is shown.
            .Method<&SceneManager::UpdateFollowEntityVisible>("UpdateFollowEntityVisible")
            .Method<&SceneManager::UpdateShadowVisible>("UpdateShadowVisible")
            .Method<&SceneManager::SetPhaseMode>("SetPhaseMode")
            .Method<&SceneManager::GetPhaseMode>("GetPhaseMode")
            .Method<&SceneManager::SetStoryMode>("SetStoryMode(isOn, isUpdateEntity)")
            .Method<&SceneManager::UpdateEntityMode>("UpdateEntityMode")
            .Property<&SceneManager::isStoryMode>("isStoryMode")
            .Property<&SceneManager::isShowFollow>("isShowFollow")
            .Property<&SceneManager::isShowShadow>("isShowShadow")
            .Property<&SceneManager::oldAsynMode, &SceneManager::set_oldAsynMode>("oldAsynMode")
            .Property<&SceneManager::serverLevel, &SceneManager::set_serverLevel>("serverLevel")
            // The level.
            .Method<&SceneManager::GetSceneData>("GetSceneData")
            .Method<&SceneManager::CheckSceneData>("CheckSceneData")
            .Method<&SceneManager::UpdateLevelData>("UpdateLevelData(levelId, dungeonId)")
            .Method<&SceneManager::ChangeScene>("ChangeScene(sceneId, position, type, dungeonId)")
            .Method<&Begin<&SceneManager::LoadLevelConfig>>("LoadLevelConfig")
            .Method<&Begin<&SceneManager::LoadDistConfig>>("LoadDistConfig")
            .Method<&Begin<&SceneManager::LoadSceneConfig>>("LoadSceneConfig")
            .Method<&Begin<&SceneManager::LoadStoryConfig>>("LoadStoryConfig")
            .Method<&SceneManager::GetSpawnPos>("GetSpawnPos")
            .Method<&SceneManager::GetRevivePos>("GetRevivePos")
            .Method<&SceneManager::GetPersistentSceneList>("GetPersistentSceneList")
            .Method<&SubKeyOf>("GetDistFileSubKey")
            .Method<&ClassNameOf>("GetDistCfgClassName")
            .Method<&SceneManager::GetDistConfigFileName>("GetDistConfigFileName")
            .Method<&SceneManager::GetStoryConfigFileName>("GetStoryConfigFileName")
            .Method<&SceneManager::SetChunkLoadParams>("SetChunkLoadParams(camera, viewDist, loadRange)")
            .Method<&SceneManager::GetChunkLoadCamera>("GetChunkLoadCamera")
            // Effects.
            .Method<&SceneManager::PlaySceneEffect>(
                "PlaySceneEffect(effectId, position, sceneEffectTagId, useCache, isLoadWait, rotation)")
            .Method<&SceneManager::PlaySceneEffect2>("PlaySceneEffect2(effectId, position, sceneEffectTagId, useCache)")
            .Method<As<void(int32_t, int32_t)>(&SceneManager::RemoveSceneEffect)>(
                "RemoveSceneEffect(effectConfigId, tagId)")
            .Method<As<void(int64_t)>(&SceneManager::RemoveSceneEffect)>("RemoveSceneEffect")
            .Method<&SceneManager::SetAllSceneEffectHide>("SetAllSceneEffectHide")
            .Method<&SceneManager::GetSceneRenderTexture>("GetSceneRenderTexture")
            .Method<&SceneManager::SetCustomScreenEffect>("SetCustomScreenEffect(enable, hideMainCamera)")
            .Method<&SceneManager::ScreenEffectFadeIn>("ScreenEffectFadeIn")
            .Method<&SceneManager::PlaySceneMaskEffect>("PlaySceneMaskEffect(fadeIn, persist, fadeOut)")
            .Method<&SceneManager::StopSceneMaskEffect>("StopSceneMaskEffect")
            .Method<&SceneManager::GetResolutionRatio>("GetResolutionRatio")
            // Touches, sounds and voice messages.
            .Method<&SceneManager::TouchScene>("TouchScene")
            .Method<&SceneManager::TouchLock>("TouchLock")
            .Method<&SceneManager::GetGyroVector>("GetGyroVector")
            .Method<&SceneManager::GetAudioOpenState>("GetAudioOpenState")
            .Method<&SceneManager::StartRecord>("StartRecord")
            .Method<&SceneManager::StopRecord>("StopRecord")
            .Method<&SceneManager::PlayVoice>("PlayVoice(shareId, playNow)")
            .Method<&SceneManager::StopVoice>("StopVoice")
            .Method<&SceneManager::SpeechToText>("SpeechToText")
            .Method<&SceneManager::ChangeVoiceMode>("ChangeVoiceMode")
            // Crowds, and the HUD.
            .Method<&SceneManager::RegisterCamera>("RegisterCamera")
            .Method<&SceneManager::PlayGpuMotion>("PlayGpuMotion(entityId, motion)")
            .Property<&SceneManager::hudMgr>("hudMgr")
            .Property<&SceneManager::hudMgr>("mHudMgr");
    }

    // Scripts hold the camera's transform in a Ref, while the chunk system is given a bare
    // pointer, so this adapter unwraps it. The distance and the range pass through unchanged.
    void SetChunkLoadParams(ChunkSystem* chunks, Ref<Transform> camera, float viewDist, int32_t loadRange) {
        // The parameter holds its Ref just until this function returns. Beyond that, the adapter
        // does nothing to keep the transform alive.
        chunks->SetChunkLoadParams(camera.get(), viewDist, loadRange);
    }
    // Registers two classes that scripts use beside the manager. The chunk calls have the same
    // names as those of the manager, so there are two routes to them, and a changed parameter list
    // has to be updated in both places.
    void RegisterServices() {
        // Enabled has a setter and no getter here: scripts can switch it but can't ask for its
        // state.
        Class<ChunkSystem>("Orvane.ChunkSystem")
            .Setter<&ChunkSystem::set_Enabled>("Enabled")
            .Method<&SetChunkLoadParams>("SetChunkLoadParams(camera, viewDist, loadRange)")
            .Method<&ChunkSystem::GetChunkLoadCamera>("GetChunkLoadCamera");
        // SafeDestroy is the one operation offered, so this entry gives scripts no way to start a
        // coroutine.
        Class<VxCoroutine>("Orvane.VxCoroutine").Method<&VxCoroutine::SafeDestroy>("SafeDestroy");
    }

    // Registers the helper's functions. The two aliases spell out the signatures of CreateEntity,
    // because the address of an overloaded function means nothing until a type selects one. Both
    // overloads return a 64-bit number. If a parameter changes in SceneHelper, its alias must
    // change as well or the build fails.
    void RegisterHelper() {
        using EntityByKey = int64_t(int32_t, const std::string&);
        using EntityByRow = int64_t(int32_t, int32_t, const Vector3&, const std::string&, bool, const std::string&);
        // Two names appear twice, with different numbers of arguments. CreateEntity takes two
        // values (etype, key) or six (etype to aiName), and IsPersistentScene takes a scene name
        // alone or with a list. A further overload under one of these names should stay as easy to
        // tell apart.
        Class<SceneHelper>("Orvane.SceneHelper")
            .Method<&SceneHelper::IsOldAysnMode>("IsOldAysnMode")
            .Method<&SceneHelper::IsSingleYH>("IsSingleYH")
            .Method<&SceneHelper::CanShowPlayerEffect>("CanShowPlayerEffect")
            .Method<&SceneHelper::CanShowPet>("CanShowPet")
            .Method<&SceneHelper::CanShowEffect>("CanShowEffect")
            .Method<&SceneHelper::IsLowState>("IsLowState")
            .Method<&SceneHelper::GetIsShowFollow>("GetIsShowFollow")
            .Method<&SceneHelper::GetAudioOpenState>("GetAudioOpenState")
            .Method<&SceneHelper::GetServerLevel>("GetServerLevel")
            .Method<&SceneHelper::IsHero>("IsHero")
            .Method<&SceneHelper::IsHeroAbout>("IsHeroAbout")
            .Method<&SceneHelper::IsHeroPet>("IsHeroPet(id, data)", nullptr)
            .Method<&SceneHelper::IsHeroTeamMember>("IsHeroTeamMember")
            .Method<&SceneHelper::GetHeroData>("GetHeroData")
            .Method<&SceneHelper::GetHeroLvl>("GetHeroLvl")
            .Method<&SceneHelper::GetHeroName>("GetHeroName")
            .Method<&SceneHelper::UpdateHeroMagicalList>("UpdateHeroMagicalList")
            .Method<&SceneHelper::GetEntityData>("GetEntityData")
            .Method<&SceneHelper::GetEntityGameObject>("GetEntityGameObject")
            .Method<&GetObjectById>("GetObjectById")
            .Method<&SceneHelper::IsEntityVisible>("IsEntityVisible(id, checkHide)")
            .Method<&SceneHelper::CalcAroundList>("CalcAroundList(pos, radius)")
            .Method<&SceneHelper::CreateEntityCoreData>("CreateEntityCoreData(etype, configId, isRobot, aiName)")
            .Method<As<EntityByKey>(&SceneHelper::CreateEntity)>("CreateEntity(etype, key)")
            .Method<As<EntityByRow>(&SceneHelper::CreateEntity)>(
                "CreateEntity(etype, configId, position, name, isRobot, aiName)")
            .Method<&SceneHelper::PlaySceneEffect>(
                "PlaySceneEffect(effectId, position, sceneEffectTagId, useCache, isLoadWait, rotation)")
            .Method<&SceneHelper::IsBanInScene>("IsBanInScene")
            .Method<&SceneHelper::IsPreventWorldBossSceneAttack>("IsPreventWorldBossSceneAttack")
            .Method<&SceneHelper::GetSceneInitFaceDirection>("GetSceneInitFaceDirection")
            .Method<&SceneHelper::GetPersistentScenes>("GetPersistentScenes")
            .Method<&IsPersistentScene>("IsPersistentScene")
            .Method<&IsOneOf>("IsPersistentScene(sceneName, scenes)");
    }
}

// Nothing else here starts a registration, so a new group of classes stays unknown to scripts
// until its function is called from this one.
void RegisterSceneForScripts() {
    RegisterManager();
    RegisterServices();
    RegisterHelper();
}

}
