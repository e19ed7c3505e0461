#pragma once
#include "engine/drawing/Sprite.h"
#include "engine/widgets/Graphic.h"

namespace Orvane {

enum class ImageType : uint8_t {
    Simple,
    Sliced,    // the sprite's border keeps its size, the rest is stretched
    Tiled,     // as often as it fits
    Filled     // only the part that fillAmount tells
};
enum class FillMethod : uint8_t { Horizontal, Vertical, Radial };

// Shows a sprite, or a plain colour without one.
class Image : public Graphic {
public:
    const Asset<Sprite>& sprite() const { return mSprite; }
    void set_sprite(Asset<Sprite> sprite) { Set(mSprite, std::move(sprite)); }
    ImageType type() const { return mType; }
    void set_type(ImageType type) { Set(mType, type); }
    bool preserveAspect() const { return mPreserveAspect; }
    void set_preserveAspect(bool preserve) { Set(mPreserveAspect, preserve); }
    bool fillCenter() const { return mFillCenter; }
    void set_fillCenter(bool fill) { Set(mFillCenter, fill); }    // off: only the border of a sliced one
    FillMethod fillMethod() const { return mFillMethod; }
    void set_fillMethod(FillMethod method) { Set(mFillMethod, method); }
    float fillAmount() const { return mFillAmount; }
    void set_fillAmount(float amount) { Set(mFillAmount, std::clamp(amount, 0.0f, 1.0f)); }
    bool fillReversed() const { return mFillReversed; }
    void set_fillReversed(bool reversed) { Set(mFillReversed, reversed); }    // from the right, the top, anticlockwise

    Asset<Texture> mainTexture() const override;
    void SetNativeSize() override;    // one pixel of a sprite with 100 pixels per unit is one unit here
    float preferredWidth() const override { return NativeSize().x; }
    float preferredHeight() const override { return NativeSize().y; }
    void OnPopulateMesh(VertexHelper& mesh) override;

    template <class F> static void Fields(F& field) {
        Graphic::Fields(field);
        field("sprite", &Image::sprite, &Image::set_sprite);
        field("type", &Image::type, &Image::set_type);
        field("preserveAspect", &Image::preserveAspect, &Image::set_preserveAspect);
        field("fillCenter", &Image::fillCenter, &Image::set_fillCenter);
        field("fillMethod", &Image::fillMethod, &Image::set_fillMethod);
        field("fillAmount", &Image::fillAmount, &Image::set_fillAmount);
        field("fillReversed", &Image::fillReversed, &Image::set_fillReversed);
    }

private:
    template <class T, class V> void Set(T& field, V value) {
        if (field == value) return;
        field = std::move(value);
        SetVerticesDirty();
    }
    Vector2 NativeSize() const;
    void AddSliced(VertexHelper& mesh, const Rect& rect) const;
    void AddTiled(VertexHelper& mesh, const Rect& rect) const;
    void AddFilled(VertexHelper& mesh, Rect rect, Rect uv) const;
    void AddRadial(VertexHelper& mesh, const Rect& rect, const Rect& uv) const;

    Asset<Sprite> mSprite;
    ImageType mType = ImageType::Simple;
    FillMethod mFillMethod = FillMethod::Horizontal;
    float mFillAmount = 1;
    bool mFillReversed = false, mPreserveAspect = false, mFillCenter = true;
};

}
