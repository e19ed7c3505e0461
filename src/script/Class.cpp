#include "script/Class.h"

#include <new>

#include "script/ScriptState.h"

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

const ScriptObject* ScriptObject::Get(lua_State* lua, int index) {
    if (!lua_getmetatable(lua, index)) return nullptr;
    bool isOurs = lua_rawgetp(lua, -1, &MARK) != LUA_TNIL;      // libraries have userdata of their own
    lua_pop(lua, 2);
    return isOurs ? static_cast<ScriptObject*>(lua_touserdata(lua, index)) : nullptr;
}

void* ScriptObject::Get(lua_State* lua, int index, ScriptClass& type) {
    const ScriptObject* held = Get(lua, index);
    if (!held || held->life.IsOver()) return nullptr;
    void* object = held->object;
    for (ScriptClass* at = held->type; at; at = at->base) {
        if (at == &type) return object;
        if (at->toBase) object = at->toBase(object);
    }
    return nullptr;
}

Value ScriptValue<Value>::Get(lua_State* lua, int i) {
    switch (lua_type(lua, i)) {
        case LUA_TBOOLEAN: return bool(lua_toboolean(lua, i));
        case LUA_TNUMBER: return lua_isinteger(lua, i) ? Value(int64_t(lua_tointeger(lua, i))) : Value(lua_tonumber(lua, i));
        case LUA_TSTRING: return ScriptValue<std::string>::Get(lua, i);
        case LUA_TFUNCTION: return ScriptRef::Of(lua, i);
        case LUA_TUSERDATA: {
            const ScriptObject* held = ScriptObject::Get(lua, i);
            return held && !held->life.IsOver() ? held->type->toValue(*held) : Value();
        }
        case LUA_TTABLE: break;
        default: return {};
    }
    if (lua_gettop(lua) > 400) luaL_error(lua, "a table is nested too deeply");      // perhaps it holds itself
    luaL_checkstack(lua, 4, nullptr);
    if (luaL_len(lua, i) > 0) return ScriptValue<ValueList>::Get(lua, i);
    Value map = ValueMap();
    int key = lua_gettop(lua) + 1;
    for (lua_pushnil(lua); lua_next(lua, i); lua_settop(lua, key)) {
        lua_pushvalue(lua, key);                         // its text, without changing the key itself
        map.Set(luaL_tolstring(lua, -1, nullptr), Get(lua, key + 1));
    }
    return map;
}

void ScriptValue<Value>::Push(lua_State* lua, const Value& value) {
    luaL_checkstack(lua, 4, nullptr);
    switch (value.type()) {
        case Value::NONE: return lua_pushnil(lua);
        case Value::BOOL: return lua_pushboolean(lua, value.ToBool());
        case Value::INT: case Value::LONG: return lua_pushinteger(lua, value.ToLong());
        case Value::FLOAT: case Value::DOUBLE: return lua_pushnumber(lua, value.ToDouble());
        case Value::TEXT: return ScriptValue<std::string>::Push(lua, value.text());
        case Value::BYTES: {
            auto& bytes = *value.If<Bytes>();
            lua_pushlstring(lua, reinterpret_cast<const char*>(bytes.data()), bytes.size());
            return;
        }
        case Value::LIST: return ScriptValue<ValueList>::Push(lua, value.list());
        case Value::MAP:
            lua_createtable(lua, 0, int(value.size()));
            for (auto& [key, item] : value.map()) {
                Push(lua, item);
                lua_setfield(lua, -2, key.c_str());
            }
            return;
        case Value::OBJECT: break;
    }
    auto& held = *value.object();
    if (*held.type == typeid(ScriptRef)) {
        auto& function = *static_cast<ScriptRef*>(held.object);
        return function.state() ? function.Push() : lua_pushnil(lua);
    }
    auto& all = ScriptClass::All();
    auto known = all.find(*held.wholeType);
    void* object = held.whole;
    if (known == all.end()) known = all.find(*held.type), object = held.object;
    if (known == all.end() || held.life.IsOver()) return lua_pushnil(lua);
    ScriptObject{known->second, object, held.life, held.kept}.Push(lua);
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
