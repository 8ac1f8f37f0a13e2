#include "engine/Label.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class LabelLayout : public testing::Test {
 protected:
  LabelLayout() {
    fontFile("game", "grobold.ttf", true);
    fontFile("text", "sourcesans.ttf");
  }
};

TEST_F(LabelLayout, GrowsExactlyWithTheSize) {
  Label label("Fenerbahçe 3 - 2 Игрок", {.font = "game", .size = 10});
  const Vec2 at10 = label.size();
  EXPECT_GT(at10.x, 100);
  for (const float size : {0.f, 3.3f, 17.28f, 100.f}) {
    label.fontSize(size);
    EXPECT_NEAR(label.size().x, at10.x * size / 10, 1e-3f * size);
    EXPECT_NEAR(label.size().y, at10.y * size / 10, 1e-3f * size);
  }
}
}
