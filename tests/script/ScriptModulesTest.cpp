#include "script/ScriptModules.h"

#include <gtest/gtest.h>

#include "base/Make.h"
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
        assert(json.encode({[1] = 'a', [3] = 'c', x = true}) == '{"1":"a","3":"c","x":true}')
        assert(json.encode({1}, {pretty = true}) == '[\n    1\n]')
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

TEST_F(Modules, PatternsFailAsScriptErrors) {
    Check("assert(lpeg.match(lpeg.R('09') ^ 1, '123x') == 4 and not pcall(lpeg.R, '0'))");
}
