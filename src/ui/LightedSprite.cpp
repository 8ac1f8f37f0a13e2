#include "LightedSprite.h"

#include "core/ShaderManager.h"

LightedSprite::LightedSprite(Art picture) : Sprite(std::move(picture)) { addLightShader(); }

void LightedSprite::addLightShader() { setProperties({1, 1, 1, 1}, 5); }

void LightedSprite::setProperties(const float (&color)[4], float period) {
  ShaderManager::addLightShader(this, period);
  uniform("u_color", color);
}

void LightedSprite::removeLightShader() { ShaderManager::removeShaderFromSprite(this); }
