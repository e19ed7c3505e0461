/*
 * GoogleTest looks up PrintTo by the type of the value, so the overloads for glm types stand in
 * namespace glm, where that lookup finds them; all of them hand their fields to one template.
 */
#pragma once
#include <gtest/gtest.h>

#include "base/Vector.h"

// How a failed comparison shows vectors, colours and rectangles. Every test has this header.
namespace Orvane {

template <class... T> void PrintAll(std::ostream* out, T... numbers) {
    // Holds "(" for the first number and ", " from then on, so 1 and 2 give "(1, 2)".
    const char* between = "(";
    ((*out << between << testing::PrintToString(numbers), between = ", "), ...);
    *out << ')';
}

inline void PrintTo(const Color& c, std::ostream* out) { PrintAll(out, c.r, c.g, c.b, c.a); }
// A channel of a character type would print as a character, so each is widened to int first.
inline void PrintTo(const Color32& c, std::ostream* out) { PrintAll(out, int(c.r), int(c.g), int(c.b), int(c.a)); }
inline void PrintTo(const Rect& r, std::ostream* out) { PrintAll(out, r.x, r.y, r.width, r.height); }

}

namespace glm {

inline void PrintTo(const vec2& v, std::ostream* out) { Orvane::PrintAll(out, v.x, v.y); }
inline void PrintTo(const vec3& v, std::ostream* out) { Orvane::PrintAll(out, v.x, v.y, v.z); }
inline void PrintTo(const vec4& v, std::ostream* out) { Orvane::PrintAll(out, v.x, v.y, v.z, v.w); }
inline void PrintTo(const quat& q, std::ostream* out) { Orvane::PrintAll(out, q.x, q.y, q.z, q.w); }

}
