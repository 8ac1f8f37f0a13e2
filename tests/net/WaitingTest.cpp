#include <gtest/gtest.h>

#include "net/LatencyWindow.h"

TEST(LatencyWindow, CountsEchoesAndLosses) {
  LatencyWindow window;
  EXPECT_FALSE(window.enough(0));  // without a sample there is nothing to say
  window.pause();
  double now = 100;
  for (int i = 0; i < 50; ++i, now += .1) window.echo(window.probe(now, 900), now + .05);
  EXPECT_NEAR(window.average(50), 50, .1);
  char lost = window.probe(now, 900);
  window.probe(now + .1, 900);
  EXPECT_FALSE(window.enough(51));  // two may be on their way
  window.probe(now + .2, 900);
  EXPECT_NEAR(window.average(51), (50 * 50 + 900) / 51., .1);
  window.echo(lost, now + .3);  // no longer one of the last two
  EXPECT_FALSE(window.enough(52));
  char slow = window.probe(now + .4, 900);
  EXPECT_TRUE(window.enough(52));
  window.echo(slow, now + .7);
  EXPECT_FALSE(window.enough(53));
}

TEST(LatencyWindow, ForgetsWhatIsLongPast) {
  LatencyWindow window;
  for (int i = 0; i < 1500; ++i) window.add(100);
  for (int i = 0; i < 2000; ++i) window.add(20);
  EXPECT_NEAR(window.average(1), 20, .01);
  EXPECT_FALSE(window.enough(2000));
}
