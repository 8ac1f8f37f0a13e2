// A mission's reward on its way: a counter drops in from the top, and ten coins or diamonds fly into it.
#pragma once

#include "core/Words.h"

class ButtonImageWithText;

class MissionClaim : public Node {
 public:
  struct Plan {
    int amount = 0;
    bool diamonds = false;
    Node* from = nullptr;  // the button that was pressed
    Fn landed{};           // runs when all coins or diamonds have landed
    Fn over{};             // runs when the counter has gone
  };
  explicit MissionClaim(Plan plan);  // add it at the centre of the frame

 private:
  void launch();
  void credit(int part);
  void leave();
  int balance() const;

  Plan plan_;
  ButtonImageWithText* counter_ = nullptr;
  int shown_ = 0;
};
