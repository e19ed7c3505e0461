#include "flow/DownloadUpdateFiles.h"

#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "engine/system/Background.h"
#include "engine/system/Waits.h"
#include "flow/ChainNodeManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/LangManager.h"
#include "resources/VersionMgr.h"

namespace Orvane::inline Node {

void DownloadUpdateFiles::Enter() {
    EventNode::Enter();
    GlobalContext::eventDispatcher->Register(VxEventType::OnUpdateFileComplete,
                                             Bind<&DownloadUpdateFiles::OnUpdateFileComplete>(this));
}

void DownloadUpdateFiles::Exit() {
    EventNode::Exit();
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnUpdateFileComplete,
                                               Bind<&DownloadUpdateFiles::OnUpdateFileComplete>(this));
}

void DownloadUpdateFiles::Excute() {
    if (!Lock()) return;
    if (GlobalConstant::isMobilePlatform || GlobalConstant::isTestUpdate)
        OnUpdateFileComplete(GlobalContext::verMgr->InitCoreUpdateResourceFiles());
    else Finish();
}

void DownloadUpdateFiles::OnUpdateFileComplete(int64_t mode) {
    downloadList = GlobalContext::verMgr->GetCoreUpdateList();
    if (downloadList.empty()) return Finish();
    isPatchUpdate = mode == 1;
    ChainNodeManager::isFinishURL = true;
    GlobalContext::progressInfo().Set(GlobalContext::langManager->GetText(MessageCode::UPDATE_DOWNLOAD_FILES), 0,
                                      ProgressType::DownloadRes, 1);
    auto& downloads = GlobalContext::downloadMgr;
    if (isPatchUpdate) {
        patchFileSize = downloadList[0]->size();
        downloads->StartDownloadPatchPackage(downloadList[0]);
    } else {
        downloads->DownloadFiles(downloads->GetDownloadId(0), downloadList, false);
    }
}

void DownloadUpdateFiles::OnDownloadFileComplete() {
    if (!mLocked) return;    // it has asked for nothing yet
    if (isPatchUpdate) {
        if (!mUnpacking) mUnpacking = DecompressPatch().routine();
        return;
    }
    for (auto& record : downloadList)
        if (GlobalContext::verMgr->mCoreUpdateDic.Has(record->name())) return;    // the event was for other files
    Finish();
}

Task<> DownloadUpdateFiles::DecompressPatch() {
    BundleRecord patch = downloadList[0];
    const std::string archive = VersionMgr::GetSdFilePath(patch->name());
    if (!co_await Background([=] { return HttpDownloadMgr::VertifyingFile(*patch, archive); })) {
        if (!GlobalContext::downloadMgr->isFetchingPatch())
            OnUpdateFileComplete(1);    // the archive is gone: begins anew
        co_return;
    }
    GlobalContext::progressInfo().Set(GlobalContext::langManager->GetText(MessageCode::START_DECOMPRESS_DETAIL_2), 0,
                                      ProgressType::Decompress, 1);
    if (!co_await GlobalContext::downloadMgr->UnpackPatch(patch)) co_return OnUpdateFileComplete(1);
    co_await NextFrame();
    if (patchFileSize < GlobalConstant::PATHCH_SIZE) co_return Finish();
    CommonHelper::CountdownConfirm(GlobalContext::langManager->GetText(MessageCode::ANDROID_DECOMPRESS_TIPS), 5,
                                   Bind<&AppMgr::RestartApp>(GlobalContext::appMgr.get()));
}

void DownloadUpdateFiles::Finish() {
    GlobalContext::verMgr->currentResVersion = GlobalContext::verMgr->GetServerResVersion();
    GlobalContext::downloadMgr->InitDownloadParam();
    isPatchUpdate = false;
    downloadList.clear();
    Done();
}

}
