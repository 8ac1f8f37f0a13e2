// What costs something on the weekend's screen, or reaches others: a match, extra matches, a call to the team.
#pragma once

#include "core/Words.h"
#include "engine/Clock.h"
#include "teams/service/MatchRecords.h"

class Popup;
struct ConfirmLook;

class TeamMatchActions {
 public:
  TeamMatchActions(Alive::Token screen, const TeamMatchesPageData& page, Label* matchesLeftLabel);
  void playMatchButtonOnTap();
  void callTeam();
  void withdrawQuestion();  // the screen has gone, and a yes would do nothing

  static bool hasEnoughMembers();  // or it says how many it takes

 private:
  void askFirst(ConfirmLook question, Fn yes);
  void offerMoreMatches();
  void buyMoreMatches();
  void disableInviteButton(double seconds) { nextCall_ = engine::Deadline::in(seconds); }

  Alive::Token screen_;
  TeamMatchesPageData page_;
  Label* matchesLeftLabel;
  engine::Deadline nextCall_;
  engine::Weak<Popup> question_;
};
