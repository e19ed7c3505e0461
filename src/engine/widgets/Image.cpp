#include "engine/widgets/Image.h"

#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    constexpr float PIXELS_PER_UNIT = 100;    // of a sprite that is shown pixel by unit
}

Asset<Texture> Image::mainTexture() const {
    return mSprite && mSprite->texture ? Asset<Texture>(mSprite->texture) : Graphic::mainTexture();
}

Vector2 Image::NativeSize() const {
    return mSprite ? Vector2(mSprite->rect.width, mSprite->rect.height) * PIXELS_PER_UNIT / mSprite->pixelsPerUnit
                   : Vector2();
}

void Image::SetNativeSize() {
    if (mSprite) rectTransform().set_size(NativeSize());
}

void Image::OnPopulateMesh(VertexHelper& mesh) {
    Rect rect = rectTransform().rect();
    Vector2 native = NativeSize();
    if (mPreserveAspect && native.x > 0 && native.y > 0) {
        Vector2 size = native * std::min(rect.width / native.x, rect.height / native.y), center = rect.center();
        rect = {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
    }
    Rect uv = mSprite ? mSprite->uv() : Rect{0, 0, 1, 1};
    if (mType == ImageType::Filled) AddFilled(mesh, rect, uv);
    else if (mType == ImageType::Sliced && mSprite && mSprite->border != Vector4()) AddSliced(mesh, rect);
    else if (mType == ImageType::Tiled && mSprite) AddTiled(mesh, rect);
    else mesh.AddQuad(rect, uv, color());
}

void Image::AddSliced(VertexHelper& mesh, const Rect& rect) const {
    Vector4 border = mSprite->border * (PIXELS_PER_UNIT / mSprite->pixelsPerUnit);    // left, bottom, right, top
    if (float both = border.x + border.z; both > rect.width && both > 0) {
        border.x *= rect.width / both;
        border.z *= rect.width / both;
    }
    if (float both = border.y + border.w; both > rect.height && both > 0) {
        border.y *= rect.height / both;
        border.w *= rect.height / both;
    }
    Rect outer = mSprite->uv(), inner = mSprite->innerUv();
    const float xs[] = {rect.x, rect.x + border.x, rect.xMax() - border.z, rect.xMax()};
    const float ys[] = {rect.y, rect.y + border.y, rect.yMax() - border.w, rect.yMax()};
    const float us[] = {outer.x, inner.x, inner.xMax(), outer.xMax()},
                vs[] = {outer.y, inner.y, inner.yMax(), outer.yMax()};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            if (xs[x + 1] <= xs[x] || ys[y + 1] <= ys[y] || (x == 1 && y == 1 && !mFillCenter)) continue;
            mesh.AddQuad({xs[x], ys[y], xs[x + 1] - xs[x], ys[y + 1] - ys[y]},
                         {us[x], vs[y], us[x + 1] - us[x], vs[y + 1] - vs[y]}, color());
        }
}

void Image::AddTiled(VertexHelper& mesh, const Rect& rect) const {
    Vector2 tile = NativeSize();
    Rect uv = mSprite->uv();
    if (!(tile.x > 0 && tile.y > 0) || rect.width / tile.x * rect.height / tile.y > 10000)
        return mesh.AddQuad(rect, uv, color());
    for (float y = rect.y; y < rect.yMax(); y += tile.y)
        for (float x = rect.x; x < rect.xMax(); x += tile.x) {
            float width = std::min(tile.x, rect.xMax() - x), height = std::min(tile.y, rect.yMax() - y);
            mesh.AddQuad({x, y, width, height}, {uv.x, uv.y, uv.width * width / tile.x, uv.height * height / tile.y},
                         color());
        }
}

void Image::AddFilled(VertexHelper& mesh, Rect rect, Rect uv) const {
    if (mFillAmount <= 0) return;
    if (mFillMethod == FillMethod::Radial && mFillAmount < 1) return AddRadial(mesh, rect, uv);
    auto cut = [&](float& start, float& length) {
        if (mFillReversed) start += length * (1 - mFillAmount);
        length *= mFillAmount;
    };
    if (mFillMethod == FillMethod::Horizontal) {
        cut(rect.x, rect.width);
        cut(uv.x, uv.width);
    }
    if (mFillMethod == FillMethod::Vertical) {
        cut(rect.y, rect.height);
        cut(uv.y, uv.height);
    }
    mesh.AddQuad(rect, uv, color());
}

// Clockwise from the top, as a fan around the centre: the end of the way lies on the edge between two corners.
void Image::AddRadial(VertexHelper& mesh, const Rect& rect, const Rect& uv) const {
    auto add = [&](Vector2 at) {    // -1 to 1 on both axes
        if (mFillReversed) at.x = -at.x;
        at = at * 0.5f + 0.5f;
        mesh.AddVertex({rect.x + at.x * rect.width, rect.y + at.y * rect.height, 0}, color(),
                       {uv.x + at.x * uv.width, uv.y + at.y * uv.height});
    };
    static const Vector2 CORNERS[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
    float angle = mFillAmount * 360 / DEGREES;
    Vector2 end(std::sin(angle), std::cos(angle));
    end /= std::max(std::abs(end.x), std::abs(end.y));
    size_t first = mesh.vertexCount();
    add({0, 0});
    add({0, 1});
    for (int i = 0; i < 4 && mFillAmount * 8 > float(2 * i + 1); ++i) add(CORNERS[i]);
    add(end);
    for (size_t i = first + 1; i + 1 < mesh.vertexCount(); ++i) mesh.AddTriangle(first, i, i + 1);
}

}
