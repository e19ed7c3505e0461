#pragma once
#include <set>

#include "base/Task.h"
#include "flow/VxNode.h"
#include "resources/AssetBundleData.h"

// The chain "StartChangeSceneFlow", which loads a scene, and nodes that prepare one.
namespace Orvane::inline Node {

// Does its work over several frames. It is done when Work has ended, also with an error, since the chain would wait for
// ever.
class WorkNode : public PNode {
public:
    using PNode::PNode;
    void Excute() override {
        if (Lock()) Start(Work());
    }
    void Reset() override { WorkNode::Exit(), PNode::Reset(); }
    void Exit() override {
        if (mRun) mRun->Stop();
    }

protected:
    virtual Task<bool> Work() = 0;    // false: not done yet; the class calls Done() later
    void Start(Task<bool> work);

private:
    Task<> Wait(Task<bool> work);
    Ref<Routine> mRun;
};

class StartChangeSceneFlowNode : public SNode {
public:
    StartChangeSceneFlowNode();
    void Enter() override;
};

class LoadLevelConfigNode : public WorkNode {
public:
    LoadLevelConfigNode() : WorkNode("LoadLevelConfig") {}
    Task<bool> Work() override;
};

class ChangeGameSceneNode : public SNode {
public:
    ChangeGameSceneNode();    // with a download only if something is missing now
};

// Fetches what the scene lacks.
class DownLoadSceneNode : public WorkNode {
public:
    DownLoadSceneNode() : WorkNode("DownLoadScene") {}
    void Enter() override;
    void Exit() override;

private:
    Task<bool> Work() override;
    Task<bool> Preload();
    Task<bool> GoOn();                             // the files are there
    void Collect(const std::string& assetPath);    // its bundle, and all that this one needs
    void AddMissing(const BundleRecord& record);
    void OnSceneDownloadComplete(int64_t id);
    void OnChangeSceneDownloadError(int64_t);

    std::vector<BundleRecord> downlist;
    std::set<BundleRecord> mSeen;    // whether they are in it or not
    std::set<int32_t> allDeps;       // bundles, by id
    Ref<Routine> mDownloadloadABCoroutine;
};

class EnterSceneNode : public PNode {
public:
    EnterSceneNode() : PNode("EnterScene") {}
    void Enter() override;
    void Excute() override;
};

class LoadSceneConfigNode : public WorkNode {
public:
    LoadSceneConfigNode() : WorkNode("LoadSceneConfig") {}
    Task<bool> Work() override;
};

// Waits a frame for the loading window while no level is known.
class LoadLoadinTextureNode : public WorkNode {
public:
    LoadLoadinTextureNode() : WorkNode("LoadLoadingTexture") {}
    Task<bool> Work() override;
};

// No chain has these; they run when somebody executes them.
class LoadEnterGameConfigNode : public TNode {
public:
    LoadEnterGameConfigNode();
};

class PrepareChangeScenceNode : public PNode {
public:
    PrepareChangeScenceNode() : PNode("PrepareChangeScence") {}
    void Excute() override;
};

class PreloadSceneNode : public PNode {    // never done
public:
    PreloadSceneNode() : PNode("PreloadScene") {}
};

// Counts what a level will need.
class PreloadGameLevelABNode : public PNode {
public:
    PreloadGameLevelABNode() : PNode("PreloadGameLevelAB") {}
    void Enter() override;
    void Excute() override;
    void Exit() override;
    static std::vector<std::string> GetPreloadList(int32_t levelId);    // asset paths, each once

private:
    void OnABAllLoadComplete(int64_t id) {
        if (id == mUid) Done();
    }
    int64_t mUid = 0;
};

}
