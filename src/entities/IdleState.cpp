#include "entities/IdleState.h"

#include "context/SceneHelper.h"
#include "core/RandomHelper.h"
#include "data/BaseCoreData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "engine/system/Time.h"
#include "entities/StateParam.h"

namespace Orvane {

void IdleState::Init(StateMachine& fsm) {
    EntityData* data = Data(fsm);
    if (!data || data->config.length() == 0) return;
    switch (data->coreData->etype) {
        case EntityType::MONSTER:
        case EntityType::NPC:
        case EntityType::PET:
            mShowInterval = RandomHelper::RandomFloat(8, 5);
            mShowPro = data->config["showProbability"].AsInt();
            return;
        case EntityType::PLAYER:
        case EntityType::HERO:
            mShowInterval = RandomHelper::RandomFloat(12, 6);
            mShowPro = 100;
            return;
        default: return;
    }
}

void IdleState::EnterState(StateMachine& fsm) {
    mStandTime = Time::now();
    Set(fsm, {StateParam::PARAM_NO_MOVE, StateParam::PARAM_RIGIDITY, StateParam::PARAM_RIGIDITY_SLIGHT}, false);
}

void IdleState::Excute(StateMachine& fsm) {
    if (mShowPro <= 0 || !IsShowDue()) return;
    EntityData* data = Data(fsm);
    if (!data) return;
    FightData* fighter = data->AsFight();
    if (!fighter) return CheckShow(fsm);
    if (PlayerData* player = data->AsPlayer()) {
        if (player->isThrone || (player->isRide && player->coreProp->GetIntProp("throneMagicId") <= 0)) return;
    }
    if (!fighter->IsFightState()) CheckShowOrThrone(fsm);
}

bool IdleState::IsShowDue() const { return Time::now() - mStandTime >= mShowInterval; }

bool IdleState::CheckStandTime() {
    if (!IsShowDue()) return false;
    mStandTime = Time::now();
    return true;
}

bool IdleState::DrawShow() {
    return mShowPro > 0 && CheckStandTime() && (mShowPro == 100 || mShowPro >= RandomHelper::RandomInt(100, 0));
}

void IdleState::CheckShow(StateMachine& fsm) {
    if (DrawShow()) Set(fsm, {StateParam::PARAM_SHOW}, true);
}

void IdleState::CheckShowOrThrone(StateMachine& fsm) {
    if (!DrawShow()) return;
    if (PlayerData* player = PlayerOf(Data(fsm))) {
        PropData& prop = *player->coreProp;
        if (prop.GetLongProp("driverId") != 0 || prop.GetIntProp("driverMagicalId") != 0) return;
        if (prop.GetIntProp("throneMagicId") > 0 && !SceneHelper::IsBanInScene(VxBanType::NoThrone))
            return Set(fsm, {StateParam::PARAM_THRONE}, true);
    }
    Set(fsm, {StateParam::PARAM_SHOW}, true);
}

}
