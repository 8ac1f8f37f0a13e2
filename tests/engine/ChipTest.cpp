#include <GLES2/gl2.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include "Drawn.h"
#include "engine/Sprite.h"

using namespace engine;

namespace {

int refusals = 0;  // how many of the next textures to draw into are refused

}  // namespace

// Replaces the driver's function, which it calls otherwise.
extern "C" GLenum glCheckFramebufferStatus(GLenum target) {
  if (refusals > 0 && refusals--) return GL_FRAMEBUFFER_UNSUPPORTED;
  static const auto real = reinterpret_cast<decltype(&glCheckFramebufferStatus)>(dlsym(RTLD_NEXT, "glCheckFramebufferStatus"));
  return real(target);
}

namespace {

TEST(Chip, MayRefuseTheWindowsOrderOfColours) {
  TestApp t;
  savePicture("a.png", {40, 40}, 1, [](Vec2) { return Color{200, 100, 50}; });
  page()->add<Sprite>({.at = {100, 100}}, "a.png");
  page()->add<Box>({.at = {200, 100}}, Color{50, 100, 200}, Vec2{40, 40});
  refusals = 1;
  EXPECT_EQ(t.pixel({100, 100}), (Color{200, 100, 50}));
  EXPECT_EQ(t.pixel({200, 100}), (Color{50, 100, 200}));
  EXPECT_EQ(refusals, 0);
}

TEST(Chip, IsNamedWhenNothingCanBeDrawn) {
  TestApp t;
  refusals = 99;
  EXPECT_EXIT(t.pixel({}), testing::ExitedWithCode(1), "No graphics");
}

}  // namespace
