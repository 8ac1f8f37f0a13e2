#include "ShaderManager.h"

#include "Words.h"

namespace {
constexpr int sweep = 0x11647;
}

void ShaderManager::addLightShader(Sprite* sprite, float period) {
  sprite->shader(getOrCreateGlProgram("lightshader", "lightedsprite"));
  sprite->uniform("u_color", {1, 1, 1, .2f});
  sprite->uniform("u_gtime", 3);
  // On a child, so that the glint outlasts the sprite's own actions.
  if (Node* before = sprite->child(sweep)) before->remove();
  auto* clock = sprite->add<Node>();
  clock->tag(sweep);
  clock->run(engine::forever(engine::tween(0, period, period / 1.44f, [sprite](float t) { sprite->uniform("u_ctime", t); })));
}

void ShaderManager::removeShaderFromSprite(Sprite* sprite) {
  if (!sprite) return;
  if (Node* clock = sprite->child(sweep)) clock->remove();
  sprite->shader(nullptr);
}
