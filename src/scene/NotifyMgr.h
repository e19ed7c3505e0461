#pragma once
#include <cstdint>

#include "core/VxKeyValue.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class EntityData;
class VxData;

// Listens to the data of all entities in the scene, and tells the client and the scripts what changes there. It also
// carries out what data can't do themselves: entities that a node asks for are created, and others removed.
class NotifyMgr : public BaseMgr {
public:
    explicit NotifyMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "NotifyMgr") {}

    void OnInit() override;
    void OnUninit() override;

private:
    void OnDataBind(int64_t id);
    void OnDataUnBind(int64_t id);
    // Calls with each node and its listener. Some are only bound for certain entities; `isAll` gives them anyway.
    template <class Call> void ForNodes(EntityData& data, bool isAll, Call&& call);
    void ToLua(int64_t id, const VxKeyValues& values);

    // Listeners of nodes. Those of another class than the listener's are passed over.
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
    bool IsHeros(int64_t hitId) const;    // his pet or his bullet
};

}
