/*
 * Makes the registered C++ classes and enums visible to Lua as global tables, and handles what
 * scripts then do with them. Registration first collects members and their forms; ShowToScripts
 * then builds the tables and metatables, so what is registered later doesn't appear in them. A
 * call, read or write from a script arrives in a closure that holds the member's address or a
 * table of such addresses, and goes on to Call, which tries the member's forms. A form that
 * refuses leaves its reason in the shared `detail::misfit`, from which the error text is made.
 * Failures travel as C++ exceptions until Guarded turns them into Lua errors.
 */
#include "script/Class.h"

#include <new>

#include "core/LogHelper.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    using Member = ScriptClass::Member;

    bool IsOperator(const std::string& name) { return name.starts_with("__"); }

    // An error whose text names the member that was called.
    struct CallError : std::runtime_error {
        using runtime_error::runtime_error;
    };

    // The kind of what a script has passed: "string", "Camera", "nil".
    std::string KindOf(lua_State* lua, int argument) {
        // Held objects are asked for first, as Lua itself would call them just "userdata".
        if (const ScriptObject* held = ScriptObject::Find(lua, argument)) return ScriptNameOf(held->type->name);
        if (const ScriptClass* type = ScriptValue<const ScriptClass*>::Get(lua, argument))
            return "the class " + ScriptNameOf(type->name);
        return lua_isnone(lua, argument) ? "nil" : luaL_typename(lua, argument);
    }
    // Types may be null: "__eq" is registered without. A leading ':' in the first form's signature
    // marks a call with an object before the arguments.
    bool IsMethod(const Member& member) {
        return member.kind == ScriptClass::FUNCTION && member.types[0] && member.types[0]().starts_with(':');
    }
    // Calls `at.wanted` unless the member is a method, so it must be set. A plain function whose
    // first parameter is its own class counts as called on an object too.
    bool IsSelf(const Member& member, const detail::Misfit& at) {
        return at.argument == 1 && member.kind != ScriptClass::CONSTRUCTOR &&
               (IsMethod(member) || at.wanted() == ScriptNameOf(member.type->name));
    }
    // "argument 2 must be number, not table". Arguments count as a script author does.
    std::string Complaint(lua_State* lua, const Member& member, const detail::Misfit& at) {
        std::string kind = KindOf(lua, at.argument);
        const ScriptObject* held = ScriptObject::Find(lua, at.argument);
        // The script still holds the object's handle, but it no longer leads to an object.
        bool isGone = held && !held->As(*held->type);
        if (at.wanted && IsSelf(member, at))
            return isGone ? "the " + kind + " is gone" : "it is called on a " + at.wanted() + ", not on " + kind;
        bool isValue = member.kind == ScriptClass::SETTER;
        // For a method the object is at stack index 1, so a misfit at index 3 is reported as
        // argument 2.
        std::string place =
            isValue ? "the value" : "argument " + std::to_string(at.argument - (IsMethod(member) ? 1 : 0));
        if (isGone) return place + " is a " + kind + " that is gone";
        return at.wanted ? place + " must be " + at.wanted() + ", not " + kind : place + " is one too many";
    }
    // "it takes (integer) or (string), not (boolean)"
    std::string ComplaintOfAll(lua_State* lua, const Member& member) {
        std::string forms, given;
        for (auto* types : member.types) {
            std::string form = types();
            // Cuts off the ':' of a method in front and the results behind: ":(number) -> string"
            // becomes "(number)".
            form = form.substr(form.find('('));
            forms += (forms.empty() ? "" : " or ") + form.substr(0, form.find(" -> "));
        }
        for (int i = IsMethod(member) ? 2 : 1; i <= lua_gettop(lua); ++i)
            given += (given.empty() ? "" : ", ") + KindOf(lua, i);
        return "it takes " + forms + ", not (" + given + ")";
    }

    int CallForms(lua_State* lua, const Member& member) {    // the first that fits; -1: none does
        // A single form without defaults has no rival, so it converts what it gets and ignores
        // surplus arguments. It can still return -1, for a type that isn't converted, such as a
        // record.
        if (member.forms.size() == 1 && !member.hasDefaults) return member.forms[0](lua, member, ScriptClass::CONVERT);
        // All forms are tried strictly before any is tried loosely. With the forms (integer) and
        // (number), 2.5 is refused by the first in the EXACT pass, as it isn't whole, and goes to
        // the second. If LOOSE came first, the integer form could take it and lose the fraction.
        for (auto match : {ScriptClass::EXACT, ScriptClass::LOOSE})
            for (auto form : member.forms)
                if (int results = form(lua, member, match); results >= 0) return results;
        return -1;
    }
    int Call(lua_State* lua, const Member& member) {
        try {
            // A CallError already names the member, so it must be caught before the general case,
            // which would put the path in front a second time.
            if (int results = CallForms(lua, member); results >= 0) return results;
        } catch (const CallError&) { throw; } catch (const ScriptError&) {
            throw;    // of a script that it called
        } catch (const std::exception& error) { throw CallError(member.path() + ": " + error.what()); }
        // The misfit describes just the last form tried, so it is used only where there is one
        // form. An EXACT pass may refuse a fraction without setting it, but the LOOSE pass that
        // follows sets it whenever it refuses too.
        throw CallError(
            "invalid arguments to " + member.path() + "! " +
            (member.forms.size() == 1 ? Complaint(lua, member, detail::misfit) : ComplaintOfAll(lua, member)));
    }
    int CallFunction(lua_State* lua) {
        return Call(lua, *static_cast<Member*>(lua_touserdata(lua, lua_upvalueindex(1))));
    }
    int CallConstructor(lua_State* lua) {
        // Lua passes the called table to "__call" as first argument. Without it the constructor's
        // own arguments count from 1, as for a plain function.
        lua_remove(lua, 1);    // the class
        return CallFunction(lua);
    }

    // Upvalues: functions, and getters by their address; the name of the class; setters. An unknown name is nil, with a
    // warning the first time: from then on it stands there as a null address.
    int Index(lua_State* lua) {
        lua_pushvalue(lua, 2);
        int kind = lua_rawget(lua, lua_upvalueindex(1));
        if (kind == LUA_TNIL && lua_type(lua, 2) == LUA_TSTRING) {
            luaL_where(lua, 1);
            std::string where = lua_tostring(lua, -1), type = lua_tostring(lua, lua_upvalueindex(2));
            std::string name = lua_tostring(lua, 2);
            lua_pushvalue(lua, 2);
            // The setters are searched only to word the warning: a property that can only be
            // written is not a misspelt one.
            bool isKnown = lua_rawget(lua, lua_upvalueindex(3)) != LUA_TNIL;
            LogHelper::Warning(where + type +
                               (isKnown ? ": '" + name + "' can only be written" : " has no '" + name + "' to read"));
            lua_pushvalue(lua, 2);
            lua_pushlightuserdata(lua, nullptr);
            lua_rawset(lua, lua_upvalueindex(1));
            return lua_pushnil(lua), 1;
        }
        // A function is handed out as it stands, and a key that isn't a string gives nil without a
        // warning.
        if (kind != LUA_TLIGHTUSERDATA) return 1;
        auto* getter = static_cast<Member*>(lua_touserdata(lua, -1));
        if (!getter) return lua_pushnil(lua), 1;
        // Drops the name and the address, so that the getter finds the object alone at index 1.
        lua_settop(lua, 1);
        return Call(lua, *getter);
    }
    int NewIndex(lua_State* lua) {    // the same upvalues
        lua_pushvalue(lua, 2);
        if (lua_rawget(lua, lua_upvalueindex(3)) == LUA_TNIL) {
            lua_pushvalue(lua, 2);
            lua_rawget(lua, lua_upvalueindex(1));
            // The null address that Index leaves for an unknown name is neither a getter nor a
            // function, so such a name still counts as unknown here.
            bool isKnown = lua_touserdata(lua, -1) || lua_isfunction(lua, -1);
            return luaL_error(lua, isKnown ? "%s: '%s' can only be read" : "%s has no '%s' to write",
                              lua_tostring(lua, lua_upvalueindex(2)), luaL_tolstring(lua, 2, nullptr));
        }
        auto& setter = *static_cast<Member*>(lua_touserdata(lua, -1));
        lua_settop(lua, 3);
        // Removes the name: the object is now at 1 and the new value at 2, where the setter's form
        // reads it.
        lua_remove(lua, 2);
        return Call(lua, setter);
    }
    int Collect(lua_State* lua) {
        ScriptObject* held = ScriptObject::Find(lua, 1);
        if (!held || !held->handle()) return 0;    // a record needs none, and the class itself holds nothing
        // Lua frees the memory itself, so only the destructor is run, which ends the handle's hold
        // on the object.
        static_cast<ScriptHandle*>(held)->~ScriptHandle();
        held->mark = nullptr;    // scripts that still reach it get an error, not freed memory
        return 0;
    }

    // Into the table on top. The bases' first, so that a class may replace them.
    void SetMembers(lua_State* lua, const ScriptClass* type, ScriptClass::Kind kind, bool areOperators = false) {
        // Constructors aren't inherited: calling a derived class must not make an object of its
        // base.
        if (type->base && kind != ScriptClass::CONSTRUCTOR) SetMembers(lua, type->base, kind, areOperators);
        for (auto& member : type->members) {
            if (member->kind != kind || IsOperator(member->name) != areOperators) continue;
            // The address stands in closures and tables for as long as scripts run, so members
            // must not be removed or moved after this.
            lua_pushlightuserdata(lua, member.get());
            if (kind == ScriptClass::FUNCTION) lua_pushcclosure(lua, Guarded<CallFunction>, 1);
            if (kind == ScriptClass::CONSTRUCTOR) lua_pushcclosure(lua, Guarded<CallConstructor>, 1);
            lua_setfield(lua, -2, kind == ScriptClass::CONSTRUCTOR ? "__call" : member->name.c_str());
        }
    }

    // "Vector2(1.5, -2)", what `print` writes of a record. Upvalue: its class.
    int Describe(lua_State* lua) {
        auto& type = *static_cast<ScriptClass*>(lua_touserdata(lua, lua_upvalueindex(1)));
        // The class table has the same metatable as its objects, so printing the class ends here
        // too.
        if (!ScriptObject::Find(lua, 1)) return lua_pushstring(lua, type.name.c_str()), 1;    // the class itself
        std::string text;
        for (auto& member : type.members) {
            if (member->kind != ScriptClass::SETTER) continue;
            // Goes through "__index" and so through the getter; the setters only tell which fields
            // there are.
            lua_getfield(lua, 1, member->name.c_str());
            text += text.empty() ? "" : ", ";
            if (lua_type(lua, -1) == LUA_TNUMBER) text += Value(float(lua_tonumber(lua, -1))).ToText();
            else text += luaL_tolstring(lua, -1, nullptr);
            // Drops the value and, where it was made, its text, so that the record is alone again
            // for the next field.
            lua_settop(lua, 1);
        }
        lua_pushstring(lua, (ScriptNameOf(type.name) + "(" + text + ")").c_str());
        return 1;
    }

    // The metatable of a class and of its objects.
    void PushMetatable(lua_State* lua, ScriptClass* type) {
        lua_newtable(lua);
        lua_newtable(lua);
        SetMembers(lua, type, ScriptClass::GETTER);
        // Into the same table as the getters and after them, so a function replaces a getter of
        // the same name.
        SetMembers(lua, type, ScriptClass::FUNCTION);
        lua_pushstring(lua, type->name.c_str());
        lua_newtable(lua);
        SetMembers(lua, type, ScriptClass::SETTER);
        // Copies the getters, the name and the setters in this order, as each push shifts what -3
        // means. NewIndex takes the copies and Index the originals, so both work on the same
        // tables: what Index notes about unknown names is seen by NewIndex.
        for (int i = 0; i < 3; ++i) lua_pushvalue(lua, -3);
        lua_pushcclosure(lua, Guarded<NewIndex>, 3);
        lua_setfield(lua, -5, "__newindex");
        lua_pushcclosure(lua, Guarded<Index>, 3);
        lua_setfield(lua, -2, "__index");
        if (type->recordSize) {
            lua_pushlightuserdata(lua, type);
            lua_pushcclosure(lua, Guarded<Describe>, 1);
            lua_setfield(lua, -2, "__tostring");
        } else {
            lua_pushcfunction(lua, Collect);
            lua_setfield(lua, -2, "__gc");
        }
        // Lua writes this name, with an address, for objects whose class has no "__tostring".
        lua_pushstring(lua, type->name.c_str());
        lua_setfield(lua, -2, "__name");
        lua_pushboolean(lua, false);    // scripts can't reach it
        lua_setfield(lua, -2, "__metatable");
        // Lua looks for operators in the metatable itself, not through "__index", so they are kept
        // apart from the other functions.
        SetMembers(lua, type, ScriptClass::FUNCTION, true);
        SetMembers(lua, type, ScriptClass::CONSTRUCTOR);
        lua_pushlightuserdata(lua, type);    // so that functions can take the class itself as an argument
        lua_rawsetp(lua, -2, &ScriptClass::All());
        // The registry keeps one reference under the class's address; the other stays on the stack
        // for the caller to set or pop.
        lua_pushvalue(lua, -1);
        lua_rawsetp(lua, LUA_REGISTRYINDEX, type);
    }

    // The table of that name, found or made: "Orvane.GlobalContext" is the field of a global table.
    void PushTable(lua_State* lua, std::string_view name) {
        lua_pushglobaltable(lua);
        // "Orvane.GlobalContext" takes two rounds: `end` is 6 for "Orvane", then `begin` is 7 and
        // `end` is npos, which ends the loop after "GlobalContext".
        for (size_t begin = 0, end = 0; end != name.npos; begin = end + 1) {
            end = name.find('.', begin);
            std::string part(name.substr(begin, end - begin));
            lua_pushstring(lua, part.c_str());
            // Raw, because the table may be a class that already has its metatable, and Index
            // would warn of the missing name. A value that isn't a table is replaced.
            if (lua_rawget(lua, -2) != LUA_TTABLE) {
                lua_pop(lua, 1);
                lua_newtable(lua);
                lua_pushstring(lua, part.c_str());
                lua_pushvalue(lua, -2);
                lua_rawset(lua, -4);
            }
            // Removes the parent, so that one table is on the stack after each round.
            lua_remove(lua, -2);
        }
    }
}

// Only pushes the text. Guarded raises the error after its catch block, when the exception has
// been destroyed; lua_error doesn't return, so raising it here could skip that.
void PushError(lua_State* lua, const std::exception& error) {
    bool saysWhere = dynamic_cast<const ScriptError*>(&error);    // of a script that was called in between
    luaL_where(lua, 1);
    lua_pushstring(lua, error.what());
    if (saysWhere) lua_remove(lua, -2);
    else lua_concat(lua, 2);
}

// A constructor has an empty name, so its path is that of the class, without a dot.
std::string Member::path() const { return type->name + (name.empty() ? "" : ".") + name; }

Member& ScriptClass::Add(Kind kind, std::string_view memberName, Form form, std::string (*types)(), bool hasDefaults) {
    std::string_view arguments;
    if (size_t begin = memberName.find('('); begin != memberName.npos) {
        // Leaves out both brackets: "Post(id, url, seconds)" has 22 characters and its '(' at 4,
        // so 16 are taken from 5 on.
        arguments = memberName.substr(begin + 1, memberName.size() - begin - 2);
        memberName = memberName.substr(0, begin);
    }
    for (auto& known : members) {
        if (known->kind != kind || known->name != memberName) continue;
        // A form that is known already isn't added twice. The three lists grow together, so that
        // one index means the same form in each.
        if (std::find(known->forms.begin(), known->forms.end(), form) == known->forms.end()) {
            known->forms.push_back(form);
            known->types.push_back(types);
            known->arguments.push_back(arguments);
        }
        return *known;
    }
    // Members are held by pointer, so the reference returned here stays valid when the list grows.
    return *members.emplace_back(
        new Member{this, kind, std::string(memberName), {form}, hasDefaults, {types}, {arguments}});
}

std::string detail::Signature(bool isMethod, size_t defaults, std::string results,
                              std::initializer_list<Parameter> parameters) {
    std::string list;
    for (const Parameter& parameter : parameters) {
        // The object that a method is called on isn't listed as an argument; the ':' in front
        // stands for it.
        if (parameter.isSelf && &parameter == parameters.begin()) {
            isMethod = true;
            continue;
        }
        // Defaults count from the end: with three parameters and one default the distances are 3,
        // 2 and 1, so only the last is put in brackets.
        bool isDefault = size_t(parameters.end() - &parameter) <= defaults && !parameter.isResult;
        std::string& to = parameter.isResult ? results : list;
        to += (to.empty() ? "" : ", ") + (isDefault ? "[" + parameter.type() + "]" : parameter.type());
    }
    return (isMethod ? ":(" : "(") + list + ")" + (results.empty() ? "" : " -> " + results);
}

void detail::ThrowNull(lua_State* lua, const Member& member, const Misfit& missing) {
    // Thrown rather than returned as -1, so no further form is tried: the argument had the right
    // type but held no object.
    throw CallError(member.path() + ": " + Complaint(lua, member, missing));
}

// `table` must be an absolute index, since the key pushed below would shift a relative one. A
// length of 0 is accepted only for a table that is really empty or packed; one such as {x = 1} is
// an error instead of silently passing as an empty list.
lua_Integer detail::LengthOfList(lua_State* lua, int table) {
    lua_Integer length = luaL_len(lua, table);
    if (length > 0) return length;
    lua_pushnil(lua);
    // With no entry left, lua_next has already popped the key, so the stack is as before.
    if (!lua_next(lua, table)) return 0;
    // An empty list of table.pack() has this field alone.
    bool isPacked = lua_type(lua, -2) == LUA_TSTRING && std::string_view(lua_tostring(lua, -2)) == "n";
    lua_pop(lua, 2);
    if (!isPacked) throw std::runtime_error("the table must be a list from 1 on");
    return 0;
}

void detail::ThrowElement(lua_State* lua, int value, lua_Integer at, const std::string& wanted) {
    // No CallError, so that Call adds the member's path in front.
    throw std::runtime_error("element " + std::to_string(at) + " of the table must be " + wanted + ", not " +
                             KindOf(lua, value));
}

void detail::CheckConversion(lua_State* lua, const Member& member, const Misfit& converted, bool isText) {
    int i = converted.argument;
    // Nil and missing arguments pass silently, and so does what Lua converts itself: "12" as a
    // number, or 12 as text. A table gets the warning, and the call still goes on.
    if (lua_isnoneornil(lua, i) || (isText ? lua_isstring(lua, i) : lua_isnumber(lua, i))) return;
    luaL_where(lua, 1);
    std::string where = lua_tostring(lua, -1);
    // Must be popped: if a later argument is missing, this text would stand at its index and be
    // read in its place.
    lua_pop(lua, 1);
    LogHelper::Warning(where + member.path() + ": " + Complaint(lua, member, converted) + "; it counts as " +
                       (isText ? "\"\"" : "0"));
}

void ShowToScripts(lua_State* lua) {
    ScriptObject::ShowHandles(lua);
    ScriptClass::Of<void>().name = "object";
    PushMetatable(lua, &ScriptClass::Of<void>());    // for objects whose class was not registered
    lua_pop(lua, 1);

    for (auto& [id, type] : ScriptClass::All()) {
        // The order of the classes doesn't matter: a table made earlier as the parent of a longer
        // name is found again and filled here.
        PushTable(lua, type->name);    // its functions stand in it
        SetMembers(lua, type, ScriptClass::FUNCTION);
        PushMetatable(lua, type);
        // Gives the class table the metatable of its objects, which makes it callable as a
        // constructor and lets static properties be read from it.
        lua_setmetatable(lua, -2);
        lua_pop(lua, 1);
    }
    for (auto& [type, name, values] : ScriptEnum::All()) {
        PushTable(lua, name);
        for (size_t i = 0; i < values.size(); ++i) {
            // A value is its position in the list, so a gap without a name is skipped but still
            // counts.
            if (values[i].empty()) continue;
            lua_pushinteger(lua, lua_Integer(i));
            lua_setfield(lua, -2, std::string(values[i]).c_str());
        }
        lua_createtable(lua, 0, 1);    // warns of misspelt ones
        // Stays empty at first: names that exist are found in the enum's table itself, so Index is
        // reached only for unknown ones, and notes them here to warn once.
        lua_newtable(lua);
        lua_pushstring(lua, name.c_str());
        lua_newtable(lua);    // nothing can be written
        lua_pushcclosure(lua, Guarded<Index>, 3);
        lua_setfield(lua, -2, "__index");
        lua_setmetatable(lua, -2);
        lua_pop(lua, 1);
    }
}

}
