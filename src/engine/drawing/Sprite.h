#pragma once
#include "engine/drawing/Texture2D.h"

namespace Orvane {

// A part of a texture, to be shown as a picture of its own.
class Sprite : public Resource {
public:
    Sprite(Asset<Texture2D> texture, const Rect& rect, const Vector2& pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100,
           const Vector4& border = {});
    explicit Sprite(const Asset<Texture2D>& texture);    // the whole of it

    Asset<Texture2D> texture;
    Rect rect;        // in pixels, from the lower left
    Vector2 pivot;    // 0 to 1 within the rectangle
    float pixelsPerUnit;
    Vector4 border;    // left, bottom, right, top: what stays unstretched

    Rect uv() const { return UvOf(rect); }
    Rect innerUv() const;     // without the border
    Bounds bounds() const;    // in world units around the pivot

private:
    Rect UvOf(const Rect& pixels) const;
};

}
