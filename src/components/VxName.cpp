#include "components/VxName.h"

#include <limits>
#include <utility>

#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "core/MathHelper.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/RectTransform.h"
#include "hud/HUDTitleRender.h"

namespace Orvane {

void VxName::Reset() {
    mNameGO = {};
    mUITrans = {};
    mLastPos = GlobalConstant::InVisibleV2Position;
    mIsHidden = false;
}

void VxName::UnInit() {
    SetVisible(false);
    Reset();
}

void VxName::ChangeRelation(bool addOrRemove) {
    constexpr float NOWHERE = std::numeric_limits<float>::infinity();
    if (!addOrRemove && mUITrans) mUITrans->set_anchoredPosition({NOWHERE, NOWHERE});
    Reset();
    if (!addOrRemove || !GlobalContext::nameParent) return;
    Transform* plate = GlobalContext::nameParent->transform.Find(std::to_string(id()));
    mUITrans = plate ? plate->object().GetComponent<RectTransform>() : nullptr;
    if (mUITrans) mNameGO = &plate->object();
}

void VxName::UpdatePos(const Vector3& pos) {
    if (!mUITrans) return;
    Vector3 raised = pos;
    if (GlobalContext::hudTitleRender) raised.y += GlobalContext::hudTitleRender->GetTitleOffsetY(id());
    Vector2 place = WindowHelper::WorldToUIPos(raised);
    if (MathHelper::Vector2Equal(place, mLastPos, 0.01f)) return;
    mLastPos = place;
    mUITrans->set_anchoredPosition(place);
}

void VxName::SetVisible(bool isShow) {
    if (!mNameGO) return;
    // UpdatePos places it again, also if the entity hasn't moved.
    if (isShow && std::exchange(mIsHidden, false)) mLastPos = GlobalConstant::InVisibleV2Position;
    if (mNameGO->activeSelf() == isShow) return;
    if (isShow) return mNameGO->SetActive(true);
    mUITrans->set_anchoredPosition(GlobalConstant::InVisibleV2Position);
    mIsHidden = true;
}

}
