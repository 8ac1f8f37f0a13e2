#pragma once

#include "standin/Subject.h"

namespace standin {

// What the home page and the lobby ask for themselves: who is online, a line of news, and gold for the ball.
class Home : public Subject {
 public:
  explicit Home(World& world);
  void seed() override { crowd_ = 2980; }  // more than play in all the rooms
  int online() const;

 private:
  std::string newsFor(const Call& call) const;

  int crowd_ = 0;  // who is online besides the world's own players
};

}  // namespace standin
