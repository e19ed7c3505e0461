#pragma once
#include <set>

#include "base/Clock.h"
#include "core/VxEventType.h"
#include "engine/objects/Scenes.h"
#include "flow/VxNode.h"
#include "resources/WaitNotice.h"

// From the choice of a server to that of a role: "LoginGame".
namespace Orvane::inline Node {

class LoginGameNode : public SNode {
public:
    LoginGameNode();
};

// Connects to a server. Without a connection it tries a second time, then it fails. Once connected it waits for the
// answer without limit.
class ConnectNode : public CNode {
public:
    using CNode::CNode;
    void Excute() override;
    void Exit() override { mNotice.End(); }

protected:
    virtual void Connect() = 0;
    CheckNodeState TryAgain(std::string_view notice);    // part of Check: counts the time, and connects again
    WaitNotice mNotice;

private:
    double mLastTime = Clock::Stopwatch();
    int32_t nTryCount = 0;
};

class ConnectLoginServerNode : public ConnectNode {
public:
    ConnectLoginServerNode();
    void Enter() override;
    void Exit() override;
    CheckNodeState Check() override;

protected:
    void Connect() override;

private:
    void ConnectSuccess(int64_t subid);
};

class ConnectLoginServerSuccessNode : public PNode {
public:
    ConnectLoginServerSuccessNode() : PNode("ConnectLoginServerSuccess") {}
    void Enter() override;
    void Excute() override { Done(); }
};

// Begins the login anew once there is a network; with one, the scripts are told and the chain ends.
class ConnectLoginServerFailedNode : public PNode {
public:
    ConnectLoginServerFailedNode() : PNode("ConnectLoginServerFailed") {}
    void Excute() override;

private:
    Task<> ReStartLogin();
    Ref<Routine> mRestart;
};

class CennectLogicServerNode : public ConnectNode {
public:
    CennectLogicServerNode();
    CheckNodeState Check() override;

protected:
    void Connect() override;
};

class CennectLogicServerSuccessEmptyNode : public PNode {
public:
    CennectLogicServerSuccessEmptyNode() : PNode("CennectLogicServerSuccessEmpty") {}
    void Excute() override { Done(); }
};

// Tells the player that the logic server can't be reached, and goes back to the login after a while or when he
// confirms.
class CennectLogicServerFailedNode : public PNode {
public:
    CennectLogicServerFailedNode() : PNode("CennectLogicServerFailed") {}
    void Excute() override;
};

// Scenes that stay for the whole session.
class LoadPersistentScenesNode : public PNode {
public:
    LoadPersistentScenesNode() : PNode("LoadPersistentScenes") {}
    void Enter() override;
    void Exit() override;
    void Excute() override;

private:
    Task<> LoadOne(std::string path);
    void OnSceneLoaded(Ref<Scene> scene, SceneMode mode);
    std::set<std::string> mLoadSceneDic;    // those still awaited
};

// The level in which a role is chosen or made; nobody waits for it.
class EnterRoleNode : public EventNode {
public:
    EnterRoleNode() : EventNode("EnterRole", VxEventType::OnABAllLoadComplete) {}
    void Excute() override;

protected:
    void OnEvent(int64_t id) override;
};

}
