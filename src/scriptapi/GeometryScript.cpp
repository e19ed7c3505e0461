/*
 * Gives scripts matrices, rays, planes, animation curves, conversions of colours and calculations
 * with numbers. The functions keep no state between calls: each works on its arguments, and
 * RegisterGeometryForScripts ties them to script names. Where there may be no answer, as for a ray
 * that misses, they return an empty optional, while a matrix cell out of range throws. The
 * calculations build on each other, angles on Repeat and limits on Clamp, so a change to either of
 * those two reaches several script functions.
 */
#include "engine/drawing/AnimationCurve.h"
#include "script/ScriptState.h"
#include "scriptapi/EngineScript.h"

namespace Orvane {

namespace {
    Matrix4 Identity() { return Matrix4(1); }
    // The matrix must be invertible; one that scales an axis to 0 gives no usable result, and
    // nothing here checks for it.
    Matrix4 InverseOf(Matrix4 matrix) { return glm::inverse(matrix); }
    float GetCell(Matrix4* matrix, uint32_t row, uint32_t column) {
        // glm stores columns first, so the two indices change places: Get(0, 3) reads
        // matrix[3][0], the x of the translation.
        return row < 4 && column < 4 ? (*matrix)[int(column)][int(row)]
                                     : throw std::out_of_range("rows and columns go from 0 to 3");
    }

    // Distances count in lengths of direction, which isn't normalised: origin (1, 0), direction
    // (0, 2) and distance 3 give (1, 6).
    struct Ray2D {
        Vector2 origin, direction;
        Vector2 At(float distance) const { return origin + direction * distance; }
    };

    Plane PlaneThrough(Vector3 point, Vector3 normal) {
        // Must come before the next line, since the plane's distance depends on the normal's
        // length. Point (0, 2, 0) with normal (0, 5, 0) gives normal (0, 1, 0) and distance -2.
        normal = Normalized(normal);
        return {normal, -glm::dot(normal, point)};
    }
    // Distance along the ray; nil: it doesn't hit the plane.
    std::optional<float> Meet(Plane* plane, const Ray& ray) {
        // Speed is how fast the ray leaves the plane along its normal. From 4 above the plane with
        // speed -2, the distance is -4 / -2 = 2; with speed 2 it would be -2, behind the origin,
        // so nil. A parallel ray has speed 0, and the next line rejects it whatever the division
        // gave.
        float speed = glm::dot(plane->normal, ray.direction), distance = -plane->DistanceTo(ray.origin) / speed;
        return speed != 0 && distance >= 0 ? std::optional(distance) : std::nullopt;
    }

    std::optional<Color> ParseText(const std::string& text) {
        Color color;
        return ParseColor(text, color) ? std::optional(color) : std::nullopt;
    }
    Color FromHsv(float hue, float saturation, float value) {
        auto part = [&](float shift) {
            // Hue counts in whole turns, so 1.25 and -0.75 both mean 0.25. Each channel reads the
            // same curve at its own shift. For hue 1/3 with saturation and value 1, hue * 6 is 2:
            // red is at 1 and blue at 3, which both give 0, and green at 5 gives 1.
            float at = std::fmod((hue - std::floor(hue)) * 6 + shift, 6.0f);
            return value - value * saturation * std::clamp(std::min(at, 4 - at), 0.0f, 1.0f);
        };
        return {part(5), part(3), part(1), 1};
    }
    void ToHsv(Color color, float& hue, float& saturation, float& value) {
        value = std::max({color.r, color.g, color.b});
        float range = value - std::min({color.r, color.g, color.b});
        saturation = value > 0 ? range / value : 0;
        // Grey has no hue, and returning 0 here keeps the branches below from dividing by 0. Alpha
        // is ignored.
        if (range <= 0) hue = 0;
        else if (value == color.r) hue = (color.g - color.b) / range;
        else if (value == color.g) hue = (color.b - color.r) / range + 2;
        else hue = (color.r - color.g) / range + 4;
        // The red branch goes below 0 when blue exceeds green: (1, 0, 0.5) gives -0.5, then 5.5,
        // and finally about 0.917. The result is in turns, as FromHsv takes it.
        hue = (hue < 0 ? hue + 6 : hue) / 6;
    }

    // Functions that Lua's `math` lacks.
    struct Calculation {
        // If min is greater than max, min wins: Clamp(5, 3, 1) gives 3.
        static float Clamp(float value, float min, float max) { return std::max(min, std::min(value, max)); }
        static float Mix(float a, float b, float part) { return Lerp(a, b, Clamp(part, 0, 1)); }
        // Also works downwards: PartOf(20, 10, 15) is -5 / -10 = 0.5. Equal ends give 0 instead of
        // a division by 0.
        static float PartOf(float a, float b, float value) { return a == b ? 0 : Clamp((value - a) / (b - a), 0, 1); }
        // Rounding down, unlike std::fmod, keeps negative values in range: Repeat(-1, 3) is -1 + 3
        // = 2. The length must not be 0.
        static float Repeat(float value, float length) { return value - std::floor(value / length) * length; }
        static float PingPong(float value, float length) {
            // Rises to length and falls back: for value 4 and length 3, Repeat gives 4, and 3 - |4
            // - 3| = 2.
            return length - std::abs(Repeat(value, length * 2) - length);
        }
        // The shorter way round, from -180 up to but not including 180. From 350 to 10: -160
        // becomes 200 in Repeat, and the result is 20. An exact half turn gives -180.
        static float DeltaAngle(float from, float to) { return Repeat(to - from + 180, 360) - 180; }
        // The result isn't brought back into 0 to 360: halfway from 350 to 10 is 360.
        static float LerpAngle(float a, float b, float part) { return a + DeltaAngle(a, b) * Clamp(part, 0, 1); }
        // Doesn't pass the target: with step 2, 1 moves towards 5 to 3, and 4 moves to 5. The step
        // must not be negative.
        static float Move(float from, float to, float step) { return from + Clamp(to - from, -step, step); }
    };
}

void RegisterGeometryForScripts() {
    Class<Matrix4>("Orvane.Matrix4")
        .Property<&Identity>("identity")
        .Method<&Trs>("Trs")
        .Method<&InverseOf>("Inverse")
        .Method<&GetCell>("Get(row, column)")
        .Method<&TransformPoint>("TransformPoint")
        .Method<&TransformVector>("TransformVector")
        .Method<&detail::Operators::Multiply<Matrix4, Matrix4>>("__mul");
    Class<Ray2D>("Orvane.Ray2D")
        .Constructor<Vector2, Vector2>()
        .Field<&Ray2D::origin>("origin")
        .Field<&Ray2D::direction>("direction")
        .Method<&Ray2D::At>("At");
    Class<Plane>("Orvane.Plane")
        .Constructor<Vector3, float>()
        .Field<&Plane::normal>("normal")
        .Field<&Plane::distance>("distance")
        .Method<&PlaneThrough>("Through(point, normal)")
        .Method<&Plane::DistanceTo>("DistanceTo")
        .Method<&Meet>("Meet");

    using Curve = AnimationCurve;
    // Registered before the curve, one of whose constructors takes a list of keys.
    Class<Curve::Key>("Orvane.AnimationCurve.Key")
        .Constructor<float, float>()
        .Field<&Curve::Key::time>("time")
        .Field<&Curve::Key::value>("value");
    Class<Curve>("Orvane.AnimationCurve")
        .Constructor<float>()
        .Constructor<std::vector<Curve::Key>>()
        .Field<&Curve::keys>("keys")
        .Method<&Curve::Evaluate>("Evaluate");

    // Adds to the class that RegisterValues has already registered with its constructors and
    // fields, so this has to run after it.
    Class<Color>("Orvane.Color")
        .Method<&ParseText>("Parse")
        .Method<&FromHsv>("FromHsv(hue, saturation, value)")
        .Method<&ToHsv>("ToHsv");
    using C = Calculation;
    // Calculation has nothing but static functions, so scripts use it as a table and need no
    // object. Some script names differ from the C++ ones, such as Lerp for Mix.
    Class<C>("Orvane.Math")
        .Method<&C::Clamp>("Clamp")
        .Method<&C::Mix>("Lerp")
        .Method<&C::PartOf>("InverseLerp")
        .Method<&C::Repeat>("Repeat")
        .Method<&C::PingPong>("PingPong")
        .Method<&C::DeltaAngle>("DeltaAngle")
        .Method<&C::LerpAngle>("LerpAngle")
        .Method<&C::Move>("MoveTowards");
}

}
