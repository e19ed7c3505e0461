#pragma once
#include "flow/VxNode.h"

// The client's first chain, "InitLoad".
namespace Orvane::inline Node {

class InitLoadNode : public SNode {
public:
    InitLoadNode() : SNode("InitLoad") {}
};

class FirstPreloadNode : public PNode {
public:
    FirstPreloadNode() : PNode("FirstPreload") {}
};

class GetServerListNode : public SNode {
public:
    GetServerListNode() : SNode("GetServerList") {}
};

class InitSdkNode : public PNode {
public:
    InitSdkNode() : PNode("InitSdk") {}
};

class GetLocalVersionNode : public PNode {
public:
    GetLocalVersionNode() : PNode("GetLocalVersion") {}
};

class LoadVersionDependNode : public PNode {
public:
    LoadVersionDependNode() : PNode("LoadVersionDepend") {}
};

class LoadMsgConfigNode : public PNode {
public:
    LoadMsgConfigNode() : PNode("LoadMsgConfig") {}
};

class ShowLoadingWinNode : public PNode {
public:
    ShowLoadingWinNode() : PNode("ShowLoadingWindow") {}
};

class LoadingSceneNode : public PNode {
public:
    LoadingSceneNode() : PNode("LoadingScene") {}
};

}
