#pragma once
#include <cstdint>

#include "core/ScriptBehaviour.h"

namespace Orvane {

// Stands in a scene, and has something downloaded. Who downloads for it raises OnDownloadFileComplete with the id that it
// was given.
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
