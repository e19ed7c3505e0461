#pragma once
#include "entities/PlayerEntity.h"

namespace Orvane {

class HeroData;
class PropData;

// The player's own character. It walks where the joystick points, looks for its targets and reports each of its steps
// to the server. In MULT mode the server calculates the damage, which is only shown here. It is always in view.
class HeroEntity : public PlayerEntity {
public:
    static int32_t ROLL_DIS();    // distance of a roll
    // Factors by which the speed rises.
    static float ADD_SPEED_MULT();      // while sprinting
    static float MOUNT_SPEED_MULT();    // while riding
    static int32_t RUN_AUDIO_ID();      // rows of "sound"
    static int32_t SPEED_RUN_AUDIO_ID();

    void Init() override;
    void Uninit() override;
    void Loop() override;
    void ResetLocalData() override;    // called when another scene begins or this one is cleared
    bool inView() const override { return true; }
    void set_inView(bool) override {}

    // Movement.
    bool CanMove(bool isForce) override;
    void MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) override;
    void StopMove() override;
    void UpdateToPoint(const Vector3& target) override;
    Vector3 OnUpdateMotionOffset(const Vector3& offset, float duration) override;
    void Transmit(int32_t type, const Vector3& scenePos) override;
    bool Ride(int32_t magicType) override;
    bool UnRide() override;
    void AddSpeed(float multiplier);    // replaces the last factor
    void RevertSpeed();
    void ResetAddSpeed();    // applies the factor again if the property "speed" was set meanwhile
    void UpdateRunAudio();

    // Skills.
    bool CanAttack() override;
    bool CanShowSkillEffect() override { return true; }
    PosData* GetNeerTarget(float searchRadius, float searchAngle, bool isCheckHide) override;
    // Only targets in front of the hero.
    PosData* GetNeerByLockSkill(float searchRadius, float searchAngle, bool isCheckHide);
    PosData* GetNeerByUnLock(float searchRadius, float searchAngle, bool isCheckHide);

protected:
    void GenEntityConfig() override;
    std::shared_ptr<VxModel> CreateModel() override;

    // Listeners of the data's nodes.
    void OnHeroStickChange(VxData* node);
    void OnRoll(VxData* node) override;
    void OnBehit(VxData* node) override;
    void OnSoulChange(VxData* node) override;
    void OnJumpIDChange(VxData* node) override;
    void OnSubProfChange(VxData* node) override;

    // Listeners of the bus (ComEvent).
    virtual void OnTriggerAction(int64_t);    // at this key frame the hero may move again
    void OnGameObjectChanged(ValueList args) override;
    void OnMaterialsRead(int64_t value) override;
    void OnMotionKey(int64_t type, int32_t index) override;
    void OnStateChange(int64_t curState) override;
    void OnMovePointEnd(int64_t value) override;
    void OnAttackReady(int64_t skillId) override;
    void OnAttackOver(int64_t) override;

    void OnUseSkill() override;
    void OnRollHandler() override;
    void SetEntityJumpPart(int32_t part) override;
    void OnUpdateMoreMountInfo() override;
    void GenTargetList(AoiSkillData& data) override;
    void OnCheckBox(const CheckBoxStruct& boxData, int32_t step) override;
    void OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) override;

private:
    void StartSprint();
    void EndSprint();
    void ShowFade();    // as a soul and in stealth he is translucent
    void SetMaterialEffectXray();
    void FaceToStick();
    bool IsActionDue() const;    // he is about to begin a skill or roll

    // A target that was found. The kind of entity (rank) counts before the distance.
    struct Target {
        PosData* pos = nullptr;
        int32_t rank = 0;    // 0 is taken first
        float distance = 0;
        void Take(const Target& other);
    };
    struct Targets {
        Target all, inFront;
    };
    Targets FindTargets(float searchRadius, float searchAngle, bool isCheckHide);

    HeroData* mHeroData = nullptr;
    // Something has stopped him, or keeps him from moving: he follows the joystick as soon as he can.
    bool mIsStickDue = false;
    int32_t mRunAudioID = 0;     // the sound of steps that is playing; 0: none
    int32_t mRideSoundId = 0;    // sound of the mount

    // While the speed is raised, mSpeedProps is the bag whose "speed" was changed from mOldSpeed to mRaisedSpeed.
    float mAddSpeed = 0;    // the factor; 0: the speed isn't raised
    float mOldSpeed = 0, mRaisedSpeed = 0;
    Ref<PropData> mSpeedProps;
};

}
