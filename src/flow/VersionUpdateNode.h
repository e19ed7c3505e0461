#pragma once
#include "flow/VxNode.h"

namespace Orvane::inline Node {

class VersionUpdateNode : public SNode {
public:
    VersionUpdateNode() : SNode("VersionUpdate") {}
};

class DownLoadAppNode : public PNode {
public:
    DownLoadAppNode() : PNode("DownLoadApp") {}
};

class LoadCSharpConfigNode : public PNode {
public:
    LoadCSharpConfigNode() : PNode("LoadCSharpConfig") {}
};

class LoadFullVersionDependNode : public PNode {
public:
    LoadFullVersionDependNode() : PNode("LoadFullVersionDepend") {}
};

class WarmUpShaderNode : public PNode {
public:
    WarmUpShaderNode() : PNode("WarmUpShaderNode") {}
};

class LoginPreloadNode : public PNode {
public:
    LoginPreloadNode() : PNode("LoginPreload") {}
};

class InitLuaNode : public PNode {
public:
    InitLuaNode() : PNode("InitLua") {}
};

class LoadLuaNode : public PNode {
public:
    LoadLuaNode() : PNode("LoadLua") {}
};

}
