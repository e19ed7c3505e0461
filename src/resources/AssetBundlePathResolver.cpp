#include "resources/AssetBundlePathResolver.h"

#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "engine/system/App.h"
#include "resources/VersionMgr.h"

namespace Orvane {

std::string AssetBundlePathResolver::GetBundleSourceFile(std::string_view path, bool forWWW) const {
    return Format(forWWW ? "jar:file://{0}!/assets/{1}/{2}" : "{0}!assets/{1}/{2}", App::dataPath, BundleSaveDirName(),
                  path);
}

std::string AssetBundlePathResolver::DependFileName() {
    if (mDependFileName.empty())
        mDependFileName = Format("{0}_res_version.bytes", GlobalContext::verMgr->GetUseResVersion());
    return mDependFileName;
}

std::string AssetBundlePathResolver::BundleCacheDir() {
    MakeFolders(GlobalContext::appMgr->appAbPath);
    return GlobalContext::appMgr->appAbPath;
}

}
