#pragma once
#include "flow/VxNode.h"

namespace Orvane::inline Node {

class LoginGameNode : public SNode {
public:
    LoginGameNode() : SNode("LoginGame") {}
};

class ConnectLoginServerNode : public CNode {
public:
    ConnectLoginServerNode() : CNode("ConnectLoginServer") {}
};

class ConnectLoginServerSuccessNode : public PNode {
public:
    ConnectLoginServerSuccessNode() : PNode("ConnectLoginServerSuccess") {}
};

class ConnectLoginServerFailedNode : public PNode {
public:
    ConnectLoginServerFailedNode() : PNode("ConnectLoginServerFailed") {}
};

class CennectLogicServerNode : public CNode {
public:
    CennectLogicServerNode() : CNode("CennectLogicServer") {}
};

class CennectLogicServerSuccessEmptyNode : public PNode {
public:
    CennectLogicServerSuccessEmptyNode() : PNode("CennectLogicServerSuccessEmpty") {}
};

class CennectLogicServerFailedNode : public PNode {
public:
    CennectLogicServerFailedNode() : PNode("CennectLogicServerFailed") {}
};

class LoadPersistentScenesNode : public PNode {
public:
    LoadPersistentScenesNode() : PNode("LoadPersistentScenes") {}
};

class EnterRoleNode : public PNode {
public:
    EnterRoleNode() : PNode("EnterRole") {}
};

}
