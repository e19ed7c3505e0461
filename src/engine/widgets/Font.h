#pragma once
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "engine/system/Event.h"

struct FT_FaceRec_;

namespace Orvane {

enum class FontStyle : uint8_t { Normal, Bold, Italic, BoldAndItalic };

// A glyph in pixels around the pen on the base line, y upwards, and where it lies in the font's texture.
struct CharacterInfo {
    int advance = 0;    // to the next pen position
    int width = 0, height = 0;
    int minX = 0, maxX = 0, minY = 0, maxY = 0;
    Vector2 uvBottomLeft, uvBottomRight, uvTopLeft, uvTopRight;
};

// A typeface, whose glyphs are drawn into one growing texture as they are asked for. What it lacks comes from the
// fallback font.
class Font : public Resource {
public:
    // Damaged or foreign bytes are logged with the name, and give null.
    static std::shared_ptr<Font> Create(std::vector<uint8_t> file, std::string_view name);
    explicit Font(std::vector<uint8_t> file);    // throws what is wrong with them
    static Asset<Font> Default();                // for texts without a font of their own; null when the system has none
    static inline std::string defaultPath;       // empty: a common one among the system's
    ~Font();

    bool dynamic() const { return true; }
    const Asset<Material>& material() const { return mMaterial; }    // shows the glyphs' texture
    const std::shared_ptr<Texture2D>& texture() const { return mTexture; }
    static constexpr int DEFAULT_SIZE = 16, MAX_SIZE = 512;

    void RequestCharacters(std::string_view text, int size = 0, FontStyle style = FontStyle::Normal);
    // False, and an empty record, for what was never requested or no font has.
    bool GetCharacterInfo(char32_t character, CharacterInfo& info, int size = 0,
                          FontStyle style = FontStyle::Normal) const;

    // These need no request.
    bool HasCharacter(char32_t character) const;
    int GetAdvance(char32_t character, int size = 0, FontStyle style = FontStyle::Normal) const;
    int ascent(int size) const;    // from the base line to the top of a line
    int lineHeight(int size) const;

    // Called when the texture has grown or was emptied. Whoever shows glyphs has to request them again, and to read
    // where they lie now.
    static Event<Font*>& textureRebuilt;

private:
    void OnUnload() override;

    struct Glyph {
        CharacterInfo info;
        int x = 0, y = 0;
        bool isMissing = false;
    };
    struct Shelf {
        int y, height, x;
    };
    FT_FaceRec_* FaceFor(char32_t character, uint32_t& index) const;    // null: neither it nor the fallback has it
    bool Load(char32_t character, int size, FontStyle style, FT_FaceRec_*& face) const;
    bool Draw(char32_t character, int size, FontStyle style);
    bool FindRoom(int width, int height, int& x, int& y);
    void Grow();
    void Notify();

    std::vector<uint8_t> mFile;
    FT_FaceRec_* mFace = nullptr;
    std::shared_ptr<Texture2D> mTexture;
    Asset<Material> mMaterial;
    std::unordered_map<uint64_t, Glyph> mGlyphs;
    mutable std::unordered_map<uint64_t, int> mAdvances;
    std::vector<Shelf> mShelves;
    bool mIsRebuilt = false, mIsNotifying = false, mIsFull = false;
};

}
