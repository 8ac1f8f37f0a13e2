// Programs of the graphics chip for sprites that need more than a tint.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

using ShaderRef = std::shared_ptr<class Shader>;

// Built from "shaders/<fileBase>-vs.h" and "-ps.h", GLSL ES 1.00. The vertex source uses these without declaring them: the attributes
// `vec3 a_position` (for `gl_Position = onScreen(a_position)`), `vec4 a_color` (premultiplied) and `vec2 a_texCoord`; the uniforms
// `float u_time` (seconds) and `vec4 u_region` (the sprite's part of its texture: x, y, w, h). The fragment source declares the texture as
// a `sampler2D` of any name; it reads and gives premultiplied colours.
ShaderRef loadShader(std::string_view fileBase, std::string_view name);  // cached by name

using ShaderValues = std::map<std::string, std::array<float, 4>, std::less<>>;  // by the names in the source

}  // namespace engine
