#pragma once
#include <map>
#include <string>

#include "net/SpObject.h"

namespace Orvane {

// Pool for the tables and texts of SpObjects, so that a message allocates nothing. Each thread has its own.
class SpCache {
public:
    static SpCache* Instance() { return sInstance ? sInstance : Create(); }
    ~SpCache();

    static inline bool SHOW_STAT =
        false;    // records where each object was taken, to find those that aren't given back
    static inline bool USE_POOL = true;

    SpObject GetCacheSpObj(int32_t cacheType);    // an empty table: SpObject::SEND or RECV
    void DoClean();

    int32_t GetSimpleCount() const { return mTexts.count; }
    int32_t GetRecvCount() const { return mRecvTables.count; }
    int32_t GetSendCount() const { return mSendTables.count; }

    void UpdateStat(int32_t type, const std::string& fromStr, bool isDel);
    void DoStat();    // writes the notes to the log, at most ten times a second

private:
    friend class SpObject;
    friend class SpCodec;

    // First in, first out.
    template <class T> struct FreeList {
        SpNode* first = nullptr;
        SpNode* last = nullptr;
        int32_t count = 0;

        T* Take() {
            T* node = static_cast<T*>(first);
            if (node) first = node->next, --count;
            return node;
        }
        void Add(T* node) {
            node->next = nullptr;
            (first ? last->next : first) = node;
            last = node;
            ++count;
        }
        void Clear() {
            while (T* node = Take()) delete node;
        }
    };

    static SpCache* Create();
    SpText* TakeText(std::string_view text);
    SpTable* TakeTable(int32_t cacheType);
    template <class T> T* Taken(T* pooled, int32_t cacheType);
    static void Return(SpText* text);
    static void Return(SpTable* table);

    static inline constinit thread_local SpCache* sInstance = nullptr;

    FreeList<SpTable> mSendTables, mRecvTables;
    FreeList<SpText> mTexts;
    std::map<int32_t, std::map<std::string, int32_t>> mCacheStatDic;    // type, place: objects that are out
    double mStatTime = 0;
};

}
