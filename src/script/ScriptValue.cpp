#include "script/ScriptValue.h"

#include <cstring>
#include <new>

#include "script/ScriptState.h"

namespace Orvane {

namespace {
    const char KNOWN = 0;    // its address is the key of the table of all handles that scripts hold now
    constexpr int MAX_STACK = 400;

    void SetMetatable(lua_State* lua, const ScriptClass& type) {
        if (lua_rawgetp(lua, LUA_REGISTRYINDEX, &type) == LUA_TNIL) {
            lua_pop(lua, 1);
            lua_rawgetp(lua, LUA_REGISTRYINDEX, &ScriptClass::Of<void>());
        }
        lua_setmetatable(lua, -2);
    }

    enum Shape { LIST, TEXT_KEYS, OTHER };
    Shape ShapeOf(lua_State* lua, int table) {
        lua_Unsigned size = lua_rawlen(lua, table), count = 0, texts = 0, places = 0;
        for (lua_pushnil(lua); lua_next(lua, table); lua_pop(lua, 1), ++count) {
            texts += lua_type(lua, -2) == LUA_TSTRING;
            places += lua_isinteger(lua, -2) && lua_Unsigned(lua_tointeger(lua, -2)) - 1 < size;
        }
        if (texts == count) return TEXT_KEYS;
        return places == count && count == size ? LIST : OTHER;
    }

    void CheckDepth(lua_State* lua) {
        if (lua_gettop(lua) > MAX_STACK) luaL_error(lua, "a table is nested too deeply");    // perhaps it holds itself
        luaL_checkstack(lua, 4, nullptr);
    }

    ValueMap ReadMap(lua_State* lua, int table, Value (*read)(lua_State*, int)) {
        ValueMap map;
        CheckDepth(lua);
        int key = lua_gettop(lua) + 1;
        for (lua_pushnil(lua); lua_next(lua, table); lua_settop(lua, key)) {
            lua_pushvalue(lua, key);    // its text, without changing the key itself
            luaL_tolstring(lua, -1, nullptr);
            auto name = ScriptValue<std::string>::Get(lua, -1);
            map.Set(name, read(lua, key + 1));
        }
        return map;
    }

    // Copies any table: what we read ourselves never goes back to scripts.
    Value ReadCopy(lua_State* lua, int i) {
        if (!lua_istable(lua, i)) return ScriptValue<Value>::Get(lua, i);
        if (ShapeOf(lua, i) != LIST) return ReadMap(lua, i, ReadCopy);
        CheckDepth(lua);
        ValueList list(lua_rawlen(lua, i));
        for (size_t at = 0; at < list.size(); ++at, lua_pop(lua, 1)) {
            lua_rawgeti(lua, i, lua_Integer(at + 1));
            list[at] = ReadCopy(lua, lua_gettop(lua));
        }
        return list;
    }
}

ScriptObject* ScriptObject::Find(lua_State* lua, int index) {
    auto* held = static_cast<ScriptObject*>(lua_touserdata(lua, index));
    bool isOurs =
        held && lua_rawlen(lua, index) >= sizeof(ScriptObject) && (held->mark == &RECORD || held->mark == &HANDLE);
    return isOurs ? held : nullptr;
}

void ScriptObject::ShowHandles(lua_State* lua) {
    lua_newtable(lua);
    lua_newtable(lua);
    lua_pushstring(lua, "v");    // weak: holds nothing alive
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
    lua_rawsetp(lua, LUA_REGISTRYINDEX, &KNOWN);
}

void ScriptObject::Push(lua_State* lua, ScriptClass& type, void* object, Life life, std::shared_ptr<void> kept) {
    lua_rawgetp(lua, LUA_REGISTRYINDEX, &KNOWN);
    if (lua_rawgetp(lua, -1, object) != LUA_TNIL) {
        auto* held = static_cast<ScriptHandle*>(lua_touserdata(lua, -1));
        bool isSame = held->kept || (kept ? !held->life.IsOver() : held->life == life);
        if (isSame && held->type == &type) {
            if (kept && !held->kept) held->kept = std::move(kept), held->life = {};
            return lua_remove(lua, -2);
        }
    }
    lua_pop(lua, 1);
    new (lua_newuserdatauv(lua, sizeof(ScriptHandle), 0)) ScriptHandle{{&HANDLE, &type}, object, life, std::move(kept)};
    SetMetatable(lua, type);
    lua_pushvalue(lua, -1);
    lua_rawsetp(lua, -3, object);
    lua_remove(lua, -2);
}

void ScriptObject::PushRecord(lua_State* lua, ScriptClass& type, const void* record, size_t size) {
    auto* held = new (lua_newuserdatauv(lua, sizeof(ScriptObject) + size, 0)) ScriptObject{&RECORD, &type};
    memcpy(held + 1, record, size);
    SetMetatable(lua, type);
}

Value ScriptValue<Value>::Get(lua_State* lua, int i) {
    switch (lua_type(lua, i)) {
        case LUA_TBOOLEAN: return bool(lua_toboolean(lua, i));
        case LUA_TNUMBER:
            return lua_isinteger(lua, i) ? Value(int64_t(lua_tointeger(lua, i))) : Value(lua_tonumber(lua, i));
        case LUA_TSTRING: return ScriptValue<std::string>::Get(lua, i);
        case LUA_TUSERDATA: {
            const ScriptObject* held = ScriptObject::Find(lua, i);
            if (!held) return ScriptRef::Of(lua, i);    // of a library
            return held->type->toValue && held->As(*held->type) ? held->type->toValue(*held) : Value();
        }
        case LUA_TTABLE: break;
        case LUA_TNIL:
        case LUA_TNONE: return {};
        default: return ScriptRef::Of(lua, i);
    }
    CheckDepth(lua);
    if (lua_getmetatable(lua, i)) return lua_pop(lua, 1), ScriptRef::Of(lua, i);
    switch (ShapeOf(lua, i)) {
        case LIST: return ScriptValue<ValueList>::Get(lua, i);
        case TEXT_KEYS: return ReadMap(lua, i, Get);
        case OTHER: break;
    }
    return ScriptRef::Of(lua, i);
}

ValueMap ScriptValue<ValueMap>::Get(lua_State* lua, int i) {
    return lua_istable(lua, i) ? ReadMap(lua, i, ReadCopy) : ValueMap();
}

void ScriptValue<ValueMap>::Push(lua_State* lua, const ValueMap& values) {
    lua_createtable(lua, 0, int(values.size()));
    for (auto& [key, item] : values) {
        ScriptValue<std::string_view>::Push(lua, key);
        ScriptValue<Value>::Push(lua, item);
        lua_rawset(lua, -3);
    }
}

void ScriptValue<Value>::Push(lua_State* lua, const Value& value) {
    luaL_checkstack(lua, 4, nullptr);
    switch (value.type()) {
        case Value::NONE: return lua_pushnil(lua);
        case Value::BOOL: return lua_pushboolean(lua, *value.If<bool>());
        case Value::INT: return lua_pushinteger(lua, *value.If<int32_t>());
        case Value::LONG: return lua_pushinteger(lua, *value.If<int64_t>());
        case Value::FLOAT: return lua_pushnumber(lua, *value.If<float>());
        case Value::DOUBLE: return lua_pushnumber(lua, *value.If<double>());
        case Value::TEXT: return ScriptValue<std::string>::Push(lua, value.text());
        case Value::BYTES: return ScriptValue<Bytes>::Push(lua, *value.If<Bytes>());
        case Value::LIST: return ScriptValue<ValueList>::Push(lua, value.list());
        case Value::MAP: return ScriptValue<ValueMap>::Push(lua, value.map());
        case Value::OBJECT: break;
    }
    auto& held = *value.object();
    if (*held.type == typeid(ScriptRef)) return static_cast<ScriptRef*>(held.object)->Push(lua);
    auto& all = ScriptClass::All();
    auto known = all.find(*held.wholeType);
    void* object = held.whole;
    if (known == all.end()) known = all.find(*held.type), object = held.object;
    if (known == all.end() || held.life.IsOver()) return lua_pushnil(lua);
    if (size_t size = known->second->recordSize) ScriptObject::PushRecord(lua, *known->second, object, size);
    else ScriptObject::Push(lua, *known->second, object, held.life, held.kept);
}

const ScriptClass* ScriptValue<const ScriptClass*>::Get(lua_State* lua, int i) {
    if (!lua_istable(lua, i) || !lua_getmetatable(lua, i)) return nullptr;
    lua_rawgetp(lua, -1, &ScriptClass::All());
    auto* type = static_cast<const ScriptClass*>(lua_touserdata(lua, -1));
    lua_pop(lua, 2);
    return type;
}

}
