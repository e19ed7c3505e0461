// VxLuaHelper: files, tables and pictures.
#include "base/File.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "engine/drawing/Texture2D.h"
#include "engine/objects/TextAsset.h"
#include "resources/FlxValue.h"
#include "resources/HttpManager.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "script/ScriptLibraries.h"
#include "script/ScriptRun.h"
#include "scriptapi/VxLuaHelper.h"

namespace Orvane {

namespace {
    const std::string& Checked(const std::string& path) { return ScriptLibraries::CheckPath(path); }
    Task<> Tell(Task<Asset<Texture2D>> texture, Delegate<void(Asset<Texture2D>)> callback) {
        callback(co_await texture);
    }
}

void VxLuaHelper::MakeSureDirExists(const std::string& path) { MakeFolders(Checked(path)); }
void VxLuaHelper::WriteText(const std::string& path, const std::string& text) {
    CommonHelper::WriteTxtFile(Checked(path), text);
}
std::string VxLuaHelper::ReadText(const std::string& path) {
    return CommonHelper::ReadTxtFile(ScriptLibraries::CheckSource(path));
}
void VxLuaHelper::DeleteFile(const std::string& path) {
    if (FileExists(Checked(path))) RemoveFile(path);
}
bool VxLuaHelper::DeleteDirectory(const std::string& dirPath) {
    return CommonHelper::DeleteDirectory(Checked(dirPath), 1);
}
bool VxLuaHelper::ClearDirectory(const std::string& dirPath, bool makeSureExists) {
    return CommonHelper::ClearDirectory(Checked(dirPath), makeSureExists);
}

std::string VxLuaHelper::GetMD5(const std::string& content) {
    return CommonHelper::GetMD5Code(ToBytes(content), content.size());
}

std::string VxLuaHelper::GetPathInAppUpdatePath(const std::string& foloderPath, const std::string& name) {
    return CommonHelper::PathCombine({GlobalContext::appMgr->updatePath, foloderPath, name});
}
bool VxLuaHelper::CheckUpdateFileIsExists(const std::string& foloderPath, const std::string& name) {
    return FileExists(Checked(GetPathInAppUpdatePath(foloderPath, name)));
}

void VxLuaHelper::WriteTexture2D(const std::string& folderPath, const std::string& fileName,
                                 const Asset<Texture2D>& texture) {
    if (!texture) throw std::runtime_error("the texture is null");
    Bytes png = EncodePng(texture->ToPicture());
    std::string path = GetPathInAppUpdatePath(folderPath, fileName);
    if (!WriteFile(Checked(path), AsText(png))) throw std::runtime_error("can't write " + path);
}

Asset<Texture2D> VxLuaHelper::GetLogoTexture(const std::string& texturePath) {
    return CommonHelper::ReadTextureFile(Checked(texturePath));
}
void VxLuaHelper::GetLoginBgTextureAsync(const std::string& texturePath, Delegate<void(Asset<Texture2D>)> callback) {
    std::string url = CommonHelper::GetLocalFileWWWURL(ScriptLibraries::CheckSource(texturePath));
    Tell(CommonHelper::ReadTextureFileAsync(url), std::move(callback));
}

void VxLuaHelper::PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback, bool isUIPreload) {
    ResourceHelper::PreLoadCacheAsync(std::move(path), std::move(callback), isUIPreload);
}

std::optional<std::string> VxLuaHelper::GetConfigText(const std::string& fileName) {
    if (fileName.empty()) return {};
    if (!GlobalContext::streamManager->HasTable(fileName))
        LogHelper::Warning(ScriptRun::Where() + "there is no table " + fileName);
    return GlobalContext::streamManager->GetConfigText(fileName);
}
std::optional<std::string> VxLuaHelper::GetDistConfig(const std::string& key) {
    auto table = ResourceHelper::LoadResource<TextAsset>(key);
    return table ? std::optional(FlxValue::Parse(table->text()).ToJson()) : std::nullopt;
}

void VxLuaHelper::HttpPost(int32_t id, std::string url, const ValueMap& paramTable) {
    HttpManager::Fields fields;
    for (auto& [name, value] : paramTable) fields[name] = value.ToText();
    GlobalContext::httpManager->Post(id, std::move(url), std::move(fields));
}

}
