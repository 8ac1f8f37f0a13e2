#pragma once

#include <string>

#include "core/GameManager.h"
#include "core/Words.h"

struct MatchSetup;
struct UserMatchResult;

// One of the two players.
struct SideResult {
  FPlayerStyle style{};
  std::string userId{};  // a robot may have none
  std::string username{};
  std::string country{};
  int rank = 0;
  int goals = 0;
  int seriesWins = 0;
  int supporters = 0;
  std::string teamName{};  // team league; empty: no team
  int teamId = 0;
  int teamLogo = 0;
};

UserMatchResult sharedSide(const SideResult& side);  // as a team's wall shows it

struct StatRow {
  int base = 0;   // before the match
  int delta = 0;  // what the match changed
};

// Who has won one game of a series, as `EndRecord::winnerSide` holds it.
namespace gameWinner {
enum { nobody = -1, user = 1, opponent = 2 };
}

enum class GameEndOutcome { Normal, Won, Lost, Draw };  // Normal: the series goes on

// What a match has changed.
struct EndRecord {
  void normal() { outcome = GameEndOutcome::Normal; }
  void won() { outcome = GameEndOutcome::Won; }
  void lost() { outcome = GameEndOutcome::Lost; }
  void draw() { outcome = GameEndOutcome::Draw; }
  bool isWon() const { return outcome == GameEndOutcome::Won; }
  bool potIsOwn() const { return isWon() || winnerSide == gameWinner::user; }
  bool potIsShared() const;
  const SideResult& side(bool own) const { return own ? ownResult : opponentResult; }

  GameEndOutcome outcome = GameEndOutcome::Normal;
  int winnerSide = gameWinner::nobody;
  SideResult ownResult{};
  SideResult opponentResult{};
  float ownFigureScale = 1;
  float opponentFigureScale = 1;
  StatRow goldStat{};  // diamonds, if the prize is in diamonds
  StatRow fansStat{};
  StatRow pointsStat{};
  int extraGold = 0;  // for goals, on top of `goldStat.delta`; may be negative
  int matchesToWin = 0;
  bool withoutPoints = false;
  bool rematchVisible = false;
  bool nextMatchVisible = false;
  bool doubleGoldOn = false;  // the boosters that ran in this match
  bool doubleFansOn = false;
  bool doublePointsOn = false;
};

// How a statistic is counted up: by `step` at each of `ticks` ticks, as far as `delta`.
struct CountPlan {
  static CountPlan inTenths(int delta);
  static CountPlan oneByOne(int delta);
  int next(int counted) const;

  int delta = 0;
  int step = 0;
  int ticks = 0;
};

// What the winner of a match for stakes gets, and how much of it one coin carries.
struct Pot {
  static Pot of(const EndRecord& record, const MatchSetup& match);

  int amount = 0;
  int step = 1;
};
