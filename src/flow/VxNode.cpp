#include "flow/VxNode.h"

#include <algorithm>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"

namespace Orvane::inline Node {

namespace {
    bool Has(const std::vector<std::string>& names, const std::string& name) {
        return std::ranges::find(names, name) != names.end();
    }
}

void VxNode::AddNode(const std::string& son) { mChilds.push_back(son); }

void VxNode::AddNode(const std::string& son, const std::vector<std::string>& grandsonList) {
    AddNode(son);
    ValueList& grandsons = mGrandSonDic[son];
    for (auto& name : grandsonList)
        if (std::ranges::find(grandsons, Value(name)) == grandsons.end()) grandsons.push_back(name);
}

void VxNode::Reset() {
    mIsDone = mLocked = false;
    mCurIndex = 0;
    auto children = mChilds;
    for (auto& child : children) ResetNode(child);
}

void VxNode::ResetNode(const std::string& name) {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeReset, int64_t(0), name);
}

void VxNode::Done() {
    if (mIsDropped) return;
    mIsDone = true;
    Log("is done");
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeDone, int64_t(0), mName);
}

void VxNode::Log(std::string_view text) const { LogHelper::Info(Format("{0} :: {1}", mName, text)); }

void VxNode::ExecuteChild(const std::string& child, const Value& grandsons) const {
    if (mIsDropped) return;
    ValueList args{child};
    if (grandsons.IsList()) args.push_back(grandsons);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeExcute, args);
}

void PNode::AddNode(const std::string&) { LogHelper::Error(mName + " is PNode ! can't addNode on it !!"); }

void EventNode::Enter() { GlobalContext::eventDispatcher->Register(mEventId, Bind<&EventNode::OnEvent>(this)); }
void EventNode::Exit() { GlobalContext::eventDispatcher->UnRegister(mEventId, Bind<&EventNode::OnEvent>(this)); }

void ParentNode::Enter() {
    GlobalContext::eventDispatcher->Register(VxEventType::OnFlowNodeDone, Bind<&ParentNode::OnFlowNodeDone>(this));
}

void ParentNode::Exit() {
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnFlowNodeDone, Bind<&ParentNode::OnFlowNodeDone>(this));
}

void ParentNode::OnFlowNodeDone(int64_t, const std::string& name) {
    if (!Has(mChilds, name) || Has(mCompelteChildList, name)) return;
    mCompelteChildList.push_back(name);
    OnChildDone();
}

void ParentNode::Reset() {
    mCompelteChildList.clear();
    VxNode::Reset();
}

void ParentNode::Done() {
    mCompelteChildList.clear();
    VxNode::Done();
}

void SNode::Excute() {
    if (!Lock()) return;
    if (mCurIndex >= mChilds.size()) return Done();
    std::string child = mChilds[mCurIndex];
    const ValueList* grandsons = mGrandSonDic.Find(child);
    ++mCurIndex;    // before the call: the child may be done inside it, or reset this node
    ExecuteChild(child, grandsons ? Value(*grandsons) : Value());
}

void SNode::Done() {
    mCurIndex = 0;
    ParentNode::Done();
}

void TNode::Excute() {
    if (mCompelteChildList.size() == mChilds.size()) return Done();
    if (!Lock()) return;
    auto children = mChilds;
    for (auto& child : children) ExecuteChild(child);
}

void CommonTNode::Init(const Value& sonList) {
    if (!sonList.IsList()) return;
    mChilds.clear();
    mCompelteChildList.clear();
    mIsDone = mLocked = false;
    for (auto& son : sonList.list()) AddNode(son.ToText());
}

void CNode::AddNode(const std::string& son) {
    if (mChilds.size() < 2) return VxNode::AddNode(son);
    LogHelper::Error(mName + " is CheckNode ,so child count is not allow over 2 !!");
}

void CNode::Update() {
    if (Lock()) Excute();
    if (mResult == CheckNodeState::SUCCESS || mResult == CheckNodeState::FAILED) return;
    mResult = Check();
    if (mResult == CheckNodeState::WAITING) return;
    bool isSuccess = mResult == CheckNodeState::SUCCESS;
    size_t index = isSuccess ? 0 : 1;
    if (index < mChilds.size()) ExecuteChild(mChilds[index]);
    else LogHelper::Error(Format("{0} is CheckNode ,can't child Index = {1}", mName, index));
    if (isSuccess) Done();
}

void CNode::Reset() {
    mResult = CheckNodeState::INVALID;
    VxNode::Reset();
}

}
