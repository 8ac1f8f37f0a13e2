// The seven days of a streak beside the free wheel, each with what it adds to a prize.
#pragma once

#include "core/Words.h"

class FortuneWheelWeekNode : public Node {
 public:
  explicit FortuneWheelWeekNode(int streakDay);
  void flash();
  int extraOn(int amount) const;
  std::string todaysPicture() const;

 private:
  enum State { ToCome = 1, Reached, Today };
  Node* addDay(int day, State state);

  int bonusDay_;
  Node* todayNode_ = nullptr;
};
