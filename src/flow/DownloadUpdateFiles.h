#pragma once
#include "core/VxEventType.h"
#include "flow/VxNode.h"
#include "resources/AssetBundleData.h"

namespace Orvane::inline Node {

// Downloads what has to be up to date before the scripts start: single bundles, or one patch, which is then unpacked.
class DownloadUpdateFiles : public EventNode {
public:
    DownloadUpdateFiles() : EventNode("DownLoadUpdateFiles", VxEventType::OnDownloadFileComplete) {}
    void Enter() override;
    void Exit() override;
    void Excute() override;

protected:
    void OnEvent(int64_t) override { OnDownloadFileComplete(); }

private:
    void OnUpdateFileComplete(int64_t mode);    // 1: a patch
    void OnDownloadFileComplete();
    Task<> DecompressPatch();
    void Finish();

    bool isPatchUpdate = false;
    std::vector<BundleRecord> downloadList;
    int64_t patchFileSize = 0;
    Ref<Routine> mUnpacking;
};

}
