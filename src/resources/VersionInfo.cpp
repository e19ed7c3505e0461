/*
 * Reads an entry of a resource list and derives from its name where the file lies in the update
 * folder, in the package, on the device and on the server.
 */
#include "resources/VersionInfo.h"

#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"

namespace Orvane {

std::shared_ptr<VersionInfo> VersionInfo::Read(std::string_view text) {
    Value entry;
    // Damaged text gives null just like valid JSON of another kind, such as a list.
    return Json::TryParse(text, entry) && entry.IsMap() ? std::make_shared<VersionInfo>(std::move(entry)) : nullptr;
}

std::string VersionInfo::updateFileDir() const { return GlobalContext::appMgr->updatePath; }
std::string VersionInfo::updateFilePath() const { return SafeJoin(updateFileDir(), name()).value_or(""); }
std::string VersionInfo::interFilePath() const {
    return SafeJoin(GlobalContext::appMgr->appAbPath, name()).value_or("");
}
std::string VersionInfo::sdFileDir() const { return GlobalContext::appMgr->sdAbPath; }
std::string VersionInfo::sdFilePath() const { return SafeJoin(sdFileDir(), name()).value_or(""); }

std::string VersionInfo::serverFilePath() const {
    auto& app = GlobalContext::appMgr;
    // Archives lie directly below the patch root, other files in a folder per version: "a.assets"
    // of version 12 is at "12/a.assets" below the resource root.
    if (name().ends_with(".7z")) return Format("{0}/{1}", app->serverPatchFilesRootUrl(), name());
    return Format("{0}/{1}/{2}", app->serverResFilesRootUrl(), resVersion(), name());
}

}
