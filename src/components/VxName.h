#pragma once
#include "base/Vector.h"
#include "components/VxComponent.h"
#include "core/GlobalConstant.h"

namespace Orvane {

class RectTransform;

// Keeps the entity's name plate above its head. The plate is a child of GlobalContext::nameParent, with the entity's id
// as its name.
class VxName : public VxComponent {
public:
    VxName() : VxComponent("name") {}
    virtual void UpdatePos(const Vector3& pos);
    virtual void SetVisible(bool isShow);
    virtual void ChangeRelation(bool addOrRemove);    // true: looks the plate up; false: hides and forgets it
    void Reset();
    void UnInit() override;

private:
    Ref<SceneObject> mNameGO;
    Ref<RectTransform> mUITrans;
    Vector2 mLastPos = GlobalConstant::InVisibleV2Position;    // where UpdatePos placed the plate last
    bool mIsHidden = false;                                    // by SetVisible
};

}
