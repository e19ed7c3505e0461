#pragma once
#include <string>
#include <type_traits>

#include "core/VxSingleton.h"

namespace Orvane {

// Makes objects by the full name of their class, as "Orvane.Test.RainCase". A class that takes parameters has a
// constructor for a ValueList, and throws when they don't suit it.
class ClassRegistry {
public:
    using Maker = Value (*)(const ValueList* parameters);    // null: none were given

    template <class T> static void Add() {
        Classes()[FullNameOf(typeid(T))] = [](const ValueList* parameters) -> Value {
            if constexpr (std::is_constructible_v<T, const ValueList&>)
                if (parameters) return Orvane::Make<T>(*parameters);
            if constexpr (std::is_default_constructible_v<T>)
                if (!parameters) return Orvane::Make<T>();
            throw std::runtime_error("no constructor takes these parameters");
        };
    }
    static Value Make(const std::string& fullName, const ValueList* parameters) {
        const Maker* maker = Classes().Find(fullName);
        return maker ? (*maker)(parameters) : Value();
    }

private:
    static OrderedMap<std::string, Maker>& Classes() {
        static auto& all = *new OrderedMap<std::string, Maker>;
        return all;
    }
};

}
