/*
 * Fills the HUD's shared settings from three sources: a script table for the numbers, an asset for
 * styles and fonts, and single calls that register shaders by name. InitSettings builds fonts of
 * its own under one object, and the existence of that object decides whether a later call builds
 * or only repairs. Users then ask for fonts by index and shaders by name, and must be ready for
 * null.
 */
#include "hud/HudSetting.h"

#include "engine/objects/Scenes.h"
#include "hud/HudSettings.h"
#include "hud/UIFont.h"
#include "script/ScriptState.h"

namespace Orvane {

HudSetting::HudSetting() = default;
HudSetting::~HudSetting() = default;

void HudSetting::Init(const std::shared_ptr<ScriptTable>& table) {
    if (!table) return;
    auto read = [&](const char* key, auto& field) {
        Value value = table->Get(key);
        if (value.IsNone()) return;    // a missing field isn't changed
        // The parameter is a reference, so decltype gives float& and the test must name that type;
        // with plain float, DurationTime would take the integer path.
        if constexpr (std::is_same_v<decltype(field), float&>) field = value.ToFloat(field);
        else field = value.ToInt(field);
    };
    read("DurationTime", DurationTime);
    read("TalkBk", TalkBk);
    read("TalkWidth", TalkWidth);
    read("TalkBorderWidth", TalkBorderWidth);
    read("TalkBorderHeight", TalkBorderHeight);
    read("TalkBkOffsetY", TalkBkOffsetY);
    read("TalkShowTime", TalkShowTime);
    read("TalkOffsetY", TalkOffsetY);
    read("MaxLine", MaxLine);
}

void HudSetting::InitSettings(const Asset<HudSettings>& asset) {
    auto fontOf = [&](size_t k) -> UIFont* {
        auto& source = asset->HudFonts;
        return k < source.size() && source[k] ? source[k]->root().GetComponent<UIFont>() : nullptr;
    };
    if (fontObject) {
        // Typefaces that are still present stay as they are, and sizes, materials and spacing
        // aren't copied again.
        for (size_t k = 0; k < HudFonts.size(); ++k)
            if (UIFont* source = fontOf(k); source && HudFonts[k] && !HudFonts[k]->dynamicFont())
                HudFonts[k]->set_dynamicFont(source->dynamicFont());
        return;
    }
    NumberAttibute = asset->HudAnims;
    TitleSets = asset->HudTitles;
    TalkTitle = asset->HudTalks;
    // Without fonts fontObject stays null, so the next call copies the styles again and gets
    // another chance to build fonts.
    if (asset->HudFonts.empty()) return;

    fontObject = SceneObject::Create("AllFont");
    KeepAcrossScenes(fontObject.get());
    HudFonts.clear();
    for (size_t k = 0; k < asset->HudFonts.size(); ++k) {
        auto* font = fontObject->AddComponent<UIFont>();
        // Added before the source is checked, so that indexes match the asset: if entry 1 has no
        // UIFont, entry 2 is still font(2).
        HudFonts.push_back(font);
        UIFont* source = fontOf(k);
        if (!source) continue;
        font->set_dynamicFont(source->dynamicFont());
        font->set_dynamicFontSize(source->dynamicFontSize());
        font->set_dynamicFontStyle(FontStyle::Normal);
        // A copy, because UIFont::material sets a texture on the material it holds, which would
        // otherwise change the asset's own.
        if (auto material = source->material()) font->set_material(Make<Material>(*material));
        font->set_horizontalSpacing(source->horizontalSpacing());
        font->set_verticalSpacing(source->verticalSpacing());
    }
}

void HudSetting::RegShader(const Asset<Shader>& shader) {
    if (shader) hudShaders[shader->name] = shader;
}

Asset<Shader> HudSetting::GetHudShader(std::string_view name) const {
    auto known = hudShaders.find(name);
    return known == hudShaders.end() ? Asset<Shader>() : known->second;
}

UIFont* HudSetting::font(int32_t index) const {
    return index >= 0 && size_t(index) < HudFonts.size() ? HudFonts[size_t(index)].get() : nullptr;
}

}
