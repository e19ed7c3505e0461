#include "engine/widgets/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_SYNTHESIS_H

#include <algorithm>
#include <cstdlib>

#include "base/File.h"
#include "base/Make.h"
#include "base/Text.h"
#include "engine/widgets/Canvas.h"

namespace Orvane {

Event<Font*>& Font::textureRebuilt = *new Event<Font*>;

namespace {
    constexpr int FIRST_SIDE = 256, MAX_SIDE = 4096;
    constexpr int GAP = 1;    // between glyphs, so that smoothing doesn't mix them

    FT_Library Library() {
        static FT_Library library = [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }();
        return library;
    }

    int SizeOf(int size) { return size <= 0 ? Font::DEFAULT_SIZE : std::min(size, Font::MAX_SIZE); }
    uint64_t KeyOf(char32_t character, int size, FontStyle style) {
        return uint64_t(character) << 32 | uint64_t(size) << 8 | uint64_t(style);
    }
}

std::shared_ptr<Font> Font::Create(std::vector<uint8_t> file, std::string_view name) {
    try {
        auto font = Make<Font>(std::move(file));
        font->name = name;
        return font;
    } catch (const std::exception& error) {
        Log::Error(Format("Can not read the font {0}: {1}", name, error.what()));
        return nullptr;
    }
}

namespace {
    constexpr char32_t FIRST_ASIAN = 0x2E80;

    std::string FindFont(const char* name) {
        const char* folders = getenv("XDG_DATA_DIRS");
        for (auto& folder : Split(folders && *folders ? folders : "/usr/local/share:/usr/share", ":", true))
            if (std::string path = JoinPath(folder, std::string("fonts/truetype/") + name); FileExists(path))
                return path;
        return {};
    }

    // The font for ideographs, which the default font lacks.
    const Font* Asian() {
        static const std::shared_ptr<Font>& font = *new std::shared_ptr<Font>([] {
            std::string path = FindFont("droid/DroidSansFallbackFull.ttf");
            auto file = path.empty() ? std::nullopt : ReadFile(path);
            return file ? Font::Create(ToBytes(*file), path) : nullptr;
        }());
        return font.get();
    }
}

Asset<Font> Font::Default() {
    static std::shared_ptr<Font>& font = *new std::shared_ptr<Font>;
    static std::string& triedPath = *new std::string("?");
    if (triedPath == defaultPath) return font;
    triedPath = defaultPath;
    std::string path = defaultPath.empty() ? FindFont("dejavu/DejaVuSans.ttf") : defaultPath;
    auto file = path.empty() ? std::nullopt : ReadFile(path);
    if (file) font = Create(ToBytes(*file), path);
    else Log::Error("There is no default font" + (path.empty() ? std::string(".") : ": can not read " + path));
    return font;
}

Font::Font(std::vector<uint8_t> file) : mFile(std::move(file)) {
    FT_Error error = FT_New_Memory_Face(Library(), mFile.data(), FT_Long(mFile.size()), 0, &mFace);
    if (error) throw std::runtime_error(Format("not a font, or damaged ({0})", int(error)));
    if (!FT_IS_SCALABLE(mFace) || mFace->units_per_EM == 0) {
        FT_Done_Face(mFace);
        throw std::runtime_error("it has no outlines");
    }
    mTexture = Make<Texture2D>(FIRST_SIDE, FIRST_SIDE, PixelFormat::Alpha8);
    mTexture->wrap = Wrap::Clamp;
    mMaterial = Make<Material>(Shader::Find(Canvas::SHADER));
    mMaterial->set_mainTexture(mTexture);
}

Font::~Font() { FT_Done_Face(mFace); }

void Font::OnUnload() {
    mGlyphs.clear();
    mMaterial = {};
    auto texture = std::exchange(mTexture, nullptr);
    textureRebuilt(this);    // widgets that show this font have to take another
    texture->Unload();
}

FT_FaceRec_* Font::FaceFor(char32_t character, uint32_t& index) const {
    if ((index = FT_Get_Char_Index(mFace, character))) return mFace;
    const Font* const fallbacks[] = {Default().get(), character < FIRST_ASIAN ? nullptr : Asian()};
    for (const Font* fallback : fallbacks)
        if (fallback && (index = FT_Get_Char_Index(fallback->mFace, character))) return fallback->mFace;
    return nullptr;
}

bool Font::HasCharacter(char32_t character) const {
    uint32_t index;
    return FaceFor(character, index) != nullptr;
}

// The outline is in the face's slot afterwards, with its style.
bool Font::Load(char32_t character, int size, FontStyle style, FT_FaceRec_*& face) const {
    uint32_t index;
    face = FaceFor(character, index);
    if (!face || FT_Set_Pixel_Sizes(face, 0, FT_UInt(size)) ||
        FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT))
        return false;
    if (uint8_t(style) & uint8_t(FontStyle::Bold)) FT_GlyphSlot_Embolden(face->glyph);
    if (uint8_t(style) & uint8_t(FontStyle::Italic)) FT_GlyphSlot_Oblique(face->glyph);
    return true;
}

int Font::GetAdvance(char32_t character, int size, FontStyle style) const {
    size = SizeOf(size);
    auto [entry, isNew] = mAdvances.try_emplace(KeyOf(character, size, style), 0);
    if (!isNew) return entry->second;
    FT_Face face;
    if (Load(character, size, style, face)) entry->second = int((face->glyph->advance.x + 32) >> 6);
    return entry->second;
}

int Font::ascent(int size) const {
    return int(std::lround(double(mFace->ascender) * SizeOf(size) / mFace->units_per_EM));
}
int Font::lineHeight(int size) const {
    return int(std::lround(double(std::max<int>(mFace->height, mFace->ascender - mFace->descender)) * SizeOf(size) /
                           mFace->units_per_EM));
}

void Font::RequestCharacters(std::string_view text, int size, FontStyle style) {
    if (!mTexture) return;    // unloaded
    size = SizeOf(size);
    bool isWritten = false;
    for (size_t round = 0; round < 2; ++round) {
        bool wasEmptied = false;
        for (size_t at = 0; at < text.size();) {
            char32_t character = uint8_t(text[at]);
            size_t length = 1;
            if (character >= 0x80) {
                std::string_view one = FirstChars(text.substr(at), 1);
                length = one.size();
                character = ToChars(one)[0];
            }
            at += length;
            if (character < ' ' || mGlyphs.count(KeyOf(character, size, style))) continue;
            size_t before = mGlyphs.size();
            isWritten |= Draw(character, size, style);
            wasEmptied |= mGlyphs.size() <= before;
        }
        if (!wasEmptied) break;    // else the first glyphs of this text are lost, and drawn again
    }
    if (isWritten) mTexture->Apply();
    if (mIsRebuilt) Notify();
}

bool Font::Draw(char32_t character, int size, FontStyle style) {
    Glyph glyph;
    FT_Face face;
    glyph.isMissing = !Load(character, size, style, face) || FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL);
    if (!glyph.isMissing) {
        const FT_Bitmap& bitmap = face->glyph->bitmap;
        CharacterInfo& info = glyph.info;
        info.advance = int((face->glyph->advance.x + 32) >> 6);
        info.width = int(bitmap.width);
        info.height = int(bitmap.rows);
        info.minX = face->glyph->bitmap_left;
        info.maxX = info.minX + info.width;
        info.maxY = face->glyph->bitmap_top;
        info.minY = info.maxY - info.height;
        if (std::max(info.width, info.height) + 2 * GAP > MAX_SIDE) {    // no texture has room for it
            Log::Warning("A glyph of the font " + name + " is too large to be shown");
            info.width = info.height = 0;
            info.maxX = info.minX;
            info.minY = info.maxY;
        }
        if (info.width > 0 && info.height > 0) {
            std::vector<uint8_t> alphas(size_t(info.width) * size_t(info.height));
            for (int y = 0; y < info.height; ++y)    // textures begin with their lowest row
                std::copy_n(bitmap.buffer + std::ptrdiff_t(info.height - 1 - y) * bitmap.pitch, info.width,
                            alphas.begin() + std::ptrdiff_t(y) * info.width);
            if (!FindRoom(info.width, info.height, glyph.x, glyph.y)) return false;
            mTexture->SetAlphas(glyph.x, glyph.y, info.width, info.height, alphas);
        }
    }
    mGlyphs[KeyOf(character, size, style)] = glyph;
    return true;
}

bool Font::FindRoom(int width, int height, int& x, int& y) {
    int needed = height + GAP;
    for (;;) {
        Shelf* best = nullptr;
        for (Shelf& shelf : mShelves)
            if (shelf.height >= needed && shelf.height <= needed * 5 / 4 + 2 &&
                shelf.x + width + GAP <= mTexture->width() && (!best || shelf.height < best->height))
                best = &shelf;
        int top = mShelves.empty() ? GAP : mShelves.back().y + mShelves.back().height;
        if (!best && top + needed <= mTexture->height() && width + 2 * GAP <= mTexture->width())
            best = &mShelves.emplace_back(Shelf{top, needed, GAP});
        if (best) {
            x = best->x;
            y = best->y;
            best->x += width + GAP;
            return true;
        }
        if (mTexture->width() < MAX_SIDE || mTexture->height() < MAX_SIDE) {
            Grow();
            continue;
        }
        if (mIsNotifying || mIsFull) {    // it was emptied just now, and the widgets on show need all of it
            if (!mIsFull) Log::Warning("The glyphs on show don't fit into the texture of the font " + name);
            mIsFull = true;
            return false;
        }
        mGlyphs.clear();
        mShelves.clear();
        mTexture->Resize(MAX_SIDE, MAX_SIDE);
        mIsRebuilt = true;
    }
}

void Font::Grow() {
    int width = mTexture->width(), height = mTexture->height();
    std::vector<uint8_t> content(mTexture->data(), mTexture->data() + size_t(width) * size_t(height));
    mTexture->Resize(width > height ? width : width * 2, width > height ? height * 2 : height);
    mTexture->SetAlphas(0, 0, width, height, content);
    mIsRebuilt = true;
}

// What listeners request may let the texture grow once more: then all are called again, after this round.
void Font::Notify() {
    if (mIsNotifying) return;
    mIsNotifying = true;
    while (std::exchange(mIsRebuilt, false)) {
        mTexture->Apply();
        textureRebuilt(this);
    }
    mIsNotifying = mIsFull = false;
}

bool Font::GetCharacterInfo(char32_t character, CharacterInfo& info, int size, FontStyle style) const {
    auto found = mGlyphs.find(KeyOf(character, SizeOf(size), style));
    if (found == mGlyphs.end() || found->second.isMissing) {
        info = {};
        return false;
    }
    const Glyph& glyph = found->second;
    info = glyph.info;
    Vector2 texel = mTexture->texelSize();
    Vector2 low = Vector2(glyph.x, glyph.y) * texel, high = low + Vector2(info.width, info.height) * texel;
    info.uvBottomLeft = low;
    info.uvBottomRight = {high.x, low.y};
    info.uvTopLeft = {low.x, high.y};
    info.uvTopRight = high;
    return true;
}

}
