#pragma once
#include <memory>
#include <optional>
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

// Where an effect hangs: at the entity's own point, or where hits are shown.
enum class BindType : int32_t { Origin, Behit };

// An entity in the world: the view of an EntityData, made of components. EntityMgr creates it by its kind, calls
// `set_id`, InitData and Init, then Loop and LateLoop in each frame, and Uninit when it is removed; the object and its
// components are then kept for the next entity of that kind. BaseEntity.cpp has its life cycle, BaseEntityLook.cpp its
// model, BaseEntityMotion.cpp its motions and effects, BaseEntityMove.cpp its movement.
class BaseEntity : public VxObject {
public:
    BaseEntity();
    ~BaseEntity() override;
    void Construct();    // calls InitComponent and InitListener

    int64_t id() const override { return mId; }
    void set_id(int64_t id) override;
    int32_t entityType() const { return mType; }    // EntityType
    EntityMode mode() const;
    bool mIsNetwork() const;    // in MULT mode: the server decides about it
    virtual bool inView() const { return mInView; }
    virtual void set_inView(bool isInView) { mInView = isInView; }
    EntityData* data() const { return mEntityData.get(); }    // null before InitData and after Uninit
    SceneObject* GetGameObject() const;
    Transform* transform() const;
    Vector3 forward() const;
    Vector3 position() const;
    void set_position(const Vector3& pos) { UpdateToPoint(pos); }
    // By the component's name; null: it has no such component.
    VxComponent* GetComponent(std::string_view comp) const;
    void AddComponent(std::shared_ptr<VxComponent> com) { mComList.push_back(std::move(com)); }
    bool IsModelMotionReady() const { return mMotionReady; }

    // Life cycle.
    virtual void InitData(std::shared_ptr<EntityData> data);
    void Init() override;
    void Uninit() override;
    void Loop() override;
    void LateLoop() override;
    void FetchParts() const;             // asks for the memory that Loop will read: see Fetch.h
    virtual void UpdateComponentId();    // passes the entity's id to its components
    virtual void ResetLocalData() {}     // for the hero, who is kept when the scene changes: ends what it was doing

    // Its state machine. Without one the state is Stand (1), and the other calls do nothing.
    int32_t GetCurState() const;
    void SetCurState(int32_t state);
    bool IsStateOn(int32_t state) const;
    void SetParamValue(int32_t name, FuncParamHandler value);
    template <std::same_as<int64_t> T> void SetParamValue(int32_t name, T value) { SetLongParam(name, value); }
    template <std::same_as<bool> T> void SetParamValue(int32_t name, T value) { SetBoolParam(name, value); }
    bool GetBoolValue(int32_t name) const;
    void AddData(std::string name, Value value);    // stores a value that all states can read
    void PauseSM(bool enable);

    // Looks.
    void SetActive(bool value, bool isForce = false) override;
    virtual void UpdateVisible(bool visible, bool isForce);
    void ChangeModel(int32_t modelId, bool updateAction);
    void UpdateMotionData(std::string path);
    virtual void UpdateOutLook(OutLookData* outlook);
    // Called when the model at `path` can't be loaded; true: a default model is loaded instead.
    virtual bool LoadError(std::string path);
    void LoadComplete(std::string path);    // called when a missing resource has been downloaded
    virtual void ShutDownShadow(bool isClose);
    virtual void UpdateShadow();
    void UpdateFollowList() { OnCreateFollowEntity(); }
    void OnCreateFollowEntity();
    void OnDelFollowEntity();
    virtual void OnEquipEffectChange();
    void ClearEquipEffect();
    void SetMaterialEffect(SpecialEffect effectType, const ValueList& args);
    void SetMaterialEffect(int32_t effectType, const ValueList& args);    // see VxMaterial::SetMaterialEffect

    // Its name.
    virtual bool IsShowName();
    virtual Vector3 GetNamePos() const;
    virtual void UpdateName();
    void AddHudRelation(int32_t hudInstanceId);
    void ClearHudRelations();
    void ChangeNameRelation(bool addOrRemove);

    // Its motions, effects and sounds.
    virtual void PlayMotion(std::string motionName, bool isFix, std::string extraMotionPath);
    // The motion that the model plays for this one; "": none.
    std::string GetFixMotion(const std::string& motionName);
    void AddKeyFrame(KeyFrameType type, float time);
    FlxMap GetActionFrameCfg(std::string_view motionName) const;    // its row of "frame_action", or the one for riders
    FlxMap GetExtraActionFrameCfg(std::string_view motionName) const;    // the row for riders
    virtual bool CanShowSkillEffect();
    BaseEffect* PlayEffect(int32_t effectId, BindType bindType, Transform* parent, bool isLoadWait,
                           int64_t relatedEntityId);
    virtual Transform* GetTargetTransform() { return nullptr; }    // where effects at the target hang
    // Returns the effect's id; 0: none was created.
    int64_t OnCreateEffectToEntity(int32_t effectId, int32_t bindType, bool isLoadWait);
    int64_t OnCreateEffectFaceToPoint(int32_t effectId, int32_t bindType, const Vector3& point, bool isLoadWait);
    void OnRemoveEffectToEntity(int64_t effectId);
    void PlayAudio(int32_t soundId);

    // Movement.
    virtual bool SetPosition(const Vector3& pos);
    virtual bool CanMove(bool isForce);
    virtual bool CanReach(const Vector3& pos);
    virtual void MoveToDir(const Vector3& moveDir, const Vector3& targetPosi, bool faceOn);
    virtual void MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct);
    virtual void UpdateToPoint(const Vector3& target);    // moves the entity there at once, down to the ground
    virtual void OnMoveHandler();                         // starts the move in mMoveData
    virtual void StopMove();
    // Called before the entity is told of another place by the server: ends the way that it is on or is to go. With
    // `goesOn` it walks on until the way to the new place is found, in the next frame.
    virtual void CallOffWay(bool goesOn = false) {
        if (!goesOn) StopMove();
    }
    virtual void OnMovePosNoObstruct(const Vector3& endPos, float roll_time);
    virtual void OnTweenPos(const Vector3& endPos, float roll_time, EaseType type, float dropTweenHeight);
    // Returns the position that the offset leads to.
    virtual Vector3 OnUpdateMotionOffset(const Vector3& offset, float duration);
    virtual void Transmit(int32_t type, const Vector3& scenePos);
    // `isAnim`: turns with rotateSpeed degrees a second, otherwise at once.
    void SetRotation(const Quaternion& rotation, bool isAnim = false, float rotateSpeed = 0);
    void FaceToDirection(const Vector3& uiDirection, bool isAnim = false, float rotateSpeed = 0);
    void FaceToPoint(const Vector3& worldPoint, bool isAnim = false, float rotateSpeed = 0);
    void StopRotationAnim();
    void StopMoveTween();
    void GoTrack(std::string path, Delegate<void(ValueList)> endCallBack);

    // Receive the server's debug drawings, which nothing shows.
    static void SetServerDrawLineData(const std::vector<Vector3>& verts) { (void)verts; }
    static void SetDrawBoxData(const std::vector<Vector3>& verts) { (void)verts; }

protected:
    virtual void GenEntityConfig() = 0;                // fills mConfigData with the entity's config row
    virtual void InitComponent();                      // creates the components; called once for each object
    virtual std::shared_ptr<VxModel> CreateModel();    // called by InitComponent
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
    virtual void OnMaterialsRead(int64_t);
    virtual void OnMotionLoadCompelte(int64_t);
    void OnModelRelease(int64_t);    // the components forget the model object
    // Handles key frame `index` of a motion or bullet that shakes, whitens or blurs the screen; `owner` is the id of
    // the entity that causes it.
    void OnScreenKey(KeyFrameType type, const FlxMap& row, int32_t index, int64_t owner);

    static void TweenLoop(BaseTween* tween);    // moves on a tween that the entity runs itself; null is ignored

    // Appends a component to the list, in whose order all components are called.
    template <class T> T* AddCom(std::shared_ptr<T> com) {
        mComList.push_back(com);
        return com.get();
    }

    // Plays the second motion of its state at this speed or faster, otherwise the first.
    void PlayRunMotion(float quickSpeed);

    struct MoveData {
        MoveType moveType{};
        Vector3 moveDir, targetPos;    // a move along a direction with a zero target has no end
        bool faceOn = false;           // the model turns to where it moves
    };

    std::vector<std::shared_ptr<VxComponent>> mComList;    // all components; the pointers below point into it
    VxModel* mModel = nullptr;
    VxListener* mListener = nullptr;
    VxAudio* mAudio = nullptr;
    VxAnimation* mAnimation = nullptr;
    VxState* mState = nullptr;    // null: this kind has no state machine
    VxMove* mMove = nullptr;
    VxTrack* mTrack = nullptr;
    VxEffect* mEffect = nullptr;
    VxName* mName = nullptr;    // null: this kind has no name plate
    VxHud* mHud = nullptr;
    VxMaterial* mMaterial = nullptr;
    VxMountAnimation* mMountAnimation = nullptr;    // only players have one

    std::shared_ptr<EntityData> mEntityData;
    EntityFlxMap mConfigData;    // its config row. Here and below a row of length 0 is missing.
    FlxMap mModelConfig;         // its row of "model"
    FlxMap mMotionConfig;        // the row of "frame_action" for the motion that is playing
    // Its rows of "frame_action": those of its model, and those for riders.
    FlxVector mActionListConfig, mExtraActionListConfig;
    // The model that these rows belong to; a default model uses those of the model that it replaces.
    int32_t mActionModel = 0;
    std::vector<std::string> mStateMotion;    // motions of the current state
    // Effects of its equipment that are shown; the second is only used in OnEquipEffectChange.
    std::vector<int32_t> mBodyEffect, mBodyEffectRecord;
    int32_t mType = 0;
    PropBaseData* mJumpProp = nullptr;    // property "jumpId": not 0 while it jumps; null without data
    bool mInView = false;
    bool mMotionReady = false;      // the model's motions are loaded
    bool mIsTranslucent = false;    // in stealth, for its friends, or as a soul
    Vector3 mExtraNamePos;          // moves the name up while it rides
    MoveData mMoveData;             // the move that was asked for last
    std::shared_ptr<PositionTween> mPosTween, mMoveTween;
    Vector3 mTweenEndPos;
    int32_t followMoveEffectId = 0;     // effect that it leaves on the ground while it moves; 0: none
    float mFollowinterval = 0;          // frames since the last one
    int32_t mFollowMaxInterval = 10;    // frames between two

private:
    struct EffectPlace;
    // `parent` null: what the row of "effect" says. Nothing without a model to place it at.
    std::optional<EffectPlace> FindEffectPlace(const FlxMap& row, BindType bindType, Transform* parent,
                                               int64_t hitterId);
    void SetLongParam(int32_t name, int64_t value);
    void SetBoolParam(int32_t name, bool value);
    void OnPosTweenChange(Vector3 pos);
    void OnMoveTweenChange(Vector3 pos);
};

}
