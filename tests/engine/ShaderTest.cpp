#include "engine/Shader.h"

#include <gtest/gtest.h>

#include "Drawn.h"
#include "engine/Sprite.h"

using namespace engine;

namespace {

struct Shaders : ::testing::Test {
  Shaders() {
    savePicture("sheet.png", {80, 40}, 1, [](Vec2) { return Color{200, 100, 50}; });
    writeFile("shaders/tone-vs.h", R"(
      varying vec2 v_place;
      void main() {
        gl_Position = onScreen(a_position);
        v_place = (a_texCoord - u_region.xy) / u_region.zw;
      })");
    writeFile("shaders/tone-ps.h", R"(
      precision mediump float;
      varying vec2 v_place;
      uniform float u_tone;
      uniform vec4 u_color;
      void main() { gl_FragColor = vec4(u_tone, v_place.x, u_color.b, 1.0); })");
    writeFile("shaders/broken-vs.h", "void main() { gl_Position = onScreen(a_position) }");
    writeFile("shaders/broken-ps.h", readFile("shaders/tone-ps.h"));
  }
  Sprite* add(float x, ShaderRef shader) {
    auto* made = page()->add<Sprite>({.at = {x, 100}}, "sheet.png", Rect{40, 0, 40, 40});
    made->shader(std::move(shader));
    return made;
  }
  TestApp t;
};

TEST_F(Shaders, GetTheValuesOfEachSprite) {
  const ShaderRef tone = loadShader("tone", "first");
  EXPECT_EQ(loadShader("tone", "first"), tone);
  add(100, tone)->uniform("u_tone", 1);
  add(200, tone)->uniform("u_color", {0, 0, 1, 0});
  add(300, nullptr);
  const Shot shot(t);
  EXPECT_LE(apart(shot.at({82, 100}), {255, 16, 0}), 2);
  EXPECT_LE(apart(shot.at({117, 100}), {255, 239, 0}), 2);  // `v_place` runs across the sprite's own part of the sheet
  EXPECT_LE(apart(shot.at({182, 100}), {0, 16, 255}), 2);   // a value that it doesn't set is 0, even if the sprite before had one
  EXPECT_LE(apart(shot.at({300, 100}), {200, 100, 50}), 1);
}

TEST_F(Shaders, ThatDoNotBuildAreToldOnceAndLeaveTheSpritePlain) {
  testing::internal::CaptureStderr();
  add(100, loadShader("broken", "a"));
  add(200, loadShader("missing", "b"));
  const Shot shot(t);
  const Shot again(t);
  const std::string told = testing::internal::GetCapturedStderr();
  for (const char* name : {"shaders/broken", "shaders/missing"}) {
    EXPECT_NE(told.find(name), std::string::npos) << told;
    EXPECT_EQ(told.find(name), told.rfind(name)) << told;
  }
  EXPECT_EQ(apart(shot.at({100, 100}), {200, 100, 50}), 0);
  EXPECT_EQ(apart(shot.at({200, 100}), {200, 100, 50}), 0);
  EXPECT_EQ(t.missing().size(), 2u);
}

}  // namespace
