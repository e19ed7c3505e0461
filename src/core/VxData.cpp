#include "core/VxData.h"

#include <algorithm>

#include "base/Text.h"
#include "core/LogHelper.h"

namespace Orvane {

VxData::VxData(std::string name, bool isAtOnce, bool isUp)
    : mName(std::move(name)), mIsAtOnce(isAtOnce), mIsUpNotify(isUp) {}

void VxData::set_id(int64_t id) {
    mID = id;
    for (auto& child : mChilds) child->set_id(id);
}

void VxData::DirtyData() {
    mIsDirty = true;
    if (mIsAtOnce) OnNotify();
    else AskForLoop();
}

// A listener may bind, unbind and change the tree; the memory of nodes that it drops stays until the frame ends.
// One that unbinds itself makes the next miss this event: so unbind after the pass.
void VxData::OnNotify() {
    if (!mIsDirty) return;
    struct Pass {
        VxData& node;
        explicit Pass(VxData& node) : node(node) { ++node.mPasses; }
        ~Pass() {
            --node.mPasses;
            if (node.mIsDirty) node.AskForLoop();    // a listener threw: the next Loop calls them again
        }
    };
    {
        Pass pass(*this);
        for (size_t i = 0; i < mNotify.size(); ++i) mNotify[i](this);
        mIsDirty = false;
    }
    OnParentNotify();
}

void VxData::OnParentNotify() {
    if (mIsUpNotify && mParent) mParent->DirtyData();
}

void VxData::Loop() {
    if (!mParent) mIsDirty = true;    // a root tells its listeners on every walk
    OnNotify();
    if (!mIsLoopAsked) return;
    for (size_t i = 0; i < mChilds.size(); ++i)
        if (mChilds[i]->mIsLoopAsked) mChilds[i]->Loop();
    // Some may have asked again meanwhile. If one throws, this isn't reached, and the others keep their turn.
    mIsLoopAsked = mIsDirty || std::ranges::any_of(mChilds, [](auto& child) { return child->mIsLoopAsked; });
}

void VxData::AskForLoop() {
    for (VxData* node = this; node && !node->mIsLoopAsked; node = node->parent()) node->mIsLoopAsked = true;
}

void VxData::Bind(const OnDataNotify& func) {
    if (mPasses == 0) std::erase_if(mNotify, [](auto& known) { return !known; });    // their objects have gone
    for (auto& known : mNotify)
        if (known == func) return;
    mNotify.push_back(func);
}

void VxData::UnBind(const OnDataNotify& func) {
    auto found = std::find(mNotify.begin(), mNotify.end(), func);
    if (found != mNotify.end()) mNotify.erase(found);
}

void VxData::AddData(std::shared_ptr<VxData> data) {
    if (!data) return;
    data->mParent = this;
    data->set_id(mID);
    mChilds.push_back(data);
    if (data->mIsLoopAsked) AskForLoop();
    OnParentNotify();
    data->Create();
}

bool VxData::RemoveData(VxData* data) {
    auto found = std::find_if(mChilds.begin(), mChilds.end(), [&](auto& child) { return child.get() == data; });
    if (found == mChilds.end()) return false;
    auto removed = std::move(*found);
    mChilds.erase(found);
    removed->Destroy();
    OnParentNotify();
    return true;
}

VxData* VxData::GetData(std::string_view name) {
    for (auto& child : mChilds) {
        if (child->mName == name) return child.get();
        if (VxData* found = child->GetData(name)) return found;
    }
    return nullptr;
}

void VxData::Create() {
    if (mIsCreate) return;
    for (size_t i = 0; i < mChilds.size(); ++i) mChilds[i]->Create();
    mIsCreate = true;
    OnCreate();
}

void VxData::Destroy() {
    for (size_t i = 0; i < mChilds.size(); ++i) mChilds[i]->Destroy();
    mChilds.clear();
    mNotify.clear();
    mParent = {};
    mIsCreate = false;
}

void VxData::Log() {
    std::string text = ToStr() + "\n";
    for (auto& child : mChilds) text += child->ToStr() + "\n";
    LogHelper::Info(text);
}

std::string VxData::ToStr() { return Format("id = {0} name = {1}", mID, mName); }

}
