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

// Tells the view what happens to buffs, one event at a time.
class BuffNotifyData : public VxData {
public:
    BuffNotifyData() : VxData(DataDefine::BuffNotify, true, false) {}
    void Notify(BuffEvent event, int32_t id, int32_t effectID);

    BuffEvent buffEvent{};
    int32_t buffID = 0;
    int32_t effectID = 0;    // to be shown, of the table "effect"; 0: none
};

// The buffs of an entity. In MULT mode the server gives and takes them, and they only run here. In SINGLE mode the client
// decides: then buffs can keep others off, replace them, add up, and end with a hit.
class BuffData : public VxData {
public:
    BuffData() : VxData(DataDefine::Buff, true, false) {}

    void OnCreate() override;
    void Loop() override;
    void Destroy() override;

    bool isSingle() const { return mMode == EntityMode::SINGLE; }
    void SetMode(EntityMode mode);    // what the client gave ends when the server takes over
    void SetCosPlay(bool isCos);

    void AddBuff(const Buff& buff);    // the server's; times are milliseconds
    void AddBuff(int32_t buffId, int32_t layer, int32_t passTime, int32_t duration, int64_t creator);
    void UpdateBuff(int32_t buffId, int32_t layer, int32_t duration, int32_t passTime, int64_t creator);
    void AddBuff(int32_t buffId);           // the client's
    void RemoveBuff(int32_t buffId);        // at once
    void RemoveBuffByType(int32_t type);    // with the next walk
    void ClearData();
    void SetHurtState();    // it was hit
    void DelayExcute();     // fresh properties have come

    bool IsHaveBuff(int32_t buffId, int32_t layer) const;    // layer 0: any
    bool IsHaveBuffType(int32_t type) const;
    bool IsHaveEffect(int32_t effectType) const;                       // one that runs
    std::vector<BuffInfo*> GetEffectList(int32_t effectType) const;    // the buffs with such an effect
    void AddState(int32_t effectType) { ++mStateDic[effectType]; }
    void RemoveState(int32_t effectType);
    int64_t GetLastEnemy() const { return mLastEnemyID; }

    void OnCallBack(BuffEvent event, int32_t buffID, int32_t effectID) { notify->Notify(event, buffID, effectID); }
    void UpdateAllBuffEffect();    // the view shows the effects again
    void DelAllBuffEffect();       // or hides them

    void SetAsyn() { mAsyn.Set(); }
    bool IsNeedAsyn() { return mAsyn.Take(); }
    const VxKeyValues& GetAysnList();    // {id, seconds passed, duration, layer} of each for the scripts

    OrderedMap<int32_t, std::shared_ptr<BuffInfo>> mBuffDic;    // in the order in which they were given
    EntityMode mMode = EntityMode::NONE;
    bool mIsCosPlay = false;                           // the entity is transformed
    std::unordered_map<int32_t, int32_t> mStateDic;    // how many effects of a type run
    std::shared_ptr<BuffNotifyData> notify;
    bool mHurtState = false;    // hit since the last walk
    int64_t mLastEnemyID = 0;

private:
    void CreateBuff(const std::shared_ptr<BuffInfo>& buff, double passTime);
    bool IsRefused(int32_t buffId, int32_t type) const;
    bool CheckMutex(const FlxMap& row);    // makes room in its group, unless one that weighs more is there
    bool IsSpent(const BuffInfo& buff) const;

    Ref<FightData> mSelfData;
    const BuffInfo* mNew = nullptr;    // it begins: its effects may remove all others of its type
    std::vector<int32_t> mRemoveList;
    ScriptList mAysnData;
    AsynTimer mAsyn{0.1};
};

}
