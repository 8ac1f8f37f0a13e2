// What costs something on the weekend's screen, or reaches others: a match, extra matches, a call to the team.
#pragma once

#include "core/Words.h"

class Popup;
struct ConfirmLook;

class TeamMatchActions {
 public:
  TeamMatchActions(Alive::Token screen, Label* matchesLeftLabel) : screen_(std::move(screen)), matchesLeftLabel(matchesLeftLabel) {}
  void playMatchButtonOnTap();
  void callTeam();
  void withdrawQuestion();  // the screen has gone, and a yes would do nothing

  static bool hasEnoughMembers();  // or it says how many it takes

 private:
  void askFirst(ConfirmLook question, Fn yes);
  void offerMoreMatches();
  void buyMoreMatches();

  Alive::Token screen_;
  Label* matchesLeftLabel;
  engine::Weak<Popup> question_;
};
