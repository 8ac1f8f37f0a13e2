#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Match.h"
#include "Subject.h"

namespace standin {

// The terms of a league. The rooms fill the table `leagues`; a league that isn't in it is free.
struct League {
  Money entry{}, prize{.gold = 100};
  int seconds = 90;
  bool ranked = true;
};

// The match server: every match is made here and ends here.
class Matches : public Subject {
 public:
  explicit Matches(World& world);
  void seed() override;

  // Every match is made here. The caller then sends the players a push of its own with `whereIs`; residents come by themselves.
  Match& make(MatchPlan plan);
  Body whereIs(const Match& match) const;                     // {"iid", "server": {"ip", "port"}}
  static match::Rules rulesOf(int league, int seconds = 90);  // with the special rule that the league's number stands for
  static constexpr float largeStadiumWidth = 80;              // more on each side
  engine::Signal<const MatchResult&> ended;                   // after each game, also against a robot, once the players were credited

  std::map<int, League> leagues;
  League league(int id) const { return leagues.contains(id) ? leagues.at(id) : League{}; }
  int bonusOneIn = 0, goldPerGoal = 0;  // for ranked searches; 0 outside the demonstration
  std::vector<Match*> running() const;  // those that can be watched
  Match* find(const std::string& iid) const;
  Match* of(const Player& player) const;  // that waits for him or runs
  Match* latest() const { return matches_.empty() ? nullptr : matches_.back().get(); }

  // ---- For tests
  std::optional<match::Rules> rules;  // of every match from now on, whatever its plan says
  double searchPatience = 8;          // seconds until a resident takes a search
  bool residentsPlay = true;          // else they stand still
  bool onLobbyHost = false;           // matches go over the lobby's line

  // ---- For matches and the search
  Money entryOf(const Player& player, const MatchPlan& plan) const;
  Money takeEntry(Player& player, const MatchPlan& plan);  // what he has paid
  void settle(const MatchResult& result);
  static void punishLeaver(Player& player, const MatchPlan& plan);
  void callOffAll();  // when the server shuts down
  void step() override;

 private:
  void answerHandshake();
  void answerPlay();
  void answerRematch();
  void inMatch(int command, std::function<void(Match&, const Call&)> listener);
  Match* joinedBy(const Peer& peer) const;
  void rematch(Match& before);
  void credit(const MatchResult& result, int seat);

  std::vector<std::unique_ptr<Match>> matches_;
  int made_ = 0;
};

}  // namespace standin
