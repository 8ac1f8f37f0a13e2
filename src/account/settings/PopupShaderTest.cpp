#include "PopupShaderTest.h"

#include "Pieces.h"
#include "core/ShaderManager.h"
#include "ui/ParallaxBackground.h"

void PopupShaderTest::build() {
  content()->add<ParallaxBackground>({.z = -1})->setup("popup/team/team-bg-2.jpg");
  addCornerClose(this);
}

void PopupShaderTest::addShader(Sprite* sprite) {
  if (!sprite) return;
  if (sprite->picture()) sprite->picture()->smooth(true);
  sprite->shader(ShaderManager::getOrCreateGlProgram("circleshader", "test"));
  sprite->uniform("u_radius", .1f);
}
