#pragma once
#include <map>
#include <string>

#include "net/SpBlock.h"

namespace Orvane {

// Pool for the memory of SpObjects, so that a message allocates nothing: a decoded one takes one block. Each thread has
// its own.
class SpCache {
public:
    static SpCache* Instance() { return sInstance ? sInstance : Create(); }
    ~SpCache();

    // For development: notes where each object was taken, to find those that aren't given back.
    static inline bool SHOW_STAT = false;
    static inline bool USE_POOL = true;

    SpObject GetCacheSpObj(int32_t cacheType);    // an empty table: SpObject::SEND or RECV
    void DoClean();

    int32_t GetSimpleCount() const { return mPools[SpObject::SIMPLE].count; }
    int32_t GetRecvCount() const { return mPools[SpObject::RECV].count; }
    int32_t GetSendCount() const { return mPools[SpObject::SEND].count; }

    void UpdateStat(int32_t type, const std::string& fromStr, bool isDel);
    void DoStat();    // writes the notes to the log, at most ten times a second

private:
    friend class SpObject;
    friend class SpCodec;
    struct Pool {
        SpBlock* first = nullptr;
        int32_t count = 0;
    };

    static SpCache* Create();
    SpBlock* Take(int32_t cacheType) {
        Pool& pool = mPools[cacheType];
        if (!pool.first || SHOW_STAT || !USE_POOL) return Make(cacheType);
        --pool.count;
        return std::exchange(pool.first, pool.first->next);
    }
    SpBlock* Make(int32_t cacheType);
    static void Return(SpBlock* block);

    static inline constinit thread_local SpCache* sInstance = nullptr;

    Pool mPools[3];                                                     // for each type
    std::map<int32_t, std::map<std::string, int32_t>> mCacheStatDic;    // type, place: objects that are out
    double mStatTime = 0;
};

}
