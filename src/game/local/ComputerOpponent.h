#pragma once

#include <memory>
#include <vector>

#include "match/Rules.h"

class OfflineAI;
struct Match;

// Describes the match to the computer opponent, and carries out its decisions.
class ComputerOpponent {
 public:
  explicit ComputerOpponent(Match& match);
  ~ComputerOpponent();
  void initOfflineAI();
  void dismiss();
  std::vector<match::Item> selectItemsForAI() const;
  void step();
  void usePower();  // if it has decided to

  std::unique_ptr<OfflineAI> offlineAI;  // null in a match between people

 private:
  void describeMatch();
  void describePowers();
  void obey();
  Match& match_;
};
