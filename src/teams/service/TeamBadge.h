// The number on the home page's team button. A player without a team sees his invitations, a member the new messages on the wall. If
// there are none, a team's leaders see the requests to join.
#pragma once

#include "engine/Clock.h"

class TeamBadge {
 public:
  enum class Of { messages, others };
  int count() const { return count_; }
  bool isDue();  // true at most every five minutes, so that not every visit to the home page asks the servers
  void take(int count, Of what);
  void seen();      // the player has looked at what it counts
  void wallSeen();  // he has looked at the messages, but not at requests to join
  void forget();    // call it when the player has another team, or none any more

 private:
  void hide();

  int count_ = 0;
  Of what_ = Of::others;
  engine::Deadline nextCount_;
};
