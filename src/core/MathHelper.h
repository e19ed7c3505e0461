#pragma once
#include <cstdint>
#include <stdexcept>
#include <vector>

#include "base/Make.h"
#include "base/Value.h"
#include "base/Vector.h"

namespace Orvane {

class Transform;

class MathHelper {
public:
    // Whether each component differs by less than epsilon.
    static bool FloatEqual(float a, float b, float epsilon) { return std::abs(a - b) < epsilon; }
    static bool Vector2Equal(const Vector2& a, const Vector2& b, float epsilon) { return AllEqual(a, b, 2, epsilon); }
    static bool Vector3Equal(const Vector3& a, const Vector3& b, float epsilon) { return AllEqual(a, b, 3, epsilon); }
    static bool Vector3EqualNoY(const Vector3& a, const Vector3& b, float epsilon) {
        return FloatEqual(a.x, b.x, epsilon) && FloatEqual(a.z, b.z, epsilon);
    }
    static bool Vector4Equal(const Vector4& a, const Vector4& b, float epsilon) { return AllEqual(a, b, 4, epsilon); }
    static bool QuaternionEqual(const Quaternion& a, const Quaternion& b, float epsilon) {
        return AllEqual(a, b, 4, epsilon);
    }
    static bool Vector3ArrayEqual(const std::vector<Vector3>& a, const std::vector<Vector3>& b, float epsilon);
    static bool FloatArrayEqual(const std::vector<float>& a, const std::vector<float>& b, float epsilon);
    static bool ByteArrayEqual(const Bytes& a, const Bytes& b) { return a == b; }
    static bool SerializableObjectEqual(const Value& a, const Value& b) {
        return SerializedByteArray(a) == SerializedByteArray(b);
    }
    static Bytes SerializedByteArray(const Value& obj);

    // The smallest type that holds a number from a script, a table or the protocol: int32 or int64 if it is whole, else
    // float. Properties of entities read these, and ignore doubles.
    static Value NarrowNumber(Value value);

    static Color Alpha(Color col, float alpha) { return {col.r, col.g, col.b, alpha}; }
    static Vector2 ToVector2(const Vector3& vec3) { return {vec3.x, vec3.y}; }
    static Vector2 ToVector2(const std::vector<float>& floatArray);    // of another length: logged, and zero
    static Vector3 ToVector3(const std::vector<float>& floatArray);    // of another length: zero
    static Vector4 ToVector4(const Vector2& vec2) { return {vec2.x, vec2.y, 0, 0}; }
    static std::vector<float> Float3Array(const Vector3& vec3) { return {vec3.x, vec3.y, vec3.z}; }
    static std::vector<float> Float2Array(const Vector2& vec2) { return {vec2.x, vec2.y}; }
    static Color ToColor(const std::vector<int32_t>& intArray);    // 0 to 255 each; fewer than four: white
    static std::vector<int32_t> Int4Array(const Color& color);
    // One float that holds a colour, in the form that the name plates' shader reads.
    static float PackColorToFloat(float r, float g, float b, float a) {
        return r + g * (1 / 255.0f) + b * (1 / 65025.0f) + a * 6.2273724e-9f;
    }
    static float PackColorToFloat(const Color& col) { return PackColorToFloat(col.r, col.g, col.b, col.a); }

    // Rectangles whose y grows downwards. The edges move along the axis: Top and Left shrink, Bottom and Right grow.
    static Rect Offset(const Rect& r, float x, float y) { return {r.x + x, r.y + y, r.width, r.height}; }
    static Rect OffsetX(const Rect& r, float size) { return Offset(r, size, 0); }
    static Rect OffsetY(const Rect& r, float size) { return Offset(r, 0, size); }
    static Rect OffsetPath(const Rect& r, float size) { return OffsetPathX(OffsetPathY(r, size), size); }
    static Rect OffsetPathX(const Rect& r, float size) { return {r.x - size, r.y, r.width + 2 * size, r.height}; }
    static Rect OffsetPathY(const Rect& r, float size) { return {r.x, r.y - size, r.width, r.height + 2 * size}; }
    static Rect OffsetTop(const Rect& r, float size) { return {r.x, r.y + size, r.width, r.height - size}; }
    static Rect OffsetBottom(const Rect& r, float size) { return {r.x, r.y, r.width, r.height + size}; }
    static Rect OffsetLeft(const Rect& r, float size) { return {r.x + size, r.y, r.width - size, r.height}; }
    static Rect OffsetRight(const Rect& r, float size) { return {r.x, r.y, r.width + size, r.height}; }
    static Rect Top(const Rect& r, float size) { return {r.x, r.y, r.width, size}; }
    static Rect Bottom(const Rect& r, float size) { return {r.x, r.y + r.height - size, r.width, size}; }
    static Rect Left(const Rect& r, float size) { return {r.x, r.y, size, r.height}; }
    static Rect Right(const Rect& r, float size) { return {r.x + r.width - size, r.y, size, r.height}; }
    static Rect Width(const Rect& r, float width) { return {r.x + (r.width - width) / 2, r.y, width, r.height}; }
    static Rect Height(const Rect& r, float height) { return {r.x, r.y + (r.height - height) / 2, r.width, height}; }
    static Rect Position(const Rect& r, const Rect& position) {    // given in fractions of r
        return {r.x + position.x * r.width, r.y + position.y * r.height, r.width * position.width,
                r.height * position.height};
    }

    static Vector3 GetBezierPoint(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3, float t);
    static Vector3 GetBezierVelocity(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3,
                                     float t);
    // Whether the segments p1-p2 and p3-p4 meet, ends included, and where. Parallel ones never do.
    static bool LineSegmentsIntersection(const Vector2& p1, const Vector2& p2, const Vector2& p3, const Vector3& p4,
                                         Vector2& intersection);

    // A box that reaches from `JuLi` below the transform to `height` above that, `width` to both sides and `distance`
    // ahead: draws it, or tells whether a point is in it, which is only right for a transform that isn't turned.
    static void Cubedrawingline(const Transform& transform, float width, float distance, float height, float JuLi);
    static bool IsCollision(const Transform& transform, const Vector3& targetPos, float width, float distance,
                            float height, float JuLi);

    template <class T> static std::shared_ptr<T> DeepClone(const std::shared_ptr<T>& obj) {
        if (!obj) throw std::invalid_argument("Object is null");
        return Make<T>(*obj);
    }

private:
    template <class T> static bool AllEqual(const T& a, const T& b, int count, float epsilon) {
        for (int i = 0; i < count; ++i)
            if (!FloatEqual(a[i], b[i], epsilon)) return false;
        return true;
    }
};

}
