#include "script/ScriptModules.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "base/Make.h"
#include "engine/system/App.h"
#include "script/ScriptState.h"

using namespace Orvane;

namespace {
struct Modules : testing::Test {
    std::shared_ptr<ScriptState> state = Make<ScriptState>();
    Modules() {
        state->Call([](lua_State* lua) {
            luaL_requiref(lua, "json", OpenJsonModule, true);
            luaL_requiref(lua, "proto", OpenProtoModule, true);
            luaL_requiref(lua, "lpeg", luaopen_lpeg, true);
        });
    }
    ~Modules() { state->Dispose(); }
    void Check(const char* code) {
        try {
            state->Run(code, "test");
        } catch (const ScriptError& error) { ADD_FAILURE() << error.what(); }
    }
};
}

TEST_F(Modules, JsonKeepsWhatItReads) {
    Check(R"(
        local text = '{"big":9007199254740993,"empty":[],"list":[1,null,2.5,"\\u4f60"],"none":{},"real":2.0}'
        local value = assert(json.decode(text))
        assert(value.list[2] == json.null and value.list[4] == '你' and math.type(value.real) == 'float')
        assert(json.encode(value) == text:gsub('\\u4f60', '你'))
    )");
    Check(R"(
        assert(json.encode({}) == '{}' and json.encode({}, {empty_table_as_array = true}) == '[]')
        assert(json.encode(json.array()) == '[]' and json.encode(json.object({'a'})) == '{"1":"a"}')
        assert(json.encode({1, 2, nil, 4}) == '[1,2,null,4]' and json.encode({[3] = 'c', x = true}) == '{"3":"c","x":true}')
        assert(json.encode({1}, {pretty = true}) == '[\n    1\n]')
        assert(json.decode(json.encode({['a\0b'] = ('你好'):sub(1, 4)}))['a\0b'] == '你\u{FFFD}')
    )");
    state->Call([](lua_State* lua) {
        ScriptValue<std::string>::Push(lua, JoinPath(App::persistentPath, "data.json"));
        lua_setglobal(lua, "path");
    });
    Check(R"(
        assert(json.dump({1, nil, 3}, path) and json.load(path)[3] == 3)
        local others = {'/etc/passwd', 'data.json', path .. '/../../../x', '/new/..' .. path, 'file:///etc/passwd'}
        for _, path in ipairs(others) do
            local value, reason = json.load(path)
            assert(value == nil and reason == 'scripts have no access to ' .. path)
        end
        assert(not json.dump({}, '/tmp/../data.json'))
    )");
    Check(R"(
        local value, reason = json.decode('{"a":')
        assert(value == nil and #reason > 0)
        local round = {}
        round.round = round
        for _, bad in ipairs({round, {print}, 0 / 0}) do assert(not pcall(json.encode, bad)) end
    )");
}

TEST_F(Modules, ProtoSpeaksSchemasOfTheScripts) {
    Check(R"(
        schema = proto.newproto([[
            .Role {
                id 0 : integer
                name 1 : string
                isNew 2 : boolean
                speed 3 : double
            }
            .All {
                role 0 : Role
                numbers 1 : *integer
                byId 2 : *Role(id)
            }
            getRoles 7 {
                request {
                    serverId 0 : integer
                }
            }
        ]])
        local tag, request, response = proto.protocol(schema, 'getRoles')
        assert(tag == 7 and response == nil and proto.protocol(schema, 7) == 'getRoles' and proto.protocol(schema, 8) == nil)
        assert(proto.encode(request, {serverId = 3}) == '\1\0\8\0')
        assert(proto.querytype(schema, 'None') == nil)

        All = proto.querytype(schema, 'All')
        local data = proto.encode(All, {role = {id = 1 << 40, name = 'Ann', isNew = true}, numbers = {1, 1 << 33},
                                        byId = {[5] = {id = 5}, [9] = {id = 9, name = 'Bo'}}, other = 1})
        local all, size = proto.decode(All, data)
        assert(size == #data and all.role.id == 1 << 40 and all.role.name == 'Ann' and all.role.isNew == true)
        assert(#all.numbers == 2 and all.numbers[2] == 1 << 33 and all.byId[9].name == 'Bo' and all.byId[5].id == 5)

        local packed = proto.pack(data)
        assert(#packed < #data and proto.unpack(packed):sub(1, #data) == data)
        local long = proto.encode(All, {role = {name = ('x'):rep(100000)}})
        assert(proto.decode(All, long).role.name:len() == 100000 and proto.unpack(proto.pack(long)):sub(1, #long) == long)

        local role = proto.default(proto.querytype(schema, 'Role'))
        assert(role.id == 0 and role.name == '' and role.isNew == false and role.speed == 0)
    )");
    Check(R"(
        local round = {}
        round.role = round
        for _, bad in ipairs({{role = 5}, {role = {id = 'x'}}, {numbers = 1}}) do assert(not pcall(proto.encode, All, bad)) end
        for _, bad in ipairs({'', '\1', '\1\0\0\0\255\255\255\255'}) do assert(not pcall(proto.decode, All, bad)) end
        assert(not pcall(proto.encode, schema, {}) and not pcall(proto.unpack, '\255') and not pcall(proto.newproto, nil))
        All, schema = nil
        collectgarbage()
    )");
}

// A server that is newer than the scripts, and a schema that was compiled.
TEST_F(Modules, ProtoReadsWhatItDoesntKnow) {
    Check(R"(
        local old = proto.querytype(proto.newproto('.Role { id 0 : integer data 5 : binary }'), 'Role')
        local new = proto.querytype(proto.newproto([[
            .Role {
                .Item { id 0 : integer weight 1 : double }
                id 0 : integer    # a comment
                title 1 : string
                items 3 : *Item(id)
                price 4 : integer(2)
                data 5 : binary
                marks 6 : *double
                flags 7 : *boolean
                names 8 : *Name() }
            .Name { key 0 : string value 1 : integer }
        ]]), 'Role')
        local role = {id = -7, title = 'new', items = {[4] = {id = 4, weight = 0.5}}, price = 1.25, data = '\0\1', marks = {1, 2.5},
                      flags = {true, false}, names = {one = 1}}
        local data = proto.encode(new, role)
        local known, size = proto.decode(old, data)
        assert(known.id == -7 and known.data == '\0\1' and known.title == nil and size == #data)
        local all = proto.decode(new, data, {kept = 1})
        assert(all.kept == 1 and all.items[4].weight == 0.5 and all.price == 1.25 and all.marks[2] == 2.5)
        assert(all.flags[1] == true and all.flags[2] == false and all.names.one == 1)
        for i = 1, #data - 1 do pcall(proto.decode, new, data:sub(1, i)) end
    )");
    Check(R"(
        local group = proto.querytype(proto.newproto([[
            .type {
                .field { name 0 : string buildin 1 : integer type 2 : integer tag 3 : integer array 4 : boolean
                         key 5 : integer map 6 : boolean }
                name 0 : string fields 1 : *field }
            .protocol { name 0 : string tag 1 : integer request 2 : integer response 3 : integer confirm 4 : boolean }
            .group { type 0 : *type protocol 1 : *protocol }
        ]]), 'group')
        local compiled = proto.encode(group, {
            type = {{name = 'Role', fields = {{name = 'id', buildin = 0, tag = 0}, {name = 'bestFriends', type = 0, tag = 2,
                                                                                      array = true, key = 0}}}},
            protocol = {{name = 'getRole', tag = 40000, request = 0, confirm = true}}})
        local schema = proto.newproto(compiled)
        local tag, request, response = proto.protocol(schema, 'getRole')
        assert(tag == 40000 and response == true and proto.encode(response) == '' and proto.decode(response, '') == nil)
        local role = proto.decode(request, proto.encode(request, {id = 1, bestFriends = {{id = 9}}}))
        assert(role.id == 1 and role.bestFriends[9].id == 9)
        for _, bad in ipairs({compiled:sub(1, 20), '.Role { id : integer }', '.Role { id 32768 : integer }', ('.A {'):rep(1e5)}) do
            assert(not pcall(proto.newproto, bad))
        end
    )");
}

TEST_F(Modules, PatternsFailAsScriptErrors) {
    Check("assert(lpeg.match(lpeg.R('09') ^ 1, '123x') == 4 and not pcall(lpeg.R, '0'))");
}

TEST_F(Modules, ErrorsOfPatternsDestroyTheObjectsOfTheirCallers) {
    static int alive = 0;
    struct Counted {
        Counted() { ++alive; }
        ~Counted() { --alive; }
    };
    state->Call([](lua_State* lua) {
        lua_register(lua, "call", [](lua_State* lua) {
            Counted object;
            lua_call(lua, lua_gettop(lua) - 1, 0);
            return 0;
        });
    });
    Check("assert(not pcall(call, lpeg.R, '0'))");
    EXPECT_EQ(alive, 0);
}
