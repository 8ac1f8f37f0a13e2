#include <gtest/gtest.h>

#include "core/Json.h"
#include "game/ending/MatchResult.h"
#include "game/online/ConnectionWatch.h"
#include "game/online/LatencyProbe.h"

namespace {

void watchSeconds(ConnectionWatch& watch, int seconds, int snapshotsEach, bool nearTheEnd = false) {
  for (int i = 0; i < seconds; ++i) {
    for (int n = 0; n < snapshotsEach; ++n) watch.snapshotCame();
    watch.step(1, nearTheEnd);
  }
}

TEST(ConnectionWatch, SixThinSecondsAreAProblemUntilAllAreMadeGood) {
  ConnectionWatch watch;
  watch.step(5, false);
  watchSeconds(watch, 5, 10);
  EXPECT_FALSE(watch.connectionProblem);
  watchSeconds(watch, 1, 10);
  watchSeconds(watch, 5, 11);
  EXPECT_TRUE(watch.connectionProblem);
  watchSeconds(watch, 1, 11);
  EXPECT_FALSE(watch.connectionProblem);

  watchSeconds(watch, 9, 0, true);
  EXPECT_FALSE(watch.connectionProblem);
}

TEST(LatencyProbe, CountsOnlyTheTimelyEchoOfTheLastProbe) {
  LatencyProbe probe;
  const char first = probe.send(0).number;
  const auto second = probe.send(1);
  EXPECT_TRUE(second.lastWasLost);
  EXPECT_EQ(probe.echo(first, 1.0625), std::nullopt);
  EXPECT_EQ(probe.echo(second.number, 1.125), 125);
  EXPECT_EQ(probe.echo(second.number, 1.2), std::nullopt);

  EXPECT_EQ(probe.echo(probe.send(2).number, 2.3), std::nullopt);
  EXPECT_FALSE(probe.send(3).lastWasLost);
}

TEST(Series, IsDecidedByItsLengthOrByAnEarlyEnd) {
  struct Case {
    const char* result;
    int length;
    std::optional<int> winner;
  };
  for (const Case& c : {Case{R"({"type":"TimeUp","won":2})", 2, {}}, Case{R"({"type":"TimeUp","won":2})", 0, 2},
                        Case{R"({"type":"TimeUp","won":1,"series":[2,1]})", 2, 1}, Case{R"({"type":"TimeUp","series":[2,"1"]})", 2, {}},
                        Case{R"({"type":"TimeUp","won":7})", 1, {}}, Case{R"({"type":"PlayerDisconnected","p2Score":3})", 5, 2},
                        Case{R"({"type":"PacketLoss"})", 5, 0}})
    EXPECT_EQ(Series().add(MatchResult::from(Json::parse(c.result)), c.length), c.winner) << c.result;
}

}  // namespace
