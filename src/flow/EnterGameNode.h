#pragma once
#include "flow/VxNode.h"

// The chain "EnterGame": the chosen role logs in, and its scene is asked for.
namespace Orvane::inline Node {

class EnterGameNode : public SNode {
public:
    EnterGameNode();
    void Enter() override;
};

// Until the role has logged in. A new one is created before.
class CheckCreateRoleNode : public PNode {
public:
    CheckCreateRoleNode() : PNode("CheckCreateRole") {}
    void Enter() override;
    void Excute() override;
    void Exit() override;

private:
    void OnEnterGameError(int64_t code);    // the player may try again
};

class DoLoginFlowNode : public PNode {
public:
    DoLoginFlowNode() : PNode("DoLoginFlow") {}
    void Excute() override;
};

}
