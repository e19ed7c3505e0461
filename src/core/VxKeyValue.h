#pragma once
#include <string>
#include <vector>

#include "base/Fifo.h"
#include "base/Make.h"
#include "base/Value.h"

namespace Orvane {

// A name and a value for the scripts.
struct VxKeyValue : Living {
    VxKeyValue() = default;
    VxKeyValue(std::string key, Value value) : key(std::move(key)), value(std::move(value)) {}

    std::string key;
    Value value;
};
using VxKeyValues = std::vector<std::shared_ptr<VxKeyValue>>;

class VxListValue;

// Unused objects; the oldest is taken first.
template <class T> struct FreeList : Fifo<std::shared_ptr<T>> {
    std::shared_ptr<T> Take() { return this->empty() ? nullptr : FreeList::Fifo::Take(); }    // null when there is none
};

// Pools for pairs and lists, since records for the scripts are updated in each frame.
class VxKeyValuePool {
public:
    static std::shared_ptr<VxKeyValue> GetValue(std::string key, Value value);
    static void PutValue(std::shared_ptr<VxKeyValue> value);
    static std::shared_ptr<VxListValue> GetListValue();
    static void PutListValue(std::shared_ptr<VxListValue> value);
    static void Clear();

    static inline bool USE_POOL = true;
    static inline int32_t ValueCount = 0;    // made since the last Clear
    static inline int32_t ListCount = 0;
    static inline FreeList<VxListValue> listPools;
    static inline FreeList<VxKeyValue> valuePools;
};

// A record for the scripts: named values, and others named "1", "2", ... by their place. An update replaces values by
// position and allocates nothing.
class VxListValue : public Living, public std::enable_shared_from_this<VxListValue> {
public:
    static constexpr const char* ID_DEFINE = "id";

    void AddValue(std::string key, Value value);
    void AddValue(Value value);
    void UpdateID(Value value) { AddValue(ID_DEFINE, std::move(value)); }
    void SetCount(int32_t count, int32_t paramCount);    // empties it for this number of values
    void UpdateValue(int32_t index, Value value);        // from 0; nothing when there is no such pair
    void Clear();
    void Destory();    // back to the pool, with all pairs
    const VxKeyValues& GetList() const { return mKeyValues; }

    VxKeyValues mKeyValues;

private:
    FreeList<VxKeyValue> mCache;
    int32_t mIndex = 1;    // the next place
};

}
