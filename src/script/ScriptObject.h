#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/Life.h"
#include "base/Value.h"
#include "script/Lua.h"

namespace Orvane {

class Component;
class SceneObject;
struct ScriptObject;

// What scripts see of a class. It is filled through Class<T>.
struct ScriptClass {
    enum Kind { FUNCTION, GETTER, SETTER, CONSTRUCTOR };
    // What converts so that arguments suit a form: numbers, texts and flags; only real numbers to whole ones; nothing.
    enum Match { CONVERT, LOOSE, EXACT };
    struct Member;
    // Calls it: the number of results, or -1 when the arguments don't suit.
    using Form = int (*)(lua_State* lua, const Member& member, Match match);
    struct Member {
        ScriptClass* type;
        Kind kind;
        std::string name;
        std::vector<Form> forms;
        bool hasDefaults;
        std::vector<std::string (*)()> types;    // of its arguments and results, for each form: see ScriptReference
        std::vector<std::string_view>
            arguments;           // their names, for each form: "id, x, y, z"; "" where types say enough
        char access[16] = {};    // the member pointer of a field
        std::string path() const;
    };

    std::string name;
    ScriptClass* base = nullptr;
    void* (*toBase)(void*) = nullptr;
    Value (*toValue)(const ScriptObject& held) = nullptr;
    size_t recordSize = 0;    // of a plain record
    std::vector<std::unique_ptr<Member>> members;

    // Only of components: the search and the making of SceneObject for this class.
    Component* (*get)(const SceneObject& object) = nullptr;
    bool (*is)(const Component& component) = nullptr;
    Component* (*add)(SceneObject& object) = nullptr;

    Member& Add(Kind kind, std::string_view memberName, Form form, std::string (*types)(), bool hasDefaults = false);
    template <class T> static ScriptClass& Of() {
        static auto& info = *new ScriptClass;
        return info;
    }
    static std::unordered_map<std::type_index, ScriptClass*>& All() {
        static auto& all = *new std::unordered_map<std::type_index, ScriptClass*>;
        return all;
    }
};

// How a script holds one of our objects. Of a plain record (a vector, a colour) it has a copy, which lies right behind
// this; anything else is a ScriptHandle.
struct ScriptObject {
    const void* mark;    // tells ours from those of libraries, and records from handles
    ScriptClass* type;

    static ScriptObject* Find(lua_State* lua, int index);    // null when it isn't ours
    const struct ScriptHandle* handle() const;               // null for a plain record
    void* As(const ScriptClass& wanted) const {              // null when it is of another class, or gone
        void* at = object();
        for (ScriptClass* from = type; from != &wanted && at; from = from->base) {
            if (!from->base) return nullptr;
            at = from->toBase(at);
        }
        return at;
    }
    bool Is(const ScriptClass& wanted) const {
        ScriptClass* from = type;
        while (from && from != &wanted) from = from->base;
        return from;
    }

    // The same object is the same value. A pointer to a base arrives as the class that the object really is.
    template <class T> static void Push(lua_State* lua, T* object, Life life, std::shared_ptr<void> kept) {
        if constexpr (std::is_polymorphic_v<T>) {
            auto known = ScriptClass::All().find(typeid(*object));
            if (known != ScriptClass::All().end())
                return Push(lua, *known->second, dynamic_cast<void*>(object), life, std::move(kept));
        }
        if constexpr (isPlain<T>) PushRecord(lua, ScriptClass::Of<T>(), object, sizeof(T));
        else Push(lua, ScriptClass::Of<T>(), object, life, std::move(kept));
    }
    static void Push(lua_State* lua, ScriptClass& type, void* object, Life life, std::shared_ptr<void> kept);
    template <class T> static constexpr bool isPlain =    // vectors have copy constructors of their own
        std::is_trivially_destructible_v<T>&& std::is_copy_constructible_v<T> && alignof(T) <= alignof(void*);
    static void PushRecord(lua_State* lua, ScriptClass& type, const void* record, size_t size);
    static void ShowHandles(lua_State* lua);    // once for each interpreter

private:
    void* object() const;
};

// An object that is watched by its life, or kept because it is shared.
struct ScriptHandle : ScriptObject {
    void* object;
    Life life;
    std::shared_ptr<void> kept;
};

inline const char RECORD = 0, HANDLE = 0;    // their addresses are the marks

inline const ScriptHandle* ScriptObject::handle() const {
    return mark == &HANDLE ? static_cast<const ScriptHandle*>(this) : nullptr;
}
inline void* ScriptObject::object() const {
    const ScriptHandle* held = handle();
    if (!held) return const_cast<ScriptObject*>(this + 1);
    return held->life.IsOver() ? nullptr : held->object;
}

}
