// Sends changes that the player makes row by row, as in a list of friends, and fetches the lists and counts that show them.
// A list fetched before a change was answered would bring back a friend he has just removed. So fetches wait until all changes are
// answered, and run again if another was made meanwhile. Its owner must live as long as the program.
#pragma once

#include "Ask.h"

class Changes {
 public:
  void send(int command, const Body& body, Done done = {});  // owned by `account`
  void fetch(engine::Alive::Token owner, int command, const Body& body, Done done);
  void madeElsewhere() { ++made_; }  // not by `send`

 private:
  engine::Alive::Token account_{};  // whose changes are under way
  int underWay_ = 0;
  unsigned made_ = 0;
  std::vector<std::function<void()>> waiting_;
};
