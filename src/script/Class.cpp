#include "script/Class.h"

#include <new>

namespace Orvane {

namespace {
    const char MARK = 0;                     // its address marks the metatables made here
    const char KNOWN = 0;                    // and this one the table of the objects that scripts hold now

    // Runs the forms of one name in order until one fits. Our exceptions become script errors; the interpreter's
    // own pass through, since nothing here catches everything.
    int Run(lua_State* lua) {
        auto& type = *static_cast<ScriptClass*>(lua_touserdata(lua, lua_upvalueindex(1)));
        auto& first = type.members[size_t(lua_tointeger(lua, lua_upvalueindex(2)))];
        try {
            for (auto& member : type.members) {
                if (member.kind != first.kind || member.name != first.name) continue;
                if (int results = member.call(lua); results >= 0) return results;
            }
            lua_pushstring(lua, ("invalid arguments to " + type.name + "." + first.name + "!").c_str());
        } catch (const std::exception& error) {
            lua_pushstring(lua, error.what());
        }
        return -1;
    }
    int Call(lua_State* lua) {
        int results = Run(lua);
        return results < 0 ? lua_error(lua) : results;
    }

    int Index(lua_State* lua) {              // upvalues: functions, getters
        lua_pushvalue(lua, 2);
        if (lua_rawget(lua, lua_upvalueindex(1)) != LUA_TNIL) return 1;
        lua_pushvalue(lua, 2);
        if (lua_rawget(lua, lua_upvalueindex(2)) == LUA_TNIL) return 1;
        lua_pushvalue(lua, 1);
        lua_call(lua, 1, 1);
        return 1;
    }
    int NewIndex(lua_State* lua) {           // upvalue: setters
        lua_pushvalue(lua, 2);
        if (lua_rawget(lua, lua_upvalueindex(1)) == LUA_TNIL)
            return luaL_error(lua, "no field '%s'", lua_tostring(lua, 2));
        lua_pushvalue(lua, 1);
        lua_pushvalue(lua, 3);
        lua_call(lua, 2, 0);
        return 0;
    }
    int Collect(lua_State* lua) {            // the class itself shares the metatable and holds nothing
        if (auto* held = static_cast<ScriptObject*>(lua_touserdata(lua, 1))) held->~ScriptObject();
        return 0;
    }

    // A table of all members of one kind, the bases' first so that a class may replace them.
    void PushMembers(lua_State* lua, ScriptClass* type, ScriptClass::Kind kind) {
        type->base ? PushMembers(lua, type->base, kind) : lua_newtable(lua);
        for (size_t i = type->members.size(); i-- > 0;) {
            if (type->members[i].kind != kind) continue;
            lua_pushlightuserdata(lua, type);
            lua_pushinteger(lua, lua_Integer(i));
            lua_pushcclosure(lua, Call, 2);
            lua_setfield(lua, -2, type->members[i].name.c_str());
        }
    }
}

void ScriptObject::Push(lua_State* lua) {
    lua_rawgetp(lua, LUA_REGISTRYINDEX, &KNOWN);
    if (lua_rawgetp(lua, -1, object) != LUA_TNIL) {              // the same object is the same value
        auto* held = static_cast<ScriptObject*>(lua_touserdata(lua, -1));
        if (held->type == type && held->life == life) return lua_remove(lua, -2);
    }
    lua_pop(lua, 1);
    new (lua_newuserdatauv(lua, sizeof(ScriptObject), 0)) ScriptObject(*this);
    lua_rawgetp(lua, LUA_REGISTRYINDEX, type);
    lua_setmetatable(lua, -2);
    lua_pushvalue(lua, -1);
    lua_rawsetp(lua, -3, object);
    lua_remove(lua, -2);
}

void* ScriptObject::Get(lua_State* lua, int index, ScriptClass& type) {
    if (!lua_getmetatable(lua, index)) return nullptr;
    bool isOurs = lua_rawgetp(lua, -1, &MARK) != LUA_TNIL;      // libraries have userdata of their own
    lua_pop(lua, 2);
    auto* held = isOurs ? static_cast<ScriptObject*>(lua_touserdata(lua, index)) : nullptr;
    if (!held || held->life.IsOver()) return nullptr;
    void* object = held->object;
    for (ScriptClass* at = held->type; at; at = at->base) {
        if (at == &type) return object;
        if (at->toBase) object = at->toBase(object);
    }
    return nullptr;
}

void ShowToScripts(lua_State* lua) {
    lua_newtable(lua);
    lua_newtable(lua);
    lua_pushstring(lua, "v");                // weak: holds nothing alive
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
    lua_rawsetp(lua, LUA_REGISTRYINDEX, &KNOWN);

    for (auto& [id, type] : ScriptClass::All()) {
        lua_newtable(lua);                   // the class itself, reached by its full name
        lua_newtable(lua);                   // the metatable of the class and of its objects
        PushMembers(lua, type, ScriptClass::FUNCTION);
        PushMembers(lua, type, ScriptClass::GETTER);
        lua_pushcclosure(lua, Index, 2);
        lua_setfield(lua, -2, "__index");
        PushMembers(lua, type, ScriptClass::SETTER);
        lua_pushcclosure(lua, NewIndex, 1);
        lua_setfield(lua, -2, "__newindex");
        lua_pushcfunction(lua, Collect);
        lua_setfield(lua, -2, "__gc");
        lua_pushboolean(lua, true);
        lua_rawsetp(lua, -2, &MARK);
        lua_pushvalue(lua, -1);
        lua_rawsetp(lua, LUA_REGISTRYINDEX, type);
        lua_setmetatable(lua, -2);
        lua_setglobal(lua, type->name.c_str());
    }
}

}
