#include "flow/NodeTable.h"

#include "flow/DownloadServerListNode.h"
#include "flow/DownloadUpdateFiles.h"
#include "flow/EnterGameNode.h"
#include "flow/GetServerMD5Node.h"
#include "flow/InitLoadNode.h"
#include "flow/LoginGameNode.h"
#include "flow/ReConnectNode.h"
#include "flow/StartChangeSceneFlowNode.h"
#include "flow/VersionUpdateNode.h"

namespace Orvane::inline Node {

namespace {
    struct Entry {
        std::string_view name;
        std::shared_ptr<VxNode> (*make)();
    };
    template <class T> std::shared_ptr<VxNode> New() { return Make<T>(); }

    constexpr Entry NODES[] = {
        {"InitLoad", New<InitLoadNode>},
        {"FirstPreload", New<FirstPreloadNode>},
        {"GetServerList", New<GetServerListNode>},
        {"InitSdk", New<InitSdkNode>},
        {"GetServerMD5", New<GetServerMD5Node>},
        {"DownloadServerList", New<DownloadServerListNode>},
        {"GetLocalVersion", New<GetLocalVersionNode>},
        {"LoadVersionDepend", New<LoadVersionDependNode>},
        {"LoadMsgConfig", New<LoadMsgConfigNode>},
        {"ShowLoadingWindow", New<ShowLoadingWinNode>},
        {"LoadingScene", New<LoadingSceneNode>},
        {"LoadLoadingTexture", New<LoadLoadinTextureNode>},
        {"CommonTNode", New<CommonTNode>},
        {"VersionUpdate", New<VersionUpdateNode>},
        {"DownLoadApp", New<DownLoadAppNode>},
        {"DownLoadUpdateFiles", New<DownloadUpdateFiles>},
        {"LoadCSharpConfig", New<LoadCSharpConfigNode>},
        {"LoadFullVersionDepend", New<LoadFullVersionDependNode>},
        {"WarmUpShaderNode", New<WarmUpShaderNode>},
        {"LoginPreload", New<LoginPreloadNode>},
        {"InitLua", New<InitLuaNode>},
        {"LoadLua", New<LoadLuaNode>},

        {"LoginGame", New<LoginGameNode>},
        {"ConnectLoginServer", New<ConnectLoginServerNode>},
        {"ConnectLoginServerSuccess", New<ConnectLoginServerSuccessNode>},
        {"ConnectLoginServerFailed", New<ConnectLoginServerFailedNode>},
        {"CennectLogicServer", New<CennectLogicServerNode>},
        {"CennectLogicServerSuccessEmpty", New<CennectLogicServerSuccessEmptyNode>},
        {"CennectLogicServerFailed", New<CennectLogicServerFailedNode>},
        {"LoadPersistentScenes", New<LoadPersistentScenesNode>},
        {"EnterRole", New<EnterRoleNode>},

        {"EnterGame", New<EnterGameNode>},
        {"CheckCreateRole", New<CheckCreateRoleNode>},
        {"DoLoginFlow", New<DoLoginFlowNode>},

        {"StartChangeSceneFlow", New<StartChangeSceneFlowNode>},
        {"LoadLevelConfig", New<LoadLevelConfigNode>},
        {"ChangeGameScene", New<ChangeGameSceneNode>},
        {"DownLoadScene", New<DownLoadSceneNode>},
        {"EnterScene", New<EnterSceneNode>},
        {"LoadSceneConfig", New<LoadSceneConfigNode>},
        {"LoadEnterGameConfig", New<LoadEnterGameConfigNode>},
        {"PrepareChangeScence", New<PrepareChangeScenceNode>},
        {"PreloadScene", New<PreloadSceneNode>},
        {"PreloadGameLevelAB", New<PreloadGameLevelABNode>},

        {"ReConnect", New<ReConnectNode>},
        {"VersionCheck", New<VersionCheckNode>},
        {"CennectLogicServerSuccess", New<CennectLogicServerSuccessNode>},
        {"ReEnterGame", New<ReEnterGameNode>},
        {"LoginOutGame", New<LoginOutGamNodes>},
    };
}

std::shared_ptr<VxNode> MakeNode(std::string_view name) {
    for (auto& node : NODES)
        if (node.name == name) return node.make();
    return nullptr;
}

}
