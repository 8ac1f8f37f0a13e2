#include "engine/Canvas.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "Drawn.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Shapes.h"

using namespace engine;

namespace {

const Vec2 cardSize{480, 320};

// An arrow, a soft glow, a ring and a striped plate side by side, 60 units each.
Color sheet(Vec2 p) {
  const int picture = int(p.x / 60);
  const Vec2 q{p.x - 60 * float(picture) - 30, p.y - 30};
  const float far = q.length();
  switch (picture) {
    case 0:
      return (std::abs(q.y) < 8 && std::abs(q.x) < 26) || (q.x > 0 && q.x + std::abs(q.y) < 26) ? Color{250, 200, 40} : Color{0, 0, 0, 0};
    case 1:
      return {255, 240, 160, uint8_t(255 * std::clamp(1 - far / 29, 0.f, 1.f))};
    case 2:
      return far < 28 && far > 14 ? Color{40, 200, 90, 160} : Color{0, 0, 0, 0};
    default:
      return int(p.x + p.y) / 6 % 2 ? Color{60, 80, 200} : Color{200, 220, 255};
  }
}
Rect part(int picture) { return {60.f * float(picture) + 1, 1, 58, 58}; }

Ref<Node> card(const std::string& set) {
  const std::string file = set + "/sheet.png";
  auto card = make<Node>();
  card->add<Box>({.z = -2}, Color{70, 40, 90, 200}, cardSize);
  auto* glow = card->add<Sprite>({.at = {90, 90}, .z = -1, .width = 150}, file, part(1));
  glow->blend(Blend::Add);
  glow->opacity(130);  // weak, because light beyond white is cut off, and then a covered picture looks different
  card->add<Sprite>({.at = {80, 240}}, file, part(0));
  card->add<Sprite>({.at = {160, 240}}, file, part(0))->flip(true);
  auto* turned = card->add<Sprite>({.at = {240, 240}, .scale = 1.3f}, file, part(0));
  turned->turn(35);
  turned->tint({120, 255, 255});
  auto* parent = card->add<Sprite>({.at = {90, 90}, .width = 90}, file, part(2));
  parent->add<Sprite>({.at = {20, 0}, .z = -1}, file, part(3))->opacity(180);
  parent->scale({-1.4f, 1.1f});
  card->add<Sprite>({.at = {330, 240}, .width = 100}, file, part(1))->blend(Blend::Add);

  auto* scrolled = card->add<Clip>({.at = {330, 100}}, make<Sprite>(set + "/plate.png"));
  auto* list = scrolled->add<Node>({.at = {0, 25}});
  for (int i = -2; i < 3; ++i) {
    auto* ring = list->add<Clip>({.at = {float(i) * 62, float(i % 2) * 20}}, make<Sprite>(file, part(2)));
    ring->add<Sprite>({.scale = 1.2f}, file, part(3));
  }
  card->add<Label>({.at = {240, 170}}, "Half a word", TextStyle{.size = 40, .color = {255, 255, 255, 140}})->turn(-4);
  auto* lines = card->add<Shapes>({.at = {400, 240}});
  lines->disc({30, 30}, 24, {255, 90, 60, 200});
  lines->segment({0, -20}, {60, -10}, 5, {255, 255, 255});
  lines->outline({-10, -40, 80, 90}, 2, {0, 0, 0, 120});
  return card;
}

struct Cards : ::testing::Test {
  Cards() {
    for (auto [set, scale] : {std::pair{"hd", 2.f}, {"sd", 1.f}}) {
      savePicture(std::string(set) + "/sheet.png", {240, 60}, scale, sheet);
      savePicture(std::string(set) + "/plate.png", {200, 110}, scale, [](Vec2) { return Color{}; });
    }
  }
  Node* show(Ref<Node> what) {
    page()->removeChildren();
    savePicture("ground.png", {64, 36}, 1, [](Vec2 p) { return Color{uint8_t(p.x * 3), uint8_t(p.y * 6), 90}; });
    page()->add<Sprite>({.at = frame() / 2, .width = frame().x, .height = frame().y}, "ground.png");
    return page()->add(std::move(what), {.at = frame() / 2 - cardSize / 2});
  }
  TestApp t;
};

TEST_F(Cards, LookTheSameThroughACanvas) {
  pictureScale(2);
  show(card("hd"));
  const Shot live(t);
  EXPECT_TRUE(t.png("looks/card-live.png"));

  auto canvas = make<Canvas>(int(cardSize.x), int(cardSize.y));
  canvas->anchor(corner::bottomLeft);
  canvas->draw(*card("hd"));
  show(canvas);
  const Shot baked(t);
  EXPECT_TRUE(t.png("looks/card-baked.png"));
  EXPECT_LE(apart(live, baked), 3);
}

TEST_F(Cards, DifferOnlyInSharpnessBetweenThePictureSets) {
  pictureScale(2);
  show(card("hd"));
  const Shot fine(t);
  pictureScale(1);
  show(card("sd"));
  const Shot coarse(t);
  EXPECT_TRUE(t.png("looks/card-sd.png"));
  auto around = [](const Shot& shot, Vec2 p) {
    float sum[3]{};
    for (int i = 0; i < 64; ++i) {
      const Color c = shot.at(p + Vec2{float(i % 8), float(i / 8)});
      sum[0] += c.r / 64.f, sum[1] += c.g / 64.f, sum[2] += c.b / 64.f;
    }
    return Color{uint8_t(sum[0]), uint8_t(sum[1]), uint8_t(sum[2])};
  };
  int most = 0;
  for (float x = 0; x + 8 <= frame().x; x += 8)
    for (float y = 0; y + 8 <= frame().y; y += 8) most = std::max(most, apart(around(fine, {x, y}), around(coarse, {x, y})));
  EXPECT_LE(most, 20);
}

TEST(Canvases, KeepTheirContentUntilTheyAreCleared) {
  TestApp t;
  auto* canvas = page()->add<Canvas>({.at = {200, 100}}, 200, 100);
  EXPECT_EQ(t.pixel({200, 100}), (Color{0, 0, 0}));
  canvas->draw(*make<Box>(Color{255, 0, 0}, Vec2{50, 100}));
  auto second = make<Box>(Color{0, 255, 0}, Vec2{50, 30});
  second->pos({150, 0});
  canvas->draw(*second);
  EXPECT_EQ(t.pixel({120, 140}), (Color{255, 0, 0}));
  EXPECT_EQ(t.pixel({290, 60}), (Color{0, 255, 0}));
  EXPECT_EQ(t.pixel({290, 90}), (Color{0, 0, 0}));
  ASSERT_TRUE(canvas->saveJpeg("shared/picture.jpg"));
  page()->add<Sprite>({.at = {200, 300}}, "shared/picture.jpg");
  EXPECT_LE(apart(t.pixel({120, 340}), {255, 0, 0}), 3);
  canvas->clear();
  EXPECT_EQ(t.pixel({120, 140}), (Color{0, 0, 0}));
}

TEST(Canvases, GrowCoarserNotSmallerBeyondWhatATextureHolds) {
  TestApp t;
  auto* wall = page()->add<Canvas>({.anchor = corner::topLeft}, 300, 9000);
  wall->pos({0, 720});
  EXPECT_EQ(wall->size(), (Vec2{300, 9000}));
  EXPECT_LE(wall->picture()->pixelSize().y, 4096);
  auto top = make<Box>(Color{255, 255, 255}, Vec2{300, 200});
  top->pos({0, 8800});
  wall->draw(*top);
  EXPECT_EQ(t.pixel({290, 530}), (Color{255, 255, 255}));
  EXPECT_EQ(t.pixel({290, 510}), (Color{0, 0, 0}));
}

TEST(Canvases, StayBlankInTestsWithoutPictures) {
  TestApp t({.pictures = false});
  Canvas* canvas = page()->add<Canvas>(40, 40);
  canvas->draw(*make<Box>(Color{}, Vec2{40, 40}));
  EXPECT_FALSE(canvas->saveJpeg("none.jpg"));
}

}  // namespace
