#include "net/SpTypeManager.h"

#include <stdexcept>

#include "net/SpProtoParser.h"

namespace Orvane {

void SpType::AddField(SpField field) {
    for (auto& other : fields) {
        if (other.tag == field.tag)
            throw std::runtime_error("two fields of " + name + " have the tag " + std::to_string(field.tag));
    }
    fields.push_back(std::move(field));
}

void SpType::FindTypes(const SpTypeManager& types) {
    std::vector<SpKey> names;
    for (auto& field : fields) {
        field.type = types.GetType(field.typeName);
        if (field.type) {
            field.kind = field.type->kind;
            field.value = field.isTable ? SpField::RECORD : field.kind;
        }
        Step step{field.type, field.tag, field.value};
        if (field.kind == SpField::INTEGER) step.small = SpObject::Int;
        if (field.kind == SpField::BOOLEAN) step.small = SpObject::Boolean;
        if (field.value == SpField::INTEGER) step.action = READ_INTEGER;
        if (field.value == SpField::STRING) step.action = READ_TEXT;
        if (field.value == SpField::RECORD && !field.isTable) step.action = READ_RECORD;
        mSteps.push_back(step);
        names.push_back(field.name);
        if (field.tag < 0) continue;    // never sent
        if (size_t(field.tag) >= mPlaces.size()) mPlaces.resize(size_t(field.tag) + 1, NOWHERE);
        mPlaces[size_t(field.tag)] = uint16_t(names.size() - 1);
    }
    mNames = &SpNames::Keep(std::move(names));
}

SpTypeManager::SpTypeManager() {
    std::pair<const char*, SpField::Kind> kinds[] = {{"integer", SpField::INTEGER},
                                                     {"string", SpField::STRING},
                                                     {"boolean", SpField::BOOLEAN},
                                                     {"double", SpField::DOUBLE}};
    for (auto& [name, kind] : kinds) {
        auto type = std::make_unique<SpType>(name);
        type->kind = kind;
        OnNewType(std::move(type));
    }
}

std::shared_ptr<SpTypeManager> SpTypeManager::Import(std::string_view proto) {
    auto types = std::make_shared<SpTypeManager>();
    SpProtoParser(*types).Parse(proto);
    for (auto& type : types->mAllTypes) type->FindTypes(*types);
    return types;
}

const SpType* SpTypeManager::OnNewType(std::unique_ptr<SpType> type) {
    mAllTypes.push_back(std::move(type));
    const SpType* added = mAllTypes.back().get();
    mTypes.emplace(added->name, added);
    return added;
}

void SpTypeManager::OnNewProtocol(SpProtocol protocol) {
    if (GetProtocolByName(protocol.name) || GetProtocolByTag(protocol.tag)) return;
    auto& added = mProtocols[protocol.name] = std::move(protocol);
    if (added.tag < 0 || added.tag > UINT16_MAX) return;
    if (size_t(added.tag) >= mProtocolsByTag.size()) mProtocolsByTag.resize(size_t(added.tag) + 1);
    mProtocolsByTag[size_t(added.tag)] = &added;
}

const SpType* SpTypeManager::GetType(std::string_view name) const {
    auto known = mTypes.find(name);
    return known == mTypes.end() ? nullptr : known->second;
}

const SpProtocol* SpTypeManager::GetProtocolByName(std::string_view name) const {
    auto known = mProtocols.find(name);
    return known == mProtocols.end() ? nullptr : &known->second;
}

}
