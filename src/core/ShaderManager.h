// Shaders for sprites, above all the glint.
#pragma once

#include <string_view>

#include "engine/Shader.h"

namespace engine {
class Sprite;
}

class ShaderManager {
 public:
  static engine::ShaderRef getOrCreateGlProgram(std::string_view fileBase, std::string_view name) {
    return engine::loadShader(fileBase, name);
  }
  static void addLightShader(engine::Sprite* sprite, float period = 5);  // a glint runs over it again and again
  static void removeShaderFromSprite(engine::Sprite* sprite);
};
