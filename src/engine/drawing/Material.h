#pragma once
#include "engine/drawing/PropertyBlock.h"
#include "engine/drawing/Shader.h"

namespace Orvane {

// A shader with values for its properties. Copies are independent; `Make<Material>(*other)` makes one.
class Material : public Resource, public PropertyBlock {
public:
    explicit Material(Asset<Shader> shader);
    Material(const Material& other);
    Material& operator=(const Material&) = delete;

    const Asset<Shader>& shader() const { return mShader; }
    void set_shader(Asset<Shader> shader);    // values stay

    bool Has(PropertyId id) const;    // the shader declares it, or it was set
    bool HasTexture(PropertyId id) const;
    bool HasFloat(PropertyId id) const;
    void CopyPropertiesFrom(const Material& other);    // values, keywords and queue

    Color color() const { return GetColor(COLOR); }
    void set_color(const Color& color) { SetColor(COLOR, color); }
    Asset<Texture> mainTexture() const { return GetTexture(MAIN_TEXTURE); }
    void set_mainTexture(const Asset<Texture>& texture) { SetTexture(MAIN_TEXTURE, texture); }
    Vector2 mainTextureOffset() const { return GetTextureOffset(MAIN_TEXTURE); }
    Vector2 mainTextureScale() const { return GetTextureScale(MAIN_TEXTURE); }
    void set_mainTextureOffset(const Vector2& offset) { SetTextureOffset(MAIN_TEXTURE, offset); }
    void set_mainTextureScale(const Vector2& scale) { SetTextureScale(MAIN_TEXTURE, scale); }

    // Shaders get them as "<texture>_ST": scale in xy, offset in zw.
    Vector2 GetTextureOffset(PropertyId texture) const;
    Vector2 GetTextureScale(PropertyId texture) const;
    void SetTextureOffset(PropertyId texture, const Vector2& offset);
    void SetTextureScale(PropertyId texture, const Vector2& scale);

    void EnableKeyword(std::string_view keyword);
    void DisableKeyword(std::string_view keyword);
    void SetKeyword(std::string_view keyword, bool isOn) { isOn ? EnableKeyword(keyword) : DisableKeyword(keyword); }
    bool IsKeywordEnabled(std::string_view keyword) const;
    const std::vector<std::string>& keywords() const { return mKeywords; }
    uint64_t keywordBits() const { return mKeywordBits; }    // for its shader, see Shader::keywords()

    int renderQueue() const;                                     // the shader's, unless it was set
    void set_renderQueue(int queue) { mRenderQueue = queue; }    // -1: the shader's again
    bool enableInstancing = true;                                // equal meshes with this material are drawn at once

    static const PropertyId MAIN_TEXTURE, COLOR;    // "_MainTex", "_Color"

private:
    void FindKeywordBits();
    Asset<Shader> mShader;
    std::vector<std::string> mKeywords;
    uint64_t mKeywordBits = 0;
    int mRenderQueue = -1;
};

}
