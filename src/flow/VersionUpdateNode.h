#pragma once
#include "core/VxEventType.h"
#include "flow/VxNode.h"
#include "resources/WaitNotice.h"

// The end of the start, "VersionUpdate": new files, tables, shaders and texts, then the scripts.
namespace Orvane::inline Node {

class VersionUpdateNode : public SNode {
public:
    VersionUpdateNode();
};

// Ends the start when there is a newer application.
class DownLoadAppNode : public PNode {
public:
    DownLoadAppNode() : PNode("DownLoadApp") {}
    void Excute() override;
};

class LoadCSharpConfigNode : public EventNode {
public:
    LoadCSharpConfigNode() : EventNode("LoadCSharpConfig", VxEventType::OnConfigLoadComplete) {}
    void Excute() override;

protected:
    void OnEvent(int64_t) override;

private:
    Task<> TellAndTryAgain();
    Ref<Routine> mQuestion;
};

class LoadFullVersionDependNode : public PNode {
public:
    LoadFullVersionDependNode() : PNode("LoadFullVersionDepend") {}
    void Excute() override;

private:
    void OnLoaded();
};

class WarmUpShaderNode : public PNode {
public:
    WarmUpShaderNode() : PNode("WarmUpShaderNode") {}
    void Excute() override;
};

class LoginPreloadNode : public PNode {
public:
    LoginPreloadNode() : PNode("LoginPreload") {}
    void Enter() override;
    void Excute() override;
};

// Starts the scripts, and waits until they run and the server list is there. If they have hung the last run of the
// client, the player is asked first.
class InitLuaNode : public EventNode {
public:
    InitLuaNode() : EventNode("InitLua", VxEventType::OnLuaInitComplete) {}
    void Excute() override;
    void Exit() override;

protected:
    void OnEvent(int64_t) override;

private:
    Task<> Ask();
    bool mHasScripts = false;    // they run
    Ref<Routine> mAsking;
    Ref<SceneObject> mPanel;
    WaitNotice mNotice;
};

class LoadLuaNode : public EventNode {
public:
    LoadLuaNode() : EventNode("LoadLua", VxEventType::OnABAllLoadComplete) {}

protected:
    void OnEvent(int64_t id) override {
        if (id == 0) Done();
    }
};

}
