#include "Stage.h"
#include "ui/ClipShape.h"
#include "ui/lists/CardRow.h"
#include "ui/lists/CustomScrollNode.h"
#include "ui/lists/SlideAxis.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

struct MouseWheel : Stage {
  void turn(float notches, Vec2 at = {.5_w, .5_h}) {
    t.wheel(notches, at);
    t.step(60, .1f);
  }
};

TEST_F(MouseWheel, ScrollsTheListUnderItUnlessAPopupCoversIt) {
  auto* list = content()->add<CustomScrollNode>()->init(clipShape(.5_h, .5_h));
  for (int i = 0; i < 20; ++i) list->addRow(.1_h);
  auto scrolled = [list] { return list->content->pos().y - list->minY; };

  turn(1, {10, 10});
  EXPECT_EQ(scrolled(), 0);
  turn(2);
  EXPECT_NEAR(scrolled(), .4_h, 1);
  turn(100);
  EXPECT_NEAR(scrolled(), 1.5_h, 1);
  DialogSimpleAlert::show("Info", "In front");
  t.step();
  turn(-2);
  EXPECT_NEAR(scrolled(), 1.5_h, 1);
}

TEST_F(MouseWheel, SlidesAStripToItsEndsAndNoFarther) {
  auto* strip = content()->add<SlideStrip>(stripFeel());
  strip->axis.lo = -1_h;
  turn(1);
  EXPECT_NEAR(strip->pos().x, -.4_h, 1);
  turn(100);
  EXPECT_NEAR(strip->pos().x, -1_h, 1);
  turn(-100);
  EXPECT_NEAR(strip->pos().x, 0, 1);
}

TEST_F(MouseWheel, TurnsOneCardForEachWholeNotch) {
  const CardRow* row = addCardRow(content(), 3, [](Node* in, int) { return in->add<Node>(); }, {});
  for (const auto& [notches, card] : {std::pair{.5f, 0}, {.5f, 1}, {5.f, 2}, {.5f, 2}, {-1.f, 1}}) {
    turn(notches);
    EXPECT_EQ(row->selected(), card) << notches;
  }
}

}  // namespace
