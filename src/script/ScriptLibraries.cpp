#include "script/ScriptLibraries.h"

#include <filesystem>

#include "base/File.h"
#include "base/Text.h"
#include "engine/system/App.h"
#include "engine/system/Http.h"
#include "script/Lua.h"
#include "script/ScriptRun.h"

namespace Orvane {

namespace {
    const char PACKAGE = 0;    // its address is the key of the table that `require` reads its loaders from

    // Replaces a library, for `require` too, by a table that has only these of its members.
    void Keep(lua_State* lua, const char* library, std::initializer_list<const char*> members) {
        lua_getfield(lua, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
        lua_getfield(lua, -1, library);
        lua_createtable(lua, 0, int(members.size()));
        for (const char* member : members) {
            lua_getfield(lua, -2, member);
            lua_setfield(lua, -2, member);
        }
        lua_pushvalue(lua, -1);
        lua_setfield(lua, -4, library);
        lua_setglobal(lua, library);
        lua_pop(lua, 2);
    }
    void Remove(lua_State* lua, const char* library, std::initializer_list<const char*> members) {
        lua_getglobal(lua, library);
        for (const char* member : members) {
            lua_pushnil(lua);
            lua_setfield(lua, -2, member);
        }
        lua_pop(lua, 1);
    }

    int LoadText(lua_State* lua) {    // `load` (the upvalue), whatever mode is asked for
        if (lua_gettop(lua) < 3) lua_settop(lua, 3);
        if (lua_type(lua, 1) == LUA_TSTRING) {
            auto code = ScriptLibraries::WithoutMark({lua_tostring(lua, 1), lua_rawlen(lua, 1)});
            lua_pushlstring(lua, code.data(), code.size());
            lua_replace(lua, 1);
        }
        lua_pushstring(lua, "t");
        lua_replace(lua, 3);
        lua_pushvalue(lua, lua_upvalueindex(1));
        lua_insert(lua, 1);
        lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
        return lua_gettop(lua);
    }

    // Calls a function that runs that coroutine, with the arguments on the stack.
    int RunRoutine(lua_State* lua, int function, lua_State* routine) {
        ScriptRun run(routine ? routine : lua);
        lua_pushvalue(lua, function);
        lua_insert(lua, 1);
        lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
        return lua_gettop(lua);
    }
    int Resume(lua_State* lua) {    // upvalue: the library's own
        return RunRoutine(lua, lua_upvalueindex(1), lua_tothread(lua, 1));
    }
    int CallWrapped(lua_State* lua) {    // upvalues: what the library has made, and its coroutine
        return RunRoutine(lua, lua_upvalueindex(1), lua_tothread(lua, lua_upvalueindex(2)));
    }
    int Wrap(lua_State* lua) {    // upvalue: the library's own
        lua_settop(lua, 1);
        lua_pushvalue(lua, lua_upvalueindex(1));
        lua_insert(lua, 1);
        lua_call(lua, 1, 1);
        lua_getupvalue(lua, 1, 1);
        lua_pushcclosure(lua, CallWrapped, 2);
        return 1;
    }
    void Replace(lua_State* lua, const char* library, const char* member, lua_CFunction function) {
        lua_getglobal(lua, library);
        lua_getfield(lua, -1, member);
        lua_pushcclosure(lua, function, 1);
        lua_setfield(lua, -2, member);
        lua_pop(lua, 1);
    }

    bool IsWithin(const std::filesystem::path& path, const std::string& folder) {
        if (folder.empty()) return false;
        auto whole = std::filesystem::weakly_canonical(std::filesystem::path(folder) / "");
        if (!whole.has_filename()) whole = whole.parent_path();    // "a/"
        return std::mismatch(whole.begin(), whole.end(), path.begin(), path.end()).first == whole.end();
    }

    // Whether scripts may change a file or folder; with isOnlyRead, whether they may read it.
    bool IsOurs(const std::string& path, bool isOnlyRead) {
        if (path.empty() || Contains(path, "://")) return false;
        if (Contains(path, {"", 1})) return false;    // the system would end it at a zero byte
        // "/home/new/../game/file": to write there would make the folder "/home/new", too.
        std::filesystem::path way;
        for (auto& part : std::filesystem::absolute(path)) {
            if (part == ".." && !std::filesystem::exists(way)) return false;
            way /= part;
        }
        auto whole = std::filesystem::weakly_canonical(way);
        for (auto& folder : {App::dataPath, App::packagePath, App::persistentPath})
            if (!Contains(folder, "://") && IsWithin(whole, folder)) return true;
        // While a game is made this is a link to its sources.
        return isOnlyRead && !Contains(App::dataPath, "://") && IsWithin(whole, JoinPath(App::dataPath, "Lua"));
    }
}

void ScriptLibraries::Open(lua_State* lua) {
    luaL_Reg libraries[] = {
        {LUA_GNAME, luaopen_base},          {LUA_LOADLIBNAME, luaopen_package}, {LUA_TABLIBNAME, luaopen_table},
        {LUA_STRLIBNAME, luaopen_string},   {LUA_MATHLIBNAME, luaopen_math},    {LUA_UTF8LIBNAME, luaopen_utf8},
        {LUA_COLIBNAME, luaopen_coroutine}, {LUA_OSLIBNAME, luaopen_os},        {LUA_DBLIBNAME, luaopen_debug}};
    for (auto& library : libraries) {
        luaL_requiref(lua, library.name, library.func, true);
        lua_pop(lua, 1);
    }
    Remove(lua, LUA_GNAME, {"dofile", "loadfile"});
    Remove(lua, LUA_STRLIBNAME, {"dump"});
    Replace(lua, LUA_GNAME, "load", LoadText);
    Replace(lua, LUA_COLIBNAME, "resume", Resume);
    Replace(lua, LUA_COLIBNAME, "close", Resume);    // which runs the routine's __close functions
    Replace(lua, LUA_COLIBNAME, "wrap", Wrap);

    lua_getglobal(lua, LUA_LOADLIBNAME);
    lua_createtable(lua, 2, 0);    // of the loaders only the one of modules that were added, and none for files
    lua_getfield(lua, -2, "searchers");
    lua_geti(lua, -1, 1);
    lua_seti(lua, -3, 1);
    lua_pop(lua, 1);
    lua_setfield(lua, -2, "searchers");
    lua_rawsetp(lua, LUA_REGISTRYINDEX, &PACKAGE);
    Keep(lua, LUA_LOADLIBNAME, {"loaded"});
    Keep(lua, LUA_OSLIBNAME, {"time", "date", "clock", "difftime"});
    Keep(lua, LUA_DBLIBNAME, {"traceback"});
}

std::string_view ScriptLibraries::WithoutMark(std::string_view code) {
    constexpr std::string_view MARK = "\xEF\xBB\xBF";
    return code.starts_with(MARK) ? code.substr(MARK.size()) : code;
}

void ScriptLibraries::AddModule(lua_State* lua, const char* name, int (*open)(lua_State*)) {
    lua_getfield(lua, LUA_REGISTRYINDEX, LUA_PRELOAD_TABLE);
    lua_pushcfunction(lua, open);
    lua_setfield(lua, -2, name);
    lua_pop(lua, 1);
}

void ScriptLibraries::AddLoader(lua_State* lua, int (*load)(lua_State*)) {
    lua_rawgetp(lua, LUA_REGISTRYINDEX, &PACKAGE);
    lua_getfield(lua, -1, "searchers");
    lua_pushcfunction(lua, load);
    lua_seti(lua, -2, luaL_len(lua, -2) + 1);
    lua_pop(lua, 2);
}

const std::string& ScriptLibraries::CheckPath(const std::string& path) {
    return IsOurs(path, false) ? path : throw std::runtime_error("scripts have no access to " + path);
}

std::string ScriptLibraries::CheckSource(const std::string& pathOrUrl) {
    bool isPackage = Contains(App::packagePath, "://") && pathOrUrl.starts_with(JoinPath(App::packagePath, "")) &&
                     !Contains(pathOrUrl, "..") && !Contains(pathOrUrl, "%");
    if (isPackage || Http::IsWeb(pathOrUrl)) return pathOrUrl;
    std::string path = Http::PathOf(pathOrUrl).value_or(pathOrUrl);
    if (!IsOurs(path, true)) throw std::runtime_error("scripts have no access to " + pathOrUrl);
    return std::filesystem::absolute(path).string();    // a player would take "concat:a" for more than a name
}

}
