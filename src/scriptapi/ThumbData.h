#pragma once
#include "script/ScriptState.h"

namespace Orvane {

class EntityData;

// A summary of an entity for scripts, returned as a table. Push writes the table's fields directly, since scripts ask
// for it often.
struct ThumbData {
    EntityData* data = nullptr;    // null: the table is empty
};
template <> struct ScriptValue<ThumbData> { static void Push(lua_State* lua, ThumbData thumb); };
template <> struct ScriptType<ThumbData> : ScriptType<ScriptTable> {};

}
