#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/VxConfig.h"

namespace Orvane {

// One class of config records, as those see it who only know its name or hold a VxConfig.
struct ConfigClass {
    std::string name;
    std::vector<std::string> fields;        // in the order of their declaration, those of the base first
    std::shared_ptr<VxConfig> (*make)();    // an empty record
    void (*fill)(VxConfig& record, const Value& row);

    static const ConfigClass* Find(std::string_view name);    // null: there is no such class
    static const ConfigClass& Of(const VxConfig& record);
};

}
