#include <algorithm>

#include "base/File.h"
#include "base/Json.h"
#include "core/CommonHelper.h"
#include "script/ScriptLibraries.h"
#include "script/ScriptModules.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    constexpr int MAX_JSON_DEPTH = 256;
    constexpr const char* KIND = "__jsontype";    // in the metatable: "array" or "object"

    void PushNull(lua_State* lua) { lua_pushlightuserdata(lua, nullptr); }

    // A table with the metatable of its kind, so that an empty one is written as it was read.
    int Mark(lua_State* lua, const char* kind) {
        if (luaL_newmetatable(lua, kind)) {
            lua_pushstring(lua, kind + std::string_view("json ").size());
            lua_setfield(lua, -2, KIND);
        }
        lua_setmetatable(lua, -2);
        return 1;
    }
    int MarkArray(lua_State* lua) { return Mark(lua, "json array"); }
    int MarkObject(lua_State* lua) { return Mark(lua, "json object"); }
    template <lua_CFunction MARK> int MarkFirst(lua_State* lua) {
        lua_settop(lua, 1);
        if (lua_isnil(lua, 1)) lua_newtable(lua);
        luaL_checktype(lua, -1, LUA_TTABLE);
        return MARK(lua);
    }

    void PushJson(lua_State* lua, const Value& value) {
        luaL_checkstack(lua, 4, nullptr);
        if (value.IsNone()) return PushNull(lua);
        if (value.IsList()) {
            lua_createtable(lua, int(value.size()), 0);
            for (size_t i = 0; i < value.size(); ++i) {
                PushJson(lua, value[i]);
                lua_rawseti(lua, -2, lua_Integer(i + 1));
            }
            MarkArray(lua);
        } else if (value.IsMap()) {
            lua_createtable(lua, 0, int(value.size()));
            for (auto& [key, item] : value.map()) {
                ScriptValue<std::string>::Push(lua, key);
                PushJson(lua, item);
                lua_rawset(lua, -3);
            }
            MarkObject(lua);
        } else ScriptValue<Value>::Push(lua, value);
    }

    bool IsArray(lua_State* lua, int table, bool isEmptyArray) {
        if (luaL_getmetafield(lua, table, KIND) == LUA_TSTRING) {
            bool isArray = ScriptValue<std::string_view>::Get(lua, -1) == "array";
            lua_pop(lua, 1);
            return isArray;
        }
        if (lua_rawlen(lua, table) > 0) return true;
        bool isEmpty = (lua_pushnil(lua), !lua_next(lua, table));
        if (!isEmpty) lua_pop(lua, 2);
        return isEmpty && isEmptyArray;
    }

    Value ToJson(lua_State* lua, int depth, bool isEmptyArray) {    // of the value on top
        int at = lua_gettop(lua);
        switch (lua_type(lua, at)) {
            case LUA_TNIL:
            case LUA_TBOOLEAN:
            case LUA_TSTRING: return ScriptValue<Value>::Get(lua, at);
            case LUA_TNUMBER:
                if (!std::isfinite(lua_tonumber(lua, at))) throw std::runtime_error("JSON has no such number");
                return ScriptValue<Value>::Get(lua, at);
            case LUA_TTABLE: break;
            default:
                if (lua_islightuserdata(lua, at) && !lua_touserdata(lua, at)) return {};
                throw std::runtime_error(std::string("JSON has no ") + luaL_typename(lua, at));
        }
        if (depth >= MAX_JSON_DEPTH) throw std::runtime_error("a table is nested too deeply");
        luaL_checkstack(lua, 4, nullptr);
        if (IsArray(lua, at, isEmptyArray)) {
            Value list = Value::List();
            for (lua_Integer i = 1, size = lua_Integer(lua_rawlen(lua, at)); i <= size; ++i, lua_settop(lua, at)) {
                lua_rawgeti(lua, at, i);
                list.Add(ToJson(lua, depth + 1, isEmptyArray));
            }
            return list;
        }
        std::vector<std::pair<std::string, Value>> members;
        for (lua_pushnil(lua); lua_next(lua, at); lua_settop(lua, at + 1)) {
            lua_pushvalue(lua, at + 1);
            luaL_tolstring(lua, -1, nullptr);
            auto key = ScriptValue<std::string>::Get(lua, -1);
            lua_settop(lua, at + 2);
            members.emplace_back(std::move(key), ToJson(lua, depth + 1, isEmptyArray));
        }
        // Sorted, so that the text is the same each time.
        std::sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.first < b.first; });
        Value map = Value::Map();
        for (auto& [key, value] : members) map.Set(key, std::move(value));
        return map;
    }

    bool HasOption(lua_State* lua, int options, const char* name) {
        if (!lua_istable(lua, options)) return false;
        lua_getfield(lua, options, name);
        bool isOn = lua_toboolean(lua, -1);
        lua_pop(lua, 1);
        return isOn;
    }

    std::string TextOf(lua_State* lua, int options) {    // of the first argument
        luaL_checkany(lua, 1);
        bool isPretty = HasOption(lua, options, "pretty"),
             isEmptyArray = HasOption(lua, options, "empty_table_as_array");
        lua_settop(lua, 1);
        return Json::Write(ToJson(lua, 0, isEmptyArray), isPretty ? 4 : -1);
    }

    int EncodeJson(lua_State* lua) { return ScriptValue<std::string>::Push(lua, TextOf(lua, 2)), 1; }

    // Gives the results of `work`, or nothing and the reason.
    template <class F> int Try(lua_State* lua, F&& work) {
        try {
            return work(), 1;
        } catch (const std::exception& error) {
            lua_pushnil(lua);
            lua_pushstring(lua, error.what());
            return 2;
        }
    }
    int DecodeJson(lua_State* lua) {
        size_t size = 0;
        const char* text = luaL_checklstring(lua, 1, &size);
        return Try(lua, [&] { PushJson(lua, Json::Parse({text, size})); });
    }
    int Load(lua_State* lua) {
        std::string path = luaL_checkstring(lua, 1);
        return Try(lua,
                   [&] { PushJson(lua, Json::Parse(CommonHelper::ReadTxtFile(ScriptLibraries::CheckSource(path)))); });
    }
    int Dump(lua_State* lua) {
        std::string path = luaL_checkstring(lua, 2), text = TextOf(lua, 3);
        return Try(lua, [&] {
            if (!WriteFile(ScriptLibraries::CheckPath(path), text)) throw std::runtime_error("can't write " + path);
            lua_pushboolean(lua, true);
        });
    }
}

int OpenJsonModule(lua_State* lua) {
    luaL_Reg functions[] = {{"encode", Guarded<EncodeJson>},
                            {"decode", DecodeJson},
                            {"load", Load},
                            {"dump", Guarded<Dump>},
                            {"array", MarkFirst<MarkArray>},
                            {"object", MarkFirst<MarkObject>},
                            {nullptr, nullptr}};
    luaL_newlib(lua, functions);
    PushNull(lua);
    lua_setfield(lua, -2, "null");
    return 1;
}

}
