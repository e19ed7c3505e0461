#include "script/Class.h"

#include <new>

#include "script/ScriptState.h"

namespace Orvane {

namespace {
    const char MARK = 0;     // its address marks our objects
    const char KNOWN = 0;    // and this one the table of the objects that scripts hold now

    using Member = ScriptClass::Member;

    int Call(lua_State* lua, const Member& member) {    // its first form that fits
        for (auto form : member.forms)
            if (int results = form(lua, member); results >= 0) return results;
        std::string name = member.type->name + (member.name.empty() ? "" : ".") + member.name;
        throw std::runtime_error("invalid arguments to " + name + "!");
    }
    int CallFunction(lua_State* lua) {
        return Call(lua, *static_cast<Member*>(lua_touserdata(lua, lua_upvalueindex(1))));
    }
    int CallConstructor(lua_State* lua) {
        lua_remove(lua, 1);    // the class
        return CallFunction(lua);
    }

    int Index(lua_State* lua) {    // upvalue: functions, and getters by their address
        lua_pushvalue(lua, 2);
        if (lua_rawget(lua, lua_upvalueindex(1)) != LUA_TLIGHTUSERDATA) return 1;
        auto& getter = *static_cast<Member*>(lua_touserdata(lua, -1));
        lua_settop(lua, 1);
        return Call(lua, getter);
    }
    int NewIndex(lua_State* lua) {    // upvalue: setters
        lua_pushvalue(lua, 2);
        if (lua_rawget(lua, lua_upvalueindex(1)) == LUA_TNIL)
            return luaL_error(lua, "no field '%s'", luaL_tolstring(lua, 2, nullptr));
        auto& setter = *static_cast<Member*>(lua_touserdata(lua, -1));
        lua_settop(lua, 3);
        lua_remove(lua, 2);
        return Call(lua, setter);
    }
    int Collect(lua_State* lua) {
        ScriptObject* held = ScriptObject::Find(lua, 1);    // the class itself shares the metatable and holds nothing
        if (!held) return 0;
        held->~ScriptObject();
        new (held) ScriptObject{};    // whoever still reaches it finds that it isn't ours
        return 0;
    }

    // Into the table on top. The bases' first, so that a class may replace them.
    void SetMembers(lua_State* lua, const ScriptClass* type, ScriptClass::Kind kind) {
        if (type->base && kind != ScriptClass::CONSTRUCTOR) SetMembers(lua, type->base, kind);
        for (auto& member : type->members) {
            if (member->kind != kind) continue;
            lua_pushlightuserdata(lua, member.get());
            if (kind == ScriptClass::FUNCTION) lua_pushcclosure(lua, Guarded<CallFunction>, 1);
            if (kind == ScriptClass::CONSTRUCTOR) lua_pushcclosure(lua, Guarded<CallConstructor>, 1);
            lua_setfield(lua, -2, kind == ScriptClass::CONSTRUCTOR ? "__call" : member->name.c_str());
        }
    }

    // The metatable of a class and of its objects.
    void PushMetatable(lua_State* lua, const ScriptClass* type) {
        lua_newtable(lua);
        lua_newtable(lua);
        SetMembers(lua, type, ScriptClass::GETTER);
        SetMembers(lua, type, ScriptClass::FUNCTION);
        lua_pushcclosure(lua, Guarded<Index>, 1);
        lua_setfield(lua, -2, "__index");
        lua_newtable(lua);
        SetMembers(lua, type, ScriptClass::SETTER);
        lua_pushcclosure(lua, Guarded<NewIndex>, 1);
        lua_setfield(lua, -2, "__newindex");
        if (!type->plainSize) {
            lua_pushcfunction(lua, Collect);
            lua_setfield(lua, -2, "__gc");
        }
        lua_pushstring(lua, type->name.c_str());
        lua_setfield(lua, -2, "__name");
        SetMembers(lua, type, ScriptClass::CONSTRUCTOR);
        lua_pushvalue(lua, -1);
        lua_rawsetp(lua, LUA_REGISTRYINDEX, type);
    }

    // The table of that name, found or made: "Orvane.GlobalContext" is the field of a global table.
    void PushTable(lua_State* lua, std::string_view name) {
        lua_pushglobaltable(lua);
        for (size_t begin = 0, end = 0; end != name.npos; begin = end + 1) {
            end = name.find('.', begin);
            std::string part(name.substr(begin, end - begin));
            lua_pushstring(lua, part.c_str());
            if (lua_rawget(lua, -2) != LUA_TTABLE) {
                lua_pop(lua, 1);
                lua_newtable(lua);
                lua_pushstring(lua, part.c_str());
                lua_pushvalue(lua, -2);
                lua_rawset(lua, -4);
            }
            lua_remove(lua, -2);
        }
    }

    ScriptObject* PushNew(lua_State* lua, ScriptObject object, size_t extra = 0) {
        auto* held = new (lua_newuserdatauv(lua, sizeof(ScriptObject) + extra, 0)) ScriptObject(std::move(object));
        if (lua_rawgetp(lua, LUA_REGISTRYINDEX, held->type) == LUA_TNIL) {
            lua_pop(lua, 1);
            lua_rawgetp(lua, LUA_REGISTRYINDEX, &ScriptClass::Of<void>());
        }
        lua_setmetatable(lua, -2);
        return held;
    }
}

Member& ScriptClass::Add(Kind kind, std::string_view memberName, Form form, bool isExact) {
    for (auto& known : members) {
        if (known->kind != kind || known->name != memberName) continue;
        known->forms.push_back(form);
        known->isExact = true;
        return *known;
    }
    return *members.emplace_back(new Member{this, kind, std::string(memberName), {form}, isExact});
}

ScriptObject* ScriptObject::Find(lua_State* lua, int index) {
    auto* held = static_cast<ScriptObject*>(lua_touserdata(lua, index));
    return held && lua_rawlen(lua, index) >= sizeof(ScriptObject) && held->mark == &MARK ? held : nullptr;
}

void ScriptObject::Push(lua_State* lua, ScriptClass& type, void* object, Life life, std::shared_ptr<void> kept) {
    if (type.plainSize) return PushPlain(lua, type, object, type.plainSize);
    lua_rawgetp(lua, LUA_REGISTRYINDEX, &KNOWN);
    if (lua_rawgetp(lua, -1, object) != LUA_TNIL) {
        auto* held = static_cast<ScriptObject*>(lua_touserdata(lua, -1));
        bool isSame = held->kept || (kept ? !held->life.IsOver() : held->life == life);
        if (isSame && held->type == &type) {
            if (kept && !held->kept) held->kept = std::move(kept), held->life = {};
            return lua_remove(lua, -2);
        }
    }
    lua_pop(lua, 1);
    PushNew(lua, {&MARK, &type, object, life, std::move(kept)});
    lua_pushvalue(lua, -1);
    lua_rawsetp(lua, -3, object);
    lua_remove(lua, -2);
}

void ScriptObject::PushPlain(lua_State* lua, ScriptClass& type, const void* record, size_t size) {
    ScriptObject* held = PushNew(lua, {&MARK, &type, nullptr, {}, nullptr}, size);
    held->object = memcpy(held + 1, record, size);
}

Value ScriptValue<Value>::Get(lua_State* lua, int i) {
    switch (lua_type(lua, i)) {
        case LUA_TBOOLEAN: return bool(lua_toboolean(lua, i));
        case LUA_TNUMBER:
            return lua_isinteger(lua, i) ? Value(int64_t(lua_tointeger(lua, i))) : Value(lua_tonumber(lua, i));
        case LUA_TSTRING: return ScriptValue<std::string>::Get(lua, i);
        case LUA_TFUNCTION: return ScriptRef::Of(lua, i);
        case LUA_TUSERDATA: {
            const ScriptObject* held = ScriptObject::Find(lua, i);
            return held && held->type->toValue && !held->life.IsOver() ? held->type->toValue(*held) : Value();
        }
        case LUA_TTABLE: break;
        default: return {};
    }
    if (lua_gettop(lua) > 400) luaL_error(lua, "a table is nested too deeply");    // perhaps it holds itself
    luaL_checkstack(lua, 4, nullptr);
    if (luaL_len(lua, i) > 0) return ScriptValue<ValueList>::Get(lua, i);
    Value map = ValueMap();
    int key = lua_gettop(lua) + 1;
    for (lua_pushnil(lua); lua_next(lua, i); lua_settop(lua, key)) {
        lua_pushvalue(lua, key);    // its text, without changing the key itself
        map.Set(luaL_tolstring(lua, -1, nullptr), Get(lua, key + 1));
    }
    return map;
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
    if (*held.type == typeid(ScriptRef)) return static_cast<ScriptRef*>(held.object)->Push(lua);
    auto& all = ScriptClass::All();
    auto known = all.find(*held.wholeType);
    void* object = held.whole;
    if (known == all.end()) known = all.find(*held.type), object = held.object;
    if (known == all.end() || held.life.IsOver()) return lua_pushnil(lua);
    ScriptObject::Push(lua, *known->second, object, held.life, held.kept);
}

void ShowToScripts(lua_State* lua) {
    lua_newtable(lua);
    lua_newtable(lua);
    lua_pushstring(lua, "v");    // weak: holds nothing alive
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
    lua_rawsetp(lua, LUA_REGISTRYINDEX, &KNOWN);

    ScriptClass::Of<void>().name = "object";
    PushMetatable(lua, &ScriptClass::Of<void>());    // for objects whose class was not registered
    lua_pop(lua, 1);

    for (auto& [id, type] : ScriptClass::All()) {
        PushTable(lua, type->name);    // its functions stand in it
        SetMembers(lua, type, ScriptClass::FUNCTION);
        PushMetatable(lua, type);
        lua_setmetatable(lua, -2);
        lua_pop(lua, 1);
    }
    for (auto& [name, values] : ScriptEnum::All()) {
        PushTable(lua, name);
        for (size_t i = 0; i < values.size(); ++i) {
            if (values[i].empty()) continue;
            lua_pushinteger(lua, lua_Integer(i));
            lua_setfield(lua, -2, std::string(values[i]).c_str());
        }
        lua_pop(lua, 1);
    }
}

}
