#pragma once

#include <optional>
#include <string>

#include "core/Ask.h"
#include "engine/Clock.h"

// Takes the results of robot matches to the server. Each stays stored on the device until the server has decided on it.
//
// Two things make that delicate:
// - An answer names no report, and looks just like the end of a match against a person. So reports go one at a time, and
//   no old one is sent while such a match may be running.
// - The server cannot tell a repeat from a second result. So after silence the answer gets some more time to come.
class RobotReportPost {
 public:
  static RobotReportPost& get();
  void listen();

  void robotMatchBegins(const Body& forfeit);    // what counts if the player just quits the game
  void otherMatchBegins();                       // against a person
  void send(const Body& report, Done answered);  // the robot match's real result, in place of its forfeit
  void sendAgain();                              // between matches: all that is stored

  engine::Signal<const Reply&> matchEnded;  // a result on the lobby's line that answers no report

 private:
  struct Report {
    std::string text;
    Done answered{};
  };
  struct Overdue {  // a report that got no answer, although the connection was up
    std::string text;
    engine::Deadline repeat;
  };

  void sendNext();
  std::optional<Report> takeNext();
  void takeAnswer(const Report& report, const Reply& reply);
  void resultCame(const Reply& push);
  bool mayAnswer(const std::string& report, const Json& result) const;

  std::optional<std::string> forfeit_;  // of the running match: stored, but not to be sent
  std::optional<Report> fresh_;         // sent before the older ones, because the player is waiting
  std::optional<Overdue> overdue_;
  bool onItsWay_ = false;
  bool otherMatchBegun_ = false;  // since the last report was sent
};
