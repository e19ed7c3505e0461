#pragma once
#include <optional>

#include "entities/FightEntity.h"

namespace Orvane {

class JumpTween;
class PlayerData;
class PlayerModel;
class PointTween;
enum class JumpTweenType;

// A player. It can ride, sit on its throne, jump along paths of the scene, and play emotes. All this follows the
// properties of its data, whoever sets them. PlayerEntity.cpp has its equipment, PlayerEntityMotion.cpp its motions and
// jumps, PlayerEntityMount.cpp its mount and throne.
class PlayerEntity : public FightEntity {
public:
    void Init() override;
    void Uninit() override;
    void Loop() override;
    bool LoadError(std::string path) override;
    void UpdateOutLook(OutLookData* outlook) override;
    void OnEquipEffectChange() override;
    Vector3 GetNamePos() const override { return position() + mExtraNamePos; }
    void OnMoveHandler() override;
    void UpdateToPoint(const Vector3& target) override;    // ends a jump
    Transform* GetWeekBuddyTransform() override;    // transform of the target with the smallest share of hp, or its own

    // Return true if it is done now or once the model is loaded. Mounting removes the throne, sitting down the mount.
    virtual bool Ride(int32_t magicType);    // a MagicType
    virtual bool UnRide();
    virtual bool Throne();
    virtual bool UnThrone(bool needQuitState);    // needQuitState: only the state machine leaves the throne
    void PlayDanceMotion(std::string motionName);

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    std::shared_ptr<VxModel> CreateModel() override;    // a PlayerModel

    // Listeners of the data's nodes.
    void OnInHideChange(VxData* node) override;
    void OnBehit(VxData* node) override;
    virtual void OnSoulChange(VxData* node);
    virtual void OnJumpIDChange(VxData* node);
    void OnCollectChange(VxData* node);
    void OnImpartChange(VxData* node);
    void OnEmojiChange(VxData* node);
    void OnShowEffectChange(VxData* node);
    virtual void OnSubProfChange(VxData* node);
    void OnRideChange(VxData* node);
    void OnUpdateMoreMount(VxData* node);    // for a mount that several players share
    void OnThroneMagicChange(VxData* node);
    void OnThroneChange(VxData* node);

    // Listeners of the bus (ComEvent).
    bool OnMotionPlayOver(std::string motionName) override;
    void OnStateChange(int64_t curState) override;
    void OnMotionLoadCompelte(int64_t) override;
    virtual void OnRideLoadComplete(int64_t);
    virtual void OnThroneLoadComplete(int64_t);

    void OnUseSkill() override;
    virtual void OnRollHandler();                                   // called when the state Sprint begins
    virtual void SetEntityJumpPart(int32_t part) { (void)part; }    // called when a part of a jump begins
    virtual void OnUpdateMoreMountInfo();
    void EndJump();              // ends the jump at once
    bool IsPassenger() const;    // it rides on another player's mount, and that player's entity shows it
    bool IsStory() const;        // it is part of a story, where no player is hidden
    bool IsOutOfSight() const;
    bool IsTransformed() const;
    // Professions by seat, the driver first; 0: the seat is empty. No value: the mount isn't shared.
    std::optional<std::vector<int32_t>> PassengerProfs() const;

    PlayerData* mPlayerData = nullptr;
    PlayerModel* mPlayerModel = nullptr;    // also mModel
    FlxMap mPlayerConfig;                   // row of "player" for its profession
    FlxMap mRideModelConfig;    // row of "model" for its mount, set when the mount is asked for; empty: it has none

private:
    void ListenToProps(bool isOn);
    void EndPose();                        // of a dead player
    void PlayStateMotion(size_t index);    // plays motion `index` of its state, if there is one
    std::string EmojiPath() const;
    void OnCheckGradSkill(const std::string& motion);
    void PlayImpart();
    void PlayEmoji();

    void PlayJumpPart();
    void JumpCurve(const Vector3& from, const Vector3& to, float time, JumpTweenType type, float gravity);
    void JumpStraight(const Vector3& from, const Vector3& to, float time);
    void StartJump(PointTween& tween);
    void OnJumpChange(Vector3 pos);
    void OnJumpFinish();

    void UpdateThrone();    // shows the throne once the player is in view and not transformed
    void PlayMountMotion();
    bool CanSit() const;    // whether a rider may stay in its current state

    FlxVector mJumpCfg;         // the parts of the jump
    int32_t mJumpPart = 0;      // index of the next part
    bool mIsLanding = false;    // the last motion of the jump is playing
    bool mIsRideDue = false;    // "rideId" changed during the jump: OnRideChange runs at its end
    std::shared_ptr<JumpTween> mJumpCurveTween;
    std::shared_ptr<PositionTween> mJumpStraightTween;
    bool mIsBackToStand = false;    // it rides: its state changes back to Stand in the next Loop
    bool mIsHiddenPassenger = false;
};

}
