#include "resources/AssetBundleManager.h"

namespace Orvane {

void AssetBundleManager::InitMaxRequestCount() {}

}
