#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

using ShaderRef = std::shared_ptr<class Shader>;
ShaderRef loadShader(std::string_view fileBase, std::string_view name);  // cached by name

using ShaderValues = std::map<std::string, std::array<float, 4>, std::less<>>;  // by the names in the source

}  // namespace engine
