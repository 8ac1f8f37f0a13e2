#include "engine/Action.h"

#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Random.h"
#include "engine/Testing.h"

using namespace engine;

namespace {

struct Empty : App {
  std::function<void()> back{};
  void onForeground() override { fire(back); }
  bool onStart() override {
    showPage(make<Node>());
    return true;
  }
};

struct Actions : testing::Test {
  Empty app;
  TestApp t{app};
  Node* node = page()->add<Node>();
  std::string log{};
  Action say(std::string word) {
    return call([this, word] { log += word; });
  }
};

TEST_F(Actions, WakeInTheNextFrameWithoutTimePassed) {
  node->run(say("a"));
  node->run(moveTo({100, 0}, 1));
  EXPECT_TRUE(node->busy());
  EXPECT_EQ(log, "");
  t.step(1, 5);  // it took that long to build the page
  EXPECT_EQ(log, "a");
  EXPECT_EQ(node->pos(), (Vec2{}));
  t.step(1, .25f);
  EXPECT_EQ(node->pos(), (Vec2{25, 0}));
  post([&] { node->run(say("b")); });  // the new action must wait for the next frame
  t.step();
  EXPECT_EQ(log, "a");
  t.step();
  EXPECT_EQ(log, "ab");
}

TEST_F(Actions, LeftOverTimeGoesToTheNextStepAndRound) {
  std::vector<int> rounds(2);
  node->run(forever(sequence(delay(.3f), call([&] { ++rounds[0]; }))));
  node->run(forever(sequence(together(delay(.1f), delay(.2f)), repeat(2, delay(.05f)), call([&] { ++rounds[1]; }))));
  node->run(sequence(moveTo({10, 0}, .5f), moveTo({10, 100}, 1)));
  t.step();
  const double start = seconds();
  t.step(1, .75f);
  EXPECT_EQ(node->pos(), (Vec2{10, 25}));
  for (int i = 0; i < 5000; ++i) t.step(1, .001f + .07f * random01());
  EXPECT_EQ(rounds, std::vector<int>(2, int((seconds() - start) / double(.3f))));
}

TEST_F(Actions, EndExactlyOnTheirTargets) {
  node->pos({.1f, .2f});
  node->turn(300);
  node->run(together(moveTo({1 / 3.f, 7.7f}, .9f, ease::elasticOut(.7f)), scaleTo(Vec2{.7f, .3f}, .8f, ease::sineIn), turnTo(-10, .7f),
                     fadeTo(7, .6f, ease::backOut), tintTo({1, 2, 3}, .5f)));
  t.step(20);
  EXPECT_GT(node->turn(), -10);
  EXPECT_LT(node->turn(), 300);
  t.step(60);
  EXPECT_EQ(node->pos(), (Vec2{1 / 3.f, 7.7f}));
  EXPECT_EQ(node->scale(), (Vec2{.7f, .3f}));
  EXPECT_EQ(node->turn(), -10);
  EXPECT_EQ(node->opacity(), 7);
  EXPECT_EQ(node->tint(), (Color{1, 2, 3}));
  EXPECT_FALSE(node->busy());
  node->run(sequence(moveBy({2, 2}, .3f), moveBy({-2, -2}, .3f), bezierTo({0, 9}, {9, 9}, {9, 0}, 1), scaleBy(2, .1f)));
  t.step(40);
  EXPECT_NEAR(node->pos().y, 7.7f, 1);
  t.step(80);
  EXPECT_EQ(node->pos(), (Vec2{9, 0}));
  EXPECT_EQ(node->scale(), (Vec2{1.4f, .6f}));
}

TEST_F(Actions, MovesAddUpAndShakesLeaveNoTrace) {
  node->run(shake({30, 30}, 2));
  node->run(moveBy({50, 0}, 1));
  node->run(moveBy({0, 80}, 1));
  node->run(sequence(delay(1.2f), moveTo({7, 7}, .3f)));
  float farthest = 0;
  Vec2 before = node->pos();
  for (int i = 0; i < 62; ++i, before = node->pos()) t.step(), farthest = std::max(farthest, (node->pos() - before).length());
  EXPECT_GT(farthest, 20);
  EXPECT_LT((node->pos() - Vec2{50, 80}).length(), 43);
  t.step(70);
  EXPECT_LT((node->pos() - Vec2{7, 7}).length(), .001f);

  const auto id = node->run(shake({30, 30}, 2));
  t.step(10);
  EXPECT_GT((node->pos() - Vec2{7, 7}).length(), 1);
  node->stop(id);
  EXPECT_LT((node->pos() - Vec2{7, 7}).length(), .001f);
}

TEST_F(Actions, BlinkHidesFirstAndAlwaysLeavesTheNodeVisible) {
  std::string seen;
  node->run(blink(3, .6f));
  t.step();
  for (int i = 0; i < 6; ++i) seen += node->visible() ? 'x' : '-', t.step(1, .1001f);
  EXPECT_EQ(seen, "-x-x-x");
  EXPECT_TRUE(node->visible() && !node->busy());
  node->run(forever(blink(1, 1)), 3);
  t.step();
  EXPECT_FALSE(node->visible());
  node->stopTag(3);
  EXPECT_TRUE(node->visible());
}

TEST_F(Actions, EndlessCycleWithoutLengthRunsOnceAFrame) {
  node->run(forever(say("x")));
  node->run(forever(Action()));
  t.step(3, 1);
  EXPECT_EQ(log, "xxx");
}

TEST_F(Actions, CurveOfAGroupGoesToEveryTweenInside) {
  node->run(eased(ease::in(2), sequence(together(moveTo({100, 0}, 1), scaleTo(3, 1)), moveTo({0, 0}, 1))));
  t.step();
  t.step(1, .5f);
  EXPECT_EQ(node->pos().x, 25);
  EXPECT_EQ(node->scale().x, 1.5f);
  t.step(1, 1);
  EXPECT_EQ(node->pos().x, 75);
}

TEST_F(Actions, StoppingInsideACallbackEndsTheRestOfItsGroup) {
  auto stopAll = call([&] { node->stopActions(); });
  node->run(sequence(say("a"), stopAll, say("b")));
  node->run(say("c"));
  t.step(2);
  EXPECT_EQ(log, "a");
  EXPECT_FALSE(node->busy());

  log.clear();
  node->run(forever(together(say("a"), call([&] { node->stopTag(5); }), say("b"))), 5);
  node->run(sequence(say("c"), call([&] { node->run(say("d"), 5); })), 6);
  t.step();
  EXPECT_EQ(log, "ac");
  t.step();
  EXPECT_EQ(log, "acd");
  node->stopTag(0);
  node->stop(1);
}

TEST_F(Actions, RemovalInsideACallbackEndsAllBelow) {
  auto held = std::make_shared<int>();
  Node* child = node->add<Node>();
  Ref<Node> kept(child);
  child->run(sequence(call([this, held] { node->remove(); }), say("no")));
  child->run(say("no"));
  child->run(forever(blink(1, 1)));
  node->run(sequence(removeSelf(), say("no")));
  t.step(2);
  EXPECT_EQ(log, "");
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_FALSE(child->busy());
  page()->add(kept)->run(say("back"));
  t.step();
  EXPECT_EQ(log, "back");
}

TEST_F(Actions, SleepOutsideThePage) {
  auto hidden = make<Node>();
  hidden->run(moveTo({60, 0}, 1));
  t.step(10);
  EXPECT_TRUE(hidden->busy());
  EXPECT_EQ(hidden->pos(), (Vec2{}));
  page()->add(hidden);
  t.step(31);
  EXPECT_NEAR(hidden->pos().x, 30, .01f);
  auto taken = hidden->take();
  t.step(10);
  EXPECT_NEAR(taken->pos().x, 30, .01f);
  node->add(taken);
  t.step(31);
  EXPECT_EQ(taken->pos().x, 60);
}

// A figure and its shadow hop for an hour, in frames of uneven length and among other actions. They must stay in time.
TEST_F(Actions, HourInSteps) {
  auto hop = [](float height) {
    return forever(sequence(delay(5), eased(ease::inOut(3), sequence(moveTo({0, height}, 1), moveTo({}, 1.5f)))));
  };
  Node *figure = node->add<Node>(), *shadow = node->add<Node>(), *shaken = node->add<Node>();
  int cycles = 0;
  figure->run(hop(12.5f));
  shadow->run(hop(-12.5f));
  node->run(forever(sequence(delay(6.5f), call([&] { ++cycles; }))));
  node->run(forever(turnBy(120, .2f)));
  shaken->run(forever(shake({3, 3}, .5f)));
  shaken->run(forever(sequence(moveBy({40, 0}, .7f), moveBy({-40, 0}, .7f))));
  t.step();

  const double start = seconds();
  float apart = 0, highest = 0;
  const auto liveFor = [&](double s) {
    for (const double end = seconds() + s; seconds() < end;) {
      t.step(1, .002f + .05f * random01());
      apart = std::max(apart, (figure->pos() + shadow->pos()).length());
      highest = std::max(highest, figure->pos().y);
    }
  };
  liveFor(1800);
  const Vec2 before = figure->pos();
  std::vector<int> posted;
  app.back = [&] { posted.push_back(-1); };
  bool called = false;
  after(node->alive, 1, [&] { called = true; });
  t.background();
  for (int i = 0; i < 3; ++i) post([&posted, i] { posted.push_back(i); });
  t.sleep(600);
  t.step(10);
  EXPECT_EQ(figure->pos(), before);
  EXPECT_TRUE(posted.empty());
  EXPECT_FALSE(called);
  t.foreground();
  liveFor(1800);

  EXPECT_EQ(posted, (std::vector{-1, 0, 1, 2}));
  EXPECT_EQ(apart, 0);
  EXPECT_NEAR(highest, 12.5f, .01f);
  EXPECT_EQ(cycles, int((seconds() - start - 600) / 6.5));
  shaken->stopActions();
  EXPECT_GT(shaken->pos().x, -.1f);
  EXPECT_LT(shaken->pos().x, 40.1f);
  EXPECT_NEAR(shaken->pos().y, 0, .05f);

  Node* inner = node->add<Node>();
  inner->run(call([inner] { inner->parent()->remove(); }));
  t.step(2);
  EXPECT_TRUE(page()->children().empty());
}

}  // namespace
