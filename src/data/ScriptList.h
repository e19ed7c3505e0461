#pragma once
#include <utility>

#include "core/VxKeyValue.h"

namespace Orvane {

// A pooled record for the scripts, taken by the first who fills it. It goes back when its owner goes, however that ends.
class ScriptList {
public:
    ScriptList() = default;
    ScriptList(const ScriptList&) = delete;
    ScriptList& operator=(const ScriptList&) = delete;
    ~ScriptList() { Return(); }

    explicit operator bool() const { return mList != nullptr; }
    VxListValue* operator->() {
        if (!mList) mList = VxKeyValuePool::GetListValue();
        return mList.get();
    }
    void Return() {
        if (auto list = std::exchange(mList, nullptr)) list->Destory();
    }

private:
    std::shared_ptr<VxListValue> mList;
};

}
