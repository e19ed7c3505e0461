#include "engine/widgets/Text.h"

#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    std::vector<Text*>& shown = *new std::vector<Text*>;
}

void Text::set_text(std::string text) { Set(mText, std::move(text)); }

TextSettings Text::GetSettings() const {
    TextSettings settings = mSettings;
    RectTransform& rect = rectTransform();
    settings.size = rect.size();
    settings.pivot = rect.pivot();
    settings.color = color();
    settings.pixelsPerUnit = pixelsPerUnit();
    return settings;
}

float Text::preferredWidth() const {
    TextSettings settings = GetSettings();
    return TextGenerator().GetPreferredWidth(shownText(), settings) / settings.pixelsPerUnit;
}

float Text::preferredHeight() const {
    TextSettings settings = GetSettings();
    return TextGenerator().GetPreferredHeight(shownText(), settings) / settings.pixelsPerUnit;
}

void Text::SetNativeSize() {
    rectTransform().set_size({std::ceil(preferredWidth()), rectTransform().size().y});
    rectTransform().set_size({rectTransform().size().x, std::ceil(preferredHeight())});
}

Asset<Texture> Text::mainTexture() const {
    Asset<Font> font = mSettings.UsedFont();
    return font ? Asset<Texture>(font->texture()) : Graphic::mainTexture();
}

void Text::OnEnable() {
    Graphic::OnEnable();
    canvasRenderer().set_isPixelAligned(true);
    shown.push_back(this);
    static bool isListening = (Font::textureRebuilt.Add(&Text::OnFontRebuilt), true);
    (void)isListening;
}

void Text::OnDisable() {
    std::erase(shown, this);
    Graphic::OnDisable();
}

void Text::OnFontRebuilt(Font* font) {
    for (size_t i = 0; i < shown.size(); ++i)
        if (shown[i]->mSettings.UsedFont().get() == font) shown[i]->SetVerticesDirty();
}

void Text::OnPopulateMesh(VertexHelper& mesh) {
    TextSettings settings = GetSettings();
    mGenerator.Populate(shownText(), settings);
    auto& vertices = mGenerator.vertices();
    for (size_t i = 0; i + 4 <= vertices.size(); i += 4) {
        UIVertex corners[4];
        for (size_t k = 0; k < 4; ++k) {
            corners[k] = vertices[i + k];
            corners[k].position /= settings.pixelsPerUnit;
        }
        mesh.AddQuad(corners);
    }
}

}
