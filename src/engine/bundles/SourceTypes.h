#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "base/Json.h"
#include "engine/bundles/Bundle.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// Leads the texts in a source to the things that they mean: assets by path (or, where the class has a Find of its own,
// by name), objects and components by their path from the root of the template or of the scene ("." is a template's
// root).
class SourceLinks {
public:
    explicit SourceLinks(std::string file, std::vector<SceneObject*> roots = {}, bool isScene = false)
        : mFile(std::move(file)), mRoots(std::move(roots)), mIsScene(isScene) {}

    template <class T> bool operator()(const Value& from, Asset<T>& to) const {
        to = Bundle::Find<T>(from.text());
        if constexpr (requires { to = T::Find(from.text()); })
            if (!to && !from.text().empty()) to = T::Find(from.text());
        return to || from.ToText().empty();
    }
    template <class T> bool operator()(const Value& from, Ref<T>& to) const {
        SceneObject* object = Find(from.text());
        if constexpr (std::is_same_v<T, SceneObject>) to = object;
        else if constexpr (std::is_same_v<T, Transform>) to = object ? &object->transform : nullptr;
        else to = object ? object->GetComponent<T>() : nullptr;
        return to || from.ToText().empty();
    }
    template <class T> bool operator()(const Value&, T&) const { return false; }

    template <class T> void Read(T& record, const Value& from, std::string_view type) const {
        Reader reader{*this, from, type, {}};
        if constexpr (HasFields<T>) ForFields(record, reader);
        reader.End();
    }
    void Complain(const std::string& what) const;    // a warning: the rest of the source still counts

private:
    // Reads one field after the other. All records share its code, which is made for each type of a field.
    struct Reader {
        const SourceLinks& links;
        const Value& from;
        std::string_view type;
        std::vector<std::string_view> known;
        template <class M> bool operator()(std::string_view name, M& value) {
            const Value* source = Find(name);
            if (!source) return false;
            bool isRead = ReadValue(*source, value, links);
            if (!isRead) Complain(name, *source);
            return isRead;
        }
        const Value* Find(std::string_view name);
        void Complain(std::string_view name, const Value& source) const;
        void End() const;    // warns of what the source has and the record lacks
    };
    SceneObject* Find(std::string_view path) const;
    std::string mFile;
    std::vector<SceneObject*> mRoots;
    bool mIsScene;
};

// The components and data assets that readable sources may name. The engine's own stand in AddEngineTypes.
class SourceTypes {
public:
    struct Type {
        Component* (*add)(SceneObject& object);    // or the one it has
        void (*read)(Component& component, const Value& from, const SourceLinks& links);
        std::shared_ptr<Resource> (*make)(const Value& from, const SourceLinks& links);    // of a data asset
    };

    template <class T> static void Add(std::string name) {
        static const std::string known = name;
        Type type{};
        if constexpr (std::is_base_of_v<Component, T>) {
            type.add = [](SceneObject& object) -> Component* { return object.GetOrAddComponent<T>(); };
            type.read = [](Component& component, const Value& from, const SourceLinks& links) {
                links.Read(static_cast<T&>(component), from, known);
            };
        } else {
            type.make = [](const Value& from, const SourceLinks& links) -> std::shared_ptr<Resource> {
                auto made = Make<T>();
                links.Read(*made, from, known);
                return made;
            };
        }
        Add(std::move(name), type);
    }
    static const Type* Find(std::string_view name);

private:
    static void Add(std::string name, Type type);
};

void AddEngineTypes();

}
