#include "Stage.h"
#include "ui/ButtonImage.h"
#include "ui/Counters.h"
#include "ui/Make.h"
#include "ui/lists/SlideAxis.h"

using Sliding = Stage;
using Counting = Stage;

TEST_F(Sliding, ADragIsNoTapAndEndsBetweenTheLimits) {
  auto* strip = content()->add<SlideStrip>(stripFeel());
  strip->axis.lo = -200;
  int taps = 0;
  auto* button = addButton(strip, {.height = .2_h}, "button/close.png", [&] { ++taps; });
  t.step();
  t.tap(button);
  t.step(30);
  EXPECT_EQ(taps, 1);

  t.press(button);
  for (int i = 1; i <= 20; ++i) {
    t.drag(Vec2{.5_w - 25.f * float(i), .5_h});
    t.step();
  }
  EXPECT_EQ(strip->pos().x, -200 - .1_h);
  t.release();
  t.step(90);
  EXPECT_EQ(strip->pos().x, -200);
  EXPECT_EQ(taps, 1);
}

TEST_F(Sliding, CoastsEquallyFarAtEveryFrameRate) {
  for (float rate : {30.f, 60.f, 144.f}) {
    SlideAxis axis{.hi = 1000, .pending = 20};
    for (int i = 0; i < rate; ++i) axis.step(60 / rate);
    EXPECT_NEAR(axis.at, 190.8f, .1f) << rate;
  }
}

TEST_F(Counting, ANewCountdownReplacesTheOldAndEndsOnce) {
  auto* label = addText(content(), {}, "", look(20));
  std::string ends;
  countdown(label, engine::Deadline::in(1), 0, [&] { ends += "old"; });
  countdown(
      label, engine::Deadline::in(65), 0, [&] { ends += "new"; }, true);
  EXPECT_EQ(label->text(), secondsToString(0, 65, true));
  t.sleep(100);
  t.step(5);
  EXPECT_EQ(label->text(), secondsToString(0, 0, true));
  EXPECT_EQ(ends, "new");
}

TEST_F(Counting, CoinsBringTheExactSumHoweverLongAFrameIs) {
  for (float dt : {1 / 144.f, .1f}) {
    int sum = 0, ends = 0;
    const auto landed = [&](int part) { sum += part; };
    fly(content(), {.to = {-500, 300}, .coins = 7, .amount = 2'000'000'003, .every = .05f, .landed = landed, .done = [&] { ++ends; }});
    t.step(int(6 / dt), dt);
    EXPECT_EQ(sum, 2'000'000'003);
    EXPECT_EQ(ends, 1);
  }
}
