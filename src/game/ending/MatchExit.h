#pragma once

#include <string>

#include "core/Words.h"
#include "engine/Life.h"

class PopupConfirm;
struct Match;

// The ways on and out: the next match, and leaving.
class MatchExit {
 public:
  explicit MatchExit(Match& match);

  void exitAction();          // the user wants to leave
  void leaveBy(Fn way);       // runs `way` at once, or after a question if a bet is running
  bool costsNothing() const;  // to leave a match online or against a robot: it is decided, or nobody has been found yet
  void closeConfirm();        // "Return To Menu", if it is open
  void returnToPage();        // at once, to where the match was started
  void returnWithAlert(const std::string& title, const std::string& message);

  void onEventNextMatch(bool entryChecked);
  bool entryCovered() const;
  bool checkEntry();  // like `entryCovered`, but also tells the player if he can't pay

 private:
  void stopPlay();
  void leaveCup();
  bool betRuns() const;
  void confirmLeaving(const std::string& message, Fn way);
  void exitAfterServerCall();
  void leave();
  void notEnoughGold();

  Match& match_;
  engine::Weak<PopupConfirm> exitConfirm;
  bool exiting_ = false;
};
