#include "scene/HeroMgr.h"

#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/MathHelper.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/EntityHandlers.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "data/SkillCDData.h"
#include "data/StateData.h"
#include "engine/system/Time.h"
#include "entities/EntityUtil.h"
#include "entities/HeroEntity.h"
#include "net/ProtoHelper.h"
#include "net/VxProto.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    constexpr float SAME_DIRECTION = 0.0001f;
    constexpr float FACED = 0.5f;    // difference in degrees at which a turn counts as complete
    bool IsSame(const Vector3& a, const Vector3& b) { return MathHelper::Vector3Equal(a, b, SAME_DIRECTION); }
}

void HeroMgr::OnInit() {
    sceneMgr.AddEvent(MgrEvent::OnHeroCreate, Bind<&HeroMgr::OnHeroCreate>(this));
    sceneMgr.AddEvent(MgrEvent::OnSkillLock, Bind<&HeroMgr::OnSkillLock>(this));
    ProtoHelper::RegProto("skill", Bind<&HeroMgr::OnUseSkillResponse>(this));
    ProtoHelper::RegProto("sprint", Bind<&HeroMgr::OnSprintResponse>(this));
    ProtoHelper::RegProto("transmit", Bind<&HeroMgr::OnTransmitResponse>(this));
    ProtoHelper::RegProto("setVeteranMode", Bind<&HeroMgr::OnSetVeteranMode>(this));
}

void HeroMgr::OnUninit() {
    sceneMgr.RemoveEvent(MgrEvent::OnHeroCreate, Bind<&HeroMgr::OnHeroCreate>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnSkillLock, Bind<&HeroMgr::OnSkillLock>(this));
    Clear();
}

void HeroMgr::OnBefore() {
    Clear();
    if (ParamConfigHelper::GetBool("isOldAsynFight")) sceneMgr.set_oldAsynMode(true);
    else ProtoHelper::ChangeFightAsynMode(false);
}

void HeroMgr::Clear() {
    if (mHeroData) ForNodes(*mHeroData, [](auto& node, const OnDataNotify& listener) { node->UnBind(listener); });
    mHero = {};
    mHeroData = {};
    mCurFace = mPreSendFaceDir = {};
    isClick = isTurnAround = false;
}

template <class Call> void HeroMgr::ForNodes(HeroData& hero, Call&& call) {
    call(hero.clickData, Bind<&HeroMgr::OnHeroClickChange>(this));
    call(hero.stickData, Bind<&HeroMgr::OnHeroStickChange>(this));
    call(hero.aoiSkillData, Bind<&HeroMgr::OnHeroUseSkill>(this));
    call(hero.cosPlayData, Bind<&HeroMgr::OnHeroCosPlayChange>(this));
    call(hero.jumpPartData, Bind<&HeroMgr::OnHeroJumpInPart>(this));
}

void HeroMgr::OnHeroCreate(int64_t) {
    HeroData* hero = sceneMgr.GetHeroData();
    if (!hero) return;
    if (!mHero) mHero = sceneMgr.GetObjectById<HeroEntity>(hero->id());
    if (mHeroData) return;
    mHeroData = hero;
    mCurFace = Normalized(hero->stickData->value);    // the joystick may be held since the last scene
    ForNodes(*hero, [](auto& node, const OnDataNotify& listener) { node->Bind(listener); });
    OnHeroCosPlayChange(hero->cosPlayData.get());
}

void HeroMgr::OnSkillLock(int64_t value) {
    if (mHeroData) mHeroData->isSkillLock = value == 1;
}

void HeroMgr::OnHeroCosPlayChange(VxData* node) {
    auto* form = dynamic_cast<CosPlayData*>(node);
    if (!form) return;
    if (form->beforeID() <= 0) sceneMgr.SendEvent(MgrEvent::OnHeroCosplayRevert, ValueList{});
    else sceneMgr.SendEvent(MgrEvent::OnHeroCosplay, int64_t(form->monsterID()));
}

void HeroMgr::OnHeroJumpInPart(VxData* node) {
    if (auto* jump = dynamic_cast<JumpPartData*>(node))
        sceneMgr.SendEvent(MgrEvent::OnChangeJumpCamera, int64_t(jump->part()) + 1);
}

// Movement.

void HeroMgr::OnHeroClickChange(VxData* node) {
    auto* click = dynamic_cast<ClickData*>(node);
    if (!click) return;
    isClick = true;
    if (click->type == 1) {
        click->targetPos = mCurFace = {};
        Life life = this->life();
        sceneMgr.SendEvent(MgrEvent::OnTouchStop, ValueList{});
        if (!life.IsOver()) sceneMgr.SendEvent(MgrEvent::OnHeroMoveEnd, ValueList{});
        if (!life.IsOver()) TickSendMove(true);
    } else if (click->type == 0) {
        isTurnAround = click->path.size() > 1;
        if (isTurnAround) {
            Vector3 way = click->path[1] - (mHero ? mHero->position() : click->path[0]);
            mCurFace = Normalized({way.x, 0, way.z});    // without height, since the hero stays upright on slopes
        } else if (mHero) {
            mCurFace = mHero->forward();
        }
    }
}

void HeroMgr::OnHeroStickChange(VxData* node) {
    auto* stick = dynamic_cast<StickData*>(node);
    if (!stick) return;
    isClick = false;
    mCurFace = Normalized(stick->value);
    Life life = this->life();
    sceneMgr.SendEvent(MgrEvent::OnTouchStop, ValueList{});
    if (!life.IsOver() && mCurFace == Vector3()) TickSendMove(true);
}

void HeroMgr::OnLoop() {
    if (isClick && mHeroData && mHero) {
        if (mHeroData->clickData->type != 0) {
            mCurFace = {};
        } else {
            isTurnAround = isTurnAround && IsTurning();
            if (!isTurnAround) mCurFace = mHero->forward();
        }
    }
    TickSendMove(false);
    if (GlobalConstant::IS_CHECK_FIGHT) EntityUtil::TickToCheckDamage();
}

// False also if the first corner is so near that the hero passes it before it has turned.
bool HeroMgr::IsTurning() const {
    const std::vector<Vector3>& path = mHeroData->clickData->path;
    if (path.size() < 2 || AngleBetween(mCurFace, mHero->forward()) < FACED) return false;
    return glm::dot(path[1] - mHero->position(), mCurFace) > 0;
}

void HeroMgr::TickSendMove(bool force) {
    if (!mHero || !mHeroData || mHeroData->IsSingleMode()) return;
    int32_t canMove = mHeroData->aoiSkillData->canMove;
    if (canMove == 0 && mHeroData->stateData->state() != EntityState::Run) return;
    if (mHeroData->isDead && !mHeroData->IsSoulState()) {
        mPreSendFaceDir = {};
        return;
    }
    if (!force && Time::realtime() - mAsynTime < MOVE_SEND_INTERVAL) return;
    if (IsSame(mCurFace, {}) && IsSame(mPreSendFaceDir, {})) return;    // the server knows already that the hero stands
    float speed = mHeroData->mCurProp->GetFloatProp("speed", true);
    ProtoHelper::SendMoveData(mHero->position(), NextPlace(mCurFace, speed), speed, canMove, false);
    mAsynTime = Time::realtime();
    mPreSendFaceDir = mCurFace;
}

// Where the hero will be when the next move is sent; its position if it can't get there.
Vector3 HeroMgr::NextPlace(const Vector3& direction, float speed) const {
    Vector3 pos = mHero->position(), end;
    if (IsSame(direction, {})) return pos;
    return EntityUtil::CanReach(pos, pos + direction * (MOVE_SEND_INTERVAL * speed), 0, end) ? end : pos;
}

// Skills.

void HeroMgr::OnHeroUseSkill(VxData* node) {
    auto* skill = dynamic_cast<AoiSkillData*>(node);
    if (!skill || !mHeroData || mHeroData->IsSingleMode() || mHeroData->isLocked) return;
    skill->Send();
    mUseSkill.try_emplace(skill->seed, skill->skillID);
    EntityUtil::LogSkill(" [ hero ] send skill ", *skill);
}

void HeroMgr::OnUseSkillResponse(VxProto& reply) {
    if (!reply.originObj || !reply.originObj["time"]) return;
    int32_t seed = int32_t(reply.originObj["time"].AsLong());
    int32_t skillId = 0;
    int64_t bullet = 0;
    if (auto own = mUseSkill.find(seed); own != mUseSkill.end()) {
        skillId = own->second;
        mUseSkill.erase(own);
    } else {
        bullet = EntityUtil::GetBullet(seed);
        EntityUtil::RemoveBullet(seed);
    }
    if (!mHeroData) return;
    if (reply.IsSuccess()) mHeroData->skillCDData->UpdateWillCdData(skillId, true);
    else if (skillId > 0) ResetSkill(skillId);
    else if (bullet > 0) RemoveBullets(bullet);
}

void HeroMgr::ResetSkill(int32_t skillId) {
    FlxMap row = ConfigHelper::GetFlxConfig("expression_skill", skillId);
    if (row.length() == 0) return;
    auto hero = mHeroData;
    hero->skillCDData->SetCD(skillId, row["skillType"].AsInt() == 1 ? 1 : row["skillCD"].AsFloat());
    if (hero) hero->skillHandler->StopAttack();
}

void HeroMgr::RemoveBullets(int64_t bullet) {
    std::vector<int64_t> around = mHeroData->GetPosData()->GetAroundList(GlobalConstant::ENTITY_OUTTER_DIS);
    for (int64_t id : around) {
        auto* data = dynamic_cast<BulletData*>(sceneMgr.GetEntityData(id));
        if (data && data->coreData->etype == EntityType::HERO_BULLET && data->aoiSkillData->bullet == bullet)
            data->delHandler->AddDelData(id);
    }
}

void HeroMgr::OnSprintResponse(VxProto& reply) {
    if (reply.IsSuccess() || !mHero || !reply.originObj || !reply.originObj["pos"]) return;
    mHero->set_position(ProtoHelper::ToVector3(reply.originObj["pos"]));
}

// If the server agrees, it sends the new place, which unlocks the hero.
void HeroMgr::OnTransmitResponse(VxProto& reply) {
    if (reply.IsSuccess() || !mHeroData || !mHeroData->isAwaitingPlace) return;
    mHeroData->isLocked = mHeroData->isAwaitingPlace = false;
}

void HeroMgr::OnSetVeteranMode(VxProto& reply) {
    if (reply.IsSuccess() && reply.originObj && reply.originObj["mode"])
        sceneMgr.set_oldAsynMode(reply.originObj["mode"].AsBoolean());
}

}
