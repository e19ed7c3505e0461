/*
 * Turns a line of text into a mesh with one quad per character, from the font's glyph metrics. The
 * setters only mark what is stale; UpdateMesh then requests the characters, lays them out and
 * fills all vertex lists. When the font rebuilds its texture, only the texture coordinates are
 * written again, unless a full build is due anyway. The character and vertex lists are shared by
 * all instances, so a layout and the filling that uses it must not be interleaved with those of
 * another text.
 */
#include "hud/VxTextMesh.h"

#include <algorithm>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "core/ProfileHelper.h"
#include "hud/HudMgr.h"

namespace Orvane {

std::vector<VxTextMesh::CharacterInfoExt>& VxTextMesh::sCharacters = *new std::vector<CharacterInfoExt>;

namespace {
    struct TextVertices {
        std::vector<Vector3> positions;
        std::vector<Vector2> uvs, outline, uvMin, uvMax;
        std::vector<Color> colors;
        std::vector<uint32_t> indices;
    };
    TextVertices& textVertices = *new TextVertices;    // of the text that is being built
}

void VxTextMesh::SetText(const std::string& text) {
    if (text == mText) return;
    mText = text;
    MarkMeshDirty();
}

void VxTextMesh::SetFont(const Asset<Font>& font, int32_t fontSize, FontStyle fontStyle) {
    if (font == mFont && fontSize == mFontSize && fontStyle == mFontStyle) return;
    mFont = font;
    mFontSize = fontSize;
    mFontStyle = fontStyle;
    MarkMeshDirty();
    MarkMaterialDirty();
}

// Listens to Font::textureRebuilt, since the characters' places in the texture change then.

void VxTextMesh::Reactive(const std::string& name, int64_t tagId) {
    VxHudMesh::Reactive(name, tagId);
    Font::textureRebuilt.Add(Bind<&VxTextMesh::OnFontTextureRebuild>(this));
}

void VxTextMesh::Inactive() {
    VxHudMesh::Inactive();
    // The listener is bound to this object, so it has to be removed before the object goes away;
    // Destroy does the same.
    Font::textureRebuilt.Remove(Bind<&VxTextMesh::OnFontTextureRebuild>(this));
    mFont = {};
}

void VxTextMesh::Destroy() {
    VxHudMesh::Destroy();
    Font::textureRebuilt.Remove(Bind<&VxTextMesh::OnFontTextureRebuild>(this));
}

void VxTextMesh::OnFontTextureRebuild(Font* font) {
    // Rebuilds of other fonts don't concern this text. A dirty mesh gets its coordinates from the
    // build that is due, and without a mesh there is nothing to update.
    if (font != mFont.get() || mIsMeshDirty || !mMesh) return;
    RequestCharacters();
    UpdateMeshUV();
}

void VxTextMesh::UpdateMaterial() {
    ShowMaterial(mManager.GetOrCreateFontMaterial(mFont, mEffectType));
    if (!mMaterial) return;
    mMaterial->set_mainTexture(mFont->material()->mainTexture());
    // UpdateMesh packs the same distinction into the outline channel.
    mMaterial->SetKeyword("DYNAMIC_FONT", mFont->dynamic());
}

// Building the mesh.

void VxTextMesh::RequestCharacters() {
    if (mFont && mFont->dynamic()) mFont->RequestCharacters(mText, mFontSize, mFontStyle);
}

// Looks the characters up, and returns the offset that brings them to the anchor.
Vector2 VxTextMesh::LayOut() {
    sCharacters.clear();
    float pen = 0, bottom = INFINITY, top = -INFINITY;
    for (char32_t character : ToChars(mText)) {
        CharacterInfoExt& glyph = sCharacters.emplace_back();
        mFont->GetCharacterInfo(character, glyph.charInfo, mFontSize, mFontStyle);
        glyph.offset = pen;
        // With a spacing of 0.1, an advance of 10 moves the pen by 11, so the second character
        // starts at 11. The space after the last character counts towards the width too.
        pen += (1 + mCharacterSpacing) * float(glyph.charInfo.advance);
        bottom = std::min(bottom, float(glyph.charInfo.minY));
        top = std::max(top, float(glyph.charInfo.maxY));
    }
    // Without characters, bottom and top are still infinite, so no size may be derived from them.
    if (sCharacters.empty()) return {0, 0};
    mHudSize = {pen, top - bottom};
    return OriginOffset(mHudSize, bottom);
}

// Sets the texture coordinates of the characters.
void VxTextMesh::FillUvs(Mesh& mesh) {
    const bool hasOutline = mEffectType == HudEffectType::Outline;
    for (auto* list : {&textVertices.uvs, &textVertices.uvMin, &textVertices.uvMax}) list->clear();
    for (const auto& [glyph, offset] : sCharacters) {
        // The order of the corners must match that of the positions in UpdateMesh: bottom left,
        // top left, top right, bottom right.
        textVertices.uvs.insert(textVertices.uvs.end(),
                                {glyph.uvBottomLeft, glyph.uvTopLeft, glyph.uvTopRight, glyph.uvBottomRight});
        if (!hasOutline) continue;
        // The minimum is taken per component, so it also holds for a glyph that lies mirrored in
        // the texture: corners (0.5, 0.3) and (0.25, 0.4) give a minimum of (0.25, 0.3) and a
        // maximum of (0.5, 0.4). All four vertices carry the same limits.
        textVertices.uvMin.insert(textVertices.uvMin.end(), 4, glm::min(glyph.uvBottomLeft, glyph.uvTopRight));
        textVertices.uvMax.insert(textVertices.uvMax.end(), 4, glm::max(glyph.uvBottomLeft, glyph.uvTopRight));
    }
    mesh.set_uv(textVertices.uvs);
    mesh.set_uv(textVertices.uvMin, 2);
    mesh.set_uv(textVertices.uvMax, 3);
}

void VxTextMesh::UpdateMesh() {
    if (!mFont) return LogHelper::Error("font is null.");
    // Taken before the request, since members can't be read once the text is destroyed. The layout
    // waits until after the request, because listeners may fill the shared character list for
    // other texts.
    Life life = this->life();
    RequestCharacters();
    if (life.IsOver()) return;    // a listener of Font::textureRebuilt has destroyed this text
    ProfileHelper::BeginSample("VxTextMesh:Build", true);
    const float unit = mManager.unitPerPixel();
    const Vector2 origin = LayOut() + mPixelOffset;
    textVertices.positions.clear();
    textVertices.indices.clear();
    for (const auto& [glyph, offset] : sCharacters) {
        const auto first = uint32_t(textVertices.positions.size());
        const float left = origin.x + offset + float(glyph.minX), right = origin.x + offset + float(glyph.maxX);
        const float bottom = origin.y + float(glyph.minY), top = origin.y + float(glyph.maxY);
        for (Vector2 corner : {Vector2(left, bottom), {left, top}, {right, top}, {right, bottom}})
            textVertices.positions.emplace_back(unit * corner, 0);
        // Two triangles share the diagonal from bottom left to top right. For the third character,
        // first is 8 and the indices are 8, 9, 10, 8, 10, 11.
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) textVertices.indices.push_back(first + corner);
    }
    const size_t count = textVertices.positions.size();
    textVertices.colors.assign(count, mColor);
    textVertices.outline.clear();
    if (mEffectType == HudEffectType::Outline)
        textVertices.outline.resize(count, {PackOutline(mFont->dynamic() ? 1.0f : 0.0f), 1});

    Mesh& mesh = ClearMesh();
    mesh.set_vertices(textVertices.positions);
    FillUvs(mesh);
    mesh.set_colors(textVertices.colors);
    mesh.set_indices(textVertices.indices);
    mesh.set_uv(textVertices.outline, 1);
    ShowMesh();
    ProfileHelper::EndSample();
}

void VxTextMesh::UpdateMeshUV() {
    LayOut();
    // Each character has four vertices, so five characters need a mesh of 20. With another count
    // the coordinates would land on the wrong quads, so the mesh stays as it is.
    if (sCharacters.size() * 4 != mMesh->vertexCount())
        return LogHelper::Error(Format("UpdateMeshUV failed. text length({0}) doesn't match mesh verts count{1}.",
                                       int64_t(sCharacters.size()), int64_t(mMesh->vertexCount())));
    FillUvs(*mMesh);
}

}
