#pragma once
#include <cstdint>

#include "context/BaseMgr.h"
#include "core/VxKeyValue.h"

namespace Orvane {

class EntityData;
class VxData;

// Listens to the data of all entities in the scene, and sends changes as events to the client and the scripts. It also
// creates and removes the entities that the nodes CreateHandler and DelHandler ask for.
class NotifyMgr : public BaseMgr {
public:
    explicit NotifyMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "NotifyMgr") {}

    void OnInit() override;
    void OnUninit() override;

private:
    void OnDataBind(int64_t id);
    void OnDataUnBind(int64_t id);
    // Calls `call` with each node that it listens to and the listener. Some nodes are only listened to for certain
    // entities; `isAll` includes them anyway.
    template <class Call> void ForNodes(EntityData& data, bool isAll, Call&& call);
    void ToLua(int64_t id, const VxKeyValues& values);

    // Listeners of nodes. They ignore nodes of another class.
    void OnCreateEntity(VxData* node);
    void OnDeadEntity(VxData* node);
    void OnDelEntity(VxData* node);
    void OnFadeHandler(VxData* node);
    void OnLootStateData(VxData* node);
    void OnEntityPosChange(VxData* node);
    void OnHeroForwardChange(VxData* node);
    void OnModelChange(VxData* node);
    void OnEffectChange(VxData* node);
    void OnStateChange(VxData* node);
    void OnPropUpdate(VxData* node);
    void OnHeroBuffUpdate(VxData* node);
    void OnHeroOutlookChange(VxData* node);
    void OnEntityPhaseChange(VxData* node);
    void OnEntityStoryChange(VxData* node);
    void OnSkillCDChange(VxData* node);
    void OnDamageChange(VxData* node);
    bool IsHeros(int64_t hitId) const;    // hitId is the hero's pet or bullet
};

}
