// The computer opponent of every match that the device simulates. It moves nothing itself: the match writes what it
// sees into its fields, calls `step`, and presses the keys that it wants.
#pragma once

#include <functional>
#include <memory>

#include "BotView.h"

class OfflineAI : public BotView, public BotKeys, public BotItems {
 public:
  OfflineAI();  // takes the room's features, and whether this is the tutorial, from `delegate()->match`
  ~OfflineAI();
  OfflineAI(const OfflineAI&) = delete;
  OfflineAI& operator=(const OfflineAI&) = delete;

  // Strength, before the first kick-off.
  void calculateMistakeFrequencyFromFans(int fans);
  void setMistakeFrequency(float v);

  void reset();        // at every kick-off, the first too
  void step(float f);  // so many steps of 1/60 s

  // Each counts a goal in the scrambled score (game/local/GuardedScore.h), then copies that score to `score1` and `score2`.
  void scoredGoal();
  void lostGoal();

  void smileyAnswerToPlayer(int emote);
  std::function<void(int emote, BotSmiley why)> onSmiley{};  // a wish: the match decides whether it shows
  bool silent = false;                                       // true for one in five: the match shows none of its emotes

 private:
  void goalFell(bool own);
  struct Units;
  std::unique_ptr<Units> units_;
};
