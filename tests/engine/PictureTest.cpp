#include <gtest/gtest.h>

#include "Drawn.h"
#include "engine/Sprite.h"

using namespace engine;

namespace {

TEST(Picture, MirroredTurnedAndFittedSpritesLieWhereTheirPlaceSays) {
  EmptyPage app;
  TestApp t(app);
  savePicture("halves.png", {40, 20}, 2, [](Vec2 p) { return p.x < 20 ? Color{255, 0, 0} : Color{0, 0, 255}; });
  pictureScale(2);
  page()->add<Sprite>({.at = {100, 100}}, "halves.png");
  page()->add<Sprite>({.at = {200, 100}}, "halves.png")->flip(true);
  page()->add<Sprite>({.at = {300, 100}}, "halves.png")->turn(90);
  page()->add<Sprite>({.at = {400, 100}, .anchor = corner::bottomLeft, .height = 100}, "halves.png");
  const Shot shot(t);
  const Color red{255, 0, 0}, blue{0, 0, 255}, none{0, 0, 0};
  const std::pair<Vec2, Color> expected[] = {
      {{82, 100}, red},  {{118, 100}, blue}, {{78, 100}, none}, {{182, 100}, blue}, {{218, 100}, red},
      {{300, 118}, red}, {{300, 82}, blue},  {{410, 190}, red}, {{590, 110}, blue}, {{390, 110}, none},
  };
  for (const auto& [at, color] : expected) EXPECT_EQ(shot.at(at), color) << at.x << ", " << at.y;
}

}  // namespace
