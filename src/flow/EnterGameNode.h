#pragma once
#include "flow/VxNode.h"

// The chain "EnterGame".
namespace Orvane::inline Node {

class EnterGameNode : public SNode {
public:
    EnterGameNode() : SNode("EnterGame") {
        AddNode("CheckCreateRole");
        AddNode("DoLoginFlow");
    }
};

class CheckCreateRoleNode : public PNode {
public:
    CheckCreateRoleNode() : PNode("CheckCreateRole") {}
};

class DoLoginFlowNode : public PNode {
public:
    DoLoginFlowNode() : PNode("DoLoginFlow") {}
};

}
