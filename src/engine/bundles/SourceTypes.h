#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "base/Json.h"
#include "engine/bundles/Bundle.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// Finds what the texts in a source stand for: assets by path (or by name, where the class has a Find of its own),
// objects and components by their path from the root of the template or of the scene ("." is a template's root).
class SourceLinks {
public:
    explicit SourceLinks(std::string file, std::vector<SceneObject*> roots = {}, bool isScene = false)
        : mFile(std::move(file)), mRoots(std::move(roots)), mIsScene(isScene) {}

    template <class T> bool operator()(const Value& from, Asset<T>& to) const {
        to = Bundle::Find<T>(from.text());
        if constexpr (requires { to = T::Find(from.text()); })
            if (!to && !from.text().empty()) to = T::Find(from.text());
        return to || MeansNone(from);
    }
    template <class T> bool operator()(const Value& from, Ref<T>& to) const {
        SceneObject* object = Find(from.text());
        if constexpr (std::is_same_v<T, SceneObject>) to = object;
        else if constexpr (std::is_same_v<T, Transform>) to = object ? &object->transform : nullptr;
        else to = object ? object->GetComponent<T>() : nullptr;
        return to || MeansNone(from);
    }
    template <class T> bool operator()(const Value&, T&) const { return false; }

    // Fills a record, and warns of each wrong value and of names that neither the record nor `others` have. `place`
    // stands before the names in warnings: "Text"; it is empty for the record that a whole file is.
    using Names = std::vector<std::string_view>;
    template <class T> void Read(T& record, const Value& from, std::string_view place, Names others = {}) const {
        Reader reader{*this, from, place, std::move(others)};
        if constexpr (HasFields<T>) ForFields(record, reader);
        CheckNames(from, place, reader.known);
    }
    void CheckNames(const Value& from, std::string_view place, const Names& known) const;
    // Reads one value. When it doesn't fit: false, and a warning that begins with `name`.
    template <class M> bool ReadField(const Value& from, M& to, const std::string& name) const {
        if constexpr (detail::IsVector<M>::value) {
            M all;
            bool isGood = from.IsList() || Refuse(name, from);
            for (size_t i = 0; i < from.list().size(); ++i) {
                typename M::value_type one{};
                isGood = ReadField(from[i], one, name + "[" + std::to_string(i) + "]") && isGood;
                all.push_back(std::move(one));
            }
            if (isGood) to = std::move(all);
            return isGood;
        } else if constexpr (HasFields<M> && !requires { to.ReadFrom(from); }) {
            Read(to, from, name);
            return true;
        } else return (Fits<M>(from) && ReadValue(from, to, *this)) || Refuse(name, from);
    }
    bool Refuse(const std::string& name, const Value& from) const;    // logs that warning, and returns false
    // Logs a warning that names the file; the rest of the source still counts.
    void Complain(const std::string& what) const;

private:
    // Reads one field after the other. All records share its code, which is made for each type of a field.
    struct Reader {
        const SourceLinks& links;
        const Value& from;
        std::string_view place;
        Names known;
        template <class M> bool operator()(std::string_view name, M& value) {
            known.push_back(name);
            const Value* source = from.map().Find(name);
            return source && links.ReadField(*source, value, NameOf(place, name));
        }
    };
    // Tables and servers may send a text for a number, and ReadValue takes it for 0. In a source it is a mistake.
    template <class M> static bool Fits(const Value& from) {
        if constexpr (std::is_same_v<M, bool>) return from.ToBool(true) == from.ToBool(false);
        else if constexpr (std::is_arithmetic_v<M>) return IsNumber(from);
        else if constexpr (std::is_same_v<M, std::string>) return !from.IsList() && !from.IsMap();
        else if constexpr (std::is_same_v<M, Value> || requires(M to) { to.ReadFrom(from); }) return true;
        else return std::ranges::all_of(from.list(), IsNumber);    // a vector or colour
    }
    static bool IsNumber(const Value& from) { return from.ToDouble(0) == from.ToDouble(1); }
    static bool MeansNone(const Value& from) { return from.IsNone() || (from.IsText() && from.text().empty()); }
    static std::string NameOf(std::string_view place, std::string_view name);
    SceneObject* Find(std::string_view path) const;
    std::string mFile;
    std::vector<SceneObject*> mRoots;
    bool mIsScene;
};

// The components and data assets that readable sources may name. The engine's own stand in AddEngineTypes.
class SourceTypes {
public:
    struct Type {
        Component* (*add)(SceneObject& object);    // returns the one that the object has, or adds one
        void (*read)(Component& component, const Value& from, const SourceLinks& links);
        // Null for a component; makes a data asset.
        std::shared_ptr<Resource> (*make)(const Value& from, const SourceLinks& links);
    };

    template <class T> static void Add(std::string name) {
        static const std::string known = name;
        Type type{};
        if constexpr (std::is_base_of_v<Component, T>) {
            type.add = [](SceneObject& object) -> Component* { return object.GetOrAddComponent<T>(); };
            type.read = [](Component& component, const Value& from, const SourceLinks& links) {
                links.Read(static_cast<T&>(component), from, known, {"enabled"});
            };
        } else {
            type.make = [](const Value& from, const SourceLinks& links) -> std::shared_ptr<Resource> {
                auto made = Make<T>();
                links.Read(*made, from, known, {"type"});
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
