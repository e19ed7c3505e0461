#include "base/Vector.h"

#include <limits>
#include <utility>

#include "base/Text.h"

namespace Orvane {

float SqrLength(const Vector3& v) { return glm::dot(v, v); }
float Distance(const Vector3& a, const Vector3& b) { return std::sqrt(SqrLength(a - b)); }

Vector3 Normalized(const Vector3& v) {
    float length = std::sqrt(SqrLength(v));
    return length > 1e-5f ? v / length : Vector3();
}

Vector3 MoveTowards(const Vector3& from, const Vector3& to, float distance) {
    float whole = Distance(from, to);
    return whole <= distance || whole == 0 ? to : from + (to - from) * (distance / whole);
}

float AngleBetween(const Vector3& a, const Vector3& b) {
    float lengths = std::sqrt(SqrLength(a) * SqrLength(b));
    return lengths < 1e-15f ? 0 : std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)) * DEGREES;
}

Quaternion AngleAxis(float degrees, const Vector3& axis) {
    Vector3 unit = Normalized(axis);
    return unit == Vector3() ? Quaternion() : glm::angleAxis(degrees / DEGREES, unit);
}

Quaternion FromEuler(const Vector3& degrees) {
    return AngleAxis(degrees.y, UP) * AngleAxis(degrees.x, RIGHT) * AngleAxis(degrees.z, FORWARD);
}

Vector3 ToEuler(const Quaternion& q) {
    float sinX = 2 * (q.w * q.x - q.y * q.z);
    Vector3 angles;
    if (std::abs(sinX) > 0.999999f) {    // looking straight up or down: all of the turn goes to y
        angles = {std::copysign(90.0f, sinX), 2 * std::atan2(q.y, q.w) * DEGREES, 0};
    } else {
        angles.x = std::asin(sinX) * DEGREES;
        angles.y = std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y)) * DEGREES;
        angles.z = std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)) * DEGREES;
    }
    for (int i = 0; i < 3; ++i) {
        angles[i] = std::fmod(angles[i] + 360, 360.0f);
        if (angles[i] > 359.9999f || angles[i] < 0.00005f) angles[i] = 0;
    }
    return angles;
}

Quaternion LookRotation(const Vector3& forward, const Vector3& up) {
    Vector3 z = Normalized(forward);
    if (z == Vector3()) return {};
    Vector3 x = Normalized(glm::cross(up, z));
    if (x == Vector3()) return FromTo(FORWARD, z);
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quaternion FromTo(const Vector3& from, const Vector3& to) {
    Vector3 a = Normalized(from), b = Normalized(to);
    if (a == Vector3() || b == Vector3()) return {};
    float cosine = glm::dot(a, b);
    if (cosine < -0.999999f) {
        Vector3 side = std::abs(a.x) < 0.9f ? RIGHT : UP;
        return AngleAxis(180, glm::cross(a, side));
    }
    Vector3 axis = glm::cross(a, b);
    return glm::normalize(Quaternion(1 + cosine, axis.x, axis.y, axis.z));
}

float AngleBetween(const Quaternion& a, const Quaternion& b) {
    return 2 * std::acos(std::min(std::abs(glm::dot(a, b)), 1.0f)) * DEGREES;
}

Matrix4 Trs(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    Matrix4 m = glm::mat4_cast(rotation);
    for (int i = 0; i < 3; ++i) m[i] *= scale[i];
    m[3] = Vector4(position, 1);
    return m;
}

bool Bounds::Intersects(const Bounds& other) const {
    for (int i = 0; i < 3; ++i)
        if (min()[i] > other.max()[i] || max()[i] < other.min()[i]) return false;
    return true;
}

bool Bounds::Contains(const Vector3& p) const {
    for (int i = 0; i < 3; ++i)
        if (p[i] < min()[i] || p[i] > max()[i]) return false;
    return true;
}

void Bounds::Encapsulate(const Vector3& p) { *this = FromMinMax(glm::min(min(), p), glm::max(max(), p)); }
void Bounds::Encapsulate(const Bounds& other) {
    *this = FromMinMax(glm::min(min(), other.min()), glm::max(max(), other.max()));
}

Bounds Bounds::Transformed(const Matrix4& m) const {
    Vector3 reach;
    for (int i = 0; i < 3; ++i) reach += glm::abs(Vector3(m[i])) * extents[i];
    return {TransformPoint(m, center), reach};
}

bool ParseColor(std::string_view text, Color& color) {
    static constexpr std::pair<std::string_view, uint32_t> NAMES[] = {
        {"red", 0xFF0000},       {"cyan", 0x00FFFF},   {"blue", 0x0000FF},   {"darkblue", 0x0000A0},
        {"lightblue", 0xADD8E6}, {"purple", 0x800080}, {"yellow", 0xFFFF00}, {"lime", 0x00FF00},
        {"fuchsia", 0xFF00FF},   {"white", 0xFFFFFF},  {"silver", 0xC0C0C0}, {"grey", 0x808080},
        {"black", 0x000000},     {"orange", 0xFFA500}, {"brown", 0xA52A2A},  {"maroon", 0x800000},
        {"green", 0x008000},     {"olive", 0x808000},  {"navy", 0x000080},   {"teal", 0x008080},
        {"aqua", 0x00FFFF},      {"magenta", 0xFF00FF}};
    auto set = [&](uint32_t rgba) {
        color = {float(rgba >> 24) / 255, float(rgba >> 16 & 255) / 255, float(rgba >> 8 & 255) / 255,
                 float(rgba & 255) / 255};
        return true;
    };
    for (auto& [name, rgb] : NAMES)
        if (EqualsIgnoreCase(text, name)) return set(rgb << 8 | 255);
    if (text.empty() || text[0] != '#') return false;
    std::string digits(text.substr(1));
    if (digits.size() == 3 || digits.size() == 4)
        for (size_t i = digits.size(); i-- > 0;) digits.insert(i, 1, digits[i]);
    if (digits.size() == 6) digits += "FF";
    uint32_t rgba = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), rgba, 16);
    return digits.size() == 8 && error == std::errc() && end == digits.data() + 8 && set(rgba);
}

}
