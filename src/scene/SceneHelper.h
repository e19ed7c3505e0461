#pragma once
#include <cstdint>
#include <string>

#include "context/GlobalContext.h"
#include "scene/SceneManager.h"

namespace Orvane {

class EntityData;
class HeroData;
class PosData;
class SpObject;

// Short ways to what the current scene holds. Without a scene there is nothing: null, false, or what is given as default.
class SceneHelper {
public:
    static bool IsOldAysnMode();    // the server leaves more of a fight to the client
    static bool CanShowPlayerEffect();
    static bool CanShowPet();

    static HeroData* GetHeroData();
    static bool IsHero(int64_t id);
    static bool IsHeroPet(int64_t id, EntityData* data = nullptr);    // `data` or else the entity of that id
    static int32_t GetHeroLvl(int32_t defaultLevel);
    static std::string GetHeroName();    // "" without a hero
    static EntityData* GetEntityData(int64_t id);
    static void CalcAroundList(PosData* pos, float radius);    // fills the list of `pos`

    static std::vector<std::string> GetPersistentScenes();    // see SceneManager
    static bool IsPersistentScene(std::string_view sceneName);
    enum BanType { NoMount = 1 };
    static bool IsBanInScene(int32_t banType);    // on the player's map

    static void DrawLine(const SpObject& data);    // the server's debug drawing, for the drawer of its entity "eid"
    static void DrawBox(const SpObject& data);

    template <class T> static T* GetObjectById(int64_t id) {    // null when there is none, or it is no T
        return GlobalContext::sceneManager ? GlobalContext::sceneManager->GetObjectById<T>(id) : nullptr;
    }
};

}
