/*
 * Keeps the latest effect request of an entity and decides whether listeners hear of it. Trigger
 * stores type and target first, because IsHero and IsHeroPet read targetID; then it filters by
 * type, and only then copies the parameters and calls DirtyData. A request that is filtered out
 * has still replaced type and targetID.
 */
#include "data/EffectData.h"

#include "context/SceneHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"

namespace Orvane {

void EffectData::OnCreate() {
    if (auto* entity = dynamic_cast<EntityData*>(parent())) entityType = entity->coreData->etype;
}

bool EffectData::IsHero() const {
    return entityType == EntityType::HERO || entityType == EntityType::HERO_BULLET || SceneHelper::IsHero(targetID);
}

bool EffectData::IsHeroPet() const {
    return SceneHelper::IsHeroPet(mID) || SceneHelper::IsHeroPet(targetID) || SceneHelper::IsHeroPet(belongID);
}

void EffectData::Trigger(const ValueList& args) {
    if (args.size() < 2) return;
    type = SpecialEffect(args[0].ToInt());
    targetID = args[1].ToLong();
    bool isForced = args.size() > 3 && args[3].ToBool();
    bool isFelt = true;
    switch (type) {
        case SpecialEffect::WhiteScreen:
        case SpecialEffect::RadialBlur: isFelt = IsHero(); break;
        case SpecialEffect::ShakeCamera: isFelt = isForced || IsHero(); break;
        case SpecialEffect::BehitColor: isFelt = IsHero() || IsHeroPet(); break;
        default: break;
    }
    if (!isFelt) return;
    if (dataParams.empty()) dataParams = {1, 2, 3, 4, 5, 6};
    // args[2] lands in dataParams[0]. args[3] is both the forcing flag for ShakeCamera and
    // dataParams[1].
    for (size_t i = 2; i < args.size() && i < dataParams.size() + 2; ++i) dataParams[i - 2] = args[i];
    DirtyData();
}

}
