#pragma once
#include "entities/PlayerEntity.h"

namespace Orvane {

class HeroData;
class PropData;

// The player at this machine. He goes where the joystick points, looks for his targets and tells the server of each of
// his steps. Where the server decides, it also deals the damage: here he only shows it. He is always in view.
class HeroEntity : public PlayerEntity {
public:
    static int32_t ROLL_DIS();    // how far he rolls
    // His speed rises by these factors of it.
    static float ADD_SPEED_MULT();      // when he sprints
    static float MOUNT_SPEED_MULT();    // when he rides
    static int32_t RUN_AUDIO_ID();      // rows of "sound"
    static int32_t SPEED_RUN_AUDIO_ID();

    void Init() override;
    void Uninit() override;
    void ResetLocalData() override;    // another scene begins, or this one is cleared
    bool inView() const override { return true; }
    void set_inView(bool) override {}

    // Movement.
    bool CanMove(bool isForce) override;
    void MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) override;
    void StopMove() override;
    Vector3 OnUpdateMotionOffset(const Vector3& offset, float duration) override;
    void Transmit(int32_t type, const Vector3& scenePos) override;
    bool Ride(int32_t magicType) override;
    bool UnRide() override;
    void AddSpeed(float multiplier);    // in place of the last one
    void RevertSpeed();
    void ResetAddSpeed();    // once more, if his speed has been told anew
    void UpdateRunAudio();

    // His skills.
    bool CanAttack() override;
    bool CanShowSkillEffect() override { return true; }
    PosData* GetNeerTarget(float searchRadius, float searchAngle, bool isCheckHide) override;
    PosData* GetNeerByLockSkill(float searchRadius, float searchAngle, bool isCheckHide);    // only in front of him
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
    virtual void OnTriggerAction(int64_t);    // he may move again
    void OnGameObjectChanged(ValueList args) override;
    void OnRenderChanged(int64_t value) override;
    void OnMotionKey(int64_t type, int32_t index) override;
    void OnStateChange(int64_t curState) override;
    void OnMovePointEnd(int64_t value) override;
    void OnAttackOver(int64_t) override;

    void OnUseSkill() override;
    void OnRollHandler() override;
    void SetEntityJumpPart(int32_t part) override;
    void OnUpdateMoreMountInfo() override;
    void GenTargetList(AoiSkillData& data, const CheckBoxStruct& boxData) override;
    void OnCheckBox(const CheckBoxStruct& boxData, int32_t step) override;
    void OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) override;

private:
    void StartSprint();
    void EndSprint();
    void ShowFade();    // as a soul he is translucent
    void SetMaterialEffectXray();
    void FaceToStick();

    // The nearest of the kind that matters most, among those around him.
    struct Target {
        PosData* pos = nullptr;
        int32_t rank = 0;    // 0 matters most
        float distance = 0;
        void Take(const Target& other);
    };
    struct Targets {
        Target all, inFront;
    };
    Targets FindTargets(float searchRadius, float searchAngle, bool isCheckHide);

    HeroData* mHeroData = nullptr;
    int32_t mRunAudioID = 0;     // the sound of his steps that is heard; 0: none
    int32_t mRideSoundId = 0;    // that of his mount

    // His speed is raised by a factor: in that bag of properties from the old to the new value.
    float mAddSpeed = 0;    // the factor; 0: it isn't raised
    float mOldSpeed = 0, mRaisedSpeed = 0;
    Ref<PropData> mSpeedProps;
};

}
