#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "components/VxListener.h"
#include "core/Condition.h"
#include "core/VxObject.h"
#include "data/EffectData.h"
#include "data/EntityConfig.h"
#include "data/EntityHandlers.h"
#include "data/KeyFrameType.h"
#include "resources/FlxValue.h"

namespace Orvane {

class BaseEffect;
class BaseTween;
class EntityData;
class OutLookData;
class PositionTween;
class PropBaseData;
class VxAnimation;
class VxAudio;
class VxEffect;
class VxHud;
class VxMaterial;
class VxModel;
class VxMountAnimation;
class VxMove;
class VxName;
class VxState;
class VxTrack;
enum class EaseType;

enum class BindType : int32_t { Origin, Behit };    // an effect of the entity's own, or that of a hit

// What stands, walks and fights in the world: the view of an EntityData, made of components. EntityMgr creates it by
// its kind, calls `set_id`, InitData and Init, then Loop and LateLoop in each frame, and Uninit when it goes; the
// object and its components then wait for the next of its kind. It lives in BaseEntity.cpp, plays in
// BaseEntityMotion.cpp and walks in BaseEntityMove.cpp.
class BaseEntity : public VxObject {
public:
    BaseEntity();
    ~BaseEntity() override;
    void Construct();    // InitComponent, InitListener

    int64_t id() const override { return mId; }
    void set_id(int64_t id) override;
    int32_t entityType() const { return mType; }    // EntityType
    EntityMode mode() const;
    bool mIsNetwork() const;    // the server decides about it
    virtual bool inView() const { return mInView; }
    virtual void set_inView(bool isInView) { mInView = isInView; }
    EntityData* data() const { return mEntityData.get(); }    // null before InitData and after Uninit
    SceneObject* GetGameObject() const;
    Transform* transform() const;
    Vector3 forward() const;
    Vector3 position() const;
    void set_position(const Vector3& pos) { UpdateToPoint(pos); }
    VxComponent* GetComponent(std::string_view comp) const;    // by its name; null: it has none
    void AddComponent(std::shared_ptr<VxComponent> com) { mComList.push_back(std::move(com)); }
    bool IsModelMotionReady() const { return mMotionReady; }

    // Life cycle.
    virtual void InitData(std::shared_ptr<EntityData> data);
    void Init() override;
    void Uninit() override;
    void Loop() override;
    void LateLoop() override;
    virtual void UpdateComponentId();    // the components take the entity's id
    virtual void ResetLocalData() {}     // of the hero, who stays when the scene changes: what he was doing ends

    // Its state machine; without one it stands (state 1), and the rest does nothing.
    int32_t GetCurState() const;
    void SetCurState(int32_t state);
    bool IsStateOn(int32_t state) const;
    void SetParamValue(int32_t name, FuncParamHandler value);
    template <std::same_as<int64_t> T> void SetParamValue(int32_t name, T value) { SetLongParam(name, value); }
    template <std::same_as<bool> T> void SetParamValue(int32_t name, T value) { SetBoolParam(name, value); }
    bool GetBoolValue(int32_t name) const;
    void AddData(std::string name, Value value);    // what the states share
    void PauseSM(bool enable);

    // Looks.
    void SetActive(bool value, bool isForce = false) override;
    virtual void UpdateVisible(bool visible, bool isForce);
    void ChangeModel(int32_t modelId, bool updateAction);
    void UpdateMotionData(std::string path);
    virtual void UpdateOutLook(OutLookData* outlook);
    virtual bool LoadError(std::string path);    // the model at `path` can't be had; true: a default one comes
    void LoadComplete(std::string path);         // a resource that was missing has arrived
    virtual void ShutDownShadow(bool isClose);
    virtual void UpdateShadow();
    void UpdateFollowList() { OnCreateFollowEntity(); }
    void OnCreateFollowEntity();
    void OnDelFollowEntity();
    virtual void OnEquipEffectChange();
    void ClearEquipEffect();
    void SetMaterialEffect(SpecialEffect effectType, const ValueList& args);
    void SetMaterialEffect(int32_t effectType, const ValueList& args);    // a preset of VxMaterial

    // Its name.
    virtual bool IsShowName();
    virtual Vector3 GetNamePos() const;
    virtual void UpdateName();
    void AddHudRelation(int32_t hudInstanceId);
    void ClearHudRelations();
    void ChangeNameRelation(bool addOrRemove);

    // Its motions, effects and sounds.
    virtual void PlayMotion(std::string motionName, bool isFix, std::string extraMotionPath);
    std::string GetFixMotion(const std::string& motionName);    // "": the model has neither it nor one in its place
    void AddKeyFrame(KeyFrameType type, float time);
    FlxMap GetActionFrameCfg(std::string_view motionName) const;         // its action row, or else a rider's
    FlxMap GetExtraActionFrameCfg(std::string_view motionName) const;    // a rider's
    virtual bool CanShowSkillEffect();
    BaseEffect* PlayEffect(int32_t effectId, BindType bindType, Transform* parent, bool isLoadWait,
                           int64_t relatedEntityId);
    virtual Transform* GetTargetTransform() { return nullptr; }    // what effects at the target hang on
    int64_t OnCreateEffectToEntity(int32_t effectId, int32_t bindType, bool isLoadWait);    // its instance; 0: none
    int64_t OnCreateEffectFaceToPoint(int32_t effectId, int32_t bindType, const Vector3& point, bool isLoadWait);
    void OnRemoveEffectToEntity(int64_t effectId);
    void PlayAudio(int32_t soundId);

    // Movement.
    virtual bool SetPosition(const Vector3& pos);
    virtual bool CanMove(bool isForce);
    virtual bool CanReach(const Vector3& pos);
    virtual void MoveToDir(const Vector3& moveDir, const Vector3& targetPosi, bool faceOn);
    virtual void MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct);
    virtual void UpdateToPoint(const Vector3& target);    // at once, onto the ground
    virtual void OnMoveHandler();                         // carries out the move that was asked for
    virtual void StopMove();
    virtual void OnMovePosNoObstruct(const Vector3& endPos, float roll_time);
    virtual void OnTweenPos(const Vector3& endPos, float roll_time, EaseType type, float dropTweenHeight);
    virtual Vector3 OnUpdateMotionOffset(const Vector3& offset, float duration);    // where it leads
    virtual void Transmit(int32_t type, const Vector3& scenePos);
    void SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed);    // degrees a second
    void FaceToDirection(const Vector3& uiDirection, bool isAnim, float rotateSpeed);
    void FaceToPoint(const Vector3& worldPoint, bool isAnim, float rotateSpeed);
    void StopRotationAnim();
    void StopMoveTween();
    void GoTrack(std::string path, Delegate<void(ValueList)> endCallBack);

    // The server's debug drawing: for a debug drawer, which no entity has.
    static void SetServerDrawLineData(const std::vector<Vector3>& verts) { (void)verts; }
    static void SetDrawBoxData(const std::vector<Vector3>& verts) { (void)verts; }

protected:
    virtual void GenEntityConfig() = 0;                // fills mConfigData with the row of the kind
    virtual void InitComponent();                      // once in the life of the object; kinds have their own sets
    virtual std::shared_ptr<VxModel> CreateModel();    // for that
    virtual void InitListener();

    // Listeners of the data's nodes.
    virtual void OnRotateChange(VxData* node);
    virtual void OnFly(VxData* node);
    virtual void OnInHideChange(VxData* node);
    virtual void OnEffectChange(VxData* node);
    virtual void OnMove(VxData* node);
    virtual void OnBehit(VxData* node) { (void)node; }
    void OnChangeOutLook(VxData* node);

    // Listeners of the bus (ComEvent).
    virtual void OnGameObjectChanged(ValueList args);
    virtual void OnMotionKey(int64_t type, int32_t index);
    virtual bool OnMotionPlayOver(std::string motionName);
    bool OnMotionBreak(std::string motionName);
    virtual void OnStateChange(int64_t curState);
    virtual void OnMovePointEnd(int64_t);
    virtual void OnMoveDirEnd(int64_t);
    virtual void OnForward(ValueList args);
    void OnCreateBehitEffect(int32_t effectId, int64_t hitId, int32_t type);
    virtual void OnCreattSpecialEffect(ValueList args);
    virtual void OnFaded(int64_t);
    virtual void OnRenderChanged(int64_t);
    virtual void OnMotionLoadCompelte(int64_t);
    void OnModelRelease(int64_t);    // the components let go of the model object
    // Shakes, whitens or blurs the screen at key frame `index` of an action or bullet; `owner` is who does it.
    void OnScreenKey(KeyFrameType type, const FlxMap& row, int32_t index, int64_t owner);

    static void TweenLoop(BaseTween* tween);    // one step of a tween that the entity runs itself; null: nothing

    // Makes a component and appends it to the list, in whose order all components are called.
    template <class T> T* AddCom(std::shared_ptr<T> com) {
        mComList.push_back(com);
        return com.get();
    }

    void PlayRunMotion(float quickSpeed);    // the second motion of its state from that speed on, else the first

    struct MoveData {
        MoveType moveType{};
        Vector3 moveDir, targetPos;    // the target of a direction move may be zero: it has no end
        bool faceOn = false;           // a direction move also turns the model
    };

    std::vector<std::shared_ptr<VxComponent>> mComList;    // the rest are in it
    VxModel* mModel = nullptr;
    VxListener* mListener = nullptr;
    VxAudio* mAudio = nullptr;
    VxAnimation* mAnimation = nullptr;
    VxState* mState = nullptr;    // null: the kind has no state machine
    VxMove* mMove = nullptr;
    VxTrack* mTrack = nullptr;
    VxEffect* mEffect = nullptr;
    VxName* mName = nullptr;    // null: the kind has no name plate
    VxHud* mHud = nullptr;
    VxMaterial* mMaterial = nullptr;
    VxMountAnimation* mMountAnimation = nullptr;    // players have one

    std::shared_ptr<EntityData> mEntityData;
    EntityFlxMap mConfigData;    // the row of its kind. A row of length 0 is missing, as are all rows here.
    FlxMap mModelConfig;         // the row of "model"
    FlxMap mMotionConfig;        // the action row of the motion that is playing
    FlxVector mActionListConfig, mExtraActionListConfig;    // the rows of "frame_action" for its model, and a rider's
    int32_t mActionModel = 0;    // whose they are; a default model plays those of the one that it stands in for
    std::vector<std::string> mStateMotion;                  // the motions of the state entered last
    std::vector<int32_t> mBodyEffect, mBodyEffectRecord;    // effects of its equipment
    int32_t mType = 0;
    PropBaseData* mJumpProp = nullptr;    // "jumpId", while there are data: it is on its way through the air
    bool mInView = false;
    bool mMotionReady = false;    // the model's motions are there
    Vector3 mExtraNamePos;        // riders are higher
    MoveData mMoveData;           // the move that was asked for
    std::shared_ptr<PositionTween> mPosTween, mMoveTween;
    Vector3 mTweenEndPos;
    int32_t followMoveEffectId = 0;                          // dropped on the ground while it moves; 0: none
    int32_t mFollowinterval = 0, mFollowMaxInterval = 10;    // loops

private:
    void SetLongParam(int32_t name, int64_t value);
    void SetBoolParam(int32_t name, bool value);
    void OnPosTweenChange(Vector3 pos);
    void OnMoveTweenChange(Vector3 pos);
};

}
