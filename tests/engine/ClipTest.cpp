#include "engine/Clip.h"

#include <gtest/gtest.h>

#include "Drawn.h"
#include "engine/Canvas.h"

using namespace engine;

namespace {

const Color white, none{0, 0, 0};

struct Clips : ::testing::Test {
  Clips() {
    savePicture("plate.png", {100, 100}, 1, [](Vec2) { return white; });
    // Two columns that let something through, the right one only half.
    savePicture("gate.png", {100, 100}, 1, [](Vec2 p) {
      return p.x < 30 ? white : p.x >= 70 ? Color{255, 255, 255, 120} : Color{0, 0, 0, 0};
    });
  }
  void cover(Node* in) { in->add<Box>({.at = {-500, -500}}, white, Vec2{1000, 1000}); }
  void expect(std::initializer_list<std::pair<Vec2, Color>> points) {
    const Shot shot(t);
    for (const auto& [at, color] : points) EXPECT_EQ(shot.at(at), color) << at.x << ", " << at.y;
  }
  TestApp t;
};

TEST_F(Clips, ShowWhatLiesUnderTheOpaquePartsOfTheirShape) {
  auto shape = make<Sprite>("gate.png");
  shape->visible(false);
  shape->opacity(3);
  cover(page()->add<Clip>({.at = {200, 200}}, shape));
  cover(page()->add<Clip>({.at = {400, 200}}, make<Sprite>("gate.png"), 0.4f));
  cover(page()->add<Clip>({.at = {600, 200}}, make<Sprite>("missing.png")));
  page()->add<Box>({.at = {0, 300}}, Color{255, 0, 0}, Vec2{10, 10});
  expect({{{155, 200}, white}, {{200, 200}, none}, {{245, 200}, none}, {{145, 200}, none}, {{155, 251}, none}});
  expect({{{355, 200}, white}, {{400, 200}, none}, {{445, 200}, white}, {{600, 200}, none}, {{5, 305}, {255, 0, 0}}});
  EXPECT_EQ(t.missing(), std::vector<std::string>{"missing.png"});
}

TEST_F(Clips, LieWithinOneAnother) {
  auto turned = make<Sprite>("plate.png");
  turned->turn(45);
  auto* outer = page()->add<Clip>({.at = {200, 200}}, turned);
  auto* middle = outer->add<Clip>({.at = {20, 0}}, make<Sprite>("gate.png"));
  cover(middle->add<Clip>({.at = {-40, 30}}, make<Sprite>("plate.png")));
  outer->add<Box>({.at = {30, -40}}, Color{0, 255, 0}, Vec2{10, 10});  // after them only the outer one counts
  expect({{{175, 190}, white}, {{175, 170}, none}, {{205, 190}, none}, {{171, 245}, none}, {{235, 165}, {0, 255, 0}}});
}

TEST_F(Clips, HoldWhileACanvasIsDrawnAmongTheirChildren) {
  struct Baker : Node {
    void draw(Renderer&) override {
      if (baked->size() == Vec2{} || std::exchange(done, true)) return;
      auto gate = make<Clip>(make<Sprite>("gate.png"));
      gate->pos({50, 50});
      gate->add<Box>({.at = {-500, -500}}, Color{0, 0, 255}, Vec2{1000, 1000});
      baked->draw(*gate);
    }
    Canvas* baked = nullptr;
    bool done = false;
  };
  auto* clip = page()->add<Clip>({.at = {200, 200}}, make<Sprite>("gate.png"));
  clip->add<Box>({.at = {-500, -500}}, Color{255, 0, 0}, Vec2{1000, 250 + 300});
  auto* baker = clip->add<Baker>();
  clip->add<Box>({.at = {-500, 0}}, white, Vec2{1000, 500});
  baker->baked = page()->add<Canvas>({.at = {400, 200}}, 100, 100);
  expect({{{155, 170}, {255, 0, 0}}, {{155, 230}, white}, {{200, 170}, none}, {{200, 230}, none}, {{145, 230}, none}});
  expect({{{355, 200}, {0, 0, 255}}, {{400, 200}, none}});
}

TEST_F(Clips, OfUprightOpaqueShapesNeedNoDrawing) {
  for (int i = 0; i < 3; ++i) cover(page()->add<Clip>({.at = {100.f + 200 * float(i), 100}}, make<Sprite>("plate.png")));
  auto* aside = page()->add<Clip>({.at = {-100, 100}}, make<Sprite>("gate.png"));
  cover(aside);
  expect({{{51, 51}, white}, {{149, 149}, white}, {{49, 100}, none}, {{151, 100}, none}});
  EXPECT_EQ(t.drawn.drawCalls, 3);
}

TEST_F(Clips, LetPressesThroughBetweenTheirDeadBands) {
  auto* clip = page()->add<Clip>({.at = {200, 200}, .scale = 2}, make<Sprite>("plate.png"));
  clip->deadBands(10, 20);
  EXPECT_TRUE(clip->reaches({200, 200}));
  EXPECT_TRUE(clip->reaches({101, 278}));
  EXPECT_FALSE(clip->reaches({200, 282}));
  EXPECT_FALSE(clip->reaches({200, 138}));
  EXPECT_FALSE(clip->reaches({302, 200}));
}

}  // namespace
