#pragma once

struct lua_State;
extern "C" int luaopen_lpeg(lua_State* lua);

namespace Orvane {

// The module "rapidjson".
//     decode(text)            the value; nothing and the reason when it is no JSON. A null is `null`, which is not nil.
//     encode(value, options)  a table is an array when its keys are 1 to n, and {} when it is empty. Options: pretty = true,
//                             empty_table_as_array = true
//     array(t), object(t)     mark a table (or a new one) as what it has to become, also when it is empty
int OpenJsonModule(lua_State* lua);

// The module "sproto.core": the protocol's encoding, for schemas of the scripts' own.
//     newproto(text)                  a schema
//     querytype(schema, name)         a type; nothing when there is none
//     protocol(schema, name)          its tag, the types of its request and response
//     protocol(schema, tag)           the same with its name
//     encode(type, table)             the data of a record. What the type doesn't know is left out, what doesn't suit is an error
//     decode(type, data)              the record, and how many bytes it took
//     default(type)                   a record with 0, "", false, and empty tables
//     pack(data), unpack(data)        without the zero bytes, and with them again up to a multiple of 8
int OpenProtoModule(lua_State* lua);

}
