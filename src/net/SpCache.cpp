/*
 * Keeps cleared blocks in one list for each type, so that a message can reuse the memory of an
 * earlier one. Take serves the plain case, and Make steps in when the list is empty, pooling is
 * off or the notes are on. Return clears a block and puts it back, or deletes it when the thread
 * has no pool any more.
 */
#include "net/SpCache.h"

#include <memory>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "engine/system/Log.h"
#include "engine/system/Time.h"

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
    for (auto& pool : mPools) {
        while (SpBlock* block = pool.first) {
            pool.first = block->next;
            delete block;
        }
        pool.count = 0;
    }
}

SpBlock* SpCache::Make(int32_t cacheType) {
    Pool& pool = mPools[cacheType];
    SpBlock* block = USE_POOL ? pool.first : nullptr;
    if (block) {
        pool.first = block->next;
        --pool.count;
    } else {
        if (USE_POOL) DoStat();
        block = new SpBlock;
        // Set once, as a block goes back to the pool of its own type.
        block->cacheType = uint8_t(cacheType);
    }
    if (SHOW_STAT) {
        block->traceStr = LogHelper::GetStackTrace();
        UpdateStat(cacheType, block->traceStr, false);
    }
    return block;
}

SpObject SpCache::GetCacheSpObj(int32_t cacheType) { return SpObject(Take(cacheType)->MakeTable()); }

void SpCache::Return(SpBlock* block) {
    if (!USE_POOL || !sInstance) return delete block;
    if (SHOW_STAT) sInstance->UpdateStat(block->cacheType, block->traceStr, true);
    // The SIMPLE pool is for texts, so a block that has taken memory for tables is deleted.
    if (block->cacheType == SpObject::SIMPLE && !block->IsText()) {
        LogHelper::Error("AddCache :: error type  !!  type = 0");
        return delete block;
    }
    // Clear may return other blocks to this same pool, so pool.first is read only afterwards.
    block->Clear();
    Pool& pool = sInstance->mPools[block->cacheType];
    block->next = std::exchange(pool.first, block);
    ++pool.count;
}

void SpCache::UpdateStat(int32_t type, const std::string& fromStr, bool isDel) {
    if (!SHOW_STAT) return;
    auto& counts = mCacheStatDic[type];
    if (!isDel) {
        ++counts[fromStr];
        return;
    }
    // A place is dropped when its count reaches 0, so DoStat lists just those with objects still
    // out.
    auto known = counts.find(fromStr);
    if (known == counts.end()) LogHelper::Error("error to del !!!! " + fromStr);
    else if (--known->second == 0) counts.erase(known);
}

void SpCache::DoStat() {
    if (!SHOW_STAT || Time::now() - mStatTime < 0.1) return;
    mStatTime = Time::now();
    std::string text;
    for (auto& [type, counts] : mCacheStatDic) {
        // counts.size() is the number of places, not of objects.
        text += Format("dump type = {0} count = {1}\n", type, counts.size());
        for (auto& [from, count] : counts) text += Format("\tdump count = {0} from = {1}\n", count, from);
        text += "\n";
    }
    if (!text.empty()) Log::Info(text);
}

}
