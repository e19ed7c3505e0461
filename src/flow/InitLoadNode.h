#pragma once
#include "core/VxEventType.h"
#include "engine/objects/SceneObject.h"
#include "flow/VxNode.h"

// The client's first chain, "InitLoad": up to the loading window, then the update. It runs again after a relogin.
namespace Orvane::inline Node {

class InitLoadNode : public SNode {
public:
    InitLoadNode();
};

class FirstPreloadNode : public EventNode {
public:
    FirstPreloadNode() : EventNode("FirstPreload", VxEventType::OnABAllLoadComplete) {}
    void Excute() override {
        if (Lock()) OnEvent(0);
    }

protected:
    void OnEvent(int64_t id) override;
};

class GetServerListNode : public SNode {
public:
    GetServerListNode();
};

// Waits for the SDK of the channel, if it has one.
class InitSdkNode : public PNode {
public:
    InitSdkNode() : PNode("InitSdk") {}
    void Enter() override;
    void Excute() override;
    void Done() override;

private:
    static constexpr float TIME_OUT = 10;    // seconds, then the player is told
    float mCountTime = 0;
    bool mIsTimeOut = false;
    Ref<SceneObject> mPanel;
};

class GetLocalVersionNode : public PNode {
public:
    GetLocalVersionNode() : PNode("GetLocalVersion") {}
    void Excute() override;

private:
    void OnLoaded();
};

class LoadVersionDependNode : public PNode {
public:
    LoadVersionDependNode() : PNode("LoadVersionDepend") {}
    void Excute() override;

private:
    void OnLoaded();
};

class LoadMsgConfigNode : public EventNode {
public:
    LoadMsgConfigNode() : EventNode("LoadMsgConfig", VxEventType::OnMsgConfigLoadComplete) {}
    void Excute() override;
};

class ShowLoadingWinNode : public EventNode {
public:
    ShowLoadingWinNode() : EventNode("ShowLoadingWindow", VxEventType::OnShowLoadingWindowFinish) {}
    void Excute() override;
};

class LoadingSceneNode : public PNode {
public:
    LoadingSceneNode() : PNode("LoadingScene") {}
    void Excute() override;

private:
    void AdjustLoadingUICameraDepth();
    bool mIsInit = false;    // the camera has been met; from then on it draws over the others
};

}
