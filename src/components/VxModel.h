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
    Light,    // the model's renderers cast real-time shadows
    Image     // an object with a picture of a shadow hangs under the model
};

// The visible object of an entity: loads it by path, places and turns it, and finds the points on which effects and
// weapons hang. Without an object, operations do nothing and getters return zero; position, rotation and scale are
// applied once the object is loaded.
class VxModel : public VxComponent {
public:
    static constexpr const char* SHADOW_PATH = "Prefab/RoleNeed/Common/shadow.prefab";

    explicit VxModel(std::string name = "model") : VxComponent(std::move(name)) {}

    SceneObject* gameobject() const { return mOriginGameObject.get(); }    // null until a model has been loaded
    Transform* transform() const { return mTransform.get(); }
    Vector3 position() const;
    Vector3 forward() const;    // of length 1; zero without an object
    Quaternion rotation() const;
    Vector3 TransformDirection(const Vector3& dir) const;
    Transform* GetBone(EffectLocType effectType) const;    // the point on which effects of this kind hang

    virtual void UpdateLayer(int32_t layer);             // 0: the object keeps the layers of its template
    void SetShadow(ShadowType t) { mShadowType = t; }    // takes effect with the next object
    void ChangeModelByPath(const std::string& path, bool isNeedGenerateMesh);    // does nothing if the path is the same
    virtual void SetInitialParent(Transform* parent);
    void SetIntialTransform(const Vector3& pos, const Quaternion& rot);
    virtual void SetPosition(const Vector3& pos, bool isWorld = true);
    void SetScale(float scaleFactor);
    virtual bool SetVisible(bool isShow);    // false: there is no object yet
    void SetShadowVisible(bool visible);
    // `isAnim`: turns with rotateSpeed degrees a second, otherwise at once.
    void SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed);
    void StopRotationAnim() { isNeedFixRotation = false; }
    void FaceToPoint(const Vector3& worldPoint, bool isAnim, float rotateSpeed);
    void FaceToDir(const Vector3& uiDirection, bool isAnim, float rotateSpeed);
    void CloseShadow(bool isClose) { mCloseShadow = isClose; }
    void ShutDownShadow(bool isClose) { mIsShutDownShadow = isClose; }

    void UpdatePartState(bool active);    // shows or hides the objects that hang on the attach points
    Transform* GenTransByBone(const std::string& partName, const std::string& boneName);
    void EnableRenderer(bool isShow);
    void UpdateParent();

    void Init() override;
    void UnInit() override;
    void Loop() override;

protected:
    virtual void AfterCreateGameObject() {}    // called when the new object has its parent, before listeners are told
    virtual void OnArrived(SceneObject*) {}    // called after all listeners; null if the object can't be loaded
    virtual Transform* GetBoneRootTransfrom() { return transform(); }
    virtual void CreateShadowImage();
    virtual void CollectComponent(bool needHideWeaponEff);
    // Called before the object is returned to the cache: undo here what was changed in it.
    virtual void BeforeReturn() {}
    virtual void UpdatePosRot();
    virtual bool LoadComplete(std::string path);    // called when a missing resource has been downloaded

    // The child of `bone` with this name; created if it is missing.
    static Transform* HolderAt(Transform& bone, const std::string& name);

private:
    void LoadOriginGameObject();
    void DestroyOriginGameObject();
    void OnLoaded(SceneObject* go, const std::string& path, int32_t index);
    void OnShadowLoaded(SceneObject* go);

protected:
    std::string mOriginGOPrefabPath;    // path of the current object
    int32_t loadIndex = 0;              // counts the loads of models; the object of an older load is returned
    bool isUninit = false;
    int32_t mLayer = 0;
    Vector3 mCurPos;
    Quaternion mInitialRot, targetRotation;
    bool isNeedFixRotation = false;    // the model is turning towards targetRotation
    float rotateSpeed = 5;
    float mWaitSetScale = 0;    // scale for the object that is loading; 0: none was set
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

// The model of a bullet: starts its particles and motions when it is loaded.
class BulletModel : public VxModel {
public:
    void UnInit() override;

protected:
    void AfterCreateGameObject() override;
};

// The model of an effect: placed in local coordinates, on the layer of its parent, without shadow and attach points.
class EffectModel : public VxModel {
public:
    // Called when the object is ready and still hidden; null if it can't be loaded.
    Delegate<void(SceneObject*)> onArrived;

    void SetBindRole(bool bind) { mBindRole = bind; }    // true: it is attached to an entity and moves with it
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
