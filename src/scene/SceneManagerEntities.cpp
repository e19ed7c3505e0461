// SceneManager: functions that pass requests on to a manager, and do nothing without it.
#include "base/Text.h"
#include "data/BaseCoreData.h"
#include "data/EntityTables.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "flow/FlowManager.h"
#include "scene/AoiMgr.h"
#include "scene/AudioMgr.h"
#include "scene/DataMgr.h"
#include "scene/EntityMgr.h"
#include "scene/NewVoiceMgr.h"
#include "scene/PushMgr.h"
#include "scene/ResourceMgr.h"
#include "scene/SceneManager.h"
#include "scene/TouchMgr.h"

namespace Orvane::inline Game {

// Both creation functions below send this result as the second argument of OnRegEntity, so whoever
// creates the view learns from it whether the entity is an outlook.
bool SceneManager::IsAtOnce(int32_t etype) { return etype == EntityType::LOOK || etype == EntityType::OUTLOOK_FIGHT; }

// Entities.

int64_t SceneManager::CreateEntity(const std::shared_ptr<BaseCoreData>& core) {
    // The data is made before the event goes out, so listeners hear only of ids whose data was
    // created. Without a DataMgr the result is the same 0 as for an unknown kind, and no event is
    // sent.
    EntityData* data = mDataMgr ? mDataMgr->CreateEntityData(core) : nullptr;
    if (!data) return 0;
    // Read before the event, because data isn't touched again once the listeners have run; one of
    // them could already have ended the entity.
    int64_t id = data->id();
    // Goes out as (int64_t, bool). Listeners are matched by exact argument types, so a change of
    // either type here would silently cut them off.
    SendEvent(MgrEvent::OnRegEntity, id, IsAtOnce(core->etype));
    return id;
}

EntityData* SceneManager::CreateEntityAndData(const std::shared_ptr<BaseCoreData>& core) {
    // Held as a Ref because the pointer is still needed after the listeners have run. If one of
    // them destroys the data, the function returns null instead of a dangling pointer.
    Ref<EntityData> data = mDataMgr ? mDataMgr->CreateEntityData(core) : nullptr;
    if (!data) return nullptr;
    // Set before OnRegEntity, so that listeners creating the view can already see the mark. Only
    // story mode counts here, not phase mode, and CreateEntity sets no such mark.
    if (mIsStoryMode) data->coreProp->SetProp("isStory", 1);
    SendEvent(MgrEvent::OnRegEntity, data->id(), IsAtOnce(core->etype));
    return data.get();
}

EntityData* SceneManager::GetEntityData(int64_t id) const { return mDataMgr ? mDataMgr->GetEntityData(id) : nullptr; }
void SceneManager::RegEntityData(int64_t id) {
    if (mDataMgr) mDataMgr->RegEntityData(id);
}
void SceneManager::UnregEntityData(int64_t id, bool needKeepData) {
    if (mDataMgr) mDataMgr->UnregEntityData(id, needKeepData);
}
void SceneManager::CalcAroundList(PosData* pos, float radius) {
    if (mDataMgr) mDataMgr->CalcAroundList(pos, radius);
}
BaseEntity* SceneManager::GetEntity(int64_t id) const { return mEntityMgr ? mEntityMgr->GetEntity(id) : nullptr; }
// Asks for the view, while GetEntityData asks for the data. An entity can therefore have data and
// still give false here.
bool SceneManager::IsEntityExist(int64_t id) const { return mEntityMgr && mEntityMgr->IsExist(id); }
bool SceneManager::IsHero(int64_t id) const { return mDataMgr && mDataMgr->IsHero(id); }
bool SceneManager::IsEntityVisible(int64_t id, bool checkHide) const {
    return mDataMgr && mDataMgr->IsObjectVisible(id, checkHide);
}

std::string SceneManager::GetSkillOnMountNameById(int64_t id, const FlxMap& skill) const {
    return EntityTables::GetSkillOnMountNameById(id, skill);
}

const char* SceneManager::GetDistFileSubKey(int32_t etype) {
    switch (etype) {
        case EntityType::MONSTER: return "monster";
        case EntityType::DOODAD: return "doodad";
        case EntityType::NPC: return "npc";
        case EntityType::PLANT: return "plant";
        default: return nullptr;
    }
}

// Covers the same four types as GetDistFileSubKey. A new type needs a case in both, or its list
// would have a name but no record class. Callers must expect null for others, such as PET.
const char* SceneManager::GetDistCfgClassName(int32_t etype) {
    switch (etype) {
        case EntityType::MONSTER: return "MonsterDistributeConfig";
        case EntityType::DOODAD: return "DoodadDistributeConfig";
        case EntityType::NPC: return "NpcDistributeConfig";
        case EntityType::PLANT: return "PlantDistributeConfig";
        default: return nullptr;
    }
}

// The hero.

void SceneManager::CreateHero() {
    if (mDataMgr) mDataMgr->CreateHero();
}
HeroData* SceneManager::GetHeroData() const { return mDataMgr ? mDataMgr->heroData() : nullptr; }
int64_t SceneManager::GetHeroID() const {
    HeroData* hero = GetHeroData();
    // Also -1 without a DataMgr. It differs from 0, which CreateEntity returns on failure and
    // UpdateFightProps takes to mean the hero.
    return hero ? hero->id() : -1;
}
void SceneManager::JoystickControl(const Vector3& dir) {
    if (mDataMgr) mDataMgr->JoystickControl(dir);
}
void SceneManager::UpdateFightProps(const ValueMap& values, int64_t entityId) {
    if (mDataMgr) mDataMgr->UpdateFightProps(values, entityId);
}
void SceneManager::UpdateHeroExtraProp(const ValueMap& values) {
    if (mDataMgr) mDataMgr->UpdateHeroExtraProp(values);
}

// What is shown.

void SceneManager::SetPhaseMode(bool isOn) {
    // The flag has to change first, since UpdateEntityMode works out the mode from the flags as
    // they are then.
    mIsPhaseMode = isOn;
    UpdateEntityMode();
}
void SceneManager::SetStoryMode(bool isOn, bool isUpdateEntity) {
    mIsStoryMode = isOn;
    // With isUpdateEntity false, entities keep their present visibility until the next
    // UpdateEntityMode, although isStoryMode and CreateEntityAndData follow the new flag at once.
    if (isUpdateEntity) UpdateEntityMode();
}
void SceneManager::UpdateEntityMode() {
    // Either flag is enough for SINGLE: if a story ends while the hero is still in a phase, the
    // mode stays SINGLE. The cast matters, as listeners must take an int64_t to be called.
    SendEvent(MgrEvent::OnShowEntityByMode, int64_t(GetPhaseMode() ? EntityMode::SINGLE : EntityMode::NONE));
}
void SceneManager::UpdateFollowEntityVisible(bool visible) {
    // Stored even without a DataMgr, so isShowFollow reports the last request whether or not it
    // could be applied.
    mIsShowFollow = visible;
    if (!mDataMgr) return;
    mDataMgr->UpdateEntityTypeVisible(EntityType::PET, visible);
    mDataMgr->UpdateEntityTypeVisible(EntityType::FOLLOW, visible);
}
void SceneManager::UpdateShadowVisible(bool visible) {
    mIsShowShadow = visible;
    if (mDataMgr) mDataMgr->UpdateShadowVisible(visible);
}

void SceneManager::SetIsNeedClearMsg(bool isNeeded) {
    // The value isn't kept here, so a call made before the AoiMgr exists is lost and has to be
    // repeated.
    if (mAoiMgr) mAoiMgr->set_isNeedClearMsg(isNeeded);
}

// Touches, sounds and voice messages.

void SceneManager::TouchScene(const Vector3& screenPoint) {
    if (mTouchMgr) mTouchMgr->TouchScene(screenPoint);
}
void SceneManager::TouchLock(bool isLocked) {
    if (mTouchMgr) mTouchMgr->SetLock(isLocked);
}
bool SceneManager::GetGyroVector() const { return mTouchMgr && mTouchMgr->mGyroVector; }
bool SceneManager::GetAudioOpenState() const { return mAudioMgr && mAudioMgr->GetAudioOpenState(); }
// Stops at the first condition that fails, so recording is only tried on a voice manager that
// exists and is open.
bool SceneManager::StartRecord() { return mVoiceMgr && mVoiceMgr->IsOpen() && mVoiceMgr->StarRecording(); }
void SceneManager::StopRecord(bool isCancelled) {
    if (!mVoiceMgr || !mVoiceMgr->IsOpen()) return;
    if (isCancelled) mVoiceMgr->CancelRecording();
    else mVoiceMgr->StopRecording();
}
void SceneManager::PlayVoice(const std::string& shareId, bool) {
    if (mVoiceMgr && mVoiceMgr->IsOpen()) mVoiceMgr->DownLoadRecordedFile(shareId);
}
void SceneManager::StopVoice() {
    if (mVoiceMgr && mVoiceMgr->IsOpen()) mVoiceMgr->StopPlayFile();
}
void SceneManager::SpeechToText(const std::string& fileId) {
    if (mVoiceMgr && mVoiceMgr->IsOpen()) mVoiceMgr->SpeechToText(fileId);
}

void SceneManager::PutLoadEntityGameObjectTask(std::string path, bool isSync,
                                               Delegate<void(SceneObject*, bool)> callback, int64_t notifyData,
                                               bool isNeedCache) {
    // Without the manager the callback is dropped and never called, so a caller must not wait for
    // it unconditionally.
    if (mResourceMgr)
        mResourceMgr->PutEntityGameObjectLoadDataTask(std::move(path), isSync, std::move(callback), notifyData,
                                                      isNeedCache);
}

// Counts.

int32_t SceneManager::GetAOICacheCount() const { return mAoiMgr ? mAoiMgr->GetCacheCount() : 0; }
int32_t SceneManager::GetPushCacheCount() const { return mPushMgr ? mPushMgr->GetCacheCount() : 0; }
int32_t SceneManager::GetInViewPlayerCount() const { return mDataMgr ? mDataMgr->GetInViewPlayerCount() : 0; }
int32_t SceneManager::GetInViewCount() const { return mDataMgr ? mDataMgr->GetInViewCount() : 0; }
int32_t SceneManager::GetEntityCount() const { return mDataMgr ? mDataMgr->GetEntityCount() : 0; }
int32_t SceneManager::GetEntityCacheCount() const { return mEntityMgr ? mEntityMgr->GetCacheCount() : 0; }

// The level.

void SceneManager::ChangeScene(int32_t sceneId, const Vector3& position, int32_t type, int64_t dungeonId) {
    // Goes to the global flow manager, not to one of the scene's own. It is used without a null
    // check, so it must exist before the first call.
    GlobalContext::flowManager->ChangeScene(sceneId, position, type, dungeonId);
}
std::string SceneManager::GetDistConfigFileName() const {
    // Uses the level that is current at the time of the call; level 12 gives
    // "distributestream/12".
    return Format("distributestream/{0}", GetSceneData().levelId);
}
std::string SceneManager::GetStoryConfigFileName(int32_t storyId) { return Format("story/{0}", storyId); }

}
