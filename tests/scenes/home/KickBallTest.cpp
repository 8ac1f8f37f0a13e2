#include "Visit.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "scenes/home/BallFlight.h"
#include "scenes/home/Commands.h"

namespace {

struct Ball : Visit {
  Node* shakeOut() {
    for (int i = 0; i < 12; ++i) {
      tilt(0, i % 2 ? 4 : -4, 0);
      step();
    }
    step(400);
    return find("ball");
  }
  void kickUp(Node* ball) {
    tap(ball->toScreen({}) - Vec2{0, .05_h});
    step(8);
  }
  int gold() { return UserSettings::getInstance()->getGold(); }
};

}  // namespace

TEST_F(Ball, BringsGoldOnlyWhenKickedInTheAir) {
  Node* ball = shakeOut();
  ASSERT_TRUE(ball);
  const int before = gold();
  server.answer(command::ballGold, [](const Json&) { return R"({"status":"ok","result":{"given":25}})"; });
  kickUp(ball);
  kickUp(ball);
  EXPECT_TRUE(comes([&] { return gold() == before + 10; }));
  pass(2);
  EXPECT_EQ(gold(), before + 10);
  EXPECT_EQ(server.times(command::ballGold), 1);

  server.answer(command::ballGold, [](const Json&) { return R"({"status":"ok","result":{"given":-5}})"; });
  kickUp(ball);
  kickUp(ball);
  pass(3);
  EXPECT_EQ(gold(), before + 10);
}

TEST_F(Ball, ItsGoldIsBookedOnceAndBeforeTheCoinsLand) {
  Node* ball = shakeOut();
  ASSERT_TRUE(ball);
  const int before = gold();
  server.answer(command::ballGold, [this](const Json&) {
    server.player().give({.gold = 3});
    return R"({"status":"ok","result":{"given":3}})";
  });
  kickUp(ball);
  kickUp(ball);
  ASSERT_TRUE(comes([&] { return gold() > before; }));
  EXPECT_EQ(gold(), before + 3) << "the page may go";
  GameManager::fetchProfileData();
  pass(3);
  EXPECT_EQ(gold(), before + 3);
}

TEST_F(Ball, AKickPressesNothingBeneath) {
  Node* ball = shakeOut();
  ASSERT_TRUE(ball);
  const Vec2 sign = find("store")->toScreen({0, .05_h});
  ASSERT_TRUE(until([&] {
    tilt(ball->toScreen({}).x < sign.x ? .8f : -.8f, 0, 0);
    return distance(ball->toScreen({}), sign) < .1_h;
  }));
  tap(sign);
  EXPECT_EQ(d->pageState, pages::Modes);
}

TEST_F(Ball, StaysAwayWhenSwitchedOff) {
  d->features["menuBall"] = false;
  open("Modes");
  EXPECT_FALSE(shakeOut());
}

TEST(BallFlight, ComesToRestInsideTheFrameAtAnyFrameRate) {
  engine::TestApp t;
  std::vector<float> ends;
  for (float k : {2.f, 1.f, 60 / 144.f}) {
    BallFlight ball{.at = {.4_w, .3_h}};
    ASSERT_TRUE(ball.kick(ball.at - Vec2{.05_h, .05_h}));
    int bounces = 0;
    for (float steps = 0; steps < 600; steps += k) {
      bounces += ball.step(k);
      ASSERT_LE(std::abs(ball.at.x), .5_w - .08_h);
      ASSERT_LE(ball.at.y, .47_h);
    }
    EXPECT_EQ(ball.at.y, 0) << k;
    EXPECT_GE(bounces, 3) << k;
    EXPECT_LE(bounces, 7) << k;
    ends.push_back(ball.at.x);
  }
  EXPECT_NEAR(ends.front(), ends.back(), .08_h);
}
