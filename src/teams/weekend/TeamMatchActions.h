// The buttons of the weekend's screen that cost something or notify others: a match, extra matches, a call to the team.
#pragma once

#include "core/Words.h"

class Popup;
struct ConfirmLook;

class TeamMatchActions {
 public:
  TeamMatchActions(Alive::Token screen, Label* matchesLeftLabel) : screen_(std::move(screen)), matchesLeftLabel(matchesLeftLabel) {}
  void playMatchButtonOnTap();
  void callTeam();
  void withdrawQuestion();  // call it when the screen closes, because then a yes would do nothing

  static bool hasEnoughMembers();  // if not, an alert says how many it takes

 private:
  void askFirst(ConfirmLook question, Fn yes);
  void offerMoreMatches();
  void buyMoreMatches();

  Alive::Token screen_;
  Label* matchesLeftLabel;
  engine::Weak<Popup> question_;
};
