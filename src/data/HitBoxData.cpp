#include "data/HitBoxData.h"

#include <algorithm>

#include "base/Borrowed.h"
#include "base/Numbers.h"
#include "context/SceneHelper.h"
#include "core/MathHelper.h"
#include "data/ActionConfig.h"
#include "data/BaseCoreData.h"
#include "data/FightData.h"

namespace Orvane {

Vector3 BaseBoxData::EntityPos() const {
    auto* core = static_cast<BaseCoreData*>(parent());    // boxes are only added to core records
    return core ? core->position() : Vector3();
}

void BaseBoxData::SetBound(const Bounds& box) {
    Vector3 pos = EntityPos();
    mMult = {box.center.x - pos.x, 0, box.center.z - pos.z};
    mBox = box;
    if (SqrLength(mBox.extents) >= 1e-10f) mBox.extents.y += 10;
}

bool BaseBoxData::IsCollide(const Bounds& box) const {
    auto isEmpty = [](const Bounds& b) { return MathHelper::Vector3Equal(b.extents, Vector3(), 1e-4f); };
    return !isEmpty(box) && !isEmpty(mBox) && mBox.Intersects(box);
}

int32_t HurtData::GetDamage(float rate) {
    int32_t share = Floor<int32_t>(float(totalHurt) * rate);
    if (int64_t(restHurt) - share >= 0) {
        restHurt -= share;
        return share;
    }
    int32_t rest = std::exchange(restHurt, 0);
    return rest != 0 ? rest : -1;
}

HitBoxData::HitBoxData() : BaseBoxData(DataDefine::AttackBox) {}

void HitBoxData::AddDamage(int64_t id, int32_t damage, const HitKind& kind) {
    if (!GetDamage(id)) damageList.emplace_back(id, HurtData(damage, kind));
}

HurtData* HitBoxData::GetDamage(int64_t id) {
    auto found = std::ranges::find(damageList, id, &std::pair<int64_t, HurtData>::first);
    return found == damageList.end() ? nullptr : &found->second;
}

void HitBoxData::ClearDamage() {
    auto* core = dynamic_cast<BaseCoreData*>(parent());
    auto* bullet = dynamic_cast<BulletCoreData*>(core);
    bool isBullet = belongType == EntityType::BULLET || belongType == EntityType::HERO_BULLET;
    int64_t hitter = isBullet && bullet ? bullet->belongID : mID;
    auto* entity = core ? dynamic_cast<EntityData*>(core->parent()) : nullptr;
    bool isHidden = !entity || entity->isInHide();

    Borrowed cleared(mCleared);
    cleared->swap(damageList);    // a listener may add new damage
    for (auto& [id, rest] : *cleared) {
        FightData* target = rest.IsHaveDamage() ? FighterOf(SceneHelper::GetEntityData(id)) : nullptr;
        if (!target) continue;
        Hit hit{rest, hitter, rest.restHurt};
        hit.isShake = true;
        hit.isAttackerHide = isHidden;
        target->coreData->behitBox->Damage(std::move(hit));
    }
}

BeHitBoxData::BeHitBoxData() : BaseBoxData(DataDefine::BehitBox) {}

const Bounds& BeHitBoxData::GetBound() {
    mBox.center = EntityPos() + mMult;
    return mBox;
}

const std::string& BeHitBoxData::targetMotion() const {
    static const std::string slight = DEFAULT_MOTION;
    return hitBoxConfig ? hitBoxConfig->targetMotion : slight;
}

void BeHitBoxData::Damage(Hit hit) {
    static_cast<Hit&>(*this) = std::move(hit);
    isShowDamage = true;
    DirtyData();
}

}
