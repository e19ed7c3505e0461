#include "engine/drawing/Material.h"

#include <algorithm>

namespace Orvane {

const PropertyId Material::MAIN_TEXTURE("_MainTex"), Material::COLOR("_Color");

namespace {
    PropertyId ScaleOffsetOf(PropertyId texture) {    // "<texture>_ST"
        static auto& known = *new std::vector<int>;
        if (size_t(texture.id) >= known.size()) known.resize(size_t(texture.id) + 1);
        int& id = known[size_t(texture.id)];
        if (id == 0) id = PropertyId(std::string(texture.name()) + "_ST").id;
        return id;
    }
}

Material::Material(Asset<Shader> shader) { set_shader(std::move(shader)); }

Material::Material(const Material& other)
    : Resource(other),
      PropertyBlock(other),
      enableInstancing(other.enableInstancing),
      mKeywords(other.mKeywords),
      mRenderQueue(other.mRenderQueue) {
    set_shader(other.mShader);
}

void Material::set_shader(Asset<Shader> shader) {
    mShader = std::move(shader);
    mFallback = mShader ? &mShader->defaults() : nullptr;
    FindKeywordBits();
}

bool Material::Has(PropertyId id) const { return IsSet(id) || (mShader && mShader->FindProperty(id)); }

bool Material::HasTexture(PropertyId id) const {
    const Value* value = Find(id.id);
    const Shader::Property* property = mShader ? mShader->FindProperty(id) : nullptr;
    return property ? property->kind == Shader::TEXTURE : value && value->kind == TEXTURE;
}

bool Material::HasFloat(PropertyId id) const {
    const Value* value = Find(id.id);
    const Shader::Property* property = mShader ? mShader->FindProperty(id) : nullptr;
    return property ? property->kind == Shader::FLOAT : value && value->kind == FLOAT;
}

void Material::CopyPropertiesFrom(const Material& other) {
    PropertyBlock::operator=(other);
    mKeywords = other.mKeywords;
    mRenderQueue = other.mRenderQueue;
    FindKeywordBits();
}

Vector2 Material::GetTextureOffset(PropertyId texture) const {
    Vector4 both = GetVector(ScaleOffsetOf(texture));
    return {both.z, both.w};
}

Vector2 Material::GetTextureScale(PropertyId texture) const {
    Vector4 both = GetVector(ScaleOffsetOf(texture));
    return {both.x, both.y};
}

void Material::SetTextureOffset(PropertyId texture, const Vector2& offset) {
    Vector2 scale = Has(texture) ? GetTextureScale(texture) : Vector2(1);
    SetVector(ScaleOffsetOf(texture), {scale.x, scale.y, offset.x, offset.y});
}

void Material::SetTextureScale(PropertyId texture, const Vector2& scale) {
    Vector2 offset = GetTextureOffset(texture);
    SetVector(ScaleOffsetOf(texture), {scale.x, scale.y, offset.x, offset.y});
}

void Material::EnableKeyword(std::string_view keyword) {
    if (IsKeywordEnabled(keyword)) return;
    mKeywords.emplace_back(keyword);
    if (mShader) mKeywordBits |= mShader->KeywordBit(keyword);
}

void Material::DisableKeyword(std::string_view keyword) {
    if (std::erase(mKeywords, keyword) && mShader) mKeywordBits &= ~mShader->KeywordBit(keyword);
}

bool Material::IsKeywordEnabled(std::string_view keyword) const {
    return std::find(mKeywords.begin(), mKeywords.end(), keyword) != mKeywords.end();
}

void Material::FindKeywordBits() {
    mKeywordBits = 0;
    if (mShader)
        for (auto& keyword : mKeywords) mKeywordBits |= mShader->KeywordBit(keyword);
}

int Material::renderQueue() const { return mRenderQueue >= 0 ? mRenderQueue : mShader ? mShader->renderQueue() : 2000; }

}
