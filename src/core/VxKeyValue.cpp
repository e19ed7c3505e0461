#include "core/VxKeyValue.h"

namespace Orvane {

std::shared_ptr<VxKeyValue> VxKeyValuePool::GetValue(std::string key, Value value) {
    auto known = USE_POOL ? valuePools.Take() : nullptr;
    if (!known) {
        ValueCount += USE_POOL;
        return Make<VxKeyValue>(std::move(key), std::move(value));
    }
    known->key = std::move(key);
    known->value = std::move(value);
    return known;
}

void VxKeyValuePool::PutValue(std::shared_ptr<VxKeyValue> value) {
    value->EndLife();
    if (USE_POOL) valuePools.Add(std::move(value));
}

std::shared_ptr<VxListValue> VxKeyValuePool::GetListValue() {
    if (auto known = USE_POOL ? listPools.Take() : nullptr) return known;
    ListCount += USE_POOL;
    return Make<VxListValue>();
}

void VxKeyValuePool::PutListValue(std::shared_ptr<VxListValue> value) {
    value->EndLife();
    if (USE_POOL) listPools.Add(std::move(value));
}

void VxKeyValuePool::Clear() {
    ValueCount = ListCount = 0;
    listPools.clear();
    valuePools.clear();
}

void VxListValue::AddValue(std::string key, Value value) {
    auto pair = mCache.Take();
    if (!pair) pair = VxKeyValuePool::GetValue({}, {});
    pair->key = std::move(key);
    pair->value = std::move(value);
    mKeyValues.push_back(std::move(pair));
}

void VxListValue::AddValue(Value value) { AddValue(std::to_string(mIndex++), std::move(value)); }

void VxListValue::SetCount(int32_t count, int32_t paramCount) {
    Clear();
    AddValue("count", count * paramCount);
}

void VxListValue::UpdateValue(int32_t index, Value value) {
    if (size_t(index) < mKeyValues.size()) mKeyValues[size_t(index)]->value = std::move(value);
}

void VxListValue::Clear() {
    for (auto& pair : mKeyValues) mCache.Add(std::move(pair));
    mKeyValues.clear();
    mIndex = 1;
}

void VxListValue::Destory() {
    for (auto& pair : mKeyValues) VxKeyValuePool::PutValue(std::move(pair));
    mKeyValues.clear();
    while (auto pair = mCache.Take()) VxKeyValuePool::PutValue(std::move(pair));
    mIndex = 1;
    VxKeyValuePool::PutListValue(shared_from_this());
}

}
