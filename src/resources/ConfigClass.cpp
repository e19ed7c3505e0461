#include "resources/ConfigClass.h"

#include <typeindex>
#include <unordered_map>

#include "data/DataConfigs.h"
#include "resources/ResourceConfigs.h"
#include "scene/SceneConfigs.h"

namespace Orvane {

namespace {
    using Classes = std::unordered_map<std::type_index, ConfigClass>;

    Classes& Added() {
        static auto& all = *new Classes;
        return all;
    }
    const Classes& All() {
        static bool isFilled = (AddResourceConfigs(), AddDataConfigs(), AddSceneConfigs(), true);
        (void)isFilled;
        return Added();
    }
}

void ConfigClass::Add(const std::type_info& type, ConfigClass added) { Added().emplace(type, std::move(added)); }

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
