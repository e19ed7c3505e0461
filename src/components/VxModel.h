#pragma once
#include <vector>

#include "base/Vector.h"
#include "components/VxComponent.h"
#include "data/BuffConfig.h"

namespace Orvane {

class Renderer;
class SkinnedMeshRenderer;

enum class ShadowType : int32_t {
    None,
    Light,    // the model's own renderer casts real-time shadows
    Image     // an object with a picture of a shadow hangs under the model
};

// The visible object of an entity: loads it by path, places and turns it, finds the points that effects and weapons hang
// on. Operations without an object do nothing or give a neutral value; position, rotation and scale wait for the object.
class VxModel : public VxComponent {
public:
    static constexpr const char* SHADOW_PATH = "Prefab/RoleNeed/Common/shadow.prefab";

    explicit VxModel(std::string name = "model") : VxComponent(std::move(name)) {}

    SceneObject* gameobject() const { return mOriginGameObject.get(); }    // null before the first load
    Transform* transform() const { return mTransform.get(); }
    Vector3 position() const;
    Vector3 forward() const;    // of length 1; zero without an object
    Quaternion rotation() const;
    Vector3 TransformDirection(const Vector3& dir) const;
    Transform* GetBone(EffectLocType effectType) const;    // the point that effects of this kind hang on

    virtual void UpdateLayer(int32_t layer);                                     // 0: the layers of the template stay
    void SetShadow(ShadowType t) { mShadowType = t; }                            // counts from the next object on
    void ChangeModelByPath(const std::string& path, bool isNeedGenerateMesh);    // the same path is never loaded again
    virtual void SetInitialParent(Transform* parent);
    void SetIntialTransform(const Vector3& pos, const Quaternion& rot);
    virtual void SetPosition(const Vector3& pos, bool isWorld = true);
    void SetScale(float scaleFactor);
    virtual bool SetVisible(bool isShow);    // false: there is no object yet
    void SetShadowVisible(bool visible);
    void SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed);    // degrees a second
    void StopRotationAnim() { isNeedFixRotation = false; }
    void FaceToPoint(const Vector3& worldPoint, bool isAnim, float rotateSpeed);
    void FaceToDir(const Vector3& uiDirection, bool isAnim, float rotateSpeed);
    void CloseShadow(bool isClose) { mCloseShadow = isClose; }
    void ShutDownShadow(bool isClose) { mIsShutDownShadow = isClose; }

    void UpdatePartState(bool active);    // switches the objects at the attach points
    Transform* GenTransByBone(const std::string& partName, const std::string& boneName);
    void EnableRenderer(bool isShow);
    void UpdateParent();

    void Init() override;
    void UnInit() override;
    void Loop() override;

protected:
    virtual void AfterCreateGameObject() {}    // the object has its parent, and is no part of anything else yet
    virtual void OnArrived(SceneObject*) {}    // last of all that hear of the object; null: it can't be had
    virtual Transform* GetBoneRootTransfrom() { return transform(); }
    virtual void CreateShadowImage();
    virtual void CollectComponent(bool needHideWeaponEff);
    virtual void BeforeReturn() {}    // the object, if there is one, goes back: undoes what was changed in it
    virtual void UpdatePosRot();
    virtual bool LoadComplete(std::string path);    // a resource that was missing has arrived

    static Transform* HolderAt(Transform& bone, const std::string& name);    // its child, made when it is missing

private:
    void LoadOriginGameObject();
    void DestroyOriginGameObject();
    void OnLoaded(SceneObject* go, const std::string& path, int32_t index);
    void OnShadowLoaded(SceneObject* go);

protected:
    std::string mOriginGOPrefabPath;    // of the current object
    int32_t loadIndex = 0;              // model loads begun; an object of an older one goes back
    bool isUninit = false;
    int32_t mLayer = 0;
    Vector3 mCurPos;
    Quaternion mInitialRot, targetRotation;
    bool isNeedFixRotation = false;    // it is turning to targetRotation
    float rotateSpeed = 5;
    float mWaitSetScale = 0;    // for the object that is on its way; 0: none
    ShadowType mShadowType = ShadowType::None;
    Ref<SceneObject> mShadowObj;
    bool mCloseShadow = false, mIsShutDownShadow = false;
    bool mIsVisible = true;
    Ref<SkinnedMeshRenderer> mRender;
    std::vector<Ref<Renderer>> mRenders;
    bool isNeedGenerateMesh = false;
    Ref<Transform> mBackBoneTrans, mHeadBoneTrans, mLeftHandBoneTrans, mRightHandBoneTrans, mHipsBoneTrans,
        mLeftWeaponTrans, mRightWeaponTrans;
};

// That of a bullet: its particles and motions start with it.
class BulletModel : public VxModel {
public:
    void UnInit() override;

protected:
    void AfterCreateGameObject() override;
};

// That of an effect: placed in local coordinates, on its parent's layer, without shadow and attach points.
class EffectModel : public VxModel {
public:
    Delegate<void(SceneObject*)> onArrived;    // its object is set up and still hidden; null: it can't be had

    void SetBindRole(bool bind) { mBindRole = bind; }    // attached to a role, instead of standing in the world
    void UpdateLayer(int32_t layer) override;
    void SetInitialParent(Transform* parent) override;
    void SetPosition(const Vector3& pos, bool isWorld = true) override;
    void UnInit() override;

protected:
    void AfterCreateGameObject() override;
    void OnArrived(SceneObject* go) override { onArrived(go); }
    void CreateShadowImage() override {}
    void CollectComponent(bool needHideWeaponEff) override;
    void UpdatePosRot() override;

    bool mBindRole = false;
};

}
