#include "engine/Clock.h"

#include <gtest/gtest.h>

#include <limits>
#include <string>

#include "engine/loop/FrameSteps.h"
#include "engine/loop/TestRig.h"

using namespace engine;

namespace {

void pass(float dt, int frames = 1) {
  for (int i = 0; i < frames; ++i) {
    passTime(dt);
    beginFrame(dt);
    fireTimers();
  }
}

TEST(Clock, CallsInTheOrderOfTheirTimes) {
  Alive owner;
  std::string log;
  after(owner, .2f, [&] { log += "late "; });
  after(owner, .1f, [&] { log += "early "; });
  after(owner, 0, [&] {
    log += "now ";
    after(owner, 0, [&] { log += "next "; });
  });
  pass(.01f);
  EXPECT_EQ(log, "now ");
  pass(.05f);
  EXPECT_EQ(log, "now next ");
  pass(1);
  EXPECT_EQ(log, "now next early late ");
}

TEST(Clock, RepeatsOnceAFrameAndKeepsItsPhase) {
  Alive owner;
  int calls = 0;
  every(owner, 1, [&] { ++calls; });
  pass(.1f, 9);
  EXPECT_EQ(calls, 0);
  pass(.1f);
  EXPECT_EQ(calls, 1);
  pass(3.5f);  // 4.5 s: the ones missed are not made up for
  EXPECT_EQ(calls, 2);
  pass(.4f);
  EXPECT_EQ(calls, 2);
  pass(.1f);
  EXPECT_EQ(calls, 3);
}

TEST(Clock, LongFrameBeforeTheStartCountsForNobody) {
  Alive owner;
  bool called = false;
  beginFrame(5);
  after(owner, 1, [&] { called = true; });  // as an answer or a touch would
  fireTimers();
  EXPECT_FALSE(called);
  pass(1);
  EXPECT_TRUE(called);
}

TEST(Clock, TimerEndsWithItsOwnerAndFreesWhatItHolds) {
  Alive owner, other;
  auto held = std::make_shared<int>();
  const auto hold = [held] {};
  auto ended = after(owner, 1, hold);
  auto stopped = every(other, 1, hold);
  auto done = after(other, 1, hold);
  Timer itself = every(other, 1, [&, held] { itself.stop(); });
  owner.end();
  stopped.stop();
  EXPECT_FALSE(ended.running() || stopped.running());
  EXPECT_TRUE(done.running() && itself.running());
  pass(1);
  EXPECT_FALSE(done.running() || itself.running());
  EXPECT_EQ(held.use_count(), 2);  // this one and the copy in `hold`
  Timer().stop();
}

TEST(Clock, OwnerThatEndsInOneCallStopsTheNext) {
  Alive owner;
  int calls = 0;
  for (int i = 0; i < 2; ++i) after(owner, 1, [&] { ++calls, owner.end(); });
  pass(1);
  EXPECT_EQ(calls, 1);
}

TEST(Clock, DeadlineOutlivesChangedDates) {
  testClock(1e9);
  EXPECT_EQ(Deadline{}.left(), 0);
  const auto soon = Deadline::in(60), stored = Deadline::epoch(1e9 + 100);
  testClock(2e9);  // the user sets the clock
  passTime(45);
  EXPECT_DOUBLE_EQ(soon.left(), 15);
  EXPECT_DOUBLE_EQ(stored.left(), 55);
  passTime(45);
  EXPECT_EQ(soon.left(), 0);
  EXPECT_EQ(Deadline::epoch(epochSeconds() + 3601, 3600).left(), 0);
  EXPECT_EQ(Deadline::epoch(epochSeconds() - 5).left(), 0);
}

TEST(Clock, CallsAtADeadlineRightThroughSleepAndNeverEarly) {
  testClock(1e9);
  Alive owner;
  std::string log;
  after(owner, Deadline::in(3600), [&] { log += "hour "; });
  after(owner, Deadline::in(1e9), [&] { log += "decades "; });
  after(owner, Deadline{}, [&] { log += "over "; });
  beginFrame(5000);  // the sum of frame times may run ahead of the clock
  fireTimers();
  EXPECT_EQ(log, "over ");
  testClock(2e9);  // the user sets the clock
  passTime(3599.99995);
  pass(0);
  EXPECT_EQ(log, "over ");
  passTime(1);  // asleep
  pass(0);
  EXPECT_EQ(log, "over hour ");
  passTime(1e9 - 3601);
  pass(0);
  EXPECT_EQ(log, "over hour ");
  pass(1);
  EXPECT_EQ(log, "over hour decades ");
}

TEST(Clock, DatesToComeWereEndlesslyLongAgo) {
  testClock(1'800'003'599.9);  // just before a whole hour
  EXPECT_EQ(secondsSince(1'800'003'590), 9);
  EXPECT_EQ(minutesSince(30'000'058), 1);
  EXPECT_EQ(hoursSince(500'000), 0);
  EXPECT_EQ(secondsSince(1'800'003'600), std::numeric_limits<double>::infinity());
}

TEST(Clock, BackoffGrowsToHalfAMinute) {
  Backoff wait;
  for (double expected : {1, 2, 4, 8, 16, 30, 30}) EXPECT_NEAR(wait.next(), expected, expected * .2);
  wait.reset();
  EXPECT_NEAR(wait.next(), 1, .2);
}

}  // namespace
