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
    for (auto& field : fields) {
        field.type = types.GetType(field.typeName);
        if (field.type) {
            field.kind = field.type->kind;
            field.value = field.isTable ? SpField::RECORD : field.kind;
        }
        if (field.tag < 0) continue;    // never sent
        if (size_t(field.tag) >= mByTag.size()) mByTag.resize(size_t(field.tag) + 1);
        mByTag[size_t(field.tag)] = &field;
    }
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
    mProtocolsByTag[added.tag] = &added;
}

const SpType* SpTypeManager::GetType(std::string_view name) const {
    auto known = mTypes.find(name);
    return known == mTypes.end() ? nullptr : known->second;
}

const SpProtocol* SpTypeManager::GetProtocolByName(std::string_view name) const {
    auto known = mProtocols.find(name);
    return known == mProtocols.end() ? nullptr : &known->second;
}

const SpProtocol* SpTypeManager::GetProtocolByTag(int32_t tag) const {
    auto known = mProtocolsByTag.find(tag);
    return known == mProtocolsByTag.end() ? nullptr : known->second;
}

}
