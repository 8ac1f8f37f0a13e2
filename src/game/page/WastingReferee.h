#pragma once

#include "MatchStage.h"
#include "engine/Clock.h"

// Gives warnings and cards to players who stay in front of their own goal. Online it only shows what the match client has decided.
class WastingReferee {
 public:
  explicit WastingReferee(Match& match) : match_(match) {}
  void watch(int side, float dt);  // one step of a match on the device
  void warningActionForPlayer(int side, bool on);
  void cardActionForPlayer(int side);
  void resetWarnings();
  bool isInPenaltyArea(int side) const;

  int penaltyOffset = 0;  // the area is a little different after each whistle

 private:
  bool mayAct() const;
  void book(int side);
  void showCard(int side);

  Match& match_;
  BySide<engine::Timer> freezes_;
};
