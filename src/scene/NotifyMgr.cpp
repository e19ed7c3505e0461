#include "scene/NotifyMgr.h"

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "data/BaseCoreData.h"
#include "data/BuffConfig.h"
#include "data/BuffData.h"
#include "data/DamageData.h"
#include "data/EffectData.h"
#include "data/EntityConfig.h"
#include "data/EntityHandlers.h"
#include "data/EntityKinds.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/SkillCDData.h"
#include "data/StateData.h"
#include "scene/DataMgr.h"
#include "scene/SceneManager.h"
#include "script/LuaManager.h"

namespace Orvane {

namespace {
    template <class T> T* NodeAs(VxData* node) { return dynamic_cast<T*>(node); }

    bool IsBullet(const EntityData& data) {
        return data.coreData->etype == EntityType::BULLET || data.coreData->etype == EntityType::HERO_BULLET;
    }
    void Push(VxDataType type, const VxKeyValues& values) {
        if (GlobalContext::luaManager) GlobalContext::luaManager->TellData(int32_t(type), values);
    }
}

void NotifyMgr::OnInit() {
    sceneMgr.AddEvent(MgrEvent::OnDataBind, Bind<&NotifyMgr::OnDataBind>(this));
    sceneMgr.AddEvent(MgrEvent::OnDataUnBind, Bind<&NotifyMgr::OnDataUnBind>(this));
}

void NotifyMgr::OnUninit() {
    sceneMgr.RemoveEvent(MgrEvent::OnDataBind, Bind<&NotifyMgr::OnDataBind>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnDataUnBind, Bind<&NotifyMgr::OnDataUnBind>(this));
}

template <class Call> void NotifyMgr::ForNodes(EntityData& data, bool isAll, Call&& call) {
    int32_t etype = data.coreData->etype;
    call(data.createHandler, Bind<&NotifyMgr::OnCreateEntity>(this));
    call(data.dieHandler, Bind<&NotifyMgr::OnDeadEntity>(this));
    call(data.delHandler, Bind<&NotifyMgr::OnDelEntity>(this));
    call(data.fadeHandler, Bind<&NotifyMgr::OnFadeHandler>(this));
    if (!IsBullet(data) && etype != EntityType::OUTLOOK_FIGHT)
        call(data.coreData->posData, Bind<&NotifyMgr::OnEntityPosChange>(this));
    call(data.modelData, Bind<&NotifyMgr::OnModelChange>(this));
    call(data.effect, Bind<&NotifyMgr::OnEffectChange>(this));
    call(data.stateData, Bind<&NotifyMgr::OnStateChange>(this));
    call(data.coreProp, Bind<&NotifyMgr::OnPropUpdate>(this));
    if (FightData* fight = data.AsFight()) {
        call(fight->damage, Bind<&NotifyMgr::OnDamageChange>(this));
        if (isAll || etype == EntityType::HERO || data.IsSingleMode())
            call(fight->skillCDData, Bind<&NotifyMgr::OnSkillCDChange>(this));
        call(fight->changeProp, Bind<&NotifyMgr::OnPropUpdate>(this));
    }
    if (PlayerData* player = data.AsPlayer()) {
        call(player->phaseData, Bind<&NotifyMgr::OnEntityPhaseChange>(this));
        call(player->storyData, Bind<&NotifyMgr::OnEntityStoryChange>(this));
    }
    if (NodeAs<HeroData>(&data)) {
        call(data.outlook, Bind<&NotifyMgr::OnHeroOutlookChange>(this));
        call(data.AsFight()->buffData, Bind<&NotifyMgr::OnHeroBuffUpdate>(this));
        call(data.coreData->forwardData, Bind<&NotifyMgr::OnHeroForwardChange>(this));
    }
    if (auto* loot = NodeAs<LootData>(&data)) call(loot->mLootStateHandler, Bind<&NotifyMgr::OnLootStateData>(this));
}

void NotifyMgr::OnDataBind(int64_t id) {
    Ref<EntityData> data = sceneMgr.GetEntityData(id);
    if (!data) return;
    Life life = this->life();
    auto isOver = [&] { return life.IsOver() || !data || sceneMgr.GetEntityData(id) != data.get(); };
    // Handles what was asked for before this listened.
    OnCreateEntity(data->createHandler.get());
    if (isOver()) return;
    OnDelEntity(data->delHandler.get());
    if (isOver()) return;

    ForNodes(*data, false, [](auto& node, const OnDataNotify& listener) {
        if (node) node->Bind(listener);
    });
    if (sceneMgr.IsHero(id)) sceneMgr.SendEvent(MgrEvent::OnHeroCreate, id);
    if (isOver()) return;
    sceneMgr.SendEvent(MgrEvent::OnRoleCreate, id);
    if (!isOver()) OnStateChange(data->stateData.get());
}

void NotifyMgr::OnDataUnBind(int64_t id) {
    if (EntityData* data = sceneMgr.GetEntityData(id))
        ForNodes(*data, true, [](auto& node, const OnDataNotify& listener) {
            if (node) node->UnBind(listener);
        });
}

void NotifyMgr::ToLua(int64_t id, const VxKeyValues& values) {
    Push(sceneMgr.IsHero(id) ? VxDataType::Hero : VxDataType::Entity, values);
}

// Creating and removing entities. The lists are emptied first, since listeners may ask for more meanwhile.

void NotifyMgr::OnCreateEntity(VxData* node) {
    Ref<CreateHandler> handler = NodeAs<CreateHandler>(node);
    if (!handler) return;
    Life life = this->life();
    for (auto& core : std::exchange(handler->mCreateList, {})) {
        if (!core) continue;
        int64_t id = sceneMgr.CreateEntity(core);
        if (life.IsOver()) return;
        if (id != 0 && handler && core->etype == EntityType::FOLLOW) handler->AddFollow(id);
    }
}

void NotifyMgr::OnDelEntity(VxData* node) {
    auto* handler = NodeAs<DelHandler>(node);
    if (!handler) return;
    Life life = this->life();
    for (int64_t id : std::exchange(handler->mDelList, {})) {
        sceneMgr.RemoveEntity(id);
        if (life.IsOver()) return;
    }
}

void NotifyMgr::OnLootStateData(VxData* node) {
    auto* loot = NodeAs<LootStateHandler>(node);
    if (loot && loot->State() == LootState::Overdue) sceneMgr.RemoveEntity(loot->id());
}

// Events of the scene.

void NotifyMgr::OnDeadEntity(VxData* node) {
    if (auto* death = NodeAs<DieHandler>(node))
        sceneMgr.SendEvent(MgrEvent::OnEntityDead, death->id(), death->killerID());
}

void NotifyMgr::OnFadeHandler(VxData* node) {
    auto* fade = NodeAs<FadeHandler>(node);
    if (fade && fade->faded()) sceneMgr.SendEvent(MgrEvent::OnRoleDeathFadeCompleted, fade->id());
}

void NotifyMgr::OnEffectChange(VxData* node) {
    auto* effect = NodeAs<EffectData>(node);
    if (!effect) return;
    switch (effect->type) {
        case SpecialEffect::WhiteScreen: return sceneMgr.SendEvent(MgrEvent::OnWhiteScreen, effect->dataParams);
        case SpecialEffect::RadialBlur: return sceneMgr.SendEvent(MgrEvent::OnRadialBlur, effect->dataParams);
        case SpecialEffect::ShakeCamera: return sceneMgr.SendEvent(MgrEvent::OnShakeCamera, effect->dataParams);
        default: return;
    }
}

void NotifyMgr::OnHeroOutlookChange(VxData* node) {
    if (NodeAs<OutLookData>(node)) sceneMgr.SendEvent(MgrEvent::OnHeroOutlookChange, ValueList{});
}
void NotifyMgr::OnEntityPhaseChange(VxData* node) {
    if (NodeAs<PropBaseData>(node)) sceneMgr.SendEvent(MgrEvent::OnEntityPhaseChange, node->id());
}
void NotifyMgr::OnEntityStoryChange(VxData* node) {
    if (NodeAs<PropBaseData>(node)) sceneMgr.SendEvent(MgrEvent::OnEntityStoryChange, node->id());
}

// Values that are copied to the scripts.

void NotifyMgr::OnEntityPosChange(VxData* node) {
    if (auto* pos = NodeAs<PosData>(node)) Push(VxDataType::Pos, pos->GetAysnPosData());
}
void NotifyMgr::OnHeroForwardChange(VxData* node) {
    if (auto* forward = NodeAs<ForwardData>(node)) Push(VxDataType::Forward, forward->GetAysnPosData());
}
void NotifyMgr::OnHeroBuffUpdate(VxData* node) {
    if (auto* buffs = NodeAs<BuffData>(node)) Push(VxDataType::HeroBuff, buffs->GetAysnList());
}
void NotifyMgr::OnStateChange(VxData* node) {
    auto* state = NodeAs<StateData>(node);
    if (state && !NodeAs<BulletData>(state->parent())) ToLua(state->id(), state->GetAysnData());
}
void NotifyMgr::OnPropUpdate(VxData* node) {
    auto* props = NodeAs<PropData>(node);
    if (!props) return;
    auto& changed = props->GenAysnList();
    if (!changed.empty()) ToLua(props->id(), changed);
}

void NotifyMgr::OnModelChange(VxData* node) {
    Ref<ModelData> model = NodeAs<ModelData>(node);
    if (!model) return;
    sceneMgr.SendEvent(MgrEvent::OnRoleChange, model->id());
    FightData* fight = model ? FighterOf(NodeAs<EntityData>(model->parent())) : nullptr;
    if (!fight || IsBullet(*fight)) return;
    for (int32_t disguise : {BuffEffectType::CosPlay, BuffEffectType::CosPlayProp})
        if (fight->buffData->IsHaveEffect(disguise)) return;
    auto list = VxKeyValuePool::GetListValue();
    list->UpdateID(model->id());
    list->AddValue("modelId", model->modelId);
    ToLua(model->id(), list->GetList());
    list->Destory();
}

void NotifyMgr::OnSkillCDChange(VxData* node) {
    auto* cd = NodeAs<SkillCDData>(node);
    FightData* fight = cd && cd->cdType != CDHandleType::CLEAR ? FighterOf(NodeAs<EntityData>(cd->parent())) : nullptr;
    if (!fight || NodeAs<BulletData>(fight) || !(NodeAs<HeroData>(fight) || fight->IsSingleMode())) return;
    std::string key = cd->cdType == CDHandleType::SPEED ? NumberText(cd->speed) : std::to_string(cd->skillId);
    auto list = VxKeyValuePool::GetListValue();
    list->UpdateID(cd->id());
    list->AddValue("skillCds", ValueList{Make<VxKeyValue>(key, cd->cdType)});
    ToLua(cd->id(), list->GetList());
    list->Destory();
}

// Damage numbers. Damage between others is only sent in single-player scenes, and isn't shown.

bool NotifyMgr::IsHeros(int64_t hitId) const {
    EntityData* hitter = sceneMgr.GetEntityData(hitId);
    if (!hitter) return false;
    if (hitter->coreData->etype == EntityType::PET) return SceneHelper::IsHeroPet(hitId, hitter);
    auto* bullet = hitter->coreData->etype == EntityType::HERO_BULLET ? NodeAs<BulletData>(hitter) : nullptr;
    return bullet && sceneMgr.IsHero(bullet->belongID());
}

void NotifyMgr::OnDamageChange(VxData* node) {
    auto* damage = NodeAs<DamageData>(node);
    if (!damage) return;
    int64_t id = damage->id(), hitId = damage->hitId;
    auto tell = [&](bool isShown) {
        sceneMgr.SendEvent(MgrEvent::OnRoleDamage, hitId, id, damage->value, int32_t(damage->type), isShown);
    };
    EntityData* target = sceneMgr.GetEntityData(id);
    if (sceneMgr.IsHero(hitId)) {
        bool isBoss = NodeAs<MonsterData>(target) && target->config["monsterType"].AsInt() == MonsterType::BOSS;
        if (damage->isShake && isBoss) sceneMgr.SendEvent(MgrEvent::OnBossBeAttack, id);
        tell(true);
    } else if (sceneMgr.IsHero(id)) {
        if (damage->type == DamageType::HURT || damage->type == DamageType::CRIT) damage->type = DamageType::HERO_HURT;
        tell(true);
    } else if (EntityData* hitter = sceneMgr.GetEntityData(hitId)) {
        bool isPet = hitter->coreData->etype == EntityType::PET;
        if (IsHeros(hitId) && (!isPet || damage->value >= 1)) tell(true);
        else if (sceneMgr.mDataMgr->sceneData().singleScene) tell(false);
    }
}

}
