#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Vector.h"
#include "data/KeyFrameType.h"
#include "resources/FlxValue.h"

namespace Orvane {

class AoiSkillData;
class DefalutParser;
class EntityData;
class VxAnimation;
struct ActionBoxes;
struct KeyData;
struct TestDamageInfo;
inline namespace Config {
    struct HitBoxStruct;
}

// What entities look up in the tables: built when first asked for, and kept until ClearAll.
class EntityUtil {
public:
    static void ClearAll();    // the game is left

    // Motions and states.
    static std::vector<std::string> GetMotion(int32_t stateID);    // those of a state (EntityState)
    static int32_t GetState(std::string_view motionName);          // the first state that has it; 0: none
    static bool IsCrossFade(int32_t state);

    // What stands in for what can't be had; 0: nothing does.
    static int32_t GetDefaultMagicID();
    static int32_t GetDefaultMountID();
    static int32_t GetDefaultBossID();
    static int32_t GetDefaultModelID(int32_t entityType);
    static int32_t GetDefaultModelIDByPath(std::string_view path);
    static std::string GetProfShortName(int32_t prof);
    // The motions of a player of that profession on a mount or throne, a row of "model".
    static std::string GetRiderMotionPath(const FlxMap& model, int32_t prof);

    // Key frames. The lists are shared by all who have the same action; `model` is whose actions they are.
    static void AddKeyFrame(std::vector<KeyData>& list, KeyFrameType type, float time, int32_t index);
    static void CreateActionFrame(std::vector<KeyData>& list, const FlxMap& motionConfig);
    static void CreateBulletFrame(std::vector<KeyData>& list, const FlxMap& motionConfig);
    static void AddActionKey(int32_t model, const FlxMap& motionConfig, VxAnimation& animation, int32_t rideId);
    static void AddBulletKey(int32_t bullet, const FlxMap& bulletRow, VxAnimation& animation);
    // The boxes of an action (a row of "frame_action") and of a bullet (of "frame_bullet"), of the same kinds of keys.
    static std::shared_ptr<const ActionBoxes> GetActionBoxes(int32_t model, const FlxMap& motionConfig, int32_t rideId);
    static std::shared_ptr<const ActionBoxes> GetBulletBoxes(int32_t bullet, const FlxMap& bulletRow);
    static HitBoxStruct AssemblyHitBoxStruct(const FlxMap& hitBoxData);
    // The hit boxes of check box `step`, counted from 1, of a bullet or else of a skill.
    static const std::vector<HitBoxStruct>& GetHitBoxList(int32_t step, int32_t exprId, int32_t bullet, int32_t modelId,
                                                          int64_t eid);

    // Fights.
    static bool IsEffectBehit(int32_t fromType, int32_t toType);    // a hit throws the target about
    static Vector3 GetPositionIgnoreY(const Vector3& vec) { return {vec.x, 0, vec.z}; }
    static void AddBullet(int32_t seed, int64_t bullet);    // that a skill request with this seed is about
    static int64_t GetBullet(int32_t seed);                 // -1: none
    static void RemoveBullet(int32_t seed);
    static const std::vector<std::string>& GetSinglePhaseDamageList();

    // Things to wear: rows of "magical_list".
    static const std::vector<FlxMap>* GetMagicList(int32_t showType, int32_t profession);    // null: there are none
    static int32_t GetRandomMagic(const std::vector<FlxMap>* magicList);                     // its id; 0 without a list
    static std::vector<int32_t> GetPlayerRandomMagicList(int32_t prof);
    static std::vector<int32_t> GetPetRandomMagicList();

    static void LogSkill(std::string_view headStr, const AoiSkillData& aoiSkillData);    // while IS_DEBUG_FIGHT is on
    // Compares what the client and the server have worked out for the same hit, whoever comes first, and logs where they
    // differ. The second is called in each frame: what has no match after 5 seconds is logged, too.
    static void LogDamage(const TestDamageInfo& info);
    static void TickToCheckDamage();

    static float GetReversionDuration();    // seconds between two recoveries of hp
    // The properties that scripts hear of; null when there are none.
    static const std::vector<std::string>* GetPropNotifyDic(int32_t entityType);

    // What a monster's row says of its properties, in so far as they are not the server's. It stops where `goesOn` is
    // false: whoever hears of one may have made them pointless.
    static void ParseMonsterProp(const FlxMap& monsterCfg, EntityData* entitydata, bool force, bool isBuffMonster,
                                 const std::function<bool()>& goesOn = nullptr);
    static DefalutParser& monsterPropParser();

    // The row of "initiative_skill_level" for a skill of "expression_skill"; all parts and steps of a combo have the levels
    // of its first.
    static FlxMap GetGestSkill(int32_t exprId, int32_t skillLvl);
    static void AddGestSkill(int32_t skillID, int32_t changeSkill);    // a skill without levels gets those of another

private:
    static void LoadPropNotifyData();
    static void ClearMotions();    // EntityUtilMotion.cpp
    static void ClearFights();     // EntityUtilFight.cpp

    static inline float mReversionDuration = 0;
};

}
