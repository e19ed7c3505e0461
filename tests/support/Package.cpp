#include "support/Package.h"

#include "base/Clock.h"
#include "base/File.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/bundles/BundleFile.h"
#include "engine/system/Time.h"
#include "resources/AssetBundleManager.h"
#include "resources/FlxValue.h"
#include "resources/ResLoaderMgr.h"
#include "support/Cdn.h"

namespace Orvane {

Package::Package() {
    Clock::Set(0, 0);
    Time::maxDelta = 1000;    // a frame of any length counts in full
    StartUpdateServices("");
    GlobalConstant::isTestUpdate = GlobalConstant::isMobilePlatform = false;
}

Value Package::Record(const std::string& name, const Assets& assets) {
    std::vector<BundleFile::Source> sources;
    for (auto& [path, source] : assets) {
        std::string stem = FileNameOf(path);
        if (path.ends_with(".png"))
            sources.push_back({{path, stem.substr(0, stem.rfind('.')), {}}, {}});    // its sprite
        sources.push_back({{path, {}, {}}, source});
    }
    WriteFile(JoinPath(GlobalContext::appMgr->appAbPath, name), BundleFile::Write(sources));
    return Value::Map({{"name", name}, {"id", ++mLastId}});
}

int Package::Add(const std::string& name, const Assets& assets, const std::vector<int>& depends,
                 const std::string& address) {
    Value record = Record(name, assets), ids = Value::List();
    for (int id : depends) ids.Add(id);
    record.Set("depends", ids);
    std::string path = address.empty() ? assets[0].first : address;
    for (std::string folder : {"Assets/Res/", "Assets/Scene/"})
        if (path.starts_with(folder)) path = path.substr(folder.size());
    record.Set("key", GlobalContext::resMgr->GetConvertAddressName(path));
    manifest.EditMap()["resources"].Add(record);
    return mLastId;
}

int Package::AddAs(const std::string& role, std::string_view name, const Assets& assets) {
    manifest.Set(role, Record(std::string(name), assets));
    return mLastId;
}

void Package::Install() const { GlobalContext::assetBundleManager->InitVersionInfo(FlxValue::Write(manifest)); }

}
