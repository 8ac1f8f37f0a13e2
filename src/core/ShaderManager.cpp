#include "ShaderManager.h"

#include "Words.h"

namespace {
constexpr int sweep = 0x11647;
}

void ShaderManager::addLightShader(Sprite* sprite, float period) {
  sprite->shader(getOrCreateGlProgram("lightshader", "lightedsprite"));
  sprite->uniform("u_color", {1, 1, 1, .2f});
  sprite->uniform("u_gtime", 3);
  sprite->stopTag(sweep);
  sprite->run(engine::forever(engine::tween(0, period, period / 1.44f, [sprite](float t) { sprite->uniform("u_ctime", t); })), sweep);
}

void ShaderManager::removeShaderFromSprite(Sprite* sprite) {
  if (!sprite) return;
  sprite->stopTag(sweep);
  sprite->shader(nullptr);
}
