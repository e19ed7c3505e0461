#pragma once
#include <string>
#include <string_view>

#include "engine/drawing/Shader.h"

namespace Orvane {

Asset<Shader> BuiltinShader(std::string_view name);    // false when there is none by that name

// Whole GLSL for one stage of a pass.
std::string VertexSource(const Shader& shader, const Shader::Pass& pass, uint64_t keywords);
std::string FragmentSource(const Shader& shader, const Shader::Pass& pass, uint64_t keywords);

}
