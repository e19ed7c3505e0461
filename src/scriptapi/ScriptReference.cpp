#include "scriptapi/ScriptReference.h"

#include <map>

#include "script/Class.h"
#include "scriptapi/ScriptClasses.h"

namespace Orvane {

namespace {
    constexpr const char* HEAD = R"(# What scripts can call

Written by the program (`--reference FILE`) from what it shows to scripts.

- `Orvane.Class.Name(...)` is called on the class, `object:Name(...)` on an object. `Orvane.Class(...)` makes one.
- `name: type` is an argument; after `->` stand the results.
- Arguments in `[ ]` may be left out, a type with `?` may be nil, `integer[]` is a table from 1 on.
- Fields are read and written by their names; some can only be read.
- Vectors, colours and the like are copies: `transform.position.x = 5` moves nothing, `transform.position = place` does.
)";

    // A getter and a setter of one name are one line.
    void WriteFields(const ScriptClass& type, std::string& text) {
        for (auto& member : type.members) {
            if (member->kind != ScriptClass::GETTER && member->kind != ScriptClass::SETTER) continue;
            auto other = std::ranges::find_if(type.members, [&](auto& at) {
                return at != member && at->name == member->name && at->kind != member->kind &&
                       at->kind != ScriptClass::FUNCTION;
            });
            bool isGetter = member->kind == ScriptClass::GETTER, isBoth = other != type.members.end();
            if (!isGetter && isBoth) continue;
            text += "    ." + member->name + ": " + member->types[0]() +
                    (isBoth     ? ""
                     : isGetter ? "    (read only)"
                                : "    (write only)") +
                    "\n";
        }
    }
    // "(integer, [number])" with the names "id, speed" is "(id: integer, [speed: number])".
    std::string AddNames(const std::string& types, std::string_view names) {
        if (names.empty()) return types;
        std::string text;
        int depth = 0;
        for (size_t i = 0; i < types.size(); ++i) {
            char c = types[i];
            depth += (c == '(') - (c == ')');
            text += c;
            if (depth == 0 && c == ')') {
                if (!names.empty()) break;
                return text + types.substr(i + 1);
            }
            if (depth != 1 || (c != '(' && c != ',')) continue;
            if (names.empty()) break;
            for (; types[i + 1] == ' ' || types[i + 1] == '['; ++i) text += types[i + 1];
            size_t end = std::min(names.find(", "), names.size());
            text.append(names.substr(0, end)).append(": ");
            names.remove_prefix(std::min(end + 2, names.size()));
        }
        throw std::logic_error("these arguments have other names: " + types);
    }
    void WriteCalls(const ScriptClass& type, ScriptClass::Kind kind, std::string& text) {
        for (auto& member : type.members) {
            if (member->kind != kind || member->name.starts_with("__")) continue;
            for (size_t form = 0; form < member->types.size(); ++form) {
                std::string signature;
                try {
                    signature = AddNames(member->types[form](), member->arguments[form]);
                } catch (const std::logic_error& error) {
                    throw std::logic_error(member->path() + ": " + error.what());
                }
                bool isMethod = signature.starts_with(':');
                text += "    " +
                        (kind == ScriptClass::CONSTRUCTOR ? type.name : (isMethod ? ":" : ".") + member->name) +
                        signature.substr(isMethod) + "\n";
            }
        }
    }
}

std::string ScriptNameOf(const std::string& name) {
    constexpr std::string_view OURS = "Orvane.";
    return name.empty() ? "object" : name.starts_with(OURS) ? name.substr(OURS.size()) : name;
}
std::string ScriptNameOfEnum(std::type_index type) {
    for (auto& known : ScriptEnum::All())
        if (known.type == type) return ScriptNameOf(known.name);
    return "integer";
}

std::string ScriptReference::Write() {
    RegisterClassesForScripts();
    std::map<std::string, std::string> chapters;    // in alphabetical order
    for (auto& [id, type] : ScriptClass::All()) {
        std::string text = "## " + type->name + "\n\n";
        if (type->base) text += "Has all that " + type->base->name + " has.\n\n";
        WriteCalls(*type, ScriptClass::CONSTRUCTOR, text);
        WriteFields(*type, text);
        WriteCalls(*type, ScriptClass::FUNCTION, text);
        chapters[type->name] = text;
    }
    for (auto& known : ScriptEnum::All()) {
        std::string text;
        for (auto value : known.values)
            if (!value.empty()) text.append(text.empty() ? "" : ", ").append(value);
        chapters[known.name] = "## " + known.name + "\n\nNumbers: " + text + ".\n";
    }
    std::string text = HEAD;
    for (auto& [name, chapter] : chapters) text += "\n" + chapter;
    return text;
}

}
