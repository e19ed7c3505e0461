#pragma once
#include "flow/VxNode.h"

// The chain "StartChangeSceneFlow", and nodes that prepare scenes.
namespace Orvane::inline Node {

class StartChangeSceneFlowNode : public SNode {
public:
    StartChangeSceneFlowNode() : SNode("StartChangeSceneFlow") {}
};

class LoadLevelConfigNode : public PNode {
public:
    LoadLevelConfigNode() : PNode("LoadLevelConfig") {}
};

class ChangeGameSceneNode : public SNode {
public:
    ChangeGameSceneNode() : SNode("ChangeGameScene") {}
};

class DownLoadSceneNode : public PNode {
public:
    DownLoadSceneNode() : PNode("DownLoadScene") {}
};

class EnterSceneNode : public PNode {
public:
    EnterSceneNode() : PNode("EnterScene") {}
};

class LoadSceneConfigNode : public PNode {
public:
    LoadSceneConfigNode() : PNode("LoadSceneConfig") {}
};

class LoadEnterGameConfigNode : public TNode {
public:
    LoadEnterGameConfigNode() : TNode("LoadEnterGameConfig") {}
};

class PrepareChangeScenceNode : public PNode {
public:
    PrepareChangeScenceNode() : PNode("PrepareChangeScence") {}
};

class PreloadSceneNode : public PNode {
public:
    PreloadSceneNode() : PNode("PreloadScene") {}
};

class PreloadGameLevelABNode : public PNode {
public:
    PreloadGameLevelABNode() : PNode("PreloadGameLevelAB") {}
};

class LoadLoadinTextureNode : public PNode {
public:
    LoadLoadinTextureNode() : PNode("LoadLoadingTexture") {}
};

}
