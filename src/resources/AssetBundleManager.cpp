#include "resources/AssetBundleManager.h"

#include "resources/AssetBundleDataReader.h"

namespace Orvane {

void AssetBundleManager::InitMaxRequestCount() {}

void AssetBundleManager::InitVersionInfo(std::string bytes) {
    auto reader = std::make_shared<AssetBundleDataReader>();
    reader->Init(std::move(bytes));
    mDepInfoReader = std::move(reader);
}

}
