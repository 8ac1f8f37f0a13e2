#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "World.h"
#include "match/Rules.h"
#include "match/State.h"

namespace match {
class MatchHost;
}

namespace standin {

struct MatchResult;

// What the players have agreed on. Seat 0 plays on the left, as side 1.
struct MatchPlan {
  std::array<int, 2> players{};  // their ids
  match::Rules rules{};
  bool ownSkills = true;  // the players' levels replace the skills of `rules`
  int league = 0;
  bool ranked = false;     // for points and fans
  Money entry{}, prize{};  // what each pays at the first kick-off; what the winner gets
  int winsNeeded = 0;      // to win a series under one iid, in which a draw counts for nobody; 0: a single game
  int bonus = 1;           // multiplies the prize
  int goldPerGoal = 0;
  int ball = 1;
  // For a game of a room's series: the wins before it. In a room each game is a match of its own.
  std::optional<std::array<int, 2>> winsInRoom{};
  std::function<void(const MatchResult&)> ended{};  // once: after the last game, or when it is called off
};

struct MatchResult {
  MatchPlan plan{};
  std::array<Money, 2> entries{};       // what each has paid
  std::array<int, 2> scores{}, wins{};  // of this game, of the series
  std::optional<int> winner{};          // a seat
  bool played = true;                   // false: called off before the kick-off
  bool counts = true;                   // false: the winner gains no points, because the other left while he was ahead
  bool last = true;                     // of the series
  std::string reason{};                 // the "type" of the result
  int goalGold(int seat) const { return counts ? plan.goldPerGoal * scores[size_t(seat)] : 0; }
};

Body resultMessage(const MatchResult& result, const std::string& reason);

// One match from the players' joining to the result, with its watchers.
class Match {
 public:
  enum class Stage { Gathering, Picking, Playing, Over };
  Match(World& world, std::string iid, MatchPlan plan);
  ~Match();

  const std::string iid;
  const MatchPlan plan;
  Stage stage() const { return stage_; }
  Player& player(int seat) const { return world_.players.at(plan.players[size_t(seat)]); }
  match::MatchHost& host() { return *host_; }  // a test may change its state
  int score(int seat) const;
  int secondsPlayed() const;
  bool inGoldenGoal() const;
  int watching() const;

  // ---- What the sessions say
  bool join(const std::shared_ptr<Peer>& peer);  // as a watcher if he has no seat
  bool holds(const Peer& peer) const;
  std::optional<int> seatOf(const Peer& peer) const;
  Body users(const Peer& asker) const;
  void pick(const Peer& peer, std::vector<std::string> powers);
  void ready(Peer& peer);
  void inputs(const Peer& peer, std::string_view packet);
  bool usePower(const Peer& peer, const std::string& name, int64_t time);
  bool hasPicked(const Peer& peer, const std::string& power) const;  // and not used yet
  void emote(const Peer& peer, std::string_view byte);
  void chat(const Peer& peer, const Json& said);
  void leave(const Peer& peer);
  void wentHome(const Player& player);         // calls off a series that waits for him
  void callOff(std::optional<int> gone = {});  // returns what was paid; but if that seat was behind in a series, the other gets the prize

  bool present(int seat) const;
  void tell(int seat, int command, const Answer& message);
  std::optional<int> asksForRematch;  // a seat

  void step();
  bool forgotten() const;

 private:
  struct Seat {
    std::weak_ptr<Peer> peer{};
    bool joined = false, ready = false;
    std::vector<std::string> powers{};
    double lastSeen = 0;
    uint32_t inputs = 0;  // that a resident has made
    int64_t nextThought = 0;
  };
  struct Watcher {
    std::weak_ptr<Peer> peer;
    bool ready = false;
  };
  void enter(Stage stage);
  double patience() const;
  std::optional<int> late() const;  // the seat for which the other waits
  void gather();
  void moveOn();
  void watchRematch();
  void kickOff();
  void showStart(Peer& peer) const;
  Body settings() const;
  void send(int seat, int id, std::string_view bytes);
  void tellWatchers(int command, const Answer& message);
  void tellAll(int command, const Answer& message);
  void countWatchers();
  void actFor(int seat);
  void gone(int seat, const std::string& reason);
  void finish(const std::string& reason, std::array<int, 2> scores, bool counts);

  World& world_;
  match::Rules rules_;
  std::unique_ptr<match::MatchHost> host_;
  Stage stage_ = Stage::Gathering;
  double since_ = 0;
  std::array<Seat, 2> seats_;
  std::vector<Watcher> watchers_;
  std::array<int, 2> wins_{};
  std::array<Money, 2> entries_{};  // as they were paid
  int games_ = 0, watchersTold_ = 0;
  std::optional<int> silent_;  // the seat that the host has given up
};

}  // namespace standin
