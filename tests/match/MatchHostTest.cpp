#include "match/MatchHost.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace match {
namespace {

using testing::Contains;
using testing::ElementsAre;

// A host whose clock starts at an odd time, with all that it sends and reports.
struct Hosted {
  explicit Hosted(const HostSettings& settings = {}, const Rules& rules = {})
      : host(rules, settings,
             {[this](int player, int datagram, std::string_view bytes) {
                if (datagram == datagram::snapshot) {
                  ASSERT_TRUE(readSnapshot(bytes, snapshots[player]));
                  ++snapshotCount;
                } else {
                  ASSERT_TRUE(readRelay(bytes, relayed[player]));
                }
              },
              [this](const Event& event) { events.push_back(event); }, [this](int player) { left.push_back(player); },
              [this](const std::string& line) { trace.push_back(line.substr(9)); }}) {
    host.start(clock);
  }
  void send(int player, std::vector<InputEvent> inputs = {}, uint16_t delayMs = 0, int64_t lead = 0) {
    std::string bytes;
    writeInputPacket({host.matchTime(clock) + lead, uint32_t(clock), delayMs, std::move(inputs)}, bytes);
    host.receive(player, bytes, clock);
  }
  // Runs the host. Only players whose bit is in `present` send packets.
  void run(int64_t us, int present = 3) {
    for (const int64_t end = clock + us; clock < end;) {
      clock += 10'000;
      for (int p : {0, 1}) {
        if (present >> p & 1) send(p);
      }
      host.update(clock);
    }
  }

  int64_t clock = 77'000'000;
  Snapshot snapshots[2];  // the last ones
  std::vector<PlayerEvent> relayed[2];
  int snapshotCount = 0;
  std::vector<Event> events;
  std::vector<int> left;
  std::vector<std::string> trace;
  MatchHost host;
};

}  // namespace

TEST(MatchHost, Ticks) {
  for (auto [rate, us] : {std::pair{300, 4000}, {250, 4000}, {3, 100'000}, {30, 33'333}}) {
    MatchHost host({}, {.tickrate = rate}, {});
    EXPECT_EQ(host.update(5), 5 + us);  // not started
    host.start(1000);
    EXPECT_EQ(host.update(1000), 1000 + us);
    EXPECT_EQ(host.update(1001), 1000 + us);
    EXPECT_EQ(host.update(9'000'000), 9'000'000 + us);  // too late to catch up
    EXPECT_GT(host.state.time, 8'980'000);
  }
}

TEST(MatchHost, TakesEachInputOnceAndNeverInItsPast) {
  Hosted match;
  match.run(8'000'000);
  const int64_t now = match.host.matchTime(match.clock), state = match.host.state.time;
  match.send(0, {{now + 1000, 1, 0, {}, 5}, {now + 2000, 0, 0, {}, 6}, {now + 3000, 2, button::jump, {}, 7}});
  EXPECT_EQ(match.relayed[1].size(), 3u);
  EXPECT_TRUE(match.relayed[0].empty());
  match.send(0,
             {{now + 2000, 0, 0, {}, 6}, {now + 3000, 2, button::jump, {}, 7}, {now + 4000, 1, 0, {}, 8}, {now + 2'500'000, 0, 0, {}, 9}});
  EXPECT_THAT(match.relayed[1], ElementsAre(PlayerEvent{0, {now + 4000, 1}}, PlayerEvent{0, {now + 1'000'000}}));
  match.send(1, {{state - 50'000, 1, 0, {}, 1}, {state - 40'000, 0, 0, {}, 2}});
  EXPECT_THAT(match.relayed[0], ElementsAre(PlayerEvent{1, {state, 1}}, PlayerEvent{1, {state}}));
  EXPECT_THAT(match.trace, Contains("p2 input 50000 us late"));

  match.run(40'000);
  EXPECT_EQ(match.snapshots[0].lastSeq, 9u);
  EXPECT_EQ(match.snapshots[1].lastSeq, 2u);
  EXPECT_EQ(match.snapshots[0].playerEvents.size(), 7u);
  EXPECT_EQ(match.snapshots[0].playerEvents, match.snapshots[1].playerEvents);
  match.run(1'600'000);
  EXPECT_TRUE(match.snapshots[0].playerEvents.empty());
}

TEST(MatchHost, TellsItsClientsHowEarlyTheyAre) {
  Hosted match;
  match.run(1'000'000);
  match.send(0, {}, 0, 7000);
  match.send(0, {}, 0, -3000);
  match.run(500'000, 2);
  EXPECT_EQ(match.snapshots[0].minLead, -3000);
  EXPECT_EQ(match.snapshots[1].minLead, 0);
  EXPECT_EQ(match.snapshots[0].echoClock, 78'000'000u);
  EXPECT_NEAR(match.snapshots[0].holdUs, 480'000, 20'000);
  match.run(600'000, 2);
  EXPECT_EQ(match.snapshots[0].minLead, SnapshotHeader::noLead);
}

TEST(MatchHost, PausesWhileAPlayerIsSilent) {
  Hosted match;
  match.run(9'900'000, 0);  // silence counts from the start of play
  EXPECT_FALSE(match.host.paused());
  match.run(100'000);
  match.run(1'600'000, 2);
  EXPECT_EQ(match.snapshots[1].hostFlags, 2);  // player 0 is quiet
  match.run(2'000'000, 2);
  EXPECT_EQ(match.snapshots[1].hostFlags, 3);
  const int64_t time = match.host.state.time;
  match.run(10'000'000, 2);
  EXPECT_TRUE(match.left.empty());
  match.run(20'000'000, 2);
  EXPECT_THAT(match.left, ElementsAre(0, 0));
  EXPECT_EQ(match.host.state.time, time);
  EXPECT_GT(match.snapshotCount, 2 * 1000);
  match.run(1'000'000);
  EXPECT_NEAR(double(match.host.state.time), double(time + 1'000'000), 50'000);
  EXPECT_THAT(match.trace, Contains("p1 quiet 15.0 s: left"));
}

TEST(MatchHost, DelaysInputsForTheSlowerLine) {
  Hosted match({.maxInputDelayMs = 100});
  match.send(0, {}, 46);
  match.run(34'000);
  EXPECT_EQ(match.snapshots[0].inputDelayMs, 50);
  match.send(0, {}, 10);
  match.run(1'000'000);
  EXPECT_NEAR(match.snapshots[0].inputDelayMs, 40, 1);
  match.run(7'000'000);
  EXPECT_EQ(match.snapshots[0].inputDelayMs, 14);
  match.send(1, {}, 60'000);
  match.run(34'000);
  EXPECT_EQ(match.snapshots[0].inputDelayMs, 100);
  EXPECT_THAT(match.trace, Contains("input delay 50 ms (needs 46, 0 ms)"));

  match.send(1, {}, 10);
  match.run(4'000'000, 1);
  ASSERT_TRUE(match.host.paused());
  const int delay = match.snapshots[0].inputDelayMs;
  match.run(1'000'000, 1);
  EXPECT_EQ(match.snapshots[0].inputDelayMs, delay) << "it stands still in a pause";
  EXPECT_GT(delay, 50);
}

TEST(MatchHost, PowerupsAreTheOwnersToBring) {
  Hosted match;
  match.run(8'000'000);
  match.send(0, {{match.host.state.time, 0, 0, Item::Freeze, 1}});
  match.host.usePowerup(1, Item::Freeze, 0, match.clock);
  match.host.usePowerup(1, Item::None, 0, match.clock);
  match.host.usePowerup(2, Item::Freeze, 0, match.clock);
  EXPECT_EQ(match.relayed[0].at(0).input.item, Item::Freeze);
  match.run(40'000);
  EXPECT_GT(match.host.state.players[0].frozenTime, 9);
  EXPECT_EQ(match.host.state.players[1].frozenTime, 0);
  EXPECT_THAT(match.trace, Contains("p2 power-up freeze done"));
}

// A player who floods the host neither fills its memory nor changes what the other one gets.
TEST(MatchHost, AFloodOfInputsHarmsNobody) {
  Hosted match;
  match.run(8'000'000);
  match.send(0, {{match.host.matchTime(match.clock), 1, 0, {}, 1}});
  uint32_t seq = 0;
  for (int packet = 0; packet < 1000; ++packet) {
    std::vector<InputEvent> inputs;
    for (int i = 0; i < 48; ++i) inputs.push_back({match.host.matchTime(match.clock) + i, 0, 0, {}, ++seq});
    match.send(1, inputs);
  }
  match.run(40'000);
  EXPECT_LT(match.snapshots[0].lastSeq, 2u);
  EXPECT_EQ(match.snapshots[0].playerEvents.at(0).player, 0);
  std::string bytes;
  writeSnapshot(match.snapshots[0], bytes);
  EXPECT_LT(bytes.size(), 900u);
  EXPECT_LT(match.snapshots[1].lastSeq, seq);
  match.run(3'000'000);
  match.send(1, {{match.host.matchTime(match.clock), 1, 0, {}, seq + 1}});
  match.run(40'000);
  EXPECT_EQ(match.snapshots[1].lastSeq, seq + 1);
}

}  // namespace match
