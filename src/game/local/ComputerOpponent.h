#pragma once

#include <memory>
#include <vector>

#include "match/Rules.h"

class OfflineAI;
struct Match;

// The computer's seat at a match on the device: what it is told, and what becomes of its decisions. It also keeps the clock.
class ComputerOpponent {
 public:
  explicit ComputerOpponent(Match& match);
  ~ComputerOpponent();
  void initOfflineAI();
  void dismiss();
  std::vector<match::Item> selectItemsForAI() const;
  void step();
  void usePower();  // if it has decided to

  void setScores(int score1, int score2);  // everywhere that they are kept and shown
  void endMatch();                         // runs the clock out; nothing without a computer opponent
  void failObjective();                    // which ends the match

  std::unique_ptr<OfflineAI> offlineAI;  // null in a match between people

 private:
  void describeMatch();
  void describePowers();
  void obey();
  Match& match_;
};
