#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <string_view>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace Orvane {

// x right, y up, z forward, left-handed. Angles are in degrees; Euler angles turn about z, then x, then y.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix4 = glm::mat4;
using Quaternion = glm::quat;    // a * b applies b first; by default no rotation

constexpr float DEGREES = 57.29577951308232f;    // in one radian

inline const Vector3 UP(0, 1, 0), FORWARD(0, 0, 1), RIGHT(1, 0, 0);

float SqrLength(const Vector3& v);
inline bool IsFinite(const Vector3& v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }
float Distance(const Vector3& a, const Vector3& b);
Vector3 Normalized(const Vector3& v);    // zero for a vector without length
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float distance);
float AngleBetween(const Vector3& a, const Vector3& b);
inline float Lerp(float a, float b, float t) { return a + (b - a) * t; }
inline Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * t; }

Quaternion FromEuler(const Vector3& degrees);
inline Quaternion FromEuler(float x, float y, float z) { return FromEuler(Vector3(x, y, z)); }
Vector3 ToEuler(const Quaternion& rotation);    // each from 0 to below 360
Quaternion AngleAxis(float degrees, const Vector3& axis);
Quaternion LookRotation(const Vector3& forward, const Vector3& up = UP);    // no rotation when `forward` is zero
Quaternion FromTo(const Vector3& from, const Vector3& to);
float AngleBetween(const Quaternion& a, const Quaternion& b);

Matrix4 Trs(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
inline Vector3 TransformPoint(const Matrix4& m, const Vector3& p) { return Vector3(m * Vector4(p, 1)); }
inline Vector3 TransformVector(const Matrix4& m, const Vector3& v) { return Vector3(m * Vector4(v, 0)); }

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
    Vector4 ToVector() const { return {r, g, b, a}; }
};

// "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a name like "red"; anything else is false and leaves the colour alone.
bool ParseColor(std::string_view text, Color& color);

// A colour as it lies in pictures, textures and vertices.
struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    Color32() = default;
    Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    Color32(const Color& color) : r(ToByte(color.r)), g(ToByte(color.g)), b(ToByte(color.b)), a(ToByte(color.a)) {}
    operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    bool operator==(const Color32&) const = default;
    static uint8_t ToByte(float part) { return part > 0 ? uint8_t(std::min(part, 1.0f) * 255 + 0.5f) : 0; }    // NaN: 0
};

// x, y: the lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    float xMax() const { return x + width; }
    float yMax() const { return y + height; }
    Vector2 center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(const Vector2& p) const { return p.x >= x && p.y >= y && p.x < xMax() && p.y < yMax(); }
    bool operator==(const Rect&) const = default;
};

// A box along the axes.
struct Bounds {
    Vector3 center;
    Vector3 extents;    // half the size

    Vector3 min() const { return center - extents; }
    Vector3 max() const { return center + extents; }
    Vector3 size() const { return extents * 2.0f; }
    static Bounds FromMinMax(const Vector3& min, const Vector3& max) {
        return {(min + max) * 0.5f, (max - min) * 0.5f};
    }
    bool Intersects(const Bounds& other) const;    // true also when they only touch
    bool Contains(const Vector3& point) const;
    void Encapsulate(const Vector3& point);
    void Encapsulate(const Bounds& other);
    Bounds Transformed(const Matrix4& m) const;
    bool operator==(const Bounds&) const = default;
};

struct Ray {
    Vector3 origin;
    Vector3 direction = FORWARD;
    Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {    // normal * p + distance is above 0 on the side of the normal
    Vector3 normal = UP;
    float distance = 0;
    float DistanceTo(const Vector3& p) const { return glm::dot(normal, p) + distance; }
};

}
