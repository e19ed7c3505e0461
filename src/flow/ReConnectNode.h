#pragma once
#include <cstdint>

#include "base/Clock.h"
#include "base/Task.h"
#include "flow/VxNode.h"

// The chain "ReConnect", from a lost connection back into the same world, and "LoginOutGame", back to the first scene.
namespace Orvane::inline Node {

class ReConnectNode : public SNode {
public:
    ReConnectNode();
    void Excute() override;
    void Reset() override;
    void Done() override;

private:
    bool mIsInit = false;    // the children are ready for this run
};

// Goes back to the login when the server has newer resources, since only the login installs them.
class VersionCheckNode : public PNode {
public:
    VersionCheckNode() : PNode("VersionCheck") {}
    void Excute() override;
};

// The role logs in again.
class CennectLogicServerSuccessNode : public PNode {
public:
    CennectLogicServerSuccessNode() : PNode("CennectLogicServerSuccess") {}
    void Excute() override;
    void Reset() override;
    void Done() override;

private:
    bool mIsInit = false;                     // the role's login was requested
    double mLastTime = Clock::Stopwatch();    // when
};

// Enters the current scene again, or the one into which the server has moved the player meanwhile.
class ReEnterGameNode : public PNode {
public:
    ReEnterGameNode() : PNode("ReEnterGame") {}
    void Enter() override;
    void Excute() override;
    void Exit() override;

private:
    void Stay();
    void Move();
    Task<> ChangeAfter();

    int32_t sceneId = 0;    // where the player was
    bool isWaitingForChangeAfter = false;
    Ref<Routine> mChangeAfter;
};

class LoginOutGamNodes : public PNode {
public:
    LoginOutGamNodes() : PNode("LoginOutGame") {}
    void Excute() override;
};

}
