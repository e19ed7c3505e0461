#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/LoadedConfig.h"
#include "data/PathType.h"

namespace Orvane {
class FlxMap;
}

namespace Orvane::inline Config {

// One event of a motion, `time` seconds after its start. Lengths are world units along the axes of the entity that
// plays the motion, angles are degrees. A field that the row lacks is 0 or empty.
struct VxFrame : VxConfig {
    float time = 0;
    virtual std::shared_ptr<VxFrame> Clone() const = 0;
    FIELDS(VxFrame, time)
};
template <class T> struct FrameOf : VxFrame {
    std::shared_ptr<VxFrame> Clone() const override { return std::make_shared<T>(static_cast<const T&>(*this)); }
};

struct CheckBoxStruct : FrameOf<CheckBoxStruct> {    // looks for the targets of the hit boxes that follow it
    bool targetCheck = false;                        // the box is moved forward to where the locked target stands
    float hurtRate = 1;
    Vector3 hitBoxCenter, hitBoxSize;
    CheckBoxStruct() = default;
    explicit CheckBoxStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, CheckBoxStruct, targetCheck, hurtRate, hitBoxCenter, hitBoxSize)
};

struct BeHitFlyParams {    // the target is pushed `dis` along its own forward, in `duration` seconds
    float dis = 0, duration = 0;
    FIELDS(BeHitFlyParams, dis, duration)
};
struct ShakeParams {
    int32_t id = 0;
    FIELDS(ShakeParams, id)
};
struct FlickWhiteParams {
    float duration = 0;
    FIELDS(FlickWhiteParams, duration)
};
struct BlurParams {
    float duration = 0, dist = 0, strength = 0;
    FIELDS(BlurParams, duration, dist, strength)
};

struct HitBoxStruct : FrameOf<HitBoxStruct> {    // hits the targets that the last check box found
    std::string targetMotion;
    float hurtRate = 1;
    int32_t hitEffectId = 0;    // row of "effect"; its sound is played
    std::optional<BeHitFlyParams> flyParams;
    std::optional<ShakeParams> shakeParams;
    std::optional<FlickWhiteParams> flickParams;
    std::optional<BlurParams> blurParams;
    HitBoxStruct() = default;
    explicit HitBoxStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, HitBoxStruct, targetMotion, hurtRate, hitEffectId, flyParams, shakeParams, flickParams,
                 blurParams)

    int32_t GetDelayCount() const { return mDelayCount; }
    void SetDelayCount(int32_t count) { mDelayCount = count; }

private:
    int32_t mDelayCount = 0;    // frames (of 1/30 s) from the check box until the server's damage is shown
};

struct EffectStruct : FrameOf<EffectStruct> {
    std::vector<int32_t> effectIds;
    EffectStruct() = default;
    explicit EffectStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, EffectStruct, effectIds)
};

struct ShakeStruct : FrameOf<ShakeStruct> {    // shakes the camera
    int32_t shakeID = 0;
    bool forceShake = false;
    ShakeStruct() = default;
    explicit ShakeStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, ShakeStruct, shakeID, forceShake)
};

struct FlickWhiteStruct : FrameOf<FlickWhiteStruct> {
    float duration = 0;
    FlickWhiteStruct() = default;
    explicit FlickWhiteStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, FlickWhiteStruct, duration)
};

struct BlurStruct : FrameOf<BlurStruct> {
    float duration = 0, dist = 0, strength = 0;
    BlurStruct() = default;
    explicit BlurStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, BlurStruct, duration, dist, strength)
};

struct WeaponHideStruct : FrameOf<WeaponHideStruct> {
    bool isHide = false;
    WeaponHideStruct() = default;
    explicit WeaponHideStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, WeaponHideStruct, isHide)
};

struct BulletStruct : FrameOf<BulletStruct> {    // shoots a bullet
    int32_t bulletId = 0;
    bool targetCheck = false;      // starts at the target, not at relativePos
    bool findWeekBuddy = false;    // starts at the target with the smallest share of hp
    Vector3 relativePos, relativeRot;
    BulletStruct() = default;
    explicit BulletStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, BulletStruct, bulletId, targetCheck, findWeekBuddy, relativePos, relativeRot)
};

struct AudioStruct : FrameOf<AudioStruct> {
    int32_t audioId = 0;
    AudioStruct() = default;
    explicit AudioStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, AudioStruct, audioId)
};

struct OffsetStruct : FrameOf<OffsetStruct> {
    Vector3 offset;
    float duration = 0;
    OffsetStruct() = default;
    explicit OffsetStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, OffsetStruct, offset, duration)
};

struct VxSlowSpeedStruct : FrameOf<VxSlowSpeedStruct> {
    float duration = 0, timeScale = 0;
    FIELDS_AFTER(VxFrame, VxSlowSpeedStruct, duration, timeScale)
};

struct ActionConfig : VxConfig {    // one motion of a model
    std::string name;
    int32_t loops = 0;
    bool isCheckOneTime = false;    // hits each target once in all, not once with each box
    std::vector<CheckBoxStruct> checkBox;
    std::vector<AudioStruct> audios;
    std::vector<HitBoxStruct> hitBox;
    std::vector<ShakeStruct> screenVibration;
    std::vector<BlurStruct> radialBlur;
    std::vector<FlickWhiteStruct> flickWhite;
    std::vector<EffectStruct> actionEffect;
    std::vector<OffsetStruct> offset;
    std::vector<WeaponHideStruct> weaponHide;
    std::vector<BulletStruct> bullet;
    FIELDS(ActionConfig, name, loops, isCheckOneTime, checkBox, audios, hitBox, screenVibration, radialBlur, flickWhite,
           actionEffect, offset, weaponHide, bullet)
};

// Table "frame_action", a list of motions by model; for a mount with a rider the key is "mount_profession".
struct ActionListConfig : LoadedConfig {
    static constexpr const char* CHECK_KEY = "name";
    OrderedMap<std::string, ActionConfig> actionDic;    // by name; of several with one name the first
    const ActionConfig* GetActionCfg(std::string_view name) const { return actionDic.Find(name); }
    void OnLoaded(const Value& data) override;
    FIELDS(ActionListConfig)
};

struct BulletConfig : VxConfig {    // table "frame_bullet"
    std::string pathData;
    PathType pathType = PathType::Stay;
    float duration = 0;                 // seconds it lives
    int32_t durationEndBulletId = 0;    // the bullet that is shot when its time is over; 0: none
    int32_t hitTargetBulletId = 0;      // the bullet that is shot when it hits a target; 0: none
    bool isBornFaceToTarget = false, isRemoveOnHitTarget = false, isCheckOneTime = false;
    int32_t loops = 0;
    std::vector<HitBoxStruct> hitBox;
    std::vector<AudioStruct> audios;
    std::vector<CheckBoxStruct> checkBox;
    std::vector<ShakeStruct> screenVibration;
    std::vector<FlickWhiteStruct> flickWhite;
    std::vector<BlurStruct> radialBlur;
    FIELDS(BulletConfig, pathData, pathType, duration, durationEndBulletId, hitTargetBulletId, isBornFaceToTarget,
           isRemoveOnHitTarget, isCheckOneTime, loops, hitBox, audios, checkBox, screenVibration, flickWhite,
           radialBlur)
};

}
