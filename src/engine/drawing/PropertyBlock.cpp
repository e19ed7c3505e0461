#include "engine/drawing/PropertyBlock.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/OrderedMap.h"

namespace Orvane {

namespace {
    struct Names {
        std::unordered_map<std::string, int, TextHash, std::equal_to<>> ids;
        std::vector<const std::string*> all{nullptr};
    };
    Names& AllNames() {    // other files ask while their own constants are being made
        static Names& names = *new Names;
        return names;
    }
}

PropertyId::PropertyId(std::string_view name) {
    Names& names = AllNames();
    if (auto known = names.ids.find(name); known != names.ids.end()) {
        id = known->second;
        return;
    }
    id = int(names.all.size());
    names.all.push_back(&names.ids.emplace(name, id).first->first);
}

std::string_view PropertyId::name() const {
    Names& names = AllNames();
    return id > 0 && size_t(id) < names.all.size() ? std::string_view(*names.all[size_t(id)]) : "";
}

PropertyBlock& PropertyBlock::operator=(const PropertyBlock& other) {
    if (this == &other) return *this;
    Clear();
    mIds = other.mIds;
    if (mValues.size() < mIds.size()) mValues.resize(mIds.size());
    std::copy_n(other.mValues.begin(), mIds.size(), mValues.begin());
    mVersion = other.mVersion;
    return *this;
}

PropertyBlock::Value& PropertyBlock::Touch(int id, Kind kind) {
    auto* value = const_cast<Value*>(Find(id));
    if (!value) {
        mIds.push_back(id);
        if (mValues.size() < mIds.size()) mValues.emplace_back();
        value = &mValues[mIds.size() - 1];
    }
    value->kind = kind;
    mVersion = ++sVersions;
    return *value;
}

void PropertyBlock::SetVector(PropertyId id, const Vector4& vector, Kind kind) {
    if (const Value* value = Find(id.id); value && value->kind == kind && value->vector == vector) return;
    Touch(id.id, kind).vector = vector;
}

void PropertyBlock::SetTexture(PropertyId id, const Asset<Texture>& texture) {
    if (const Value* value = Find(id.id); value && value->kind == TEXTURE && value->texture == texture) return;
    Touch(id.id, TEXTURE).texture = texture;
}

void PropertyBlock::SetNumbers(PropertyId id, Kind kind, const float* numbers, size_t count) {
    Touch(id.id, kind).numbers.assign(numbers, numbers + count);
}

void PropertyBlock::SetFloats(PropertyId id, std::span<const float> all) {
    SetNumbers(id, FLOATS, all.data(), all.size());
}
void PropertyBlock::SetVectors(PropertyId id, std::span<const Vector4> all) {
    SetNumbers(id, VECTORS, reinterpret_cast<const float*>(all.data()), all.size() * 4);
}

const PropertyBlock::Value* PropertyBlock::Seek(int id) const {
    const Value* value = Find(id);
    return value || !mFallback ? value : mFallback->Find(id);
}

Vector4 PropertyBlock::GetVector(PropertyId id) const {
    const Value* value = Seek(id.id);
    return value && value->kind <= VECTOR ? value->vector : Vector4();
}

Color PropertyBlock::GetColor(PropertyId id) const {
    Vector4 v = GetVector(id);
    return {v.x, v.y, v.z, v.w};
}

Asset<Texture> PropertyBlock::GetTexture(PropertyId id) const {
    const Value* value = Seek(id.id);
    return value ? value->texture : Asset<Texture>();
}

void PropertyBlock::SetAll(const PropertyBlock& other) {
    for (size_t i = 0; i < other.mIds.size(); ++i) {
        const Value& value = other.mValues[i];
        if (value.kind == TEXTURE) SetTexture(other.mIds[i], value.texture);
        else if (value.kind <= VECTOR) SetVector(other.mIds[i], value.vector, value.kind);
        else SetNumbers(other.mIds[i], value.kind, value.numbers.data(), value.numbers.size());
    }
}

void PropertyBlock::Remove(PropertyId id) {
    auto place = std::find(mIds.begin(), mIds.end(), id.id);
    if (place == mIds.end()) return;
    mValues.erase(mValues.begin() + (place - mIds.begin()));
    mIds.erase(place);
    mVersion = ++sVersions;
}

void PropertyBlock::Clear() {
    for (size_t i = 0; i < mIds.size(); ++i) mValues[i].texture = {};
    mIds.clear();
    mVersion = 0;
}

}
