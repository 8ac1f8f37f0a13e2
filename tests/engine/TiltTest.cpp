#include <gtest/gtest.h>

#include <cmath>

#include "Drawn.h"
#include "engine/Sprite.h"

using namespace engine;

namespace {

constexpr float radius = 250;
const std::pair<Vec2, Color> dots[] = {{{0, 180}, {255, 0, 0}}, {{150, 70}, {0, 255, 0}}, {{-110, -130}, {0, 0, 255}}};  // own space

Color wheelInk(Vec2 p) {
  const Vec2 q{p.x - radius, radius - p.y};
  for (const auto& [at, color] : dots)
    if ((q - at).length() < 9) return color;
  const float far = q.length(), section = (heading(q) + 360) / 30, border = std::abs(section - std::round(section)) * far / 2;
  if (far > radius - 1) return {0, 0, 0, 0};
  if (far > radius - 14 || far < 40) return {235, 180, 60};
  return border < 2 ? Color{90, 60, 20} : int(section) % 2 ? Color{250, 240, 215} : Color{225, 150, 140};
}

Color fanInk(Vec2 p) {
  const Vec2 q{std::fmod(p.x, 60.f) - 30, p.y - 30};
  if ((q - Vec2{0, -8}).length() < 13) return {240, 200, 170};
  return q.y > 4 && std::abs(q.x) < 18 ? (p.x < 60 ? Color{60, 90, 190} : Color{190, 70, 60}) : Color{0, 0, 0, 0};
}

// Where the middle of that colour is seen.
Vec2 middleOf(const Shot& shot, Color color) {
  Vec2 sum;
  float count = 0;
  for (float y = 0; y < frame().y; ++y)
    for (float x = 0; x < frame().x; ++x)
      if (apart(shot.at({x, y}), color) < 40) sum += {x + 0.5f, y + 0.5f}, ++count;
  return sum / count;
}

TEST(Tilt, LeansAWheelBackOverACrowdThatIsOneDrawCall) {
  TestApp t;
  savePicture("wheel.png", {2 * radius, 2 * radius}, 1, wheelInk);
  savePicture("fans.png", {120, 60}, 1, fanInk);
  auto* crowd = page()->add<Node>();
  for (int i = 0; i < 500; ++i) {
    auto* fan =
        crowd->add<Sprite>({.at = {float(i % 32) * 41, 700 - float(i / 32) * 45}}, "fans.png", Rect{60.f * float(i % 2), 0, 60, 60});
    fan->run(forever(sequence(moveBy({0, 12}, .2f + .01f * float(i % 9)), moveBy({0, -12}, .3f))));
  }
  auto* wheel = page()->add<Node>({.at = {700, 330}});
  auto* base = wheel->add<Sprite>("wheel.png");
  base->tint({70, 60, 90});
  auto* disc = wheel->add<Node>();
  disc->add<Sprite>("wheel.png");
  disc->turn(20);
  t.step(20);
  const Shot flat(t);
  const int calls = t.drawn.drawCalls;

  wheel->leanBack(-40);
  base->standOut(-0.055f * frame().y);
  const Shot leaning(t);
  EXPECT_TRUE(t.png("looks/wheel.png"));
  const float lean = -40 / 57.29578f, turned = -20 / 57.29578f, eye = 0.866f * frame().y;
  for (const auto& [own, color] : dots) {
    const Vec2 onDisc{own.x * std::cos(turned) - own.y * std::sin(turned), own.x * std::sin(turned) + own.y * std::cos(turned)};
    const Vec2 p = wheel->pos() + Vec2{onDisc.x, onDisc.y * std::cos(lean)} - frame() / 2;
    const Vec2 expected = frame() / 2 + p * (eye / (eye - onDisc.y * std::sin(lean)));
    EXPECT_LT((middleOf(leaning, color) - expected).length(), 1);
  }

  crowd->visible(false);
  t.pixel({});
  EXPECT_EQ(t.drawn.drawCalls, calls - 1);
  crowd->visible(true);
  wheel->leanBack(0);
  base->standOut(0);
  EXPECT_EQ(apart(Shot(t), flat), 0);
}

}  // namespace
