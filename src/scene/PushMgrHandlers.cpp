// PushMgr: the handlers of the messages.
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/VxKeyValue.h"
#include "data/BaseCoreData.h"
#include "data/FeatureData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "entities/BaseEntity.h"
#include "entities/EntityUtil.h"
#include "net/ProtoHelper.h"
#include "scene/PushMgr.h"
#include "scene/SceneManager.h"

namespace Orvane {

void PushMgr::OnHeroExtraProp(const SpObject& data) {
    if (!data["extraAttr"].IsTable()) return;
    ValueMap values;
    ProtoHelper::Convert2PropDic(data["extraAttr"], values);
    sceneMgr.UpdateHeroExtraProp(values);
}

void PushMgr::OnFightProp(const SpObject& data) {
    if (!data["attr"].IsTable()) return;
    ValueMap values;
    ProtoHelper::Convert2PropDic(data["attr"], values);
    sceneMgr.UpdateFightProps(values, data["eid"].AsLong());
}

void PushMgr::OnChangeScene(const SpObject& data) {
    sceneMgr.ChangeScene(data["sceneId"].AsInt(), ProtoHelper::ToVector3(data["pos"]), data["type"].AsInt(),
                         data["dungeonId"].AsLong());
}

void PushMgr::OnKickOut(const SpObject& data) { GlobalContext::appMgr->OnKickOut(data["type"].AsInt()); }

void PushMgr::OnHeroPositionRevise(const SpObject& data) {
    HeroData* hero = sceneMgr.GetHeroData();
    BaseEntity* entity = hero ? sceneMgr.GetEntity(hero->id()) : nullptr;
    if (!entity) return;
    if (hero->stateData->state() == EntityState::Jump)
        return LogHelper::Warning("Push.OnHeroPositionRevise() ! jump return");
    Vector3 pos = ProtoHelper::ToVector3(data["pos"]);
    entity->set_position(pos);
    LogHelper::Warning("Push.OnHeroPositionRevise() ! pos = " + LogHelper::LogV3(pos));
}

void PushMgr::OnPushDeputyEntity(const SpObject& data) {
    const SpObject& deputies = data["deputyInfo"];
    if (!deputies) return;
    LogHelper::Info(Format("create deputys : {0}", deputies.AsTable().size()));
    Life life = this->life();
    for (auto& [key, record] : deputies.AsTable()) {
        auto core = Make<DeputyCoreData>();
        core->ParsePush(record, 0);
        int64_t id = sceneMgr.CreateEntity(core);
        ValueList skills;
        for (auto& [index, skill] : record["skills"].AsTable())
            skills.push_back(
                Make<VxKeyValue>("skill", Format("{0}-{1}", skill["exprId"].AsInt(), skill["level"].AsInt())));
        if (life.IsOver()) return;
        sceneMgr.SendEvent(MgrEvent::OnDeputyCreate, ValueList{id, skills});
        if (life.IsOver()) return;
    }
}

// Players that the hero may attack in any PK mode, since they have attacked it, and the reverse.

void PushMgr::OnHeroAddFightBack(const SpObject& data) {
    HeroData* hero = sceneMgr.GetHeroData();
    int64_t id = data["eid"].AsLong();
    if (!hero) return;
    hero->AddFightBack(id);
    if (PlayerData* player = PlayerOf(sceneMgr.GetEntityData(id))) {
        player->AddBeFightBack(hero->id());
        sceneMgr.SendEvent(MgrEvent::OnFightBackUpdate, id, true);
    }
}

void PushMgr::OnHeroRemoveFightBack(const SpObject& data) {
    HeroData* hero = sceneMgr.GetHeroData();
    int64_t id = data["eid"].AsLong();
    if (!hero) return;
    hero->RemoveFightBack(id);
    if (PlayerData* player = PlayerOf(sceneMgr.GetEntityData(id))) {
        player->RemoveBeFightBack(hero->id());
        sceneMgr.SendEvent(MgrEvent::OnFightBackUpdate, id, false);
    }
}

void PushMgr::OnHeroAddBeFightBack(const SpObject& data) {
    HeroData* hero = sceneMgr.GetHeroData();
    int64_t id = data["eid"].AsLong();
    if (!hero) return;
    hero->AddBeFightBack(id);
    if (PlayerData* player = PlayerOf(sceneMgr.GetEntityData(id))) player->AddFightBack(hero->id());
}

void PushMgr::OnHeroRemoveBeFightBack(const SpObject& data) {
    HeroData* hero = sceneMgr.GetHeroData();
    if (!hero) return;
    for (int64_t id : ProtoHelper::ToLongArray(data["eids"])) {
        hero->RemoveBeFightBack(id);
        if (PlayerData* player = PlayerOf(sceneMgr.GetEntityData(id))) player->RemoveFightBack(hero->id());
    }
}

void PushMgr::OnFeatureUpdate(const SpObject& data) {
    HeroData* hero = sceneMgr.GetHeroData();
    if (!hero) return;
    auto features = hero->featureData;
    for (int32_t id : ProtoHelper::ToIntArray(data["dels"])) features->RemoveFeature(id);
    for (int32_t id : ProtoHelper::ToIntArray(data["adds"])) features->AddFeature(id, false);
}

// For tests during development.

void PushMgr::OnTestPushData(const SpObject& data) {
    sceneMgr.SendEvent(MgrEvent::OnTestRecvPush,
                       ValueList{data["index"].AsInt(), data["timestamp"].AsLong(), data["guid"].AsString()});
}

// Passes the server's damage to the comparison with the client's. The first message only switches the comparison on.
void PushMgr::OnTestLogAttackInfo(const SpObject& data) {
    if (!sceneMgr.oldAsynMode() || !GlobalConstant::IS_DEBUG_FIGHT) return;
    if (!std::exchange(GlobalConstant::IS_CHECK_FIGHT, true)) return;
    TestDamageInfo info;
    info.eid = data["eid"].AsLong();
    info.damage = data["damage"].AsInt();
    EntityData* target = sceneMgr.GetEntityData(info.eid);
    if (!target || target->mCurProp->GetLongProp("hp") - info.damage <= 0) return;
    info.skillId = data["skillId"].AsInt();
    info.timeSeed = data["timeSeed"].AsInt() + data["index"].AsInt() - 1;
    info.revenge = data["revenge"].AsInt();
    info.shield = data["shield"].AsInt();
    info.isCrit = data["isCrit"].AsBoolean();
    info.isRout = data["isRout"].AsBoolean();
    info.isBlock = data["isBlock"].AsBoolean();
    info.isDodge = data["isDodge"].AsBoolean();
    info.hurtRate = ProtoHelper::ToFloat(data["hurtRate"]);
    info.skillMultiple = ProtoHelper::ToFloat(data["skillMultiple"]);
    EntityUtil::LogDamage(info);
}

}
