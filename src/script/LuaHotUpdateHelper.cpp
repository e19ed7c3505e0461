#include "script/LuaHotUpdateHelper.h"

#include <sys/stat.h>

#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/objects/Input.h"
#include "engine/system/App.h"
#include "script/LuaManager.h"

namespace Orvane {

namespace {
    int64_t WriteTime(const std::string& path) {
        struct stat info {};
        return stat(path.c_str(), &info) == 0 ? info.st_mtime : 0;
    }
}

void LuaHotUpdateHelper::OnStart() {
    luaFileDic.clear();
    for (auto& path : ListFiles(JoinPath(App::dataPath, "Lua"), true))
        if (path.ends_with(".lua.txt")) luaFileDic[path] = WriteTime(path);
    if (!luaFileDic.empty()) LogHelper::Info(luaFileDic.begin()->first);
}

void LuaHotUpdateHelper::Loop() {
    if (!Input::IsKeyHeld(KeyCode::L)) return;
    for (auto& [path, known] : luaFileDic) {
        int64_t now = WriteTime(path);
        if (std::exchange(known, now) == now) continue;
        LogHelper::Info("file change========== " + path);
        if (GlobalContext::luaManager) GlobalContext::luaManager->LuaHotUpdate(Replace(path, "\\", "/"));
    }
}

}
