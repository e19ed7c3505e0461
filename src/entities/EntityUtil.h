#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "data/KeyFrameType.h"
#include "resources/FlxValue.h"

namespace Orvane {

class AoiSkillData;
class VxAnimation;
struct ActionBoxes;
struct KeyData;
struct TestDamageInfo;
inline namespace Config {
    struct HitBoxStruct;
}

// Motions, key frames and boxes, which are read from the tables when first asked for and kept until ClearAll; and the
// log of fights.
class EntityUtil {
public:
    static void ClearAll();    // called when the game ends

    // Motions and states.
    static std::vector<std::string> GetMotion(int32_t stateID);    // the motions of a state (EntityState)
    static int32_t GetState(std::string_view motionName);          // the first state that has this motion; 0: none
    static bool IsCrossFade(int32_t state);

    // Key frames. They are calculated once for each motion of a model; `model` is the id of the model that the rows
    // belong to.
    static void AddKeyFrame(std::vector<KeyData>& list, KeyFrameType type, float time, int32_t index);
    static void CreateActionFrame(std::vector<KeyData>& list, const FlxMap& motionConfig);
    static void CreateBulletFrame(std::vector<KeyData>& list, const FlxMap& motionConfig);
    static void AddActionKey(int32_t model, const FlxMap& motionConfig, VxAnimation& animation, int32_t rideId);
    static void AddBulletKey(int32_t bullet, const FlxMap& bulletRow, VxAnimation& animation);
    // The boxes of a motion (a row of "frame_action") or a bullet (of "frame_bullet"), kept in the same way.
    static std::shared_ptr<const ActionBoxes> GetActionBoxes(int32_t model, const FlxMap& motionConfig, int32_t rideId);
    static std::shared_ptr<const ActionBoxes> GetBulletBoxes(int32_t bullet, const FlxMap& bulletRow);
    static HitBoxStruct AssemblyHitBoxStruct(const FlxMap& hitBoxData);
    using HitBoxes = std::vector<std::shared_ptr<const HitBoxStruct>>;
    // The hit boxes of check box `step`, counted from 1, of a bullet or else of a skill.
    static const HitBoxes& GetHitBoxList(int32_t step, int32_t exprId, int32_t bullet, int32_t modelId, int64_t eid);

    // Whether there is a way on the navigation mesh, and in `lastPosition` where it ends. Without a way that is the
    // nearest edge, searched back along the line in steps of `checkDis`.
    static bool CanReach(const Vector3& sourcePosition, const Vector3& targetPosition, float checkDis,
                         Vector3& lastPosition);

    // Fights.
    // Whether a hit can move the target: not between two players.
    static bool IsEffectBehit(int32_t fromType, int32_t toType);
    static Vector3 GetPositionIgnoreY(const Vector3& vec) { return {vec.x, 0, vec.z}; }
    // Remembers the bullet for which the skill request with this seed was sent.
    static void AddBullet(int32_t seed, int64_t bullet);
    static int64_t GetBullet(int32_t seed);    // -1: none
    static void RemoveBullet(int32_t seed);

    // Only while IS_DEBUG_FIGHT is on.
    static void LogSkill(std::string_view headStr, const AoiSkillData& aoiSkillData);
    // Compares the damage that the client and the server have calculated for the same hit, in whichever order they
    // come, and logs differences. TickToCheckDamage is called in each frame and logs what has no counterpart after 5
    // seconds.
    static void LogDamage(const TestDamageInfo& info);
    static void TickToCheckDamage();

private:
    static void ClearFights();    // EntityUtilFight.cpp
};

}
