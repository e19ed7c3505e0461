/*
 * Lets Lua scripts load a protocol schema, turn tables into bytes by its types and back, and pack
 * or unpack bytes. Scripts make a schema first, get types from it by name or through a protocol,
 * and pass these to encode and decode. The writer and the reader both walk records recursively and
 * exchange values through the top of the Lua stack, so its height matters at every step. Both
 * follow one layout: a count, 16-bit numbers for the fields, then the data that didn't go into a
 * number.
 */
#include <cmath>

#include "net/SpPacker.h"
#include "script/ProtoSchema.h"
#include "script/ScriptModules.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    // Holds for writing and reading alike, so nothing is written that nests too deeply to be read
    // back. The outermost record has depth 0. Without the limit, a table that contains itself
    // could recurse without end if its type does so too.
    constexpr int MAX_DEPTH = 64;
    constexpr size_t MAX_SIZE = 16 << 20;    // of unpacked data
    // A number n is stored in 16 bits as 2 * n + 2, since 0 and the odd numbers have other
    // meanings there. 32766 gives 65534; 32767 would give 65536 and wrap to 0.
    constexpr int64_t MAX_INLINE = 32766;

    using Data = std::span<const uint8_t>;
    using Schema = std::shared_ptr<ProtoSchema>;
    using Type = std::shared_ptr<ProtoType>;    // keeps its schema

    template <class T> std::shared_ptr<T> Check(lua_State* lua, int index, const char* wanted) {
        if (auto object = ScriptValue<std::shared_ptr<T>>::Get(lua, index)) return object;
        throw std::runtime_error(std::string(wanted) + " is expected");
    }
    // The bytes still belong to the Lua string, so the result holds only while Lua keeps that
    // string, for example on the stack. A number at the index is turned into a string in place.
    Data CheckData(lua_State* lua, int index) {
        size_t size = 0;
        auto* data = reinterpret_cast<const uint8_t*>(luaL_checklstring(lua, index, &size));
        return {data, size};
    }
    // The pointer shares ownership of the schema but points at the type inside it. A script can
    // thus drop the schema and go on using the type.
    void PushType(lua_State* lua, const Schema& schema, const ProtoType* type) {
        ScriptValue<Type>::Push(lua, type ? Type(schema, const_cast<ProtoType*>(type)) : nullptr);
    }
    // Lua copies the bytes, so the caller's buffer may go right afterwards.
    int PushData(lua_State* lua, Data data) {
        lua_pushlstring(lua, reinterpret_cast<const char*>(data.data()), data.size());
        return 1;
    }

    // Writes the values on top of the stack.
    class Writer {
    public:
        explicit Writer(lua_State* lua) : mLua(lua) {}
        Bytes data;

        // Expects the record's table on top and leaves the stack as it was. The fields must be
        // sorted by tag: `next` is the tag that the reader assumes, and a gap before a field
        // becomes one odd number. If only the integers with tags 0 and 5 are set, to 3 and 7, the
        // count is 3 and the numbers are 8, 7 and 16.
        void Record(const ProtoType& type, int depth) {
            if (depth > MAX_DEPTH) throw std::runtime_error("a table is nested too deeply");
            // A C function starts with 20 free slots, which nested records would use up, so each
            // level asks for its own.
            luaL_checkstack(mLua, 8, nullptr);
            int table = lua_gettop(mLua);
            size_t begin = data.size(), count = 0;
            size_t room = 2 + 4 * type.fields.size();    // at most one number that skips tags before each
            // The numbers stand before the data, but how many there are is known only at the end.
            // So the most they can take is left free here and the unused rest is cut out below.
            // Places are kept as indexes, not pointers, because the buffer may move when it grows.
            data.resize(begin + room);
            auto put = [&](int64_t number) { Put(begin + 2 + 2 * count++, uint64_t(number), 2); };
            int32_t next = 0;
            for (auto& field : type.fields) {
                lua_settop(mLua, table);
                // A field that is nil isn't written, and the reader then doesn't set it. An empty
                // table or string is written, with the length 0.
                if (lua_getfield(mLua, table, field.name.c_str()) == LUA_TNIL) continue;
                if (field.tag > next) put(2 * int64_t(field.tag - next) - 1);
                next = field.tag + 1;
                int64_t number = field.isArray ? -1 : SmallNumber(type, field);
                put(number < 0 ? 0 : 2 * number + 2);
                // The 0 just put down sends the reader to the next piece of data, so the pieces
                // must lie in the same order as their zeros.
                if (number < 0) Sized([&] { field.isArray ? Array(type, field, depth) : Element(type, field, depth); });
            }
            lua_settop(mLua, table);
            Put(begin, count, 2);
            // With three fields, 14 bytes were left free; three numbers use 8, and 6 are cut out.
            // This happens before an enclosing Sized works out its length, so that length is
            // right.
            data.erase(data.begin() + std::ptrdiff_t(begin + 2 + 2 * count),
                       data.begin() + std::ptrdiff_t(begin + room));
        }

    private:
        void Put(size_t at, uint64_t number, size_t size) {
            for (size_t i = 0; i < size; ++i) data[at + i] = uint8_t(number >> 8 * i);
        }
        void Add(uint64_t number, size_t size) {
            data.resize(data.size() + size);
            Put(data.size() - size, number, size);
        }
        // Leaves four bytes, lets `write` append, then fills in how much was added. Calls can be
        // nested, since whatever the inner ones add or cut lies behind `begin`.
        template <class F> void Sized(F&& write) {    // behind its length
            size_t begin = data.size();
            data.resize(begin + 4);
            write();
            Put(begin, data.size() - begin - 4, 4);
        }

        std::runtime_error Wrong(const ProtoType& type, const ProtoField& field) {
            return std::runtime_error(type.name + "." + field.name + " can't be a " + luaL_typename(mLua, -1));
        }
        // With a scale, the value is multiplied and rounded to the nearest whole number: at scale
        // 100, 3.14159 becomes 314.159 and then 314. At scale 1 a number such as 1.5 is refused,
        // as Lua can't give it as an integer. Strings that read as numbers are taken in both
        // cases.
        int64_t Number(const ProtoType& type, const ProtoField& field) {
            int isNumber = 0;
            double real = field.scale == 1 ? 0 : lua_tonumberx(mLua, -1, &isNumber) * field.scale;
            int64_t whole = field.scale == 1 ? lua_tointegerx(mLua, -1, &isNumber) : Floor<int64_t>(real + 0.5);
            if (!isNumber) throw Wrong(type, field);
            return whole;
        }
        int64_t SmallNumber(const ProtoType& type, const ProtoField& field) {    // -1: it goes into the data
            if (field.kind == ProtoField::BOOLEAN) {
                if (!lua_isboolean(mLua, -1)) throw Wrong(type, field);
                return lua_toboolean(mLua, -1);
            }
            if (field.kind != ProtoField::INTEGER) return -1;
            int64_t number = Number(type, field);
            // A negative or larger number gives -1 as well, and Element then reads it from the
            // stack again.
            return number >= 0 && number <= MAX_INLINE ? number : -1;
        }

        void Element(const ProtoType& type, const ProtoField& field, int depth) {
            switch (field.kind) {
                case ProtoField::INTEGER: {
                    int64_t number = Number(type, field);
                    // 40000 and -1 take four bytes, 3000000000 takes eight. The reader extends the
                    // sign from whichever length it finds.
                    return Add(uint64_t(number), number == int32_t(number) ? 4 : 8);
                }
                case ProtoField::DOUBLE: return Add(DoubleBits(type, field), 8);
                // Reached for arrays only, since Record puts a single boolean into its number.
                case ProtoField::BOOLEAN: return Add(uint64_t(SmallNumber(type, field)), 1);
                case ProtoField::STRING: {
                    // Numbers pass this test too, and CheckData turns them into text.
                    if (!lua_isstring(mLua, -1)) throw Wrong(type, field);
                    Data text = CheckData(mLua, -1);
                    data.insert(data.end(), text.begin(), text.end());
                    return;
                }
                case ProtoField::RECORD:
                    if (!lua_istable(mLua, -1)) throw Wrong(type, field);
                    return Record(*field.type, depth + 1);
            }
        }
        uint64_t DoubleBits(const ProtoType& type, const ProtoField& field) {
            int isNumber = 0;
            double number = lua_tonumberx(mLua, -1, &isNumber);
            if (!isNumber) throw Wrong(type, field);
            return std::bit_cast<uint64_t>(number);
        }

        // Numbers share one length and booleans take one byte each, so only strings and records
        // get a length before each element.
        void Array(const ProtoType& type, const ProtoField& field, int depth) {
            if (!lua_istable(mLua, -1)) throw Wrong(type, field);
            int table = lua_gettop(mLua);
            if (field.kind == ProtoField::INTEGER || field.kind == ProtoField::DOUBLE) return Numbers(type, field);
            auto element = [&] {
                if (field.kind == ProtoField::BOOLEAN) Element(type, field, depth);
                else Sized([&] { Element(type, field, depth); });
            };
            if (field.isMap || field.key >= 0) {
                // lua_next needs the previous key on top, so each round cuts the stack back to the
                // slot above the table. When the field has a key, the table's own keys aren't
                // written: the reader takes them from the elements.
                for (lua_pushnil(mLua); lua_next(mLua, table); lua_settop(mLua, table + 1)) {
                    if (field.isMap) PairOf(*field.type);
                    element();
                }
            } else {
                // Stops at the first nil: of {"a", nil, "c"} only "a" is written. The nil that
                // stays on top is cleared by Record.
                for (lua_Integer i = 1; lua_geti(mLua, table, i) != LUA_TNIL; ++i, lua_settop(mLua, table)) element();
            }
        }
        // Copies the key and the value, so that the original key stays below for lua_next. The
        // first field is the key because the schema sorts fields by tag, and it refuses a map
        // whose type doesn't have exactly two.
        void PairOf(const ProtoType& type) {    // makes a record of the key and value on top
            lua_createtable(mLua, 0, 2);
            lua_pushvalue(mLua, -3);
            lua_setfield(mLua, -2, type.fields[0].name.c_str());
            lua_pushvalue(mLua, -2);
            lua_setfield(mLua, -2, type.fields[1].name.c_str());
        }
        // All as long as the longest, behind that length.
        void Numbers(const ProtoType& type, const ProtoField& field) {
            int table = lua_gettop(mLua);
            std::vector<uint64_t> numbers;
            size_t size = field.kind == ProtoField::DOUBLE ? 8 : 4;
            for (lua_Integer i = 1; lua_geti(mLua, table, i) != LUA_TNIL; ++i, lua_settop(mLua, table)) {
                uint64_t number =
                    field.kind == ProtoField::DOUBLE ? DoubleBits(type, field) : uint64_t(Number(type, field));
                // One number outside 32 bits makes all of them take eight bytes: {1, 3000000000}
                // becomes the byte 8 and sixteen more. This is why they are gathered before the
                // first is written.
                if (int64_t(number) != int32_t(number)) size = 8;
                numbers.push_back(number);
            }
            // An empty array has no length byte either; PushArray reads empty data as an empty
            // table.
            if (!numbers.empty()) Add(size, 1);
            for (uint64_t number : numbers) Add(number, size);
        }

        lua_State* mLua;
    };

    // Pushes what lies in the data. Fields that the type doesn't know are passed over.
    class Reader {
    public:
        explicit Reader(lua_State* lua) : mLua(lua) {}

        // Gives the number of bytes that the record took, which may be fewer than `data` holds.
        // Entries already in the table stay if the data have no field for them.
        size_t Record(const ProtoType& type, Data data, int depth) {    // into the table on top
            if (depth > MAX_DEPTH) throw std::runtime_error("the data are nested too deeply");
            luaL_checkstack(mLua, 8, nullptr);
            return ForProtoParts(data, [&](const ProtoPart& part) {
                const ProtoField* field = type.Find(part.tag);
                if (!field) return;
                if (part.number >= 0) PushNumber(type, *field, part.number);
                else if (field->isArray) PushArray(type, *field, part.data, depth);
                else PushElement(type, *field, part.data, depth);
                lua_setfield(mLua, -2, field->name.c_str());
            });
        }

    private:
        static std::runtime_error Damaged(const ProtoType& type, const ProtoField& field) {
            return std::runtime_error("the data of " + type.name + "." + field.name + " are damaged");
        }
        // The writer puts only single integers and booleans into the numbers, so a small number
        // for any other field shows that the data don't fit the type.
        void PushNumber(const ProtoType& type, const ProtoField& field, int64_t number) {
            if (field.isArray) throw Damaged(type, field);
            if (field.kind == ProtoField::BOOLEAN) lua_pushboolean(mLua, number != 0);
            else if (field.kind == ProtoField::INTEGER) PushInteger(field, number);
            else throw Damaged(type, field);
        }
        void PushInteger(const ProtoField& field, int64_t number) {
            // Undoes the scaling of the writer: 125 at scale 100 gives 1.25. At scale 1 the value
            // stays a Lua integer.
            field.scale == 1 ? lua_pushinteger(mLua, number) : lua_pushnumber(mLua, double(number) / field.scale);
        }
        // Leaves one new value on top or throws. A `break` means that the length doesn't suit the
        // kind.
        void PushElement(const ProtoType& type, const ProtoField& field, Data data, int depth) {
            switch (field.kind) {
                case ProtoField::INTEGER:
                    if (data.size() != 4 && data.size() != 8) break;
                    return PushInteger(field, ReadProtoNumber(data));
                case ProtoField::DOUBLE:
                    if (data.size() != 8) break;
                    // The bytes are read as an integer only to put them in order; the same bits
                    // are then taken as a double.
                    return lua_pushnumber(mLua, std::bit_cast<double>(ReadProtoNumber(data)));
                case ProtoField::BOOLEAN:
                    if (data.size() != 1) break;
                    return lua_pushboolean(mLua, data[0]);
                case ProtoField::STRING: return void(PushData(mLua, data));
                case ProtoField::RECORD:
                    lua_createtable(mLua, 0, int(field.type->fields.size()));
                    Record(*field.type, data, depth + 1);
                    return;
            }
            throw Damaged(type, field);
        }
        void PushArray(const ProtoType& type, const ProtoField& field, Data data, int depth) {
            lua_newtable(mLua);
            if (data.empty()) return;
            size_t size = 0;    // of each element; 0: it stands before each
            if (field.kind == ProtoField::BOOLEAN) size = 1;
            if (field.kind == ProtoField::INTEGER || field.kind == ProtoField::DOUBLE) {
                size = data[0];
                data = data.subspan(1);
                // The length is tested first, which also keeps a 0 from becoming the divisor.
                if ((size != 4 && size != 8) || data.size() % size != 0) throw Damaged(type, field);
            }
            for (lua_Integer i = 1; !data.empty(); ++i) {
                Data element = size > 0 ? data.first(size) : TakeProtoData(data);
                // TakeProtoData has already moved `data` on in the other case.
                if (size > 0) data = data.subspan(size);
                PushElement(type, field, element, depth);
                Store(field, i);
            }
        }
        // Takes the element off the stack. For a key or a map, table and element become table,
        // key, element, and a map then replaces the element by its second field. Of two elements
        // with the same key the later one stays. A map entry without a value leaves nothing under
        // its key.
        void Store(const ProtoField& field, lua_Integer place) {    // the element on top, in the table below it
            if (!field.isMap && field.key < 0) return lua_rawseti(mLua, -2, place);
            const ProtoField* key = field.isMap ? &field.type->fields[0] : field.type->Find(field.key);
            // Lua can't store anything under nil, so an element without its key is an error.
            if (!key || lua_getfield(mLua, -1, key->name.c_str()) == LUA_TNIL)
                throw std::runtime_error("a " + field.type->name + " has no " + (key ? key->name : "key"));
            lua_insert(mLua, -2);
            if (field.isMap) {
                lua_getfield(mLua, -1, field.type->fields[1].name.c_str());
                lua_remove(mLua, -2);
            }
            lua_rawset(mLua, -3);
        }

        lua_State* mLua;
    };

    int NewProto(lua_State* lua) {
        size_t size = 0;
        const char* data = luaL_checklstring(lua, 1, &size);
        ScriptValue<Schema>::Push(lua, std::make_shared<ProtoSchema>(std::string_view(data, size)));
        return 1;
    }

    int QueryType(lua_State* lua) {
        auto schema = Check<ProtoSchema>(lua, 1, "a schema");
        PushType(lua, schema, schema->FindType(luaL_checkstring(lua, 2)));
        return 1;
    }

    // Looks up by tag if given a number, otherwise by name, and returns the other of the two, the
    // request type, and the response type or true. A string of digits counts as a name. An unknown
    // protocol gives no results.
    int Protocol(lua_State* lua) {
        auto schema = Check<ProtoSchema>(lua, 1, "a schema");
        bool isTag = lua_type(lua, 2) == LUA_TNUMBER;
        auto* protocol = isTag ? schema->FindProtocol(int32_t(lua_tointeger(lua, 2)))
                               : schema->FindProtocol(luaL_checkstring(lua, 2));
        if (!protocol) return 0;
        isTag ? ScriptValue<std::string>::Push(lua, protocol->name) : lua_pushinteger(lua, protocol->tag);
        PushType(lua, schema, protocol->request);
        protocol->isConfirmed ? lua_pushboolean(lua, true) : PushType(lua, schema, protocol->response);
        return 3;
    }

    // In place of a type: an answer that has none, as `protocol` gives it. There are no data for it.
    bool IsEmptyAnswer(lua_State* lua, int index) { return lua_isboolean(lua, index) && lua_toboolean(lua, index); }

    int Encode(lua_State* lua) {
        if (IsEmptyAnswer(lua, 1)) return PushData(lua, {});
        auto type = Check<ProtoType>(lua, 1, "a type");
        luaL_checktype(lua, 2, LUA_TTABLE);
        // The writer takes what is on top as its table, so any further arguments must go.
        lua_settop(lua, 2);
        Writer writer(lua);
        writer.Record(*type, 0);
        return PushData(lua, writer.data);
    }

    int Decode(lua_State* lua) {
        if (IsEmptyAnswer(lua, 1)) return 0;
        auto type = Check<ProtoType>(lua, 1, "a type");
        Data data = CheckData(lua, 2);
        // A table given as the third argument is filled in place; in any other case a new one is
        // used. The string stays at index 2, which keeps `data` valid during the reading.
        lua_settop(lua, 3);
        if (!lua_istable(lua, 3)) lua_createtable(lua, 0, int(type->fields.size()));
        lua_pushinteger(lua, lua_Integer(Reader(lua).Record(*type, data, 0)));
        return 2;
    }

    // A record gets an empty table and not the defaults of its own type, so this ends even for a
    // type that contains itself.
    int Default(lua_State* lua) {
        auto type = Check<ProtoType>(lua, 1, "a type");
        lua_newtable(lua);
        for (auto& field : type->fields) {
            if (field.isArray || field.kind == ProtoField::RECORD) lua_newtable(lua);
            else if (field.kind == ProtoField::STRING) lua_pushstring(lua, "");
            else if (field.kind == ProtoField::BOOLEAN) lua_pushboolean(lua, false);
            else if (field.kind == ProtoField::DOUBLE) lua_pushnumber(lua, 0);
            else lua_pushinteger(lua, 0);
            lua_setfield(lua, -2, field.name.c_str());
        }
        return 1;
    }

    // The schema goes with the last pointer that shares it, so there is nothing to free here.
    int DeleteProto(lua_State*) { return 0; }

    int Pack(lua_State* lua) {
        Data data = CheckData(lua, 1);
        // For 4096 bytes this is 4096 + 4 + 16 = 4116, a little above the input in case packing
        // saves nothing.
        SpStream packed{int32_t(data.size() + data.size() / 1024 + 16)};
        if (!SpPacker::Pack(data, packed)) throw std::runtime_error("the data can't be packed");
        return PushData(lua, packed);
    }

    int Unpack(lua_State* lua) {
        Data data = CheckData(lua, 1);
        // Tested before the product below, which has to fit an int32_t: the longest input let
        // through gives 16777216 * 8 + 8 = 134217736.
        if (data.size() > MAX_SIZE) throw std::runtime_error("the data are too long");
        SpStream unpacked{int32_t(data.size() * 8 + 8)};    // each zero may stand for eight
        if (!SpPacker::Unpack(data, unpacked)) throw std::runtime_error("the data are damaged");
        return PushData(lua, unpacked);
    }
}

int OpenProtoModule(lua_State* lua) {
    // The pair of null pointers ends the list for luaL_newlib, which leaves the new table on top
    // as the result.
    luaL_Reg functions[] = {{"newproto", Guarded<NewProto>}, {"querytype", Guarded<QueryType>},
                            {"protocol", Guarded<Protocol>}, {"encode", Guarded<Encode>},
                            {"decode", Guarded<Decode>},     {"default", Guarded<Default>},
                            {"pack", Guarded<Pack>},         {"unpack", Guarded<Unpack>},
                            {"deleteproto", DeleteProto},    {nullptr, nullptr}};
    luaL_newlib(lua, functions);
    return 1;
}

}
