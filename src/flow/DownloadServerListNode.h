#pragma once
#include <map>
#include <string>

#include "flow/VxNode.h"

namespace Orvane::inline Node {

// Brings the server list and the login notice up to date, which the scripts read. The chain doesn't wait for them:
// whoever needs them asks AppMgr::isGetServerListSuccess.
class DownloadServerListNode : public PNode {
public:
    DownloadServerListNode() : PNode("DownloadServerList") {}
    void Enter() override;
    void Excute() override;

private:
    Task<> Refresh();
    Task<> RefreshNotice();
    Task<> WaitForRetry(const std::string& path);    // until the player wants that file to be fetched again
    // False: failed.
    Task<bool> CheckAndDownloadFile(std::string remoteMd5, std::string localFilePath, std::string url);
    bool ReadPackaged() const;    // in the digest audit; false: it can't be deciphered
    std::string mCenterUrl, mChannelKey;
    std::string mServerFilePath, mNoticeFilePath;
    bool mIsNoticeMissing = false;    // its last fetch has failed
    std::map<std::string, std::string> mWriteErrors;    // by path: why the last answer couldn't be written
    Ref<Routine> mRefresh, mNoticeRefresh;
};

}
