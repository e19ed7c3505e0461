#include "flow/ChainNodeManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "flow/NodeTable.h"
#include "resources/LangManager.h"

namespace Orvane::inline Game {

namespace {
    int64_t Milliseconds() { return Floor(Clock::Stopwatch() * 1000); }

    void ShowProgress(int32_t msgCode, ProgressType type, float next) {
        ProgressInfo& shown = GlobalContext::progressInfo();
        shown.Set(GlobalContext::langManager->GetText(msgCode), shown.progress, type, next);
    }
}

void ChainNodeManager::Init() {
    auto& events = GlobalContext::eventDispatcher;
    events->Register(VxEventType::OnFlowNodeDone, Bind<&ChainNodeManager::OnFlowNodeDone>(this));
    events->Register(VxEventType::OnFlowNodeExcute, Bind<&ChainNodeManager::OnFlowNodeExcute>(this));
    events->Register(VxEventType::OnFlowNodeReset, Bind<&ChainNodeManager::OnFlowNodeReset>(this));
    events->Register(VxEventType::OnChangeSceneStart, Bind<&ChainNodeManager::OnChangeSceneStart>(this));
    events->Register(VxEventType::OnFlowNodeBreak, Bind<&ChainNodeManager::BreakChainNode>(this));
}

void ChainNodeManager::Uninit() {
    auto& events = GlobalContext::eventDispatcher;
    if (!events) return;
    events->UnRegister(VxEventType::OnFlowNodeDone, Bind<&ChainNodeManager::OnFlowNodeDone>(this));
    events->UnRegister(VxEventType::OnFlowNodeExcute, Bind<&ChainNodeManager::OnFlowNodeExcute>(this));
    events->UnRegister(VxEventType::OnFlowNodeReset, Bind<&ChainNodeManager::OnFlowNodeReset>(this));
    events->UnRegister(VxEventType::OnChangeSceneStart, Bind<&ChainNodeManager::OnChangeSceneStart>(this));
    events->UnRegister(VxEventType::OnFlowNodeBreak, Bind<&ChainNodeManager::BreakChainNode>(this));
}

// The newest first, so that a parent sees in the same frame that its child is done.
void ChainNodeManager::Loop() {
    for (size_t i = mActiveNodeList.size(); i-- > 0;) {
        if (i >= mActiveNodeList.size()) continue;
        auto node = mActiveNodeList[i];
        node->Update();
    }
}

void ChainNodeManager::Run() { OnFlowNodeExcute({"InitLoad"}); }

void ChainNodeManager::Relogin() {
    GlobalContext::progressInfo().Clear();
    Clear();
    OnFlowNodeExcute({"LoginOutGame"});
}

void ChainNodeManager::Clear() {
    BreakChainNode(0);
    for (auto& [name, node] : mNodeDic) node->Drop();
    mNodeDic.clear();
}

void ChainNodeManager::BreakChainNode(int64_t) {
    for (size_t i = mActiveNodeList.size(); i-- > 0;)
        if (i < mActiveNodeList.size()) mActiveNodeList[i]->Exit();
    mActiveNodeList.clear();
}

std::shared_ptr<VxNode> ChainNodeManager::GetNode(const std::string& name, const Value& sonList) {
    std::shared_ptr<VxNode> node;
    if (auto* known = mNodeDic.Find(name)) node = *known;
    else node = MakeNode(name);
    if (!node) {
        LogHelper::Error("ChainNodeManager can't find node .. name = " + name);
        return nullptr;
    }
    if (auto* common = dynamic_cast<CommonTNode*>(node.get())) common->Init(sonList);
    mNodeDic.Set(name, node);
    return node;
}

void ChainNodeManager::OnFlowNodeExcute(const ValueList& args) {
    std::string name = args.empty() ? "" : args[0].ToText();
    auto node = GetNode(name, args.size() > 1 ? args[1] : Value());
    if (node && !node->isDone() && std::ranges::find(mActiveNodeList, node) == mActiveNodeList.end()) {
        mActiveNodeList.push_back(node);
        node->Enter();
        SetCurrentChainScheme(name);
        int64_t now = mTimeDic[name] = Milliseconds();
        LogHelper::Info(Format("node excute:{0} expend:{1} milliseconds", name, now));
    }
    SetProgressInfo(name);
}

void ChainNodeManager::OnFlowNodeDone(int64_t, const std::string& name) {
    auto* known = mNodeDic.Find(name);
    if (!known) return;
    auto node = *known;
    node->Exit();
    std::erase(mActiveNodeList, node);
    if (auto* start = mTimeDic.Find(name))
        LogHelper::Info(Format("finish node:{0} expend:{1} milliseconds", name, Milliseconds() - *start));
}

void ChainNodeManager::OnFlowNodeReset(int64_t, const std::string& name) {
    auto* known = mNodeDic.Find(name);
    if (!known) return;
    auto node = *known;
    node->Reset();
}

void ChainNodeManager::OnChangeSceneStart(int64_t) { OnFlowNodeExcute({"StartChangeSceneFlow"}); }

void ChainNodeManager::SetCurrentChainScheme(const std::string& name) {
    if (name == mCurrentNoteName) return;
    mCurrentNoteName = name;
    static const OrderedMap<std::string, ChainScheme> schemes{{"InitLoad", ChainScheme::StartGame},
                                                              {"LoginGame", ChainScheme::LoginGame},
                                                              {"EnterGame", ChainScheme::EnterGame},
                                                              {"LoginOutGame", ChainScheme::Relogin},
                                                              {"ReConnect", ChainScheme::Reconnect}};
    if (auto* scheme = schemes.Find(name)) curChainScheme = *scheme;
}

void ChainNodeManager::SetProgressInfo(const std::string& name) {
    if (name == "LoadFullVersionDepend") ShowProgress(MessageCode::COMMON_CHECK_VERSION, ProgressType::DownloadRes, 1);
    else ShowProgress(MessageCode::COMMON_LOAD_RESOURCES, ProgressType::LoadRes, 1);
}

void ChainNodeManager::UpdateProgressInfo(float next) {
    ShowProgress(MessageCode::COMMON_LOAD_RESOURCES, ProgressType::LoadRes, next);
}

}
