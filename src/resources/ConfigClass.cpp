#include "resources/ConfigClass.h"

#include <typeindex>
#include <unordered_map>

namespace Orvane {

namespace {
    using Classes = std::unordered_map<std::type_index, ConfigClass>;

    Classes& All() {
        static auto& all = *new Classes;
        return all;
    }
}

void ConfigClass::Add(const std::type_info& type, ConfigClass added) { All().emplace(type, std::move(added)); }

const ConfigClass* ConfigClass::Find(std::string_view name) {
    for (auto& [type, known] : All())
        if (known.name == name) return &known;
    return nullptr;
}

const ConfigClass& ConfigClass::Of(const VxConfig& record) {
    auto known = All().find(typeid(record));
    if (known == All().end())
        throw std::runtime_error(FullNameOf(typeid(record)) + " is no known class of config records");
    return known->second;
}

}
