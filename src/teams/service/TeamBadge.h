// The number on the home page's team button: invitations for a player without a team; for a member what is new on the wall, else,
// for those who lead, who asks to join.
#pragma once

#include "engine/Clock.h"

class TeamBadge {
 public:
  enum class Of { messages, others };
  int count() const { return count_; }
  bool isDue();  // at most every five minutes: the home page asks at every visit, and the servers needn't hear of each
  void take(int count, Of what);
  void seen();      // what it counts has been looked at
  void wallSeen();  // so have the messages, but nobody who asks to join
  void forget();    // the team is another one

 private:
  void hide();

  int count_ = 0;
  Of what_ = Of::others;
  engine::Deadline nextCount_;
};
