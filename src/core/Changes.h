// What the player changes at the server row by row, as in a list of friends, and the lists and counts that show it.
// One that set out before a change was answered would bring back whom he has just removed. So they wait until all his changes are
// through, and set out anew if there was another one meanwhile. For members of what lives as long as the program.
#pragma once

#include "Ask.h"

class Changes {
 public:
  void send(int command, const Body& body, Done done = {});  // owned by `account`
  void fetch(engine::Alive::Token owner, int command, const Body& body, Done done);
  void madeElsewhere() { ++made_; }  // not by `send`

 private:
  engine::Alive::Token account_{};  // whose are under way
  int underWay_ = 0;
  unsigned made_ = 0;
  std::vector<std::function<void()>> waiting_;
};
