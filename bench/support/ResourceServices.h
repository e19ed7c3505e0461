/*
 * Sets up the resource services in GlobalContext for a benchmark, with an empty place for their
 * files, and removes that folder at the end.
 */
#pragma once
#include <unistd.h>

#include <filesystem>

#include "base/File.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/system/App.h"
#include "resources/AssetBundleManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/ResLoaderMgr.h"
#include "resources/VersionMgr.h"

namespace Orvane {

// The services that download, find and load bundles, on a device without any bundles.
struct ResourceServices {
    // The process ID keeps programs that run at the same time out of each other's folders.
    std::string folder = std::filesystem::temp_directory_path() / ("resourcesbench-" + std::to_string(getpid()));
    ResourceServices() {
        // The path and the flag are set before any service is requested, so that one that reads
        // them as it starts finds these values.
        App::persistentPath = folder;
        GlobalConstant::isTestUpdate = true;
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::appMgr = AppMgr::Instance();
        GlobalContext::verMgr = VersionMgr::Instance();
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        GlobalContext::downloadMgr = HttpDownloadMgr::Instance();
        GlobalContext::assetBundleManager = AssetBundleManager::Instance();
    }
    // Only the folder goes; the pointers in GlobalContext stay set.
    ~ResourceServices() { RemoveFolder(folder); }
};

}
