#include "resources/ResourceDownloadTrigger.h"

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "resources/HttpDownloadMgr.h"

namespace Orvane {

void ResourceDownloadTrigger::StartDownload() {
    GlobalContext::eventDispatcher->Register(VxEventType::OnDownloadFileComplete,
                                             Bind<&ResourceDownloadTrigger::OnDownloadFileComplete>(this));
    ContinueDonwload();
}

void ResourceDownloadTrigger::ContinueDonwload() {
    if (!downloadDelegate) return;
    mCurrentDownId = GlobalContext::downloadMgr->GetDownloadId(0);
    downloadDelegate(mCurrentDownId);
}

void ResourceDownloadTrigger::OnDownloadFileComplete(int64_t downId) {
    if (downId == mCurrentDownId && onDownloadFinished) onDownloadFinished();
}

void ResourceDownloadTrigger::OnDestroy() {
    if (!GlobalContext::eventDispatcher) return;
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnDownloadFileComplete,
                                               Bind<&ResourceDownloadTrigger::OnDownloadFileComplete>(this));
}

}
