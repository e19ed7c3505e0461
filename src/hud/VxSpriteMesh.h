#pragma once
#include <vector>

#include "engine/drawing/Sprite.h"
#include "hud/VxHudMesh.h"

namespace Orvane {

// Sprites of one texture, drawn together: bars, frames, icons.
class VxSpriteMesh : public VxHudMesh {
public:
    enum class SliceType {
        Normal,    // at the sprite's own size
        Slice      // at a given size, with a border that isn't stretched
    };
    struct SpriteInfo {
        Asset<Sprite> sprite;    // null: not drawn
        SliceType sliceType = SliceType::Normal;
        Vector2 size{0, 0}, offset{0, 0};    // in pixels
        float fillAmount = 1;                // share of its width that is drawn, from the left
    };
    using VxHudMesh::VxHudMesh;

    void SetSprite(const Asset<Sprite>& sprite);    // replaces all sprites
    void AddSprite(const Asset<Sprite>& sprite, SliceType sliceType, const Vector2& spriteSize,
                   const Vector2& spriteOffset, float fillAmount);
    // An invalid index is logged and changes nothing.
    void SetSpriteImage(int32_t spriteIndex, const Asset<Sprite>& sprite);
    void SetSpriteFillAmount(int32_t spriteIndex, float fillAmount);
    void SetSpritePixelOffset(int32_t spriteIndex, const Vector2& offset);
    bool IsFillAmountSprite() const;    // true if a sprite is drawn only in part

    void Inactive() override;

protected:
    void UpdateMesh() override;
    void UpdateMaterial() override;

private:
    SpriteInfo* Find(int32_t spriteIndex);
    std::vector<SpriteInfo> mSprites;    // in the order of drawing
};

}
