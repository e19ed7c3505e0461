#include "net/SpCache.h"
#include "net/SpPacker.h"
#include "net/SpTypeManager.h"
#include "script/ScriptModules.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    constexpr int MAX_DEPTH = 64;
    constexpr size_t MAX_SIZE = 16 << 20;

    using Schema = std::shared_ptr<SpTypeManager>;
    using Type = std::shared_ptr<SpType>;    // keeps its schema

    template <class T> std::shared_ptr<T> Check(lua_State* lua, int index, const char* wanted) {
        if (auto object = ScriptValue<std::shared_ptr<T>>::Get(lua, index)) return object;
        throw std::runtime_error(std::string(wanted) + " is expected");
    }
    std::span<const uint8_t> CheckData(lua_State* lua, int index) {
        size_t size = 0;
        auto* data = reinterpret_cast<const uint8_t*>(luaL_checklstring(lua, index, &size));
        return {data, size};
    }
    void Push(lua_State* lua, const Schema& schema, const SpType* type) {
        ScriptValue<Type>::Push(lua, type ? Type(schema, const_cast<SpType*>(type)) : nullptr);
    }
    int PushData(lua_State* lua, const SpStream& stream) {
        lua_pushlstring(lua, reinterpret_cast<const char*>(stream.Buffer()), size_t(stream.Length()));
        return 1;
    }
    void GetField(lua_State* lua, int table, SpKey name) {
        ScriptValue<std::string_view>::Push(lua, name);
        lua_gettable(lua, table);
    }

    // Between tables and records. Values lie on top of the stack.
    std::runtime_error Wrong(lua_State* lua, const SpType& type, const SpField& field) {
        return std::runtime_error(type.name + "." + std::string(field.name.text()) + " can't be a " +
                                  luaL_typename(lua, -1));
    }
    SpObject ToRecord(lua_State* lua, const SpType& type, int depth);
    SpObject ToElement(lua_State* lua, const SpType& owner, const SpField& field, int depth) {
        int at = lua_gettop(lua), isGood = 0;
        switch (field.kind) {
            case SpField::INTEGER: {
                int64_t value = lua_tointegerx(lua, at, &isGood);
                if (isGood) return value == int32_t(value) ? SpObject(int32_t(value)) : SpObject(value);
                break;
            }
            case SpField::DOUBLE: {
                double value = lua_tonumberx(lua, at, &isGood);
                if (isGood) return value;
                break;
            }
            case SpField::BOOLEAN:
                if (lua_isboolean(lua, at)) return bool(lua_toboolean(lua, at));
                break;
            case SpField::STRING:
                if (lua_isstring(lua, at)) return ScriptValue<std::string_view>::Get(lua, at);
                break;
            case SpField::RECORD:
                if (lua_istable(lua, at)) return ToRecord(lua, *field.type, depth + 1);
                break;
            default: return {};
        }
        throw Wrong(lua, owner, field);
    }
    SpObject ToRecord(lua_State* lua, const SpType& type, int depth) {
        if (depth > MAX_DEPTH) throw std::runtime_error("a table is nested too deeply");
        luaL_checkstack(lua, 8, nullptr);
        int table = lua_gettop(lua);
        SpObject record = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
        for (auto& field : type.fields) {
            lua_settop(lua, table);
            GetField(lua, table, field.name);
            if (lua_isnil(lua, -1)) continue;
            if (!field.isTable) {
                record.Insert(field.name, ToElement(lua, type, field, depth));
                continue;
            }
            if (!lua_istable(lua, -1)) throw Wrong(lua, type, field);
            SpObject array = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
            if (field.keyName.empty()) {
                for (lua_Integer i = 1; lua_geti(lua, table + 1, i) != LUA_TNIL; ++i, lua_settop(lua, table + 1))
                    array.Append(ToElement(lua, type, field, depth));
            } else {
                for (lua_pushnil(lua); lua_next(lua, table + 1); lua_settop(lua, table + 2))
                    array.Append(ToElement(lua, type, field, depth));
            }
            record.Insert(field.name, std::move(array));
        }
        lua_settop(lua, table);
        return record;
    }

    void PushRecord(lua_State* lua, const SpType& type, const SpObject& record);
    void PushElement(lua_State* lua, const SpField& field, const SpObject& value) {
        switch (value.type()) {
            case SpObject::Boolean: return lua_pushboolean(lua, value.AsBoolean());
            case SpObject::Int:
            case SpObject::Long: return lua_pushinteger(lua, value.AsLong());
            case SpObject::Double: return lua_pushnumber(lua, value.AsDouble());
            case SpObject::String: return ScriptValue<std::string>::Push(lua, value.AsString());
            case SpObject::Table: return PushRecord(lua, *field.type, value);
            default: lua_pushnil(lua);
        }
    }
    void PushRecord(lua_State* lua, const SpType& type, const SpObject& record) {
        luaL_checkstack(lua, 6, nullptr);
        lua_createtable(lua, 0, int(record.AsTable().size()));
        for (auto& field : type.fields) {
            const SpObject& value = record[field.name];
            if (!value) continue;
            ScriptValue<std::string_view>::Push(lua, field.name);
            if (field.isTable) {
                auto elements = value.AsTable();
                lua_createtable(lua, int(elements.size()), 0);
                for (size_t i = 0; i < elements.size(); ++i) {
                    if (field.keyName.empty()) lua_pushinteger(lua, lua_Integer(i + 1));
                    else PushElement(lua, field, elements[i].value[SpKey(field.keyName)]);
                    if (lua_isnil(lua, -1))
                        throw std::runtime_error("a " + field.typeName + " has no " + field.keyName);
                    PushElement(lua, field, elements[i].value);
                    lua_rawset(lua, -3);
                }
            } else PushElement(lua, field, value);
            lua_rawset(lua, -3);
        }
    }

    int NewProto(lua_State* lua) {
        ScriptValue<Schema>::Push(lua, SpTypeManager::Import(luaL_checkstring(lua, 1)));
        return 1;
    }

    int QueryType(lua_State* lua) {
        auto schema = Check<SpTypeManager>(lua, 1, "a schema");
        Push(lua, schema, schema->GetType(luaL_checkstring(lua, 2)));
        return 1;
    }

    int Protocol(lua_State* lua) {
        auto schema = Check<SpTypeManager>(lua, 1, "a schema");
        bool isTag = lua_type(lua, 2) == LUA_TNUMBER;
        auto* protocol = isTag ? schema->GetProtocolByTag(int32_t(lua_tointeger(lua, 2)))
                               : schema->GetProtocolByName(luaL_checkstring(lua, 2));
        if (!protocol) return 0;
        isTag ? ScriptValue<std::string>::Push(lua, protocol->name) : lua_pushinteger(lua, protocol->tag);
        Push(lua, schema, protocol->request);
        Push(lua, schema, protocol->response);
        return 3;
    }

    int Encode(lua_State* lua) {
        auto type = Check<SpType>(lua, 1, "a type");
        luaL_checktype(lua, 2, LUA_TTABLE);
        lua_settop(lua, 2);
        SpObject record = ToRecord(lua, *type, 0);
        static auto& codec = *new SpCodec;
        for (size_t size = 4096; size <= MAX_SIZE; size *= 8) {
            SpStream stream{int32_t(size)};
            if (codec.Encode(type.get(), record, stream)) return PushData(lua, stream);
            if (!stream.IsOverflow()) break;
        }
        throw std::runtime_error(type->name + " can't be encoded");
    }

    int Decode(lua_State* lua) {
        auto type = Check<SpType>(lua, 1, "a type");
        auto data = CheckData(lua, 2);
        SpStream stream{int32_t(data.size())};
        stream.FillBuffer(data);
        static auto& codec = *new SpCodec;
        codec.readsKeyed = true;
        SpObject record = codec.Decode(type.get(), stream);
        if (!record) throw std::runtime_error("the data are no " + type->name);
        PushRecord(lua, *type, record);
        lua_pushinteger(lua, stream.Position());
        return 2;
    }

    int Default(lua_State* lua) {
        auto type = Check<SpType>(lua, 1, "a type");
        lua_newtable(lua);
        for (auto& field : type->fields) {
            ScriptValue<std::string_view>::Push(lua, field.name);
            if (field.isTable || field.kind == SpField::RECORD) lua_newtable(lua);
            else if (field.kind == SpField::STRING) lua_pushstring(lua, "");
            else if (field.kind == SpField::BOOLEAN) lua_pushboolean(lua, false);
            else if (field.kind == SpField::DOUBLE) lua_pushnumber(lua, 0);
            else lua_pushinteger(lua, 0);
            lua_rawset(lua, -3);
        }
        return 1;
    }

    int Pack(lua_State* lua) {
        auto data = CheckData(lua, 1);
        SpStream packed{int32_t(data.size() + data.size() / 1024 + 16)};
        if (!SpPacker::Pack(data, packed)) throw std::runtime_error("the data can't be packed");
        return PushData(lua, packed);
    }

    int Unpack(lua_State* lua) {
        auto data = CheckData(lua, 1);
        if (data.size() > MAX_SIZE) throw std::runtime_error("the data are too long");
        SpStream unpacked{int32_t(data.size() * 8 + 8)};    // each zero may stand for eight
        if (!SpPacker::Unpack(data, unpacked)) throw std::runtime_error("the data are damaged");
        return PushData(lua, unpacked);
    }
}

int OpenProtoModule(lua_State* lua) {
    luaL_Reg functions[] = {
        {"newproto", Guarded<NewProto>}, {"querytype", Guarded<QueryType>}, {"protocol", Guarded<Protocol>},
        {"encode", Guarded<Encode>},     {"decode", Guarded<Decode>},       {"default", Guarded<Default>},
        {"pack", Guarded<Pack>},         {"unpack", Guarded<Unpack>},       {nullptr, nullptr}};
    luaL_newlib(lua, functions);
    return 1;
}

}
