#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Delegate.h"
#include "base/Make.h"

namespace Orvane {

using OnDataNotify = Delegate<void(class VxData*)>;

// One node of an entity's data: its children, and the listeners that are called when it changes.
class VxData : public Living, public std::enable_shared_from_this<VxData> {
public:
    explicit VxData(std::string name = "", bool isAtOnce = true, bool isUp = true);
    virtual ~VxData() = default;

    const std::string& name() const { return mName; }
    void set_name(std::string name) { mName = std::move(name); }
    int64_t id() const { return mID; }
    void set_id(int64_t id);    // of the whole subtree
    VxData* parent() const { return mParent.get(); }
    bool isCreate() const { return mIsCreate; }

    void DirtyData();    // call it after each change: listeners are called now, or by the next Loop
    void Bind(const OnDataNotify& func);
    void UnBind(const OnDataNotify& func);
    void AddData(std::shared_ptr<VxData> data);
    bool RemoveData(VxData* data);
    template <class T> T* Get(std::string_view name) { return dynamic_cast<T*>(GetData(name)); }
    const std::vector<std::shared_ptr<VxData>>& children() const { return mChilds; }
    bool IsServerObj() const { return mID < (int64_t(1) << 31); }

    // Called by the owner on the root, once a frame. It goes on to the nodes that have asked for it.
    virtual void Loop();
    virtual VxData* GetData(std::string_view name);    // depth first, without itself
    virtual void Create();
    virtual void OnCreate() {}
    virtual void Destroy();
    virtual void Log();
    virtual std::string ToStr();

protected:
    void AskForLoop();    // once, in the next walk; a Loop that has work in each frame asks again

    int64_t mID = 0;    // of the entity; shared by the whole subtree
    std::string mName;
    std::vector<std::shared_ptr<VxData>> mChilds;
    Ref<VxData> mParent;
    std::vector<OnDataNotify> mNotify;
    bool mIsAtOnce;      // off: listeners are called by Loop, once for all changes since
    bool mIsUpNotify;    // a notification marks the parent dirty
    bool mIsDirty = false;
    bool mIsCreate = false;
    bool mIsLoopAsked = false;    // by it or a node below; then it is set in all above, too

private:
    uint16_t mPasses = 0;    // calls of OnNotify that are running, one inside the other
    void OnNotify();
    void OnParentNotify();
};

}
