#pragma once
#include <utility>

#include "core/VxKeyValue.h"

namespace Orvane {

// Holds a list for the scripts from VxKeyValuePool: taken from the pool when it is first used with ->, given back with
// Return or the destructor.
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
