#pragma once
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Text.h"
#include "hud/VxSpriteGraphic.h"

namespace Orvane {

// A picture within a text.
struct SpriteTagInfor {
    std::string name;
    int32_t index = 0;     // index of its character, without blanks
    Vector2 size;          // width and height; 0 if the text has no plain number there
    int32_t Length = 0;    // length of its tag in characters
    size_t offset = 0;     // index of the tag's first byte in the drawn text
};

// Where a picture was drawn last, in the coordinates of its text.
struct InlineSpriteInfor {
    Vector3 textpos;
    Vector3 vertices[4];
    Vector2 uv[4];
    int32_t triangles[6] = {};
};

// The event of a clicked link; its argument is the link's "data".
class VxLinkClickEvent : public Event<std::string> {
public:
    void Invoke(const std::string& data) const { (*this)(data); }
};

// A text with links that can be clicked, and with pictures of a texture, which a VxSpriteGraphic below it draws:
//     <a color=#ffcc00 data=whatever>text</a>
//     <quadA name=#7 size=24 width=1 data=whatever/>
//     <quad name=#7 size=24 width=1 />
class VxLinkText : public Text, public PointerHandler {
public:
    struct LinkInfo {
        int32_t startIndex = 0, endIndex = 0;    // index of its first and last vertex, if blanks had vertices, too
        std::string data;                        // argument of the click event
        std::vector<Rect> boxes;                 // one for each line, in the rectangle's coordinates
        size_t offset = 0, end = 0;              // its first byte in the drawn text, and the one after its last
    };

    const std::shared_ptr<VxLinkClickEvent>& onlinkClick();    // created when it is first asked for
    const std::string& textParsed() const { return mTextParsed; }
    const std::vector<LinkInfo>& links() const { return mLinkInfos; }
    const std::vector<SpriteTagInfor>& spriteTags() const { return mListTagInfor; }
    const std::vector<InlineSpriteInfor>& sprites() const { return mListSprite; }

    void SetVerticesDirty() override;
    void OnPopulateMesh(VertexHelper& mesh) override;
    void OnEnable() override;    // also takes the sprites of the VxSpriteGraphic
    void OnDisable() override;

    bool Hears(PointerKind kind) const override { return kind == PointerKind::Click; }
    void OnPointerClick(PointerEvent& event) override;

    template <class F> static void Fields(F& field) {
        Text::Fields(field);
        field("spriteGraphic", &VxLinkText::mSpriteGraphic);
    }

protected:
    const std::string& shownText() const override { return mTextParsed; }

private:
    void ParseText();
    void ParseSpriteTags();
    void UpdateLinkBoxes();
    void CalcQuadTag();
    void DrawSprite();
    void OnSheetLoaded() { SetVerticesDirty(); }

    std::string mTextParsed, mParsedFrom;
    std::vector<LinkInfo> mLinkInfos;
    std::vector<SpriteTagInfor> mListTagInfor;
    std::vector<InlineSpriteInfor> mListSprite;
    std::shared_ptr<SpriteAsset> mSpriteAsset;
    Ref<VxSpriteGraphic> mSpriteGraphic;
    Uncopied<std::shared_ptr<Mesh>> mSpriteMesh;
    Uncopied<std::shared_ptr<VxLinkClickEvent>> mOnLinkClick;
};

}
