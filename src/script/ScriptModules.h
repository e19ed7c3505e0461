#pragma once

struct lua_State;
extern "C" int luaopen_lpeg(lua_State* lua);

namespace Orvane {

// The module "rapidjson".
//     decode(text)                  the value; nothing and the reason when it is no JSON. A null is `null`, not nil.
//     encode(value, options)        a table with a length is an array, with null in its holes, and an empty one is {}.
//                                   Options: pretty = true, empty_table_as_array = true
//     load(path)                    as decode, of a file that scripts have access to
//     dump(value, path, options)    true, or nothing and the reason
//     array(t), object(t)           mark a table (or a new one) as what it has to become, also when it is empty
int OpenJsonModule(lua_State* lua);

// The module "sproto.core": the protocol's encoding, for schemas of the scripts' own.
//     newproto(data)              a schema, from its text or compiled
//     deleteproto(schema)         does nothing: a schema goes when nobody uses it any more
//     querytype(schema, name)     a type; nothing when there is none
//     protocol(schema, name)      its tag, the types of its request and response; true for an answer without a type
//     protocol(schema, tag)       the same with its name
//     encode(type, table)         the data of a record. What the type doesn't know is left out, wrong values are errors
//     decode(type, data, table)   the record, in a new table unless one is given, and how many bytes it took. What the
//                                 type doesn't know is passed over. Where a type is asked for, an answer without one
//                                 may stand: its data are ""
//     default(type)               a record with 0, "", false, and empty tables
//     pack(data), unpack(data)    without the zero bytes, and with them again up to a multiple of 8
int OpenProtoModule(lua_State* lua);

}
