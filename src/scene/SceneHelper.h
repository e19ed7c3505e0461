#pragma once
#include <cstdint>
#include <string>

#include "context/GlobalContext.h"
#include "scene/SceneManager.h"

namespace Orvane {

class BaseCoreData;
class EntityData;
class FightData;
class HeroData;
class PosData;
class SpObject;

struct VxBanType {    // what a map can forbid in its "notAllowOper"
    enum : int32_t { NoMount = 1, NoRun = 2, NoThrone = 5, NoFightMount = 6 };
};

// Short ways to what the current scene holds. Without a scene there is nothing: null, false, or what is given as default.
class SceneHelper {
public:
    static bool IsOldAysnMode();    // the server leaves more of a fight to the client
    static bool IsSingleYH();
    static bool CanShowPlayerEffect();
    static bool CanShowPet();
    static bool CanShowEffect();
    static bool IsLowState();    // the frame rate stays low, whatever is taken away
    static bool GetIsShowFollow();
    static bool GetAudioOpenState();
    static int32_t GetServerLevel();

    static HeroData* GetHeroData();
    static bool IsHero(int64_t id);
    static bool IsHeroAbout(int64_t id);                              // the hero, one of his bullets or his pet
    static bool IsHeroPet(int64_t id, EntityData* data = nullptr);    // `data` or else the entity of that id
    static bool IsHeroTeamMember(int64_t id);
    static int32_t GetHeroLvl(int32_t defaultLevel);
    static std::string GetHeroName();    // "" without a hero
    static void UpdateHeroMagicalList(std::vector<int32_t> list);

    static EntityData* GetEntityData(int64_t id);
    static SceneObject* GetEntityGameObject(int64_t id);
    static bool IsEntityVisible(int64_t id, bool checkHide);    // it may be seen; `checkHide`: only some players are
    static void CalcAroundList(PosData* pos, float radius);     // fills the list of `pos`

    // The record of an entity, from the row of its kind. Null for kinds that only others create, and without a row.
    static std::shared_ptr<BaseCoreData> CreateEntityCoreData(int32_t etype, int32_t configId, bool isRobot,
                                                              const std::string& aiName);
    // These create the entity, too, and return its id; 0: there is none.
    static int64_t CreateEntity(int32_t etype, const std::string& key);    // as the level's configuration places it
    static int64_t CreateEntity(int32_t etype, int32_t configId, const Vector3& position, const std::string& name,
                                bool bRobot, const std::string& aiName);
    static int64_t PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagId, bool useCache,
                                   bool isLoadWait, const Quaternion& rotation);    // 0: it isn't played

    static std::vector<std::string> GetPersistentScenes();    // see SceneManager
    // `scenes` are paths; null: those above.
    static bool IsPersistentScene(std::string_view sceneName, const std::vector<std::string>* scenes = nullptr);
    static bool IsBanInScene(int32_t banType);                             // on the player's map; a VxBanType
    static bool IsPreventWorldBossSceneAttack(const FightData* target);    // the hero is too tired for this boss
    static Vector3 GetSceneInitFaceDirection();

    static void DrawLine(const SpObject& data);    // the server's debug drawing, for the drawer of its entity "eid"
    static void DrawBox(const SpObject& data);

    template <class T> static T* GetObjectById(int64_t id) {    // null when there is none, or it is no T
        return GlobalContext::sceneManager ? GlobalContext::sceneManager->GetObjectById<T>(id) : nullptr;
    }
};

}
