#include "support/Cdn.h"

#include "base/File.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "engine/system/App.h"
#include "flow/FlowManager.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleManager.h"
#include "resources/DynamicAtlasMgr.h"
#include "resources/FlxValue.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/LangManager.h"
#include "resources/ResLoaderMgr.h"
#include "resources/VersionMgr.h"

namespace Orvane {

Cdn::Cdn() : folder(JoinPath(App::temporaryPath, "cdn")) {}

Value Cdn::Record(const std::string& name, const std::string& text) const {
    Bytes bytes = ToBytes(text);
    return Value::Map({{"key", name},
                       {"name", name},
                       {"md5", CommonHelper::GetMD5Code(bytes, bytes.size())},
                       {"ver", 3},
                       {"size", int64_t(text.size())}});
}

void Cdn::Add(const std::string& name, const std::string& text, int32_t type, const std::string& order) {
    WriteFile(folder + PathOf(name), text);
    Value record = Record(name, text);
    record.Set("type", type);
    record.Set("downSortArr", order);
    manifest.EditMap()["resources"].Add(record);
}

void Cdn::AddPatch(const std::string& name, const std::string& text) {
    WriteFile(folder + "/Resources/Windows/Patch/" + name, text);
    manifest.EditMap()["patches"].Add(Record(name, text));
}

void Cdn::Install() const { GlobalContext::assetBundleManager->InitVersionInfo(FlxValue::Write(manifest)); }

void StartUpdateServices(const std::string& url) {
    GlobalConstant::isTestUpdate = true;
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::performManager = PerformManager::Instance();
    GlobalContext::appMgr = AppMgr::Instance();
    GlobalContext::verMgr = VersionMgr::Instance();
    GlobalContext::resMgr = ResLoaderMgr::Instance();
    GlobalContext::downloadMgr = HttpDownloadMgr::Instance();
    GlobalContext::assetBundleManager = AssetBundleManager::Instance();
    GlobalContext::dynamicAtlasMgr = DynamicAtlasMgr::Instance();
    GlobalContext::langManager = LangManager::Instance();
    GlobalContext::flowManager = FlowManager::Instance();
    GlobalContext::appMgr->set_cdnUrl(url);
}

}
