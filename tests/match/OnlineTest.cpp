#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

#include "match/MatchClient.h"
#include "match/MatchHost.h"

namespace match {
namespace {

// A player and his device.
struct Player {
  MatchClient client;
  int64_t clock;  // ahead of the host's, for each device has its own
  std::vector<Event> events;
  uint8_t held = 0;
  bool silent = false;  // nothing gets through to him or from him
};

// A host and two players, with a poor line between them.
class Online {
 public:
  Online(const Rules& rules, uint32_t seed, const HostSettings& settings = {})
      : host(rules, settings,
             {[this](int player, int datagram, std::string_view bytes) { send(1 + player, datagram, bytes); },
              [this](const Event& event) { events.push_back(event); },
              {},
              {}}),
        random_(seed) {
    for (int p : {0, 1}) players[p].client.start(rules, settings, p, now + players[p].clock);
    host.start(now);
  }

  void run(int64_t until) {
    for (;;) {
      const int64_t next = std::min({tick_, frames[0], frames[1], line_.empty() ? INT64_MAX : line_.begin()->first});
      now = std::min(next, until);
      if (next > until) return;
      if (now == tick_) tick_ = host.update(now);
      for (; !line_.empty() && line_.begin()->first == now; line_.erase(line_.begin())) arrive(line_.begin()->second);
      for (int p : {0, 1}) {
        if (now == frames[p]) play(p);
      }
    }
  }

  int64_t now = 1'000'000;
  MatchHost host;
  Player players[2]{{{}, 4'290'000'000, {}}, {{}, -999'999, {}}};  // the first one's echo wraps around
  std::vector<Event> events;
  bool bots = true;
  int64_t delay = 80'000;                      // of the line, at least
  int64_t frames[2] = {1'003'000, 1'011'000};  // the next ones

 private:
  struct Packet {
    int to, datagram;  // 0 is the host
    std::string bytes;
    int from;
  };
  void send(int to, int datagram, std::string_view bytes, int from = 0) {
    if (random_() % 10 == 0 || players[std::max(to, from) - 1].silent) return;
    line_.emplace(now + delay + random_() % 40'000, Packet{to, datagram, std::string(bytes), from});
  }
  void arrive(const Packet& packet) {
    if (packet.to == 0) return host.receive(packet.from - 1, packet.bytes, now);
    Player& player = players[packet.to - 1];
    if (packet.datagram == datagram::relay) return player.client.receiveRelay(packet.bytes);
    player.client.receive(packet.bytes, now + player.clock);
  }
  void play(int p) {
    frames[p] += 16'667;
    Player& player = players[p];
    const int64_t clock = now + player.clock;
    player.client.update(clock);
    std::vector<Event> fresh;
    player.client.takeEvents(fresh);
    player.events.insert(player.events.end(), fresh.begin(), fresh.end());
    if (bots) press(p, clock);
    if (!player.client.packetDue(clock)) return;
    std::string bytes;
    player.client.writePacket(bytes, clock);
    send(0, datagram::inputs, bytes, 1 + p);
  }
  // Runs after the ball and kicks whenever it is near.
  void press(int p, int64_t clock) {
    Player& player = players[p];
    const MatchClient::View& view = player.client.view;
    const double ahead = (view.ballX - view.playerX[p]) * (p == 0 ? 1 : -1);
    const uint8_t forward = p == 0 ? button::right : button::left, back = p == 0 ? button::left : button::right;
    const uint8_t held = ahead > 35 ? forward : ahead < 15 ? back : 0;
    const bool kicks = ahead > 0 && ahead < 60 && random_() % 6 == 0, jumps = ahead < 80 && view.ballY > 0 && random_() % 20 == 0;
    if (held == player.held && !kicks && !jumps) return;
    player.held = held;
    player.client.buttons(held, uint8_t((kicks ? button::highKick : 0) | (jumps ? button::jump : 0)), clock);
  }

  std::mt19937 random_;
  std::multimap<int64_t, Packet> line_;
  int64_t tick_ = now;
};

// Only the events that decide the match: `Goal` and the kinds after it.
std::vector<Event> decisions(const std::vector<Event>& events) {
  std::vector<Event> found;
  std::copy_if(events.begin(), events.end(), std::back_inserter(found), [](const Event& event) { return event.kind >= EventKind::Goal; });
  return found;
}

}  // namespace

TEST(Online, AWholeMatchOverAPoorLine) {
  for (bool precise : {false, true}) {
    Rules rules;
    rules.precise = precise;
    Online match(rules, 1);
    while (match.host.state.phase != Phase::Over) match.run(match.now + 1'000'000);
    match.run(match.now + 1'000'000);
    EXPECT_GE(match.host.state.players[0].score, 3);
    for (const Player& player : match.players) {
      EXPECT_EQ(player.client.confirmed, match.host.state);
      EXPECT_EQ(decisions(player.events), decisions(match.events));
    }
  }
}

// The line is too slow for a match that looks good, yet nobody may miss a goal or a kick-off.
TEST(Online, NothingIsLostOnASlowLine) {
  Online match({}, 1);
  match.delay = 400'000;
  match.run(95'000'000);
  EXPECT_GE(match.host.state.kickoffs, 3);
  for (const Player& player : match.players) EXPECT_EQ(decisions(player.events), decisions(match.events));
}

TEST(Online, AMatchWaitsForASilentPlayer) {
  Online match({}, 2);
  match.run(30'000'000);
  auto& [there, away] = match.players;
  away.silent = true;
  match.run(33'900'000);
  EXPECT_TRUE(match.host.paused());
  EXPECT_TRUE(away.client.stalled);
  EXPECT_EQ(there.client.lastHeader.hostFlags & SnapshotHeader::paused, 1);
  const int64_t paused = match.host.state.time;
  match.run(34'000'000);
  EXPECT_EQ(match.host.state.time, paused);
  away.silent = false;
  match.run(60'000'000);
  EXPECT_NEAR(double(match.host.state.time), double(paused) + 25.8e6, 2e5);
  EXPECT_EQ(decisions(there.events), decisions(match.events));
  const std::vector<Event> seen = decisions(away.events), all = decisions(match.events);
  EXPECT_TRUE(std::includes(all.begin(), all.end(), seen.begin(), seen.end(), [](auto& a, auto& b) { return a.time < b.time; }));
  EXPECT_GT(seen.back().time, paused);
}

TEST(Online, AJumpShowsInTheNextFrame) {
  Rules rules;
  rules.timeWasting = false;
  Online match(rules, 3);
  match.bots = false;
  match.run(8'000'000);
  for (int i = 0; i < 40; ++i) {
    const int p = i % 2;
    MatchClient& client = match.players[p].client;
    match.run(match.now + 2'000'000 + i * 1000);
    match.run(match.frames[p]);
    ASSERT_NEAR(client.view.playerY[p], -45, 1e-6);
    client.buttons(0, button::jump, match.now + match.players[p].clock);
    match.run(match.frames[p]);
    EXPECT_GT(client.view.playerY[p], -45 + 1e-6) << i;
  }
}

}  // namespace match
