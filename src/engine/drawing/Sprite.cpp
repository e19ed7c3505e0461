#include "engine/drawing/Sprite.h"

namespace Orvane {

Sprite::Sprite(Asset<Texture2D> texture, const Rect& rect, const Vector2& pivot, float pixelsPerUnit,
               const Vector4& border)
    : texture(std::move(texture)), rect(rect), pivot(pivot), pixelsPerUnit(pixelsPerUnit), border(border) {
    if (this->texture) name = this->texture->name;
}

Sprite::Sprite(const Asset<Texture2D>& texture)
    : Sprite(texture, {0, 0, float(texture->width()), float(texture->height())}) {}

Rect Sprite::UvOf(const Rect& pixels) const {
    if (!texture) return {};
    float w = float(texture->width()), h = float(texture->height());
    return {pixels.x / w, pixels.y / h, pixels.width / w, pixels.height / h};
}

Rect Sprite::innerUv() const {
    return UvOf(
        {rect.x + border.x, rect.y + border.y, rect.width - border.x - border.z, rect.height - border.y - border.w});
}

Bounds Sprite::bounds() const {
    Vector3 size(rect.width / pixelsPerUnit, rect.height / pixelsPerUnit, 0);
    return {Vector3((0.5f - pivot.x) * size.x, (0.5f - pivot.y) * size.y, 0), size * 0.5f};
}

}
