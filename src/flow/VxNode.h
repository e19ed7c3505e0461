#pragma once
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Make.h"
#include "base/Task.h"
#include "base/Value.h"

namespace Orvane::inline Node {

enum class NodeType { PROCESS, SEQ, CHECK, TOGETHER };
enum class CheckNodeState { INVALID, WAITING, SUCCESS, FAILED };

// One step of a chain. Nodes know one another by name only: a parent has a child executed by an event, and hears by
// another that it is done. Made by ChainNodeManager, which calls Enter, Update in each frame, and Exit.
class VxNode : public Living, public std::enable_shared_from_this<VxNode> {
public:
    VxNode(std::string name, NodeType type) : mName(std::move(name)), mType(type) {}
    virtual ~VxNode() = default;

    const std::string& name() const { return mName; }
    bool isDone() const { return mIsDone; }
    NodeType type() const { return mType; }

    virtual void AddNode(const std::string& son);
    virtual void AddNode(const std::string& son, const std::vector<std::string>& grandsonList);    // the son's children
    virtual void Enter() {}
    virtual void Exit() {}
    virtual void Update() {}
    virtual void Reset();    // with all below it
    virtual void Excute() {}
    virtual void Done();

    void Drop() { mIsDropped = true; }    // called when new nodes replace it: it raises no more events

protected:
    void Log(std::string_view text) const;
    bool Lock() { return !std::exchange(mLocked, true); }    // true once in each run: `if (!Lock()) return;`
    void ExecuteChild(const std::string& child, const Value& grandsons = {}) const;
    static void ResetNode(const std::string& name);

    std::string mName;
    bool mIsDone = false;
    bool mLocked = false;    // its work has begun
    size_t mCurIndex = 0;    // the child to start next
    NodeType mType;
    std::vector<std::string> mChilds;
    OrderedMap<std::string, ValueList> mGrandSonDic;

private:
    bool mIsDropped = false;
};

// Does one step. Excute runs in every frame until it is done.
class PNode : public VxNode {
public:
    explicit PNode(std::string name) : VxNode(std::move(name), NodeType::PROCESS) {}
    using VxNode::AddNode;
    void AddNode(const std::string& son) override;
    void Update() override { mIsDone ? Done() : Excute(); }
};

// A step that waits for a global event, and is done by it unless OnEvent says otherwise.
class EventNode : public PNode {
public:
    EventNode(std::string name, int32_t eventId) : PNode(std::move(name)), mEventId(eventId) {}
    void Enter() override;
    void Exit() override;

protected:
    virtual void OnEvent(int64_t arg) {
        (void)arg;
        Done();
    }

private:
    const int32_t mEventId;
};

// Waits for its children.
class ParentNode : public VxNode {
public:
    using VxNode::VxNode;
    void Enter() override;
    void Exit() override;
    void Update() override {
        if (!mIsDone) Excute();
    }
    void Reset() override;
    void Done() override;

protected:
    virtual void OnChildDone() {}
    std::vector<std::string> mCompelteChildList;    // the children that are done in this run

private:
    void OnFlowNodeDone(int64_t id, const std::string& name);
};

// Its children run one after the other.
class SNode : public ParentNode {
public:
    explicit SNode(std::string name) : ParentNode(std::move(name), NodeType::SEQ) {}
    void Excute() override;
    void Done() override;

protected:
    void OnChildDone() override { mLocked = false; }
};

// Its children run together.
class TNode : public ParentNode {
public:
    explicit TNode(std::string name) : ParentNode(std::move(name), NodeType::TOGETHER) {}
    void Excute() override;
};

// Runs the children that are named when it is executed. Any sequence may use it.
class CommonTNode : public TNode {
public:
    CommonTNode() : TNode("CommonTNode") {}
    void Init(const Value& sonList);    // ready to run again; without a list it stays as it is
};

// Checks in each frame, then starts its first child on success, or else its second. Only a success makes it done.
class CNode : public VxNode {
public:
    explicit CNode(std::string name) : VxNode(std::move(name), NodeType::CHECK) {}
    using VxNode::AddNode;
    void AddNode(const std::string& son) override;
    void Update() override;
    void Reset() override;
    virtual CheckNodeState Check() { return CheckNodeState::SUCCESS; }

protected:
    CheckNodeState mResult = CheckNodeState::INVALID;
};

}
