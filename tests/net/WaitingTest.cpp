#include <gtest/gtest.h>

#include "net/LatencyWindow.h"
#include "net/Listeners.h"
#include "net/ResendCache.h"

TEST(Listeners, LetAnUnansweredRequestSwallowItsLateReply) {
  Listeners listeners;
  std::string ends;
  auto ask = [&](char name, float patience) {
    return listeners.add({.commandId = 7,
                          .oneShot = true,
                          .group = "System",
                          .onJson = [&ends, name](int, const char*) { ends += name; },
                          .onSilence = [&ends, name] { ends += char(name - 32); },
                          .patience = patience});
  };
  auto reply = [&] {
    for (auto& listener : listeners.hear(7))
      if (listener.onJson) listener.onJson(7, "");
  };
  unsigned first = ask('a', 5);
  ask('b', 60);
  EXPECT_TRUE(listeners.passTime(4).empty());
  EXPECT_EQ(listeners.passTime(1), std::vector{first});
  EXPECT_EQ(ends, "A");
  reply();  // the first one's
  EXPECT_EQ(ends, "A");
  reply();
  EXPECT_EQ(ends, "Ab");

  ask('c', 5);
  ask('d', 60);
  listeners.passTime(5);
  listeners.passTime(Listeners::swallowing);  // its reply will not come any more
  reply();
  EXPECT_EQ(ends, "AbCd");

  ask('e', 5);
  listeners.endRequests();
  EXPECT_EQ(ends, "AbCdE");
}

TEST(ResendCache, KeepsWhatIsUnansweredAndFresh) {
  ResendCache cache;
  auto remember = [&](int id, unsigned ticket, double at) { cache.remember({.commandId = id, .ticket = ticket, .sentAt = at}); };
  remember(1, 1, 0);  // too old in the end
  remember(1, 2, 10);
  remember(1, 3, 10);
  remember(1, 0, 10);  // a message without a listener
  remember(2, 4, 20);
  cache.answered(1, 2);
  cache.forget(4);
  std::vector<unsigned> left;
  for (auto& message : cache.take(31)) left.push_back(message.ticket);
  EXPECT_EQ(left, (std::vector{3u, 0u}));
  EXPECT_TRUE(cache.take(31).empty());
}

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
  for (int i = 0; i < 1500; ++i) window.add(20);
  EXPECT_NEAR(window.average(1), 20, 21);
  EXPECT_FALSE(window.enough(2000));
}
