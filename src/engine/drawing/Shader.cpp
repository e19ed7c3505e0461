#include "engine/drawing/Shader.h"

#include <algorithm>
#include <map>

#include "base/OrderedMap.h"
#include "engine/drawing/BuiltinShaders.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/system/Log.h"
#include "engine/system/Quality.h"

namespace Orvane {

PropertyBlock& Shader::globals = *new PropertyBlock;

namespace {
    std::vector<std::string>& globalKeywords = *new std::vector<std::string>;
    uint32_t globalKeywordsVersion = 1;
    std::map<std::string, std::weak_ptr<Shader>, std::less<>>& shaders =
        *new std::map<std::string, std::weak_ptr<Shader>, std::less<>>;
}

void Shader::Construct() {
    mFogBit = KeywordBit("FOG");
    mLightmapBit = KeywordBit("LIGHTMAP");
    auto& known = shaders[name];
    if (auto other = known.lock(); other && !other->life().IsOver() && !other->file.empty() && other->file != file)
        Log::Warning("The shaders " + other->file + " and " + file + " have the same name, " + name +
                     ": who asks for it gets the second.");
    known = weak_from_this();
}

Asset<Shader> Shader::Find(std::string_view name) {
    if (auto known = shaders.find(name); known != shaders.end()) {
        if (auto shader = known->second.lock(); shader && !shader->life().IsOver()) return shader;
        shaders.erase(known);
    }
    return BuiltinShader(name);
}

void Shader::EnableKeyword(std::string_view keyword) {
    if (IsKeywordEnabled(keyword)) return;
    globalKeywords.emplace_back(keyword);
    ++globalKeywordsVersion;
}

void Shader::DisableKeyword(std::string_view keyword) {
    if (std::erase(globalKeywords, keyword)) ++globalKeywordsVersion;
}

bool Shader::IsKeywordEnabled(std::string_view keyword) {
    return std::find(globalKeywords.begin(), globalKeywords.end(), keyword) != globalKeywords.end();
}

const Shader::Property* Shader::FindProperty(PropertyId id) const {
    for (auto& property : mProperties)
        if (property.id == id.id) return &property;
    return nullptr;
}

std::string_view Shader::Tag(std::string_view name) const {
    for (auto& [key, value] : mTags)
        if (key == name) return value;
    return "";
}

uint64_t Shader::KeywordBit(std::string_view keyword) const {
    for (size_t i = 0; i < mKeywords.size(); ++i)
        if (mKeywords[i] == keyword) return uint64_t(1) << i;
    return 0;
}

uint64_t Shader::GlobalKeywords() const {
    if (mGlobalVersion != globalKeywordsVersion) {
        mGlobalVersion = globalKeywordsVersion;
        mGlobalBits = 0;
        for (auto& keyword : globalKeywords) mGlobalBits |= KeywordBit(keyword);
    }
    return mGlobalBits;
}

const std::vector<Shader::Pass>& Shader::passes() const {
    for (auto& level : mLevels)
        if (level.lod <= Quality::shaderMaxLod) return level.passes;
    return mLevels.back().passes;
}

bool Shader::Compile(uint64_t keywords) const {
    bool isGood = true;
    for (auto& pass : passes()) isGood &= Graphics::device().Compile(*this, pass, keywords);
    return isGood;
}

void Shader::OnUnload() {
    for (auto& level : mLevels)
        for (auto& pass : level.passes) pass.gpu.clear();
}

}
