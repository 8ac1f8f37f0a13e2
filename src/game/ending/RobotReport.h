#pragma once

#include <array>

#include "core/Ask.h"

struct Match;

// Only the device knows how a robot match went, so it tells the server. Until that is answered a report rests in the store,
// and is sent at the next chance: from the start a defeat, for a player who just quits the game, then the real result.
class RobotReport {
 public:
  explicit RobotReport(Match& match) : match_(match) {}

  void matchBegins();  // against whomever
  void timeUp(std::array<int, 2> score, Done answered);
  void leave(Done answered);
  bool sent() const { return sent_; }

 private:
  Body body(std::array<int, 2> score, bool played, int timeLeft) const;
  std::array<int, 2> forfeit() const;
  void send(const Body& report, Done answered);

  Match& match_;
  bool sent_ = false;  // of the present match
};
