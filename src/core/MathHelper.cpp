/*
 * Compares and converts vectors, colours and numbers, evaluates cubic Bezier curves, intersects
 * segments, and draws or tests a box. The functions keep no state between calls. Cubedrawingline
 * and IsCollision both take their box from CornersOf, so a change there affects what is drawn and
 * what is tested alike.
 */
#include "core/MathHelper.h"

#include <algorithm>
#include <array>

#include "base/File.h"
#include "base/Json.h"
#include "base/Numbers.h"
#include "core/LogHelper.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Transform.h"

namespace Orvane {

namespace {
    // Bits of a corner's index: corner 5 is RIGHT_SIDE | AHEAD, at the bottom. Corner 0 is left,
    // bottom and not ahead.
    enum { RIGHT_SIDE = 1, TOP = 2, AHEAD = 4 };

    std::array<Vector3, 8> CornersOf(const Transform& transform, float width, float distance, float height,
                                     float JuLi) {
        // Width counts to each side, so the box is twice as wide. With height 2 and JuLi 0.5 it
        // reaches from -0.5 to 1.5 along the up axis.
        std::array<Vector3, 8> corners;
        for (int i = 0; i < 8; ++i)
            corners[i] = transform.position() + transform.right() * (i & RIGHT_SIDE ? width : -width) +
                         transform.up() * (i & TOP ? height - JuLi : -JuLi) +
                         transform.forward() * (i & AHEAD ? distance : 0);
        return corners;
    }
}

bool MathHelper::Vector3ArrayEqual(const std::vector<Vector3>& a, const std::vector<Vector3>& b, float epsilon) {
    // Arrays of different lengths are unequal, and two empty ones are equal.
    return std::ranges::equal(a, b, [&](auto& x, auto& y) { return Vector3Equal(x, y, epsilon); });
}

bool MathHelper::FloatArrayEqual(const std::vector<float>& a, const std::vector<float>& b, float epsilon) {
    return std::ranges::equal(a, b, [&](float x, float y) { return FloatEqual(x, y, epsilon); });
}

Bytes MathHelper::SerializedByteArray(const Value& obj) { return ToBytes(Json::Write(obj)); }

Vector2 MathHelper::ToVector2(const std::vector<float>& floatArray) {
    if (floatArray.size() == 2) return {floatArray[0], floatArray[1]};
    LogHelper::Error("传入的float[]无法转为Vector2.");
    return {};
}

Vector3 MathHelper::ToVector3(const std::vector<float>& floatArray) {
    return floatArray.size() == 3 ? Vector3(floatArray[0], floatArray[1], floatArray[2]) : Vector3();
}

Color MathHelper::ToColor(const std::vector<int32_t>& intArray) {
    if (intArray.size() < 4) return {};
    // The cast keeps the low eight bits: 255 gives 1, but 256 gives 0 and -1 gives 1.
    auto channel = [&](size_t i) { return float(uint8_t(intArray[i])) / 255; };
    return {channel(0), channel(1), channel(2), channel(3)};
}

std::vector<int32_t> MathHelper::Int4Array(const Color& color) {
    // Rounds down and doesn't clamp: 0.5 gives 127, and 2 gives 510.
    auto channel = [](float value) { return Floor<int32_t>(value * 255); };
    return {channel(color.r), channel(color.g), channel(color.b), channel(color.a)};
}

Vector3 MathHelper::GetBezierPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                                   float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    float u = 1 - t;
    // The weights add up to 1; at t = 0.5 they are 1/8, 3/8, 3/8 and 1/8.
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

Vector3 MathHelper::GetBezierVelocity(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                                      float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    float u = 1 - t;
    // The derivative by t, not by time: at t = 0 it is 3 * (p1 - p0).
    return (p1 - p0) * (3 * u * u) + (p2 - p1) * (6 * u * t) + (p3 - p2) * (3 * t * t);
}

bool MathHelper::LineSegmentsIntersection(const Vector2& p1, const Vector2& p2, const Vector2& p3, const Vector3& p4,
                                          Vector2& intersection) {
    intersection = {};
    Vector2 d1 = p2 - p1, d2 = Vector2(p4) - p3, d3 = p3 - p1;
    float denominator = d1.x * d2.y - d1.y * d2.x;
    // Also zero when a segment has no length, or when both lie on one line, even if they overlap.
    if (denominator == 0) return false;
    float u = (d1.y * d3.x - d1.x * d3.y) / denominator;
    // t runs along p1-p2 and u along p3-p4. For (0,0)-(2,2) and (0,2)-(2,0) the denominator is -8
    // and both are 0.5, so they meet at (1,1).
    float t = (d3.x * d2.y - d3.y * d2.x) / denominator;
    // Written as a negation so that NaN is refused too.
    if (!(u >= 0 && u <= 1 && t >= 0 && t <= 1)) return false;
    intersection = p1 + d1 * t;
    return true;
}

void MathHelper::Cubedrawingline(const Transform& transform, float width, float distance, float height, float JuLi) {
    auto corners = CornersOf(transform, width, distance, height, JuLi);
    // Draws from the corner that lacks a bit to the one that has it, so each of the 12 edges is
    // drawn once.
    for (int from = 0; from < 8; ++from)
        for (int axis : {RIGHT_SIDE, TOP, AHEAD})
            if (!(from & axis)) Graphics::DrawDebugLine(corners[from], corners[from | axis]);
}

bool MathHelper::IsCollision(const Transform& transform, const Vector3& targetPos, float width, float distance,
                             float height, float JuLi) {
    auto corners = CornersOf(transform, width, distance, height, JuLi);
    Vector3 origin = corners[0], d = targetPos - origin;
    // Compares along the world's axes, measured from corner 0; points on the faces count as
    // inside.
    bool isInside = d.x >= 0 && d.x <= corners[RIGHT_SIDE].x - origin.x && d.y >= 0 &&
                    d.y <= corners[TOP].y - origin.y && d.z >= 0 && d.z <= corners[AHEAD].z - origin.z;
    LogHelper::Info(isInside ? "对方在立方体内" : "对方不在立方体内");
    return isInside;
}

Value MathHelper::NarrowNumber(Value value) {
    if (value.type() != Value::DOUBLE && value.type() != Value::LONG) return value;
    // 2.5 differs from its whole part and becomes a float; 3.0 goes on to the next line and
    // becomes the int32 3.
    if (value.type() == Value::DOUBLE && double(value.ToLong()) != value.ToDouble()) return value.ToFloat();
    // A number that int32 can't hold, such as 5000000000, stays an int64.
    return value.ToInt() == value.ToLong() ? Value(value.ToInt()) : Value(value.ToLong());
}

}
