#include "match/MatchClient.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "match/Played.h"

namespace match {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A client that gets snapshots of a match which the test plays. `clock` is the client's own time, and the match time that it shows.
struct Hearing {
  explicit Hearing(const Rules& rules = {}, const HostSettings& settings = {}, int side = 0) : match(rules) {
    client.start(rules, settings, side, 0);
    hear();
  }
  void hear() {
    Snapshot snapshot;
    snapshot.state = match.state;
    snapshot.stateTime = match.state.time;
    snapshot.hostTime = clock - 106'000;  // the client adds that much
    snapshot.minLead = SnapshotHeader::noLead;
    snapshot.hostFlags = hostFlags;
    snapshot.lastSeq = lastSeq;
    snapshot.inputDelayMs = inputDelayMs;
    for (int p : {0, 1}) {
      for (const InputEvent& input : match.inputs[p]) snapshot.playerEvents.push_back({uint8_t(p), input});
    }
    std::string bytes;
    writeSnapshot(snapshot, bytes);
    client.receive(bytes, clock);
  }
  std::vector<Event> frame(int64_t us = 16'667) {
    clock += us;
    client.update(clock);
    std::vector<Event> events;
    client.takeEvents(events);
    return events;
  }
  // Runs until the client shows this moment, with a snapshot every two frames.
  std::vector<Event> run(int64_t until) {
    std::vector<Event> events;
    for (int i = 0; clock < until; ++i) {
      if (i % 2 == 0) {
        match.to(clock - 106'000);
        hear();
      }
      for (const Event& event : frame()) events.push_back(event);
    }
    return events;
  }
  InputPacket packet() {
    std::string bytes;
    client.writePacket(bytes, clock);
    InputPacket packet;
    EXPECT_TRUE(readInputPacket(bytes, packet));
    return packet;
  }

  Played match;
  MatchClient client;
  int64_t clock = match.state.time + 106'000;
  uint8_t hostFlags = 0;
  uint32_t lastSeq = 0;
  uint16_t inputDelayMs = 0;
};

}  // namespace

TEST(MatchClient, StampsInputsWithTheStepThatTakesThem) {
  for (bool precise : {false, true}) {
    Rules rules;
    rules.precise = precise;
    Hearing game(rules);
    game.inputDelayMs = 50;
    game.hear();
    EXPECT_EQ(game.client.inputTime(1'000'000), precise ? 1'050'000 : 1'050'021);
    game.client.buttons(button::left, button::jump, 8'000'000);
    game.client.buttons(0, 0xFF, 8'000'000);
    const int64_t time = game.client.inputTime(8'000'000);
    EXPECT_THAT(game.packet().inputs,
                ElementsAre(InputEvent{time, button::left, button::jump, {}, 1}, InputEvent{time + 1, 0, button::pressed, {}, 2}));
  }
}

TEST(MatchClient, SendsInputsUntilTheHostHasThem) {
  Hearing game({}, {.tickrate = 60, .cmdrate = 50});
  game.packet();
  EXPECT_FALSE(game.client.packetDue(game.clock + 19'999));
  EXPECT_TRUE(game.client.packetDue(game.clock + 20'000));
  game.client.buttons(button::left, 0, game.clock);
  game.client.buttons(0, 0, game.clock);
  EXPECT_TRUE(game.client.packetDue(game.clock));
  EXPECT_EQ(game.packet().inputs.size(), 2u);
  EXPECT_FALSE(game.client.packetDue(game.clock));
  game.lastSeq = 1;
  game.hear();
  EXPECT_EQ(game.packet().inputs.size(), 1u);
  EXPECT_EQ(game.packet().estimatedHostTime, game.clock);
}

// Meanwhile no inputs are recorded, but a direction that is still held counts afterwards.
TEST(MatchClient, WaitsWhileTheHostIsPausedOrSilent) {
  MatchClient early;
  early.start({}, {}, 0, 0);
  std::string bytes;
  early.writePacket(bytes, 0);
  InputPacket packet;
  ASSERT_TRUE(readInputPacket(bytes, packet));
  EXPECT_EQ(packet.estimatedHostTime, InputPacket::unknown);

  Hearing game;
  game.run(8'000'000);
  game.hostFlags = SnapshotHeader::paused;
  game.hear();
  const int64_t shown = game.client.view.time;
  game.client.buttons(button::left, button::jump, game.clock);
  EXPECT_THAT(game.frame(300'000), IsEmpty());
  EXPECT_EQ(game.client.view.time, shown);
  EXPECT_THAT(game.packet().inputs, IsEmpty());
  game.hostFlags = 0;
  game.hear();
  EXPECT_THAT(game.packet().inputs, ElementsAre(InputEvent{game.client.inputTime(game.clock), button::left, 0, {}, 1}));

  game.frame(400'000);
  EXPECT_FALSE(game.client.stalled);
  const int64_t last = game.client.view.time;
  game.frame(200'000);
  EXPECT_TRUE(game.client.stalled);
  game.client.buttons(button::right, 0, game.clock);
  EXPECT_EQ(game.packet().inputs.size(), 1u);
  EXPECT_EQ(game.client.view.time, last);
  game.clock += 1'000'000;
  game.hear();
  EXPECT_FALSE(game.client.stalled);
  EXPECT_EQ(game.packet().inputs.back().buttons, button::right);
  EXPECT_EQ(game.client.inputTime(game.clock), -floorTo(-game.clock, 16667));
}

TEST(MatchClient, ShowsWhereAPausedMatchStands) {
  Played match;
  match.state.players[1].score = 2;
  std::string bytes;
  Snapshot snapshot{{}, match.state, {}};
  snapshot.hostFlags = SnapshotHeader::paused;
  writeSnapshot(snapshot, bytes);
  MatchClient client;
  client.startSpectator({}, {}, 0);
  client.receive(bytes, 1000);
  client.update(1000);
  EXPECT_EQ(client.view.state, match.state);
  EXPECT_EQ(client.view.playerX[1], 150);
  EXPECT_EQ(client.view.ballY, 100);
}

TEST(MatchClient, ShowsTheOpponentLate) {
  for (auto [behind, lag] : {std::pair{150, 100'000}, {99, 99'000}, {17, 17'000}, {-5, 0}}) {
    Hearing game({}, {.opponentbehind = behind}, 1);
    game.frame();
    const int64_t now = game.clock;
    EXPECT_THAT(game.client.view.bodyTimes, ElementsAre(now - lag, now, now, now - lag, now));
  }
}

// A page asks its client from its first frame on.
TEST(MatchClient, AnswersBeforeItsStart) {
  MatchClient client;
  EXPECT_TRUE(client.packetDue(0));
  client.buttons(1, button::jump, 0);
  EXPECT_EQ(client.usePowerup(Item::Freeze, 20'000), 2 * 16'667);
  client.update(0);
  std::vector<Event> events;
  client.takeEvents(events);
  EXPECT_THAT(events, IsEmpty());
}

// If the host's state differs from the prediction, the view changes over gradually.
TEST(MatchClient, BlendsSurprisesIn) {
  Hearing game;
  game.run(8'000'000);
  const double before = game.client.view.playerX[1];
  game.match.press(1, 0, button::left);
  game.match.to(game.match.state.time + 16'667 * 6);
  game.hear();
  game.frame(1);
  const double now = game.client.view.state.players[1].x;
  EXPECT_LT(now, before - 10);
  EXPECT_NEAR(game.client.view.playerX[1], before, 0.1);
  game.frame(100'000);
  EXPECT_NEAR(game.client.view.corrections[1].x, (before - now) / std::exp(1), 3);
  game.run(game.clock + 1'000'000);
  EXPECT_NEAR(game.client.view.corrections[1].x, 0, 0.1);
}

// A goal counts when the host has seen it, all else at once.
TEST(MatchClient, HandsEachEventOutOnce) {
  Hearing game;
  game.run(8'000'000);
  game.match.events.clear();
  game.match.state.ballX = 200;
  game.match.state.ballVx = 10;
  int goals = 0;
  for (int i = 0; i < 40; ++i) {
    game.hear();
    for (const Event& event : game.frame()) goals += event.kind == EventKind::Goal;
    EXPECT_EQ(goals, game.match.count(EventKind::Goal));
    EXPECT_EQ(game.client.view.state.players[0].score, 1);
    game.match.steps(1);
  }
  EXPECT_EQ(goals, 1);
}

TEST(MatchClient, APausedHostConfirmsNoPredictedGoal) {
  Hearing game;
  game.match.state.ballX = 200;
  game.match.state.ballVx = 10;
  game.hear();
  game.frame(100'000);
  game.match.state.ballX = 0;  // the host's ball is elsewhere than predicted
  game.match.steps(10);
  game.hostFlags = SnapshotHeader::paused;
  game.hear();
  EXPECT_THAT(game.frame(), IsEmpty());
}

TEST(MatchClient, ARelayTellsOfTheOpponentAlone) {
  Hearing game;
  game.run(8'000'000);
  std::string bytes;
  const int64_t time = game.match.state.time;
  writeRelay({{0, {time, button::right}}, {1, {time, button::left}}}, bytes);
  game.client.receiveRelay(bytes);
  game.frame();
  EXPECT_EQ(game.client.view.state.players[0].x, -150);
  EXPECT_LT(game.client.view.state.players[1].x, 140);
}

TEST(MatchClient, PowerupsActAtOnceAndOnce) {
  Hearing game;
  game.run(8'000'000);
  const int64_t time = game.client.usePowerup(Item::Freeze, game.clock);
  EXPECT_EQ(time, game.client.inputTime(game.clock));
  int used = 0;
  auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      game.match.to(game.clock - 106'000);
      game.hear();
      for (const Event& event : game.frame()) used += event.kind == EventKind::ItemUsed;
    }
  };
  run(2);
  EXPECT_EQ(used, 1);
  EXPECT_GT(game.client.view.state.players[1].frozenTime, 9);
  run(40);  // the server is slow to tell the host
  EXPECT_GT(game.client.view.state.players[1].frozenTime, 9);
  game.match.use(0, Item::Freeze);
  run(30);
  EXPECT_EQ(used, 1);
  EXPECT_GT(game.client.view.state.players[1].frozenTime, 9);
}

TEST(MatchClient, APowerupThatTheHostNeverGotWearsOff) {
  Hearing game;
  game.run(8'000'000);
  game.client.usePowerup(Item::Freeze, game.clock);
  game.run(8'500'000);
  EXPECT_GT(game.client.view.state.players[1].frozenTime, 0);
  game.run(10'000'000);
  EXPECT_EQ(game.client.view.state.players[1].frozenTime, 0);
}

// The host has the power already, but its state is still the one before it acts.
TEST(MatchClient, APowerupOnTheVergeActsOnce) {
  Hearing game;
  game.run(8'000'000);
  const int64_t time = game.client.usePowerup(Item::PlusTime, game.clock);
  game.match.to(time);
  game.match.use(0, Item::PlusTime);
  game.clock = time + 106'000;
  game.hear();
  game.frame();
  EXPECT_NEAR(game.client.view.state.clock, 119, 0.5);
}

// The host's state stands still after the end.
TEST(MatchClient, RestsAfterTheEnd) {
  Rules rules;
  rules.length = 2;
  Hearing game(rules);
  game.run(10'000'000);
  EXPECT_EQ(game.client.confirmed.phase, Phase::Over);
  const State end = game.match.state;
  std::vector<Event> events;
  for (int i = 0; i < 1000; ++i) {
    game.match.state = end;
    game.hear();
    for (const Event& event : game.frame(33'000)) events.push_back(event);
  }
  EXPECT_THAT(events, IsEmpty());
  EXPECT_LE(game.client.view.state.time, end.time + 5'100'000);
}

TEST(MatchClient, IgnoresWhatIsOldOrImpossible) {
  Hearing game;
  game.run(8'000'000);
  const State before = game.match.state;
  game.match.steps(1);
  game.hear();
  const State last = game.match.state;
  game.match.state = before;
  game.hear();
  EXPECT_EQ(game.client.confirmed, last);
  game.match.state = last;
  game.match.state.players[0].x = NAN;
  game.hear();
  EXPECT_EQ(game.client.confirmed, last);
}

TEST(MatchClient, ASpectatorOnlyWatches) {
  Played match;
  MatchClient client;
  client.startSpectator({}, {}, 0);
  client.buttons(1, button::jump, 0);
  for (int64_t clock = 8'000'000; clock < 9'000'000; clock += 33'334) {
    match.to(clock);
    std::string bytes;
    writeSnapshot({{clock, clock}, match.state, {}}, bytes);
    client.receive(bytes, clock);
    client.buttons(1, button::jump, clock);
    client.update(clock);
    EXPECT_EQ(client.view.time, clock - 50'000);
  }
}

}  // namespace match
