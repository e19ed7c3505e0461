#include "data/BuffData.h"

#include <algorithm>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/FightData.h"
#include "data/PropData.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    constexpr float SECONDS = 0.001f;    // a millisecond in seconds
}

void BuffNotifyData::Notify(BuffEvent event, int32_t id, int32_t effect) {
    buffEvent = event;
    buffID = id;
    effectID = effect;
    DirtyData();
}

void BuffData::OnCreate() {
    mSelfData = dynamic_cast<FightData*>(parent());
    mMode = mSelfData->GetMode();
    AddData(notify = Make<BuffNotifyData>());
    SetAsyn();
}

void BuffData::Loop() {
    VxData::Loop();
    if (!mBuffDic.empty()) AskForLoop();
    ForEachStanding(mBuffDic, [&](BuffInfo& buff) {
        buff.Loop(mIsCosPlay);
        if (buff.mode == EntityMode::SINGLE && (!isSingle() || IsSpent(buff))) buff.removeState = true;
        if (buff.removeState) mRemoveList.push_back(buff.buffId);
    });
    mHurtState = false;
    for (size_t i = 0; i < mRemoveList.size(); ++i)
        if (auto* buff = mBuffDic.Find(mRemoveList[i]); buff && (*buff)->removeState) RemoveBuff(mRemoveList[i]);
    mRemoveList.clear();
}

bool BuffData::IsSpent(const BuffInfo& buff) const {
    if (mHurtState && buff.config.isRemoveBeHit) return true;
    const std::string& name = buff.config.isRemovePropertyZero;
    if (name.empty()) return false;
    PropData& props = *mSelfData->mCurProp;
    return name == "hp" ? props.GetLongProp(name) < 1 : props.GetFloatProp(name, true) <= 0;
}

void BuffData::Destroy() {
    mMode = EntityMode::NONE;    // from here on AddBuff does nothing
    ClearData();
    mAysnData.Return();
    VxData::Destroy();
}

void BuffData::SetMode(EntityMode mode) {
    if (mode == EntityMode::MULT && mMode != mode)
        for (auto& [id, buff] : mBuffDic)
            if (buff->mode == EntityMode::SINGLE) buff->removeState = true;
    mMode = mode;
}

void BuffData::SetCosPlay(bool isCos) {
    if (isSingle())
        for (auto& [id, buff] : mBuffDic)
            if (isCos ? buff->config.isRemoveEnterChange : buff->config.isRemoveQuitChange) buff->removeState = true;
    mIsCosPlay = isCos;
}

void BuffData::AddBuff(const Buff& buff) {
    AddBuff(buff.buffId, buff.layer, buff.passTime, buff.duration, buff.creator);
}

void BuffData::AddBuff(int32_t buffId, int32_t layer, int32_t passTime, int32_t duration, int64_t creator) {
    if (mMode != EntityMode::MULT) return;
    FlxMap row = ConfigHelper::GetFlxConfig("buff", buffId);
    if (row.length() == 0) return LogHelper::Error(Format("buffId:{0} not found", buffId));
    if (mBuffDic.Has(buffId)) return UpdateBuff(buffId, layer, duration, passTime, creator);
    auto buff = Make<BuffInfo>(mSelfData.get(), buffId, row, layer, creator);
    buff->duration = float(duration) * SECONDS;
    CreateBuff(buff, float(passTime) * SECONDS);
}

void BuffData::UpdateBuff(int32_t buffId, int32_t layer, int32_t duration, int32_t passTime, int64_t creator) {
    auto* known = mBuffDic.Find(buffId);
    if (!known) return AddBuff(buffId, layer, passTime, duration, creator);
    if (mMode == EntityMode::NONE) return;
    auto buff = *known;
    buff->creator = creator;
    // A buff that the client has given belongs to the server from now on.
    if (mMode == EntityMode::MULT) buff->mode = mMode;
    buff->isCosPlay = mIsCosPlay;
    buff->Update(layer, float(duration) * SECONDS, float(passTime) * SECONDS);
    SetAsyn();
}

void BuffData::AddBuff(int32_t buffId) {
    if (!isSingle()) return;
    FlxMap row = ConfigHelper::GetFlxConfig("buff", buffId);
    if (row.length() == 0) return LogHelper::Error(Format("buff: buffId:{0} not found", buffId));
    if (auto* known = mBuffDic.Find(buffId)) {
        auto buff = *known;
        buff->isCosPlay = mIsCosPlay;
        buff->Upgrade();
        return SetAsyn();
    }
    if (IsRefused(buffId, row["type"].AsInt()) || !CheckMutex(row)) return;
    // CheckMutex may have removed a buff; its listeners may have given this one already, or removed the entity.
    if (isSingle() && !mBuffDic.Has(buffId)) CreateBuff(Make<BuffInfo>(mSelfData.get(), buffId, row, 1, 0), 0);
}

bool BuffData::IsRefused(int32_t buffId, int32_t type) const {
    return std::any_of(mBuffDic.begin(), mBuffDic.end(), [&](auto& entry) {
        return entry.second->CheckDefense(type) || entry.second->CheckDefenseID(buffId);
    });
}

bool BuffData::CheckMutex(const FlxMap& row) {
    int32_t group = row["mutexId"].AsInt();
    auto rival = std::find_if(mBuffDic.begin(), mBuffDic.end(),
                              [&](auto& entry) { return entry.second->config.mutexId == group; });
    if (group == 0 || rival == mBuffDic.end()) return true;
    if (row["weight"].AsInt() < rival->second->config.weight) return false;
    RemoveBuff(rival->first);
    return true;
}

void BuffData::CreateBuff(const std::shared_ptr<BuffInfo>& buff, double passTime) {
    buff->isCosPlay = mIsCosPlay;
    buff->mode = mMode;
    mBuffDic.Set(buff->buffId, buff);
    AskForLoop();
    SetAsyn();
    auto* outer = std::exchange(mNew, buff.get());
    bool isCreated = buff->CreateEffect(passTime);
    mNew = outer;
    if (isCreated) return;
    mBuffDic.Remove(buff->buffId);
    LogHelper::Error(Format("buff: can't create buff = {0} 's effect", buff->buffId));
}

void BuffData::RemoveBuff(int32_t buffId) {
    auto* known = mBuffDic.Find(buffId);
    if (!known) return;
    auto buff = *known;
    mBuffDic.Remove(buffId);
    buff->removeState = true;
    buff->DestoryEffect();
    SetAsyn();
}

void BuffData::RemoveBuffByType(int32_t type) {
    for (auto& [id, buff] : mBuffDic)
        if (buff->config.type == type && buff.get() != mNew) buff->removeState = true;
}

void BuffData::ClearData() {
    for (auto& [id, buff] : std::exchange(mBuffDic, OrderedMap<int32_t, std::shared_ptr<BuffInfo>>())) {
        buff->removeState = true;
        buff->DestoryEffect();
    }
    SetAsyn();
}

void BuffData::SetHurtState() {
    if (!isSingle()) return;
    mHurtState = true;
    AskForLoop();
}

void BuffData::DelayExcute() {
    ForEachStanding(mBuffDic, [](BuffInfo& buff) { buff.DelayExcute(); });
}

bool BuffData::IsHaveBuff(int32_t buffId, int32_t layer) const {
    auto* buff = mBuffDic.Find(buffId);
    return buff && (layer == 0 || (*buff)->layer == layer);
}

bool BuffData::IsHaveBuffType(int32_t type) const {
    return std::any_of(mBuffDic.begin(), mBuffDic.end(),
                       [&](auto& entry) { return entry.second->config.type == type; });
}

bool BuffData::IsHaveEffect(int32_t effectType) const {
    auto count = mStateDic.find(effectType);
    return count != mStateDic.end() && count->second > 0;
}

std::vector<BuffInfo*> BuffData::GetEffectList(int32_t effectType) const {
    std::vector<BuffInfo*> found;
    for (auto& [id, buff] : mBuffDic)
        if (buff->IsHaveEffect(effectType)) found.push_back(buff.get());
    return found;
}

void BuffData::RemoveState(int32_t effectType) {
    auto count = mStateDic.find(effectType);
    if (count != mStateDic.end() && count->second > 0) --count->second;
}

void BuffData::UpdateAllBuffEffect() {
    ForEachStanding(mBuffDic,
                    [&](BuffInfo& buff) { OnCallBack(BuffEvent::ADD, buff.buffId, buff.config.beginEffectId); });
}

void BuffData::ShowLastingEffects(int32_t effectId) {
    ForEachStanding(mBuffDic, [&](BuffInfo& buff) {
        int32_t lasting = buff.config.keepEffectId;
        if (buff.isActive && lasting > 0 && (effectId == 0 || effectId == lasting))
            OnCallBack(BuffEvent::Active, buff.buffId, lasting);
    });
}

void BuffData::DelAllBuffEffect() {
    ForEachStanding(mBuffDic, [&](BuffInfo& buff) { OnCallBack(BuffEvent::DEL, buff.buffId, 0); });
}

const VxKeyValues& BuffData::GetAysnList() {
    mAysnData->SetCount(int32_t(mBuffDic.size()), 4);
    for (auto& [id, buff] : mBuffDic) {
        mAysnData->AddValue(id);
        mAysnData->AddValue(float(buff->passTime));
        mAysnData->AddValue(buff->duration);
        mAysnData->AddValue(buff->layer);
    }
    return mAysnData->GetList();
}

}
