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

// What happens at one moment of a motion. Times are seconds from its start, lengths world units in the axes of the one
// who moves, angles degrees. Made from a row, a frame has 0 or nothing where the row has none.
struct VxFrame : VxConfig {
    float time = 0;
    virtual std::shared_ptr<VxFrame> Clone() const = 0;
    FIELDS(VxFrame, time)
};
template <class T> struct FrameOf : VxFrame {
    std::shared_ptr<VxFrame> Clone() const override { return std::make_shared<T>(static_cast<const T&>(*this)); }
};

struct CheckBoxStruct : FrameOf<CheckBoxStruct> {    // selects the targets
    bool targetCheck = false;                        // reaches as far as the locked target stands
    float hurtRate = 1;
    Vector3 hitBoxCenter, hitBoxSize;
    CheckBoxStruct() = default;
    explicit CheckBoxStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, CheckBoxStruct, targetCheck, hurtRate, hitBoxCenter, hitBoxSize)
};

struct BeHitFlyParams {    // the target is moved along its own forward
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

struct HitBoxStruct : FrameOf<HitBoxStruct> {    // hits the targets of the current check box
    std::string targetMotion;
    float hurtRate = 1;
    int32_t hitEffectId = 0;    // its sound is heard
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
    int32_t mDelayCount = 0;    // thirtieths of a second after the check box
};

struct EffectStruct : FrameOf<EffectStruct> {
    std::vector<int32_t> effectIds;
    EffectStruct() = default;
    explicit EffectStruct(const FlxMap& row);
    FIELDS_AFTER(VxFrame, EffectStruct, effectIds)
};

struct ShakeStruct : FrameOf<ShakeStruct> {    // of the camera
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

struct BulletStruct : FrameOf<BulletStruct> {    // leaves from relativePos, or from an ally or the target
    int32_t bulletId = 0;
    bool targetCheck = false, findWeekBuddy = false;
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

struct ActionListConfig : LoadedConfig {    // "frame_action", by model; with a rider by "mount_profession"
    static constexpr const char* CHECK_KEY = "name";
    OrderedMap<std::string, ActionConfig> actionDic;    // the first of a name counts
    const ActionConfig* GetActionCfg(std::string_view name) const { return actionDic.Find(name); }
    void OnLoaded(const Value& data) override;
    FIELDS(ActionListConfig)
};

struct BulletConfig : VxConfig {    // "frame_bullet"
    std::string pathData;
    PathType pathType = PathType::Stay;
    float duration = 0;                 // seconds it lives
    int32_t durationEndBulletId = 0;    // the bullet that follows when its time is over
    int32_t hitTargetBulletId = 0;      // or when it hits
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
