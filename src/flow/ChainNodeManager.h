#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "core/ProgressInfo.h"
#include "core/VxSingleton.h"

namespace Orvane::inline Node {
class VxNode;
}

namespace Orvane::inline Game {

enum class ChainScheme { StartGame, LoginGame, EnterGame, ChangeScene, Relogin, Reconnect, Startchangescene, Dologin };

// Runs the chains of flow nodes: makes a node when its name is first executed, and updates the active ones.
class ChainNodeManager : public VxSingleton<ChainNodeManager> {
public:
    static inline bool isFinishURL = false;                 // what the update has to download is decided
    ChainScheme curChainScheme = ChainScheme::StartGame;    // the chain begun last, for the loading windows

    void Init() override;
    void Loop() override;
    void Uninit() override;

    void Run();        // the client's first chain
    void Relogin();    // drops every node and logs out
    void Clear();

    std::shared_ptr<VxNode> GetNode(const std::string& name, const Value& sonList = {});    // null for an unknown name
    const std::string& currentNodeName() const { return mCurrentNoteName; }                 // started last

    void SetCurrentChainScheme(const std::string& name);
    void SetProgressInfo(const std::string& name);
    void UpdateProgressInfo(float next);

    void OnFlowNodeExcute(const ValueList& args);    // its name, and maybe a list of names for its children
    void OnFlowNodeDone(int64_t id, const std::string& name);
    void OnFlowNodeReset(int64_t id, const std::string& name);
    void OnChangeSceneStart(int64_t id);
    void BreakChainNode(int64_t id);    // leaves all active nodes as they stand

private:
    OrderedMap<std::string, std::shared_ptr<VxNode>> mNodeDic;
    std::vector<std::shared_ptr<VxNode>> mActiveNodeList;
    std::string mCurrentNoteName = "InitLoad";
    OrderedMap<std::string, int64_t> mTimeDic;    // when each began, in milliseconds
};

}
