#pragma once

// What this device remembers of the player's matches against robots.

#include <string>

#include "Ask.h"
#include "Stored.h"

inline constexpr int robotsForBeginners = 3;

// Above 0, every search gets a robot; -1 for a player who is no beginner.
inline Stored<int> robotsToBeat() { return Stored<int>("defeatRobotsBeforeOnline", 0, Key::Scrambled); }

// A result that the server has not answered yet.
inline Stored<std::string> robotMatchReport() { return Stored<std::string>("offlineAIKillJSON", "", Key::Scrambled); }

// That result's way to the server. Its answer looks like the end of a match, and the server cannot tell a repeat from a second result.
class RobotReportPost {
 public:
  static RobotReportPost& get();

  void store(const Body& report);
  void send(Done answered = {});  // what is stored
  void sendAgain();               // unless there is nothing, or it is on its way

  void matchBegins();
  bool takeAnswer();  // a result has come: true if it is the answer to a report

 private:
  void forget(int report);

  // Reports are numbered from 1, for two of them may read the same; 0 is none.
  int stored_ = 1;
  int onItsWay_ = 0;         // the time for its answer has not run out
  int unanswered_ = 0;       // its answer may still come, however late
  bool matchBegun_ = false;  // since the last one was sent
};
