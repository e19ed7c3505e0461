#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/Asset.h"

namespace Orvane {

// The number that stands for a shader property's name, never 0. Every call that takes one takes the name as well.
struct PropertyId {
    int id;
    constexpr PropertyId(int id) : id(id) {}
    PropertyId(std::string_view name);
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
    std::string_view name() const;
};

// Values for shaders. One that isn't set reads as in mFallback, or as 0.
class PropertyBlock {
public:
    PropertyBlock() = default;
    PropertyBlock(const PropertyBlock& other) { *this = other; }
    PropertyBlock& operator=(const PropertyBlock& other);

    void SetFloat(PropertyId id, float value) { SetVector(id, {value, 0, 0, 0}, FLOAT); }
    void SetInt(PropertyId id, int value) { SetFloat(id, float(value)); }
    void SetVector(PropertyId id, const Vector4& value) { SetVector(id, value, VECTOR); }
    void SetColor(PropertyId id, const Color& value) { SetVector(id, value.ToVector(), VECTOR); }
    void SetTexture(PropertyId id, const Asset<Texture>& texture);
    // One value for each instance of an instanced drawing.
    void SetFloats(PropertyId id, std::span<const float> values);
    void SetVectors(PropertyId id, std::span<const Vector4> values);

    float GetFloat(PropertyId id) const { return GetVector(id).x; }
    Vector4 GetVector(PropertyId id) const;
    Color GetColor(PropertyId id) const;
    Asset<Texture> GetTexture(PropertyId id) const;

    bool IsSet(PropertyId id) const { return Find(id.id) != nullptr; }
    void SetAll(const PropertyBlock& other);    // all that the other one has
    void Remove(PropertyId id);
    void Clear();
    bool empty() const { return mIds.empty(); }
    uint64_t version() const { return mVersion; }    // equal versions hold equal values

    enum Kind : uint8_t { FLOAT, VECTOR, TEXTURE, FLOATS, VECTORS };
    struct Value {
        Kind kind = FLOAT;
        Vector4 vector;
        Asset<Texture> texture;
        std::vector<float> numbers;    // of a list
    };
    const Value* Find(int id) const {
        for (size_t i = 0; i < mIds.size(); ++i)
            if (mIds[i] == id) return &mValues[i];
        return nullptr;
    }

protected:
    const PropertyBlock* mFallback = nullptr;    // for a material: the defaults of its shader

private:
    void SetVector(PropertyId id, const Vector4& value, Kind kind);
    void SetNumbers(PropertyId id, Kind kind, const float* numbers, size_t count);
    Value& Touch(int id, Kind kind);
    const Value* Seek(int id) const;

    static inline uint64_t sVersions = 0;
    std::vector<int> mIds;         // apart from the values, so that a search stays in few cache lines
    std::vector<Value> mValues;    // of each id; there may be more of them, whose memory is used again
    uint64_t mVersion = 0;
};

}
