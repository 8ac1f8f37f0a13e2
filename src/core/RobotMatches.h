#pragma once

// What this device remembers of the player's matches against robots.

#include <optional>
#include <string>

#include "Ask.h"
#include "Stored.h"

inline constexpr int robotsForBeginners = 3;

// Above 0, every search gets a robot; -1 for a player who is no beginner.
inline Stored<int> robotsToBeat() { return Stored<int>("defeatRobotsBeforeOnline", 0, Key::Scrambled); }

// The results that the server has not answered yet, one a line.
inline Stored<std::string> robotMatchReports() { return Stored<std::string>("offlineAIKillJSON", "", Key::Scrambled); }

// Their way to the server. An answer names no report and looks like the end of a match, so they go one at a time; and the
// server cannot tell a repeat from a second result, so a late answer is waited for before a report is repeated.
class RobotReportPost {
 public:
  static RobotReportPost& get();
  void listen();

  void robotMatchBegins(const Body& forfeit);  // stands for the match until `send` replaces it
  void otherMatchBegins();
  void send(const Body& report, Done answered);
  void sendAgain();  // between matches: all that is stored

  engine::Signal<const Reply&> matchEnded;  // a result on the lobby's line that answers no report

 private:
  struct Report {
    std::string text;
    Done answered{};
  };
  std::optional<Report> takeNext();
  void sendNext();
  void ended(const Report& report, const Reply& reply);
  void resultCame(const Reply& push);

  std::string forfeit_;          // of the running match: stored, but not to be sent
  std::optional<Report> fresh_;  // goes before the older ones, for the player waits
  bool onItsWay_ = false;
  bool otherMatchBegun_ = false;  // since the last one was sent
  std::string overdue_;           // its answer may still come
  double repeatAt_ = 0;           // while one is overdue
};
