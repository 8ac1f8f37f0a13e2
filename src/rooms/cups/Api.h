// The offline cups: eight ladders of matches against the computer, and a custom match beside them.
#pragma once

#include <array>
#include <string>
#include <utility>

#include "core/FPlayerStyle.h"
#include "core/MatchSetup.h"
#include "core/Words.h"
#include "match/Rules.h"

// What a level asks for beyond a win.
struct ZebCupObjective {
  // How the player may move. With both `onlyLowKick` and `onlyHighKick`, neither kick button works.
  bool dontLeaveYourSide = false;
  bool getNoCardsFromRefree = false;
  bool onlyLowKick = false;
  bool constantJump = false;
  bool constantKick = false;
  bool onlyHighKick = false;

  // How the match must end. A number below 1 is no rule, except for `exactScoreOpponent`, which goes with `exactScorePlayer`.
  bool giveNoGoals = false;
  int scoreDifference = -1;
  int exactScorePlayer = -1;
  int exactScoreOpponent = -1;
  int startScoreOpponent = -1;
  int scoreAtLeast = -1;

  int feature = -1;            // the `RoomFeature` that was drawn for the level
  std::string description{};   // of the rules above; all three are translated
  std::string roomFeature{};   // of the room feature
  std::string composedText{};  // both, close together: for the match's menu
  bool available = false;      // the level has an objective
  bool failed = false;         // set by the match

  // Both texts a line apart: for the alerts before and after the match.
  std::string alertText() const { return roomFeature.empty() ? description : roomFeature + "\n\n" + description; }
};

// The cups' table, the progress on this device, and what the screens and the match hand to each other.
// Cups and levels count from 0. Functions without a `cup` mean `selectedCup`.
class ZebCupManager {
 public:
  static ZebCupManager* getInstance();

  ZebCupObjective objective;    // of the match that was set up last
  int selectedCup = -1;         // whose ladder is open or being played
  bool returnToLadder = false;  // the next cup list opens that ladder again
  bool advanceLadder = false;   // the same, and the figure walks a step further
  bool replaying = false;       // the match can't open the next level: it is a custom match, or its level is won already

  // ---- The custom match. While it runs no progress is stored.
  bool customMatch = false;
  int botDifficulty = 7;  // 1 to 10
  bool secondStadium = false;
  match::Rules customRules;
  int powerSlots = 3;
  int ball = 1;
  bool customSkills = false;  // use the skill factors of `customRules`
  FPlayerStyle customRivalStyle{.kombin = 0};
  static constexpr std::array<std::pair<int, int>, 5> kExactScores{{{1, 0}, {2, 0}, {2, 1}, {3, 1}, {3, 2}}};

  // ---- Table
  int getNumberOfLevelsForCup(int cup) const;
  int getRewardForCup(int cup) const;
  int getEntryPriceForCup(int cup) const;
  std::string getCupName(int cup) const;  // translated

  // ---- Progress
  int getCupLevel(int cup) const;  // the next one to win; -1: never entered
  int getCupLevel() const { return getCupLevel(selectedCup); }
  void setCupLevel(int cup, int level);
  void setCupLevel(int level) { setCupLevel(selectedCup, level); }
  int getCurrentCupLevel() const;  // the one that was set up last; 1 in a custom match
  void setCurrentCupLevel(int level);
  bool isCupCompleted(int cup) const;
  void setCupCompleted(int cup, bool completed);
  void startedNewCup(int cup);
  std::pair<int, int> getMatchResult(int cup, int level) const;  // the player's goals first
  std::pair<int, int> getMatchResult(int level) const { return getMatchResult(selectedCup, level); }
  void setMatchResult(int cup, int level, int userGoals, int opponentGoals);
  void setMatchResult(int level, int userGoals, int opponentGoals) { setMatchResult(selectedCup, level, userGoals, opponentGoals); }
  bool isWin(int userGoals, int opponentGoals) const;  // only if the objective is met, too
  void bookMatch(int userGoals, int opponentGoals);    // stores a match's result; call it once, at the final whistle

  // ---- Skipping a level, which is offered after many defeats
  void increaseLostMatchCount();
  void resetLostMatchCount();
  bool didLostManyMatches() const;
  int getSkipPrice() const;
  void skipMatch();  // the caller takes the gold

  // ---- Objectives
  void setObjectiveForCupLevel(int cup, int level);
  static void composeObjectiveText(ZebCupObjective& objective);
  std::string roomFeatureText() const;
  void checkIfObjectiveFailedAtEnd(int userGoals, int opponentGoals);
  void setObjectiveStringForLevel(int level, const std::string& text);  // of a completed level
  std::string getObjectiveStringForLevel(int level) const;

  // ---- Matches
  void gotoMatch(int level);
  void gotoMatch() { gotoMatch(getCupLevel()); }
  // `roomFeature` -1 is none; `constraint` 1 to 7 and `goal` 1 to 14 are the choices of the room settings, 0 none.
  void gotoCustomMatch(int difficulty, int roomFeature, int constraint, int goal, const match::Rules& rules, const std::string& powerMode,
                       bool secondStadium, int powerSlots, int ball, bool customSkills);
  void leftMatch();  // before its end: sets the flags for the way back
  std::string customMatchText() const;
  FPlayerStyle getRivalStyleForCupLevel(int cup, int level) const;
  void newCustomRivalStyle();
  std::string rivalName(int level) const;  // "Opponent 3", or "Bot" in a custom match

 private:
  void launch(int opponentFans);
  MatchSetup setup_;  // the match that is being prepared
};

void openCups(Fn willClose = {});                             // the list of cups; after a match it goes on to the ladder
void openCupGameEnd(int userSide, int p1Score, int p2Score);  // shows the result that was booked, and returns to the cups
bool isCupLadderOpen();
