#pragma once
#include "engine/widgets/Font.h"
#include "hud/VxHudMesh.h"

namespace Orvane {

// One line of text, without markup and line breaks.
class VxTextMesh : public VxHudMesh {
public:
    using VxHudMesh::VxHudMesh;

    void SetText(const std::string& text);
    void SetFont(const Asset<Font>& font, int32_t fontSize, FontStyle fontStyle);

    void Reactive(const std::string& name, int64_t tagId) override;
    void Inactive() override;
    void Destroy() override;

protected:
    void UpdateMesh() override;
    void UpdateMaterial() override;

private:
    struct CharacterInfoExt {
        CharacterInfo charInfo;
        float offset = 0;    // horizontal position in pixels
    };
    void RequestCharacters();
    Vector2 LayOut();
    void FillUvs(Mesh& mesh);
    void UpdateMeshUV();
    void OnFontTextureRebuild(Font* font);

    static std::vector<CharacterInfoExt>& sCharacters;    // of the text that is being built
    Asset<Font> mFont;                                    // null in the pool
    FontStyle mFontStyle = FontStyle::Normal;
    int32_t mFontSize = 0;
    float mCharacterSpacing = 0;    // additional space after each character, as a share of its width
    std::string mText;
};

}
