#pragma once
#include "flow/VxNode.h"

// The chain "ReConnect", and the way out.
namespace Orvane::inline Node {

class ReConnectNode : public SNode {
public:
    ReConnectNode() : SNode("ReConnect") {}
};

class VersionCheckNode : public PNode {
public:
    VersionCheckNode() : PNode("VersionCheck") {}
};

class CennectLogicServerSuccessNode : public PNode {
public:
    CennectLogicServerSuccessNode() : PNode("CennectLogicServerSuccess") {}
};

class ReEnterGameNode : public PNode {
public:
    ReEnterGameNode() : PNode("ReEnterGame") {}
};

class LoginOutGamNodes : public PNode {
public:
    LoginOutGamNodes() : PNode("LoginOutGame") {}
};

}
