#pragma once
#include <optional>

#include "entities/FightEntity.h"

namespace Orvane {

class JumpTween;
class PlayerData;
class PlayerModel;
class PointTween;
enum class JumpTweenType;

// A player: an avatar that rides, sits on its throne, jumps along ways of the scene, and shows how it feels. It follows
// the properties of its data, whoever sets them. What it wears is in PlayerEntity.cpp, what it does in
// PlayerEntityMotion.cpp, and what it sits on in PlayerEntityMount.cpp.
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
    Transform* GetWeekBuddyTransform() override;    // of the weakest of its team among the targets, or its own

    // True: it does so now, or will once the model is there.
    virtual bool Ride(int32_t magicType);    // a MagicType
    virtual bool UnRide();
    virtual bool Throne();
    virtual bool UnThrone(bool needQuitState);    // with it only the state machine is told to leave the throne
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
    void OnUpdateMoreMount(VxData* node);    // of the mount that several share
    void OnThroneMagicChange(VxData* node);
    void OnThroneChange(VxData* node);

    // Listeners of the bus (ComEvent).
    bool OnMotionPlayOver(std::string motionName) override;
    void OnStateChange(int64_t curState) override;
    void OnMotionLoadCompelte(int64_t) override;
    virtual void OnRideLoadComplete(int64_t);
    virtual void OnThroneLoadComplete(int64_t);

    void OnUseSkill() override;
    virtual void OnRollHandler();                                   // the state machine has entered Sprint
    virtual void SetEntityJumpPart(int32_t part) { (void)part; }    // a part of the jump begins
    virtual void OnUpdateMoreMountInfo();
    void EndJump();              // at once, wherever it is
    bool IsPassenger() const;    // on the mount of another, who shows it
    bool IsStory() const;        // it plays in a story, where nobody is hidden
    bool IsOutOfSight() const;
    bool IsTransformed() const;
    // By seat, the driver's first; 0: nobody sits there. None: the mount isn't shared.
    std::optional<std::vector<int32_t>> PassengerProfs() const;

    PlayerData* mPlayerData = nullptr;
    PlayerModel* mPlayerModel = nullptr;    // also mModel
    FlxMap mPlayerConfig;                   // the row of its profession in "player"
    FlxMap mRideModelConfig;                // the row of its mount in "model", from the order on; empty: it has none

private:
    void ListenToProps(bool isOn);
    void PlayStateMotion(size_t index);    // nothing when the state has no such motion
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

    void UpdateThrone();    // who is seated gets it once he is seen, and in his own shape
    void PlayMountMotion();
    bool CanSit() const;    // its state is one of those in which a rider can remain

    FlxVector mJumpCfg;         // the parts of its jump
    int32_t mJumpPart = 0;      // the next one
    bool mIsLanding = false;    // the last motion of the jump plays
    std::shared_ptr<JumpTween> mJumpCurveTween;
    std::shared_ptr<PositionTween> mJumpStraightTween;
    bool mIsBackToStand = false;    // a rider leaves its state once the change to it is complete
    bool mIsHiddenPassenger = false;
};

}
