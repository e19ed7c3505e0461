#pragma once
#include "flow/VxNode.h"

namespace Orvane::inline Node {

// Brings the server list and the login notice up to date, which the scripts read. The chain doesn't wait for them: whoever
// needs them asks AppMgr::isGetServerListSuccess.
class DownloadServerListNode : public PNode {
public:
    DownloadServerListNode() : PNode("DownloadServerList") {}
    void Enter() override;
    void Excute() override;

private:
    Task<> Refresh();
    Task<std::string> Fetch();    // both; the name of one that can't be had, or ""
    Task<bool> CheckAndDownloadFile(std::string remoteMd5, std::string localFilePath,
                                    std::string url);    // false: in vain
    std::string mCenterUrl, mChannelKey;
    std::string mServerFilePath, mNoticeFilePath;
    Ref<Routine> mRefresh;
};

}
