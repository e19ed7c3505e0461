#pragma once
#include <cstdint>

#include "core/ScriptBehaviour.h"

namespace Orvane {

// In a scene: calls downloadDelegate with an id, and onDownloadFinished when OnDownloadFileComplete comes with this id.
// What is downloaded is up to whoever sets downloadDelegate.
class ResourceDownloadTrigger : public ScriptBehaviour {
public:
    Delegate<void(int64_t)> downloadDelegate;
    Delegate<void()> onDownloadFinished;

    void StartDownload();
    void ContinueDonwload();
    void OnDestroy() override;

private:
    void OnDownloadFileComplete(int64_t downId);
    int64_t mCurrentDownId = 0;
};

}
