#include "net/SpCache.h"

#include <memory>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "engine/Log.h"
#include "engine/Time.h"

namespace Orvane {

SpCache* SpCache::Create() {
    static thread_local std::unique_ptr<SpCache> owner;
    owner.reset(new SpCache);
    return sInstance = owner.get();
}

// After the pool's destruction, returned objects are deleted.
SpCache::~SpCache() {
    sInstance = nullptr;
    DoClean();
}

void SpCache::DoClean() {
    mSendTables.Clear();
    mRecvTables.Clear();
    mTexts.Clear();
}

template <class T> T* SpCache::Taken(T* pooled, int32_t cacheType) {
    if (!pooled) {
        if (USE_POOL) DoStat();
        pooled = new T;
        pooled->cacheType = uint8_t(cacheType);
    }
    if (SHOW_STAT) {
        pooled->traceStr = LogHelper::GetStackTrace();
        UpdateStat(cacheType, pooled->traceStr, false);
    }
    return pooled;
}

SpText* SpCache::TakeText(std::string_view text) {
    SpText* node = Taken(USE_POOL ? mTexts.Take() : nullptr, SpObject::SIMPLE);
    node->text = text;
    return node;
}

SpTable* SpCache::TakeTable(int32_t cacheType) {
    bool isPooled = USE_POOL && (cacheType == SpObject::SEND || cacheType == SpObject::RECV);
    return Taken(isPooled ? (cacheType == SpObject::SEND ? mSendTables : mRecvTables).Take() : nullptr, cacheType);
}

SpObject SpCache::GetCacheSpObj(int32_t cacheType) { return SpObject(TakeTable(cacheType)); }

void SpCache::Return(SpText* text) {
    if (!USE_POOL || !sInstance) return delete text;
    if (SHOW_STAT) sInstance->UpdateStat(text->cacheType, text->traceStr, true);
    sInstance->mTexts.Add(text);
}

void SpCache::Return(SpTable* table) {
    if (!USE_POOL || !sInstance) return delete table;
    table->Clear();
    if (SHOW_STAT) sInstance->UpdateStat(table->cacheType, table->traceStr, true);
    if (table->cacheType == SpObject::SEND) return sInstance->mSendTables.Add(table);
    if (table->cacheType == SpObject::RECV) return sInstance->mRecvTables.Add(table);
    LogHelper::Error("AddCache :: error type  !!  type = " + std::to_string(table->cacheType));
    delete table;
}

void SpCache::UpdateStat(int32_t type, const std::string& fromStr, bool isDel) {
    if (!SHOW_STAT) return;
    auto& counts = mCacheStatDic[type];
    if (!isDel) {
        ++counts[fromStr];
        return;
    }
    auto known = counts.find(fromStr);
    if (known == counts.end()) LogHelper::Error("error to del !!!! " + fromStr);
    else if (--known->second == 0) counts.erase(known);
}

void SpCache::DoStat() {
    if (!SHOW_STAT || Time::now() - mStatTime < 0.1) return;
    mStatTime = Time::now();
    std::string text;
    for (auto& [type, counts] : mCacheStatDic) {
        text += Format("dump type = {0} count = {1}\n", type, counts.size());
        for (auto& [from, count] : counts) text += Format("\tdump count = {0} from = {1}\n", count, from);
        text += "\n";
    }
    if (!text.empty()) Log::Info(text);
}

}
