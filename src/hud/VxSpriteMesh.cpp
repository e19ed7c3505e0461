#include "hud/VxSpriteMesh.h"

#include <algorithm>
#include <array>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "core/ProfileHelper.h"
#include "hud/HudMgr.h"

namespace Orvane {

void VxSpriteMesh::SetSprite(const Asset<Sprite>& sprite) {
    if (mSprites.size() == 1 && mSprites[0].sprite == sprite) return;
    mSprites.clear();
    AddSprite(sprite, SliceType::Normal, {0, 0}, {0, 0}, 1);
}

void VxSpriteMesh::AddSprite(const Asset<Sprite>& sprite, SliceType sliceType, const Vector2& spriteSize,
                             const Vector2& spriteOffset, float fillAmount) {
    mSprites.push_back({sprite, sliceType, spriteSize, spriteOffset, fillAmount});
    MarkMeshDirty();
    MarkMaterialDirty();
}

VxSpriteMesh::SpriteInfo* VxSpriteMesh::Find(int32_t spriteIndex) {
    if (spriteIndex >= 0 && size_t(spriteIndex) < mSprites.size()) {
        MarkMeshDirty();
        return &mSprites[size_t(spriteIndex)];
    }
    LogHelper::Error(
        Format("Set sprite fillamount failed. spriteIndex out of range.(sprinteIndex = {0}.)", spriteIndex));
    return nullptr;
}

void VxSpriteMesh::SetSpriteImage(int32_t spriteIndex, const Asset<Sprite>& sprite) {
    SpriteInfo* info = Find(spriteIndex);
    if (!info) return;
    info->sprite = sprite;
    MarkMaterialDirty();
}

void VxSpriteMesh::SetSpriteFillAmount(int32_t spriteIndex, float fillAmount) {
    if (SpriteInfo* info = Find(spriteIndex)) info->fillAmount = fillAmount;
}

void VxSpriteMesh::SetSpritePixelOffset(int32_t spriteIndex, const Vector2& offset) {
    if (SpriteInfo* info = Find(spriteIndex)) info->offset = offset;
}

bool VxSpriteMesh::IsFillAmountSprite() const {
    return std::ranges::any_of(mSprites, [](const SpriteInfo& info) { return info.fillAmount < 1; });
}

void VxSpriteMesh::Inactive() {
    VxHudMesh::Inactive();
    mSprites.clear();
}

void VxSpriteMesh::UpdateMaterial() {
    if (mSprites.empty()) return;
    const Asset<Sprite>& first = mSprites[0].sprite;
    ShowMaterial(mManager.GetOrCreatSpriteMaterial(first, mEffectType));
    if (mMaterial) mMaterial->set_mainTexture(first->texture);
}

// Building the mesh.

namespace {
    // The four lines between which a sprite is stretched: outer edge, border, border, outer edge; in pixels or texture
    // coordinates.
    using Lines = std::array<float, 4>;

    struct SpriteVertices {
        std::vector<Vector3> positions;
        std::vector<Vector2> uvs, outlineAndFill, uvMin, uvMax;
        std::vector<Color> colors;
        std::vector<uint32_t> indices;
        void clear() {
            positions.clear();
            for (auto* list : {&uvs, &outlineAndFill, &uvMin, &uvMax}) list->clear();
            colors.clear();
            indices.clear();
        }
    };
    SpriteVertices& spriteVertices = *new SpriteVertices;    // of the mesh that is being built

    // The lines in texture coordinates.
    Lines UvLines(float min, float max, float size, float first, float last) {
        auto share = [&](float border) { return std::clamp(border / size, 0.0f, 1.0f); };
        return {min, Lerp(min, max, share(first)), Lerp(max, min, share(last)), max};
    }

    // The share of the texture that is visible if `fill` of the width is drawn.
    float FilledShare(float fill, const Lines& columns, const Lines& uvs) {
        const float x = fill * columns[3];
        for (size_t i = 0; i < 3; ++i)
            if (x < columns[i + 1] && columns[i + 1] > columns[i] && uvs[3] > uvs[0])
                return (Lerp(uvs[i], uvs[i + 1], (x - columns[i]) / (columns[i + 1] - columns[i])) - uvs[0]) /
                       (uvs[3] - uvs[0]);
        return fill;
    }
}

void VxSpriteMesh::UpdateMesh() {
    ProfileHelper::BeginSample("VxSpriteMesh:Build", true);
    const float unit = mManager.unitPerPixel();
    const bool hasBounds = mEffectType == HudEffectType::Outline || IsFillAmountSprite();
    const float outline = PackOutline(0);
    spriteVertices.clear();
    for (const SpriteInfo& info : mSprites) {
        if (!info.sprite) continue;
        const Rect &rect = info.sprite->rect, uv = info.sprite->uv();
        const Vector4& border = info.sprite->border;    // left, bottom, right, top
        const bool isSliced = info.sliceType == SliceType::Slice;
        mHudSize = isSliced ? info.size : Vector2(rect.width, rect.height);
        const Vector2 origin = info.offset + OriginOffset(mHudSize) + mPixelOffset;

        const Lines columns{0, border.x, mHudSize.x - border.z, mHudSize.x};
        const Lines rows{0, border.y, mHudSize.y - border.w, mHudSize.y};
        const Lines us = UvLines(uv.x, uv.xMax(), rect.width, border.x, border.z);
        const Lines vs = UvLines(uv.y, uv.yMax(), rect.height, border.y, border.w);
        const float fill = isSliced ? FilledShare(info.fillAmount, columns, us) : info.fillAmount;
        const auto first = uint32_t(spriteVertices.positions.size());
        auto add = [&](size_t column, size_t row) {
            spriteVertices.positions.emplace_back(unit * (Vector2(columns[column], rows[row]) + origin), 0);
            spriteVertices.uvs.emplace_back(us[column], vs[row]);
        };
        auto addQuad = [&](uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
            for (uint32_t corner : {a, b, c, a, c, d}) spriteVertices.indices.push_back(first + corner);
        };
        if (isSliced) {
            for (size_t row = 0; row < 4; ++row)
                for (size_t column = 0; column < 4; ++column) add(column, row);
            for (uint32_t row = 0; row < 3; ++row)
                for (uint32_t v = row * 4; v < row * 4 + 3; ++v) addQuad(v, v + 4, v + 5, v + 1);
        } else {
            for (auto [column, row] : {std::pair(0, 0), {0, 3}, {3, 3}, {3, 0}}) add(size_t(column), size_t(row));
            addQuad(0, 1, 2, 3);
        }
        const size_t count = spriteVertices.positions.size();
        spriteVertices.colors.resize(count, mColor);
        spriteVertices.outlineAndFill.resize(count, {outline, fill});
        if (!hasBounds) continue;
        spriteVertices.uvMin.resize(count, {uv.x, uv.y});
        spriteVertices.uvMax.resize(count, {uv.xMax(), uv.yMax()});
    }

    Mesh& mesh = ClearMesh();
    mesh.set_vertices(spriteVertices.positions);
    mesh.set_uv(spriteVertices.uvs);
    mesh.set_colors(spriteVertices.colors);
    mesh.set_indices(spriteVertices.indices);
    mesh.set_uv(spriteVertices.outlineAndFill, 1);
    mesh.set_uv(spriteVertices.uvMin, 2);
    mesh.set_uv(spriteVertices.uvMax, 3);
    ShowMesh();
    ProfileHelper::EndSample();
}

}
