#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/VxSingleton.h"
#include "resources/StreamCfgTool.h"
#include "resources/VxConfig.h"

namespace Orvane {

// One class of config records, for callers who have only its name or a VxConfig.
struct ConfigClass {
    std::string name;
    std::vector<std::string> fields;        // in the order of their declaration, those of the base first
    std::shared_ptr<VxConfig> (*make)();    // an empty record
    void (*fill)(VxConfig& record, const Value& row);

    static const ConfigClass* Find(std::string_view name);    // null: there is no such class
    static const ConfigClass& Of(const VxConfig& record);

    // Every class of config records is added once, by the *Configs.cpp of its folder, which AddClientTypes calls.
    template <class... Records> static void Add() { (AddOne<Records>(), ...); }

private:
    template <class T> static void AddOne() {
        std::string name = FullNameOf(typeid(T));
        ConfigClass added{
            name.substr(name.rfind('.') + 1),
            {},
            [] { return std::shared_ptr<VxConfig>(std::make_shared<T>()); },
            [](VxConfig& record, const Value& row) { StreamCfgTool::ParseConfig(static_cast<T&>(record), row); }};
        T empty;
        ForFields(empty, [&](std::string_view field, auto&) { return added.fields.emplace_back(field), false; });
        Add(typeid(T), std::move(added));
    }
    static void Add(const std::type_info& type, ConfigClass added);
};

}
