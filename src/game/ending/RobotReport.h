#pragma once

#include <array>

#include "core/Ask.h"

struct Match;

// Reports robot matches to the server, because only the device knows how they went. Reports are stored, and sent again at the next
// chance, until the server has answered. From the start of a match a defeat is stored, in case the player just quits the game. The
// real result replaces it.
class RobotReport {
 public:
  explicit RobotReport(Match& match) : match_(match) {}

  void matchBegins();  // call it for every match, also against a person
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
