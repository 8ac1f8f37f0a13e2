#include "match/HostClock.h"

#include <gtest/gtest.h>

namespace match {
namespace {

constexpr int64_t second = 1'000'000;

SnapshotHeader heard(int64_t hostTime, int32_t minLead = SnapshotHeader::noLead) {
  SnapshotHeader header;
  header.hostTime = hostTime;
  header.minLead = minLead;
  return header;
}

}  // namespace

TEST(HostClock, StartsARoundTripAhead) {
  HostClock clock;
  clock.hear(heard(5 * second), second, false);
  EXPECT_EQ(clock.matchTime(0), 4'106'000);
  EXPECT_EQ(clock.delayMs(), 0);
}

TEST(HostClock, FollowsWhatTheHostSaysOfTheInputs) {
  struct Case {
    int32_t minLead;
    int64_t move;  // how far a snapshot 1/30 s after the last moves the match time
  };
  for (auto [minLead, move] : {Case{-300'000, 306'000}, Case{-100'000, 1333}, Case{-14'000, 333}, Case{6000, 0}, Case{200'000, -667},
                               Case{300'000, -294'000}, Case{SnapshotHeader::noLead, 0}}) {
    HostClock clock;
    clock.hear(heard(0), 0, false);
    int64_t now = 33'333;
    for (; now < 1'200'000; now += 33'333) clock.hear(heard(now, minLead), now, false);
    EXPECT_EQ(clock.matchTime(0), 106'000);  // until now the host's reports may date from before the start, so they are ignored
    clock.hear(heard(now, minLead), now, false);
    EXPECT_EQ(clock.matchTime(0), 106'000 + move);
  }
}

TEST(HostClock, MeasuresTheLine) {
  HostClock clock;
  const int64_t wrap = int64_t(1) << 32;  // echoes have 32 bits
  SnapshotHeader header = heard(0);
  auto hear = [&](int64_t trip, uint32_t hold) {
    header.echoClock = uint32_t(wrap + 50'000 - trip - hold);
    header.holdUs = hold;
    clock.hear(header, wrap + 50'000, false);
  };
  hear(0, 20'000);
  hear(2 * second, 0);
  EXPECT_EQ(clock.delayMs(), 0);
  hear(100'000, 20'000);
  EXPECT_EQ(clock.delayMs(), 100);
  header.hostTime = 3000;
  hear(100'000, 0);
  EXPECT_EQ(clock.delayMs(), 101);
  hear(200'000, 0);
  EXPECT_EQ(clock.delayMs(), 111);
}

TEST(HostClock, ASpectatorStaysBehind) {
  HostClock clock;
  clock.hear(heard(5 * second), 5 * second, true);
  EXPECT_EQ(clock.matchTime(0), -50'000);
  clock.hear(heard(6 * second - 10'000), 6 * second, true);
  EXPECT_EQ(clock.matchTime(0), -60'000);
  clock.hear(heard(9 * second - 10'000), 9 * second, true);  // the first two are forgotten by now
  EXPECT_EQ(clock.matchTime(0), -60'000);
}

}  // namespace match
