/*
 * Finds the entity's hit capsule on each new model object and, when a hit lands, turns the hit's
 * data into events on the entity's bus. Nothing is drawn here: it is up to the listeners to create
 * the effect, the flash, the shake, the white screen and the blur.
 */
#include "components/VxBehit.h"

#include "components/VxListener.h"
#include "data/ActionConfig.h"
#include "data/EffectData.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

VxBehit::VxBehit() : VxComponent("behit") { ParseColor(ParamConfigHelper::GetString("behitColorPlayer"), mBehitColor); }

bool VxBehit::enabled() const { return mBehitCollider && mBehitCollider->enabled(); }
Bounds VxBehit::bound() const { return mBehitCollider ? mBehitCollider->bounds() : Bounds(); }

void VxBehit::OnUpdateComponent() {
    mBehitCollider = mOriginGameObject->GetComponent<CapsuleCollider>();
    SendEvent(ComEvent::BEHIT_BOX_UPDATE_EVENT, int64_t(0));
}

void VxBehit::HandleEffects(int64_t hitId, const HitBoxStruct* hitBoxData) {
    // An entity that is out of view or hidden asks for nothing, not even for the shake or blur of
    // the whole screen.
    if (!hitBoxData || !inView() || inHide()) return;
    HitBoxStruct box = *hitBoxData;    // a listener may free the original
    auto ask = [&](ValueList args) { SendEvent(ComEvent::SPECIAL_EFFECT_CREATE_EVENT, args); };
    SendEvent(ComEvent::EFFECT_CREATE_EVENT, box.hitEffectId, hitId, int32_t(1));
    // The colour is copied, so a later SetBehitColor doesn't change a flash already asked for.
    ask({SpecialEffect::BehitColor, hitId, std::make_shared<Color>(mBehitColor),
         ParamConfigHelper::GetFloat("behitColorTime")});
    if (box.shakeParams) ask({SpecialEffect::ShakeCamera, hitId, box.shakeParams->id, false});
    if (box.flickParams) ask({SpecialEffect::WhiteScreen, hitId, box.flickParams->duration});
    if (auto& blur = box.blurParams)
        ask({SpecialEffect::RadialBlur, hitId, blur->duration, blur->dist, blur->strength});
}

}
