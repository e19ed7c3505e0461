#pragma once
#include "script/ScriptState.h"

namespace Orvane {

class EntityData;

// What scripts show of an entity, as a table of its own: written straight into it, since many ask often.
struct ThumbData {
    EntityData* data = nullptr;    // null: the table is empty
};
template <> struct ScriptValue<ThumbData> { static void Push(lua_State* lua, ThumbData thumb); };
template <> struct ScriptType<ThumbData> : ScriptType<ScriptTable> {};

}
