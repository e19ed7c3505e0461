#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"

namespace Orvane {

class BaseCoreData;
class BaseEntity;
class EntityData;
class FightData;
class HeroData;
class PosData;
class SceneObject;
class SpObject;
enum class MgrEvent : int32_t;

struct VxBanType {    // values of a map's "notAllowOper": what is forbidden there
    enum : int32_t { NoMount = 1, NoRun = 2, NoThrone = 5, NoFightMount = 6 };
};

// Short ways to the current scene, for all folders: the sources lie in scene/. Without a scene they return null, false,
// or the given default.
class SceneHelper {
public:
    static bool IsOldAysnMode();    // the client calculates damage itself although the server is connected
    static bool IsSingleYH();
    static bool CanShowPlayerEffect();
    static bool CanShowPet();
    static bool CanShowEffect();
    static bool IsPhaseMode();    // the hero is in a phase or story of its own: see SceneManager::GetPhaseMode
    static bool IsLowState();     // the frame rate is low although effects and players are hidden
    static bool GetIsShowFollow();
    static bool GetAudioOpenState();
    static int32_t GetServerLevel();
    static float GetResolutionRatio();    // see SceneManager; 1 without a scene
    static std::string GetCounts();       // lines for the display of the frame rate: messages and entities
    static void SendEvent(MgrEvent id, int64_t value);

    static HeroData* GetHeroData();
    static bool IsHero(int64_t id);
    static bool IsHeroAbout(int64_t id);    // the hero, its pet or one of its bullets
    // `data` is the entity's, or null: it is looked up by `id`.
    static bool IsHeroPet(int64_t id, EntityData* data = nullptr);
    static bool IsHeroTeamMember(int64_t id);
    static int32_t GetHeroLvl(int32_t defaultLevel);
    static std::string GetHeroName();    // "" without a hero
    static void UpdateHeroMagicalList(std::vector<int32_t> list);

    static EntityData* GetEntityData(int64_t id);
    static BaseEntity* GetEntity(int64_t id);
    template <class T> static T* GetObjectById(int64_t id) {    // null: no such entity, or it is no T
        return dynamic_cast<T*>(GetEntity(id));
    }
    static SceneObject* GetEntityGameObject(int64_t id);
    static bool IsEntityVisible(int64_t id, bool checkHide);    // see DataMgr::IsObjectVisible
    static void CalcAroundList(PosData* pos, float radius);     // fills the list of `pos`

    // Makes the core record of an entity from its config row. Null for kinds that are only created otherwise, and
    // without a row.
    static std::shared_ptr<BaseCoreData> CreateEntityCoreData(int32_t etype, int32_t configId, bool isRobot,
                                                              const std::string& aiName);
    // These also create the entity and return its id; 0: it wasn't created.
    // `key` names an entry of the level's configuration.
    static int64_t CreateEntity(int32_t etype, const std::string& key);
    static int64_t CreateEntity(int32_t etype, int32_t configId, const Vector3& position, const std::string& name,
                                bool bRobot, const std::string& aiName);
    static void LoadWithMonster(int32_t configId);    // starts a scene with this monster
    // Unused instances of models, by the path of their template: see CacheMgr. Without a scene CacheGO releases `go`.
    static SceneObject* GetGO(const std::string& path);    // null: none is there
    static void CacheGO(const std::string& path, SceneObject* go);
    // Called for each new instance, before its first owner changes it.
    static void OnNewGO(const std::string& path, SceneObject* go);
    // Returns the effect's id; 0: it isn't played.
    static int64_t PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagId, bool useCache,
                                   bool isLoadWait, const Quaternion& rotation);

    static std::vector<std::string> GetPersistentScenes();    // see SceneManager::GetPersistentSceneList
    // `scenes` are paths; null: GetPersistentScenes().
    static bool IsPersistentScene(std::string_view sceneName, const std::vector<std::string>* scenes = nullptr);
    static bool IsBanInScene(int32_t banType);    // on the hero's map; a VxBanType
    // The hero's property "fatigue" forbids attacking this boss.
    static bool IsPreventWorldBossSceneAttack(const FightData* target);
    static Vector3 GetSceneInitFaceDirection();

    static void DrawLine(const SpObject& data);    // passes the server's debug drawing to the entity with the id "eid"
    static void DrawBox(const SpObject& data);
};

}
