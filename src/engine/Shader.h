#pragma once

#include <memory>
#include <string_view>

namespace engine {

using ShaderRef = std::shared_ptr<class Shader>;
ShaderRef loadShader(std::string_view fileBase, std::string_view name);  // cached by name

}  // namespace engine
