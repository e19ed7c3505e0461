#pragma once
#include <unordered_map>

#include "base/OrderedMap.h"
#include "core/VxData.h"
#include "data/AsynTimer.h"
#include "data/BuffInfo.h"
#include "data/ScriptList.h"
#include "data/StandingWalk.h"

namespace Orvane {

struct Buff;

// The last thing that happened to a buff. The entity's view listens and shows effects; it is called for each event, at
// once.
class BuffNotifyData : public VxData {
public:
    BuffNotifyData() : VxData(DataDefine::BuffNotify, true, false) {}
    void Notify(BuffEvent event, int32_t id, int32_t effectID);

    BuffEvent buffEvent{};
    int32_t buffID = 0;
    int32_t effectID = 0;    // row of "effect" to show; 0: none
};

// The buffs of an entity. In MULT mode the server adds and removes them, and the client only runs their effects. In
// SINGLE mode the client decides itself which buffs exclude or replace each other and when one ends.
class BuffData : public VxData {
public:
    BuffData() : VxData(DataDefine::Buff, true, false) {}

    void OnCreate() override;
    void Loop() override;
    void Destroy() override;

    bool isSingle() const { return mMode == EntityMode::SINGLE; }
    void SetMode(EntityMode mode);    // from SINGLE to MULT the buffs that the client gave end
    void SetCosPlay(bool isCos);

    void AddBuff(const Buff& buff);    // for buffs from the server; times are milliseconds
    void AddBuff(int32_t buffId, int32_t layer, int32_t passTime, int32_t duration, int64_t creator);
    void UpdateBuff(int32_t buffId, int32_t layer, int32_t duration, int32_t passTime, int64_t creator);
    void AddBuff(int32_t buffId);           // for buffs that the client gives; only in SINGLE mode
    void RemoveBuff(int32_t buffId);        // at once
    void RemoveBuffByType(int32_t type);    // in the next Loop
    void ClearData();
    void SetHurtState();    // called when its owner is hit; buffs that end with a hit end in the next Loop
    void DelayExcute();     // called when the server has sent the full properties: effects that waited for them act

    bool IsHaveBuff(int32_t buffId, int32_t layer) const;    // layer 0: with any number of layers
    bool IsHaveBuffType(int32_t type) const;
    bool IsHaveEffect(int32_t effectType) const;                       // whether such a state counts now: see AddState
    std::vector<BuffInfo*> GetEffectList(int32_t effectType) const;    // all buffs that have such an effect
    void AddState(int32_t effectType) { ++mStateDic[effectType]; }
    void RemoveState(int32_t effectType);
    int64_t GetLastEnemy() const { return mLastEnemyID; }

    void OnCallBack(BuffEvent event, int32_t buffID, int32_t effectID) { notify->Notify(event, buffID, effectID); }
    void UpdateAllBuffEffect();    // tells the view to show again what each buff shows when it is given
    // The same for the effects that last as long as their buff; only for this row of "effect", unless it is 0.
    void ShowLastingEffects(int32_t effectId = 0);
    void DelAllBuffEffect();    // tells the view to hide the effects of all buffs

    void SetAsyn() { mAsyn.Set(); }
    bool IsNeedAsyn() { return mAsyn.Take(); }
    const VxKeyValues& GetAysnList();    // for the scripts, of each buff {id, seconds passed, duration, layer}

    OrderedMap<int32_t, std::shared_ptr<BuffInfo>> mBuffDic;    // in the order in which they were given
    EntityMode mMode = EntityMode::NONE;
    bool mIsCosPlay = false;                           // the entity is transformed
    std::unordered_map<int32_t, int32_t> mStateDic;    // how many effects of each type are running
    std::shared_ptr<BuffNotifyData> notify;
    bool mHurtState = false;    // hit since the last Loop
    int64_t mLastEnemyID = 0;

private:
    void CreateBuff(const std::shared_ptr<BuffInfo>& buff, double passTime);
    bool IsRefused(int32_t buffId, int32_t type) const;
    // Removes a lighter buff with the same mutexId; false if a heavier one is there.
    bool CheckMutex(const FlxMap& row);
    bool IsSpent(const BuffInfo& buff) const;

    Ref<FightData> mSelfData;
    // The buff that is starting: its effects may remove all others of its type, but not itself.
    const BuffInfo* mNew = nullptr;
    std::vector<int32_t> mRemoveList;
    ScriptList mAysnData;
    AsynTimer mAsyn{0.1};
};

}
