#include "entities/FollowEntity.h"

#include "components/VxAnimation.h"
#include "components/VxMaterial.h"
#include "components/VxModel.h"
#include "components/VxName.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/TweenUtil.h"
#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "entities/EntityUtil.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    constexpr int32_t FOLLOW_LOOPS = 10;
    constexpr float MAX_WAY = 8;    // metres; a follower that is farther behind is put in its place at once
}

float FollowEntity::FOLLOW_DIS() { return ParamConfigHelper::GetFloat("followDis"); }
float FollowEntity::FOLLOW_GUARD() { return ParamConfigHelper::GetFloat("guardFollow"); }

float FollowEntity::DistanceTo() const {
    if (mShowType == MagicType::DEFENSE) return FOLLOW_DIS();
    return mShowType == MagicType::GUARD ? FOLLOW_GUARD() : 0;
}

void FollowEntity::GenEntityConfig() {
    mConfigData = {};
    int64_t id = mEntityData->coreData->configID;
    FlxMap row = ConfigHelper::GetFlxConfig("magical_list", id);
    mHasRow = row.length() != 0;
    if (!mHasRow) return LogHelper::Error("FollowEntity:GenEntityConfig() can't find id = " + std::to_string(id));
    mShowType = row["showType"].AsInt();
    bool isAside = mShowType == MagicType::DEFENSE || mShowType == MagicType::GUARD;
    mFlowDevPos = isAside ? Vector3(DistanceTo(), 0, 0) : Vector3(0, 0, FOLLOW_DIS());
    mConfigData.modelId = row["model1"].AsInt();
    mConfigData.configId = row["id"].AsInt();
    mConfigData.config = ConfigHelper::GetFlxConfig("model", mConfigData.modelId);
}

void FollowEntity::InitComponent() {
    mAnimation = AddCom(Make<VxAnimation>());
    mListener = AddCom(Make<VxListener>());
    mModel = AddCom(Make<VxModel>());
    mMaterial = AddCom(Make<VxMaterial>());
    mName = AddCom(Make<VxName>());
}

void FollowEntity::Init() {
    mModel->UpdateLayer(GlobalConstant::ENTITY_LAYER_VALUE);
    BaseEntity::Init();
}

void FollowEntity::Uninit() {
    BaseEntity::Uninit();
    mMasterData = {};
    mFollowCount = FOLLOW_LOOPS;
    mMasterSpeed = 0;
}

void FollowEntity::Loop() {
    BaseEntity::Loop();
    if (mEntityData) FollowMaster();
}

bool FollowEntity::SetPosition(const Vector3& pos) {
    mModel->SetPosition(pos, false);
    return true;
}

void FollowEntity::UpdateOutLook(OutLookData* outlook) {
    BaseEntity::UpdateOutLook(outlook);
    std::vector<std::string> motions = EntityUtil::GetMotion(EntityState::Stand);
    if (!motions.empty()) PlayMotion(motions[0], true, "");
}

void FollowEntity::FollowMaster() {
    auto& data = static_cast<FollowData&>(*mEntityData);
    if (!mMasterData) {
        mMasterData = FighterOf(SceneHelper::GetEntityData(data.belongID()));
        if (!mMasterData) return;
    }
    bool isHeroFollow = mMasterData->coreData->etype == EntityType::HERO;
    bool isShown = data.isAirWarShow() && (isHeroFollow || (data.isCanShow() && !mMasterData->isInHide()));
    std::shared_ptr<EntityData> self = mEntityData;
    self->set_isInHide(!isShown);
    if (!isShown || self != mEntityData || !mMasterData) return;

    float speed = mMasterData->propertyData()->GetFloatProp("speed", true);
    if (speed > 0) mMasterSpeed = speed;
    if (mFollowCount-- >= 0) return;
    mFollowCount = FOLLOW_LOOPS;
    StepToMaster(*mMasterData);
}

void FollowEntity::StepToMaster(FightData& master) {
    Vector3 goal = master.coreData->position() + mFlowDevPos;
    float way = Distance(position(), goal);
    if (way <= 0 || !mHasRow) return;
    if (way > MAX_WAY || mMasterSpeed == 0) {
        StopMoveTween();
        SetPosition(goal);
        return;
    }
    bool isStanding = master.stateData->state() == EntityState::Stand;
    if (way < DistanceTo() && !isStanding) return;
    FaceToPoint(goal);
    if (isStanding) OnTweenPos(goal, 2 * way / mMasterSpeed, EaseType::OutQuad, 0);
    else OnTweenPos(goal, way / mMasterSpeed, EaseType::Linear, 0);
}

}
